#pragma once
#include "engine/gui/Object.h"
#include <functional>
#include <string>
#include <string_view>

namespace gui
{
// Words in a box: one line or several, outlined, shrunk until they fit. Rich texts know [b], [color=#ffcc00], [img=coin] and so on.
class Text : public Object
{
public:
    explicit Text(const ElementData &data);
    Text();
    ~Text() override;

    void SetText(std::string_view text);   // "{count=1}" in it is a place with a start value
    void SetWords(std::string_view words); // a player's own: nothing in them is a place or markup
    const std::string &GetText() const;
    void SetVar(std::string_view name, std::string_view value); // shown with the next frame
    void SetVar(std::string_view name, long long value);

    void SetFontSize(float size);
    float FontSize() const;
    void SetColor(Color color);
    void SetOutline(Color color, float width = -1); // parts of the size; -1: as it is
    void SetFont(std::string_view name);
    Vec2 TextSize() const;                // measured at once, before shrinking
    void SetVisibleCharacters(int count); // for texts that are typed out; -1: all

    // What stands for a key in the player's language. Descriptions give their texts by keys; without a translator a key is its own text.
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

// A line, or several, that the player writes: the words are his own, so nothing in them is a place or markup.
class TextInput : public Text
{
public:
    explicit TextInput(const ElementData &data);
    ~TextInput() override;
    void SetPrompt(std::string_view text);
    void SetLimit(int characters); // 0: any number
    void SelectAll();
    Event<> Changed;   // by the player; may write the text back
    Event<> Submitted; // Enter

    struct Clipboard // of the system
    {
        std::function<std::string()> get;
        std::function<void(const std::string &)> set;
    };
    static void SetClipboard(Clipboard clipboard);
    static void CopyText(const std::string &text); // to it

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
