#pragma once
#include "engine/gui/Component.h"
#include "engine/gui/Package.h"
#include "engine/gui/Ticker.h"
#include <memory>
#include <string>
#include <string_view>

class Texture;

namespace gui
{
// How a picture of a package is drawn into a frame. Stretched ones keep their corners.
struct PictureLook
{
    float corner = 1; // scale of the corners; 0: as the frame's height is to the picture's own, at most 1
    bool flip = false;
    void Draw(Canvas &canvas, const Sprite &sprite, Vec2 size) const;
};

class Image : public Object
{
public:
    explicit Image(const ElementData &data);
    explicit Image(std::string_view url); // in the picture's own size
    void SetPicture(std::string_view url);
    bool Apply(const Value &value) override;
    bool Get(Value &value) const override;

protected:
    void Draw(Canvas &canvas) override;

private:
    std::string url;
    Sprite sprite;
    PictureLook look;
};

// A frame that code fills: with a picture of a package, a component, a texture, or a picture that SetExternal finds by name.
class Loader : public Component
{
public:
    explicit Loader(const ElementData &data);
    Loader();
    void SetUrl(std::string_view url); // "" empties it
    const std::string &PictureUrl() const { return url; }
    void SetTexture(std::shared_ptr<const Texture> texture);
    void SetFill(Fill fill);
    Component *Content() const; // null unless it shows a component
    bool Empty() const;
    bool Apply(const Value &value) override;
    bool Get(Value &value) const override;

    // Loads pictures that are in no package. It answers at once or later, with null if there is none.
    using Answer = std::function<void(std::shared_ptr<const Texture>)>;
    static void SetExternal(std::function<void(const std::string &url, Answer answer)> source);

protected:
    void Draw(Canvas &canvas) override;
    void Resized(Vec2 before) override;
    bool Hit(Vec2 local) const override;

private:
    void Clear();
    void Arrange();
    Vec2 NaturalSize() const;

    std::string url;
    Sprite sprite;
    std::shared_ptr<const Texture> texture;
    Weak<Component> content;
    PictureLook look;
    Fill fill = Fill::Fit;
    unsigned request = 0; // the latest one; answers to earlier requests are ignored
};

// A plain shape, or an empty place that code fills with a guest: an effect, a good, a mask's hole.
class Graph : public Object
{
public:
    explicit Graph(const ElementData &data) : Graph(&data) {}
    Graph() : Graph(nullptr) {}
    void SetShape(const GraphData &value);
    const GraphData &Shape() const { return shape; }

    // What is drawn at this place, in the order of the UI; its space is the graph's, in units.
    class Guest
    {
    public:
        virtual ~Guest() = default;
        virtual void Step(float seconds) = 0;
        virtual void Draw(Canvas &canvas, const Graph &host) = 0; // must flush the canvas before it makes draw calls of its own
        virtual bool Over() const { return false; }               // true: it has ended and is removed
    };
    void SetGuest(std::unique_ptr<Guest> guest); // empty: removes it
    template <class T> T &SetNewGuest(std::unique_ptr<T> fresh)
    {
        T &result = *fresh;
        SetGuest(std::move(fresh));
        return result;
    }
    Guest *GetGuest() const { return guest.get(); }
    bool Apply(const Value &value) override;
    bool Get(Value &value) const override;

protected:
    void Draw(Canvas &canvas) override;
    void Disposing() override;

private:
    explicit Graph(const ElementData *data);
    void Tick(float seconds);

    GraphData shape;
    std::unique_ptr<Guest> guest;
    Ticker ticker;
};

// An animation of several pictures.
class MovieClip : public Object
{
public:
    explicit MovieClip(const ElementData &data);
    void Play(int first = 0, int last = -1, int times = -1, std::function<void()> done = {});
    void Stop();
    bool Playing() const { return ticker.Running(); }
    void SetFrame(int frame);
    int Frame() const { return frame; }
    int FrameCount() const { return int(frames.size()); }
    bool Apply(const Value &value) override;
    bool Get(Value &value) const override;

protected:
    void Draw(Canvas &canvas) override;
    void Disposing() override;

private:
    void Tick(float seconds);

    std::vector<Sprite> frames;
    PictureLook look;
    float rate = 12, time = 0;
    int frame = 0, first = 0, last = 0, times = -1;
    std::function<void()> done;
    Ticker ticker;
};
}
