#pragma once
#include "engine/base/Geometry.h"
#include <cstdint>
#include <string>
#include <tuple>
#include <vector>

// The stored form of a UI package: written by the packer, read by the toolkit. A field that is added here is written and read
// automatically. Positions and sizes are in design units; y points down.
//
// Fields() are templates so that only their callers compile them, not every file that includes this header.
namespace gui
{
enum class Kind : std::uint8_t
{
    Component,
    Button,
    Label,
    ProgressBar,
    Image,
    Loader,
    Text,
    RichText,
    TextInput,
    Graph,
    List,
    MovieClip
};

enum class Ease : std::uint8_t
{
    Linear,
    QuadIn,
    QuadOut,
    QuadInOut,
    CubicIn,
    CubicOut,
    CubicInOut,
    QuartIn,
    QuartOut,
    QuartInOut,
    SineIn,
    SineOut,
    SineInOut,
    BackIn,
    BackOut,
    BackInOut,
    ElasticOut,
    BounceOut,
    Hold
};

// The properties that pages, transitions and tweens can change. The comments name the members of Value that each one uses.
enum class Property : std::uint8_t
{
    Position,
    X,
    Y,
    Size,
    Width,
    Height, // x y
    Offset, // x y; displacement by an animation, which does not change the position
    Shift,  // x y; the position relative to that in the description, for pages and instances
    Scale,
    ScaleX,
    ScaleY,
    Rotation,
    Alpha, // x y; degrees clockwise; 0 to 1
    Color,
    Outline, // r g b a; tint of a picture, colour of a text or graph
    Visible,
    Touchable,
    Grey, // 0 or 1
    Picture,
    Text,
    Key,
    FontSize, // text; text as it stands; text in the player's language, found by this key; x
    Value,
    Frame,
    Page // of a progress bar; of a movie clip; of a child's controller: text = its name, x = page
};

struct Value
{
    Property property = Property::Position;
    float x = 0, y = 0, z = 0, w = 0;
    std::string text{};
    template <class = void> auto Fields() { return std::tie(property, x, y, z, w, text); }
};

// ---- what an element shows ----

struct PictureData // a picture of the package, cut out of one of its atlas pages
{
    std::string name; // "coin", "ui/help"; a component's own drawing has the component's name before a "#"
    std::int32_t page = 0;
    Rect place;  // pixels on the page, without the clear border
    Vec2 size;   // natural size in units, with the clear border
    Vec2 offset; // of the cut-out part within it
    Vec2 part;   // size of the cut-out part in units
    // Size of the corners that are not stretched, in units; all 0: stretched as a whole. Pictures with corners keep their clear border.
    float left = 0, top = 0, right = 0, bottom = 0;
    float repeat = 0; // width of the pattern that a wider frame shows more often; 0: it is stretched
    template <class = void> auto Fields() { return std::tie(name, page, place, size, offset, part, left, top, right, bottom, repeat); }
};

// A line's letters stand 0.35 of the size below its middle; lines are 1.12 of the size apart.
struct TextData
{
    std::string text{};
    std::string font{}; // empty: the default font
    float size = 40;
    Color color{}, outline{};
    float outlineWidth = 0;            // in parts of the size, half of it outside the letters; 0: none
    std::int8_t align = 0, valign = 0; // -1 left or top, 0 middle, 1 right or bottom
    bool wrap = false, shrink = true;  // breaks into lines; grows smaller until it fits its box
    float lineGap = 0, letterGap = 0;
    std::string prompt{};   // of an input
    std::int32_t limit = 0; // characters; 0: any number
    template <class = void> auto Fields()
    {
        return std::tie(text, font, size, color, outline, outlineWidth, align, valign, wrap, shrink, lineGap, letterGap, prompt, limit);
    }
};

enum class Shape : std::int8_t
{
    None,
    Rectangle,
    Ellipse
};

struct GraphData
{
    Shape shape = Shape::None;
    Color fill{}, line{};
    float lineWidth = 0, corner = 0;
    template <class = void> auto Fields() { return std::tie(shape, fill, line, lineWidth, corner); }
};

struct RowData // a row that stands in the drawing of a list
{
    std::string item;             // its component
    std::vector<Value> overrides; // like those of an element
    template <class = void> auto Fields() { return std::tie(item, overrides); }
};

enum class Layout : std::int8_t
{
    Column,
    Row,
    Grid,     // fills rows first
    GridDown, // fills columns first
    Pages     // side by side
};

struct ListData
{
    std::string item{}; // the component of its rows, "Package/Name" or "Name"
    Layout layout = Layout::Column;
    std::int8_t scroll = 0; // 0 not at all, 1 up and down, 2 sideways, 3 both
    std::int8_t align = -1; // of rows that do not fill it
    bool virtualRows = false, clip = true, snap = false;
    std::int32_t columns = 0; // of a grid; 0: as many as fit
    Vec2 gap{};
    float left = 0, top = 0, right = 0, bottom = 0; // margins inside
    std::string pageController{};                   // follows the page shown, and the list follows it
    std::vector<RowData> rows{}; // samples for pictures of the component alone, unless "fixed": then the list holds them from the start
    bool fixed = false;
    template <class = void> auto Fields()
    {
        return std::tie(item, layout, scroll, align, virtualRows, clip, snap, columns, gap, left, top, right, bottom, pageController, rows,
                        fixed);
    }
};

struct ClipData
{
    std::vector<std::string> frames; // pictures
    float rate = 12;                 // frames a second
    template <class = void> auto Fields() { return std::tie(frames, rate); }
};

// How a loader fits a picture into its frame.
enum class Fill : std::int8_t
{
    None,
    Fit,
    FitWidth,
    FitHeight,
    Cover,
    Stretch,
    Panorama // as high as the frame; beside it, the edges of the picture go on, mirrored again and again
};

// ---- elements ----

// How an element follows its parent when that has another size than in the description.
enum class Tie : std::int8_t
{
    Start, // keeps its distance from the left or upper edge
    End,   // from the right or lower edge
    Middle,
    Stretch,   // keeps its distance from both edges
    Scale,     // keeps its place in parts of the parent's size
    ScaleWhole // and its size, too
};

struct TieData
{
    Tie horizontal = Tie::Start, vertical = Tie::Start;
    template <class = void> auto Fields() { return std::tie(horizontal, vertical); }
};

struct ElementData
{
    Kind kind = Kind::Component;
    std::string name{};       // empty: decoration
    std::int32_t parent = -1; // the element of the same component that it lies in; -1: the component itself
    std::string key{};        // translation key of its text or title; empty: not translated
    std::string source{};     // component or picture it shows, "Package/Name"; a holder (a group that moves as one) has none
    Vec2 position{}, size{};  // the position is that of its upper left corner
    Vec2 scale = {1, 1}, pivot = {0.5f, 0.5f}; // pivot in parts of the size
    float rotation = 0, alpha = 1;
    Color color{};
    float corner = 1; // scale of the corners of a stretched picture; 0: its height relative to the picture's, at most 1
    Fill fill = Fill::Fit;
    bool flip = false, visible = true, touchable = true, grey = false, additive = false;
    std::string toggle{}; // of a check or radio button: "Controller=page" of this component, to which its state is bound
    TieData tie{};
    std::vector<Value> overrides{}; // differences from the source, in pairs: text = the child's name, or "" for itself; then its value
    std::vector<TextData> texts{};  // one or none; so are the following
    std::vector<GraphData> graphs{};
    std::vector<ListData> lists{};
    std::vector<ClipData> clips{};
    template <class = void> auto Fields()
    {
        return std::tie(kind, name, parent, key, source, position, size, scale, pivot, rotation, alpha, color, corner, fill, flip, visible,
                        touchable, grey, additive, toggle, tie, overrides, texts, graphs, lists, clips);
    }
};

// ---- what changes ----

struct ControllerData
{
    std::string name;
    std::vector<std::string> pages;
    std::int32_t selected = 0;
    template <class = void> auto Fields() { return std::tie(name, pages, selected); }
};

struct PageRule // on these pages the element has this value, on all others its own
{
    std::int32_t controller = 0;
    std::vector<std::int32_t> pages;
    std::int32_t element = 0; // -1: the component itself
    Value value;              // Visible with x = 1: hidden on all other pages
    float time = 0;           // gets there in so many seconds
    Ease ease = Ease::QuadOut;
    template <class = void> auto Fields() { return std::tie(controller, pages, element, value, time, ease); }
};

struct TweenData
{
    std::int32_t element = -1; // -1: the component itself
    float start = 0, time = 0; // seconds; time 0: set at once
    Value from{}, to{};
    bool fromNow = false; // starts with the current value instead of "from"
    Ease ease = Ease::QuadOut;
    std::string label{};     // code changes its values by this name
    std::int32_t repeat = 0; // times more; -1: for ever
    bool yoyo = false;
    std::vector<Vec2> path{}; // points between, for a position
    template <class = void> auto Fields() { return std::tie(element, start, time, from, to, fromNow, ease, label, repeat, yoyo, path); }
};

struct CueData // something that happens at a moment of a transition
{
    enum class Do : std::uint8_t
    {
        Label,
        Transition,
        Sound,
        Effect
    };
    float at = 0;
    Do what = Do::Label;
    std::int32_t element = -1; // the element whose transition is played, or where the effect appears
    std::string name;          // of the label (code hooks on it), transition, sound, effect
    template <class = void> auto Fields() { return std::tie(at, what, element, name); }
};

struct TransitionData
{
    std::string name;
    std::vector<TweenData> tweens{};
    std::vector<CueData> cues{};
    float length = 0;       // seconds of one turn
    std::int32_t times = 1; // when it starts by itself; -1: for ever
    bool automatic = false; // starts when the component is shown
    template <class = void> auto Fields() { return std::tie(name, tweens, cues, length, times, automatic); }
};

struct ComponentData
{
    std::string name;
    Kind kind = Kind::Component; // Component, Button, Label or ProgressBar
    Vec2 size, pivot = {0.5f, 0.5f};
    std::vector<ControllerData> controllers{};
    std::vector<ElementData> elements{}; // in drawing order; a parent stands before what lies in it
    std::vector<PageRule> rules{};
    std::vector<TransitionData> transitions{};
    std::int32_t mask = -1;                                 // element whose shape the others show through
    bool maskReversed = false, clip = false, opaque = true; // opaque: its whole rectangle takes touches
    std::string sound{};                                    // of a button's click; "-": silent; empty: the usual one
    std::string toggle{};                                   // of a button: empty, "check" or "radio"
    float minimum = 0, maximum = 100, value = 0;            // of a progress bar
    bool vertical = false;                                  // of a progress bar
    template <class = void> auto Fields()
    {
        return std::tie(name, kind, size, pivot, controllers, elements, rules, transitions, mask, maskReversed, clip, opaque, sound, toggle,
                        minimum, maximum, value, vertical);
    }
};

struct PackageData // the file "package" of its bundle
{
    std::string name;
    std::vector<ComponentData> components{};
    std::vector<PictureData> pictures{};
    std::int32_t pages = 0; // atlas pages: files "page0", "page1", ... of the same bundle
    template <class = void> auto Fields() { return std::tie(name, components, pictures, pages); }
};

std::vector<unsigned char> Write(PackageData &package);
bool Read(const std::vector<unsigned char> &bytes, PackageData &package); // false: damaged, or written by another version
}
