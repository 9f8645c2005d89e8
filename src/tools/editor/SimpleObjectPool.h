#pragma once
#include "engine/base/Log.h"
#include <algorithm>
#include <functional>
#include <list>
#include <vector>

// Hands released objects out again, the most recently released first. It owns none of them: the factory decides where they live.
template <class T> class SimpleObjectPool
{
public:
    using CreateDelegate = std::function<T &()>;
    using Action = std::function<void(T &)>;

    explicit SimpleObjectPool(Action actionOnGet = {}, Action actionOnRelease = {})
        : m_ActionOnGet(std::move(actionOnGet)), m_ActionOnRelease(std::move(actionOnRelease))
    {
    }
    void Init(CreateDelegate actionOnCreate) { createAction = std::move(actionOnCreate); }

    int CountAll() const { return CountActive() + CountInactive(); }
    int CountActive() const { return int(m_ActiveList.size()); }
    int CountInactive() const { return int(m_InactiveStack.size()); }

    T &Create() { return createAction(); }
    T &Get()
    {
        if(m_InactiveStack.empty())
            m_InactiveStack.push_back(&Create());
        T &element = *m_InactiveStack.back();
        m_InactiveStack.pop_back();
        if(m_ActionOnGet)
            m_ActionOnGet(element);
        m_ActiveList.push_back(&element);
        return element;
    }

    // An object that is not handed out is reported and ignored, so that it never has two users.
    void Release(T &element)
    {
        const auto active = std::find(m_ActiveList.rbegin(), m_ActiveList.rend(), &element);
        if(active == m_ActiveList.rend())
        {
            Log::Error("Internal error. Trying to destroy object that is not in m_ActiveList.");
            if(!m_InactiveStack.empty() && m_InactiveStack.back() == &element)
                Log::Error("Internal error. Trying to destroy object that is already released to pool.");
            return;
        }
        m_ActiveList.erase(std::next(active).base());
        if(m_ActionOnRelease)
            m_ActionOnRelease(element);
        m_InactiveStack.push_back(&element);
    }
    void ReleaseAll() // the oldest first
    {
        while(!m_ActiveList.empty())
            Release(*m_ActiveList.front());
    }

private:
    CreateDelegate createAction;
    std::list<T *> m_ActiveList;
    std::vector<T *> m_InactiveStack;
    Action m_ActionOnGet, m_ActionOnRelease;
};
