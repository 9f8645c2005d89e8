#pragma once
#include "engine/gui/Object.h"
#include <functional>
#include <string>
#include <string_view>

namespace gui
{
// A text in a box: one or several lines, outlined, shrunk until it fits. Rich texts may contain [b], [color=#ffcc00], [img=coin] and
// others.
class Text : public Object
{
public:
    explicit Text(const ElementData &data);
    Text();
    ~Text() override;

    void SetText(std::string_view text);   // "{count=1}" in it is a variable and its default
    void SetWords(std::string_view words); // text written by a player: variables and markup are not interpreted
    const std::string &GetText() const;
    void SetVar(std::string_view name, std::string_view value); // shown with the next frame
    void SetVar(std::string_view name, long long value);

    void SetFontSize(float size);
    float FontSize() const;
    void SetColor(Color color);
    void SetOutline(Color color, float width = -1); // the width is relative to the font size; -1: unchanged
    Vec2 TextSize() const;                          // measured at once, before shrinking
    void SetVisibleCharacters(int count);           // for texts that are typed out; -1: all

    // Translates text keys into the player's language. Without a translator, keys are shown as they are.
    static void SetTranslator(std::function<std::string(const std::string &key)> translate);

    bool Apply(const Value &value) override;
    bool Get(Value &value) const override;

protected:
    void Draw(Canvas &canvas) override;
    void Resized(Vec2 before) override;
    struct Inside;
    std::unique_ptr<Inside> inside;
};

class RichText : public Text
{
public:
    using Text::Text;
    RichText();
    Event<const std::string &> LinkClicked; // [url=name]

protected:
    bool Hit(Vec2 local) const override;
    void Tapped(Touch &touch) override;
};

// An input field of one or several lines. Variables and markup in the player's text are not interpreted.
class TextInput : public Text
{
public:
    explicit TextInput(const ElementData &data);
    ~TextInput() override;
    void SetPrompt(std::string_view text);
    void SelectAll();
    Event<> Changed;   // fired on the player's input; the handler may correct the text
    Event<> Submitted; // Enter

    struct Clipboard // the system's
    {
        std::function<std::string()> get;
        std::function<void(const std::string &)> set;
    };
    static void SetClipboard(Clipboard clipboard);
    static void CopyText(const std::string &text); // to the system's clipboard

protected:
    void Draw(Canvas &canvas) override;
    bool Hit(Vec2 local) const override;
    void Touched(Touch::Phase phase, Touch &touch) override;
    bool WantsText() const override { return true; }
    void Type(const std::string &text) override;
    void Compose(const std::string &text, int cursor) override;
    void Key(int key, bool shift, bool control) override;

private:
    void Insert(std::u32string characters);
    int Beside(int character, int way) const;
    int Prepare();
    struct Editing;
    std::unique_ptr<Editing> editing;
};
}
