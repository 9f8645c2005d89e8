#pragma once
#include <memory>

// Base class of objects that others refer to by Weak<T>, a pointer that becomes null when the object is destroyed.
class Trackable
{
public:
    Trackable() = default;
    Trackable(const Trackable &) {}
    Trackable &operator=(const Trackable &) { return *this; }

protected:
    ~Trackable() { Forget(); }
    void Forget() // makes all Weak pointers to it null
    {
        if(alive)
            *alive = false;
        alive.reset();
    }

private:
    template <class T> friend class Weak;
    mutable std::shared_ptr<bool> alive;
};

template <class T> class Weak
{
public:
    Weak() = default;
    Weak(T *object) : object(object)
    {
        if(!object)
            return;
        const Trackable &tracked = *object;
        if(!tracked.alive)
            tracked.alive = std::make_shared<bool>(true);
        alive = tracked.alive;
    }
    Weak(T &object) : Weak(&object) {}

    T *Get() const { return alive && *alive ? object : nullptr; }
    T *operator->() const { return Get(); }
    T &operator*() const { return *Get(); }
    explicit operator bool() const { return Get(); }

private:
    T *object = nullptr;
    std::shared_ptr<bool> alive;
};
