#pragma once
#include "engine/gui/Object.h"
#include <memory>
#include <string>
#include <string_view>

class Texture;

namespace gui
{
struct Sprite;

// A picture of a package. Stretched ones keep their corners.
class Image : public Object
{
public:
    explicit Image(const ElementData &data);
    explicit Image(std::string_view url);
    ~Image() override;
    void SetPicture(std::string_view url);
    bool Apply(const Value &value) override;

protected:
    Image();
    void Draw(Canvas &canvas) override;
    struct Inside;
    std::unique_ptr<Inside> inside;
};

// A frame that code fills: with a picture of a package, with a component, with a texture, or by name with whatever the game's own
// loading finds for it.
class Loader : public Image
{
public:
    enum class Fill { None, Fit, FitWidth, FitHeight, Cover, Stretch };

    explicit Loader(const ElementData &data);
    ~Loader() override;
    void SetUrl(std::string_view url);                  // "" empties it
    const std::string &Url() const;
    void SetTexture(std::shared_ptr<const Texture> texture);
    void SetFill(Fill fill);
    void SetAutoSize(bool value);                       // takes the size of what it loaded
    Component *Content() const;                         // when it shows a component

    // Finds what no package has. Answers at once or later, with nothing when there is none.
    using Answer = std::function<void(std::shared_ptr<const Texture>)>;
    static void SetExternal(std::function<void(const std::string &url, Answer answer)> source);

private:
    struct Load;
    std::unique_ptr<Load> load;
};

// A plain shape, or an empty place where code puts something: an effect, a good, a mask's hole.
class Graph : public Object
{
public:
    explicit Graph(const ElementData &data);
    Graph();
    void SetShape(const GraphData &shape);

    // What is drawn at this place, in the order of the UI; its space is the graph's, in units.
    class Guest
    {
    public:
        virtual ~Guest() = default;
        virtual void Step(float seconds) = 0;
        virtual void Draw(Canvas &canvas, const Graph &host) = 0;
        virtual bool Over() const { return false; }     // true: it leaves by itself
    };
    Guest &SetGuest(std::unique_ptr<Guest> guest);      // empty: removes it
    Guest *GetGuest() const { return guest.get(); }
    bool Apply(const Value &value) override;

protected:
    void Draw(Canvas &canvas) override;

private:
    GraphData shape;
    std::unique_ptr<Guest> guest;
};

// Pictures that follow each other.
class MovieClip : public Object
{
public:
    explicit MovieClip(const ElementData &data);
    ~MovieClip() override;
    void Play(int first = 0, int last = -1, int times = -1, std::function<void()> done = {});
    void Stop();
    void SetFrame(int frame);
    int Frame() const;
    int FrameCount() const;
    bool Apply(const Value &value) override;

protected:
    void Draw(Canvas &canvas) override;

private:
    struct Inside;
    std::unique_ptr<Inside> inside;
};
}
