// Texts and lists without any content: this file goes as soon as Text.cpp and List.cpp are there.
#include "engine/gui/List.h"
#include "engine/gui/Text.h"

namespace gui
{
// Empty, yet it has to stand before the constructors and the destructor of Text: code that creates
// or deletes an object needs its complete type.
struct Text::Inside
{
};
Text::Text(const ElementData &data) : Object(&data) {}
Text::~Text() = default;
bool Text::Apply(const Value &value) { return Object::Apply(value); }
bool Text::Get(Value &value) const { return Object::Get(value); }
// Draws nothing, so a text keeps its place and size but stays invisible.
void Text::Draw(Canvas &) {}
void Text::Resized(Vec2) {}
TextInput::TextInput(const ElementData &data) : Text(data) {}
void TextInput::Draw(Canvas &) {}
// Typed letters are dropped. The input keeps no state that they could change.
void TextInput::Type(const std::string &) {}
void TextInput::Compose(const std::string &, int) {}
void TextInput::Key(int, bool, bool) {}

struct ScrollPane::Pane
{
};
struct List::Rows
{
};
// The Component base gets no data here, so Settle has to be called with it.
ScrollPane::ScrollPane(const ElementData &data) { Settle(data); }
ScrollPane::~ScrollPane() = default;
void ScrollPane::Resized(Vec2 before) { Component::Resized(before); }
List::List(const ElementData &data) : ScrollPane(data) {}
List::~List() = default;
void List::Resized(Vec2 before) { ScrollPane::Resized(before); }
}
