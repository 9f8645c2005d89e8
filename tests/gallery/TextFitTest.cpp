/*
 * Puts the texts of the gallery into ten languages and reports those that shrink too far, split a
 * word, leave their box or run into another text. The fixture reads the translations once and
 * finds them by key or by English pattern. Speak picks the language and has to come before texts
 * are opened or set, as Say reads it at each call. Check measures a text as it is laid out and
 * adds a sentence to findings, which TearDown reports together when a test ends. Further tests
 * look for missing letters and missing keys.
 */
#include "data/tables/ConfigTables.h"
#include "engine/base/Text.h"
#include "engine/gui/TextInside.h"
#include "tests/gallery/Gallery.h"
#include "tests/support/Fonts.h"
#include "tests/support/Sheet.h"
#include <map>
#include <regex>
#include <set>

using namespace gui;

namespace
{
constexpr float readable = 24;    // units: about nine points on a phone
constexpr float leastPart = 0.5f; // of the size that it was drawn with

struct Tongue
{
    const char *name, *code;
    std::string LanguageInfo::*column;
};
// English must stay first: what collides in it is the measure for the languages after it.
constexpr Tongue languages[] = {{"English", "EN", &LanguageInfo::English}, {"French", "FR", &LanguageInfo::French},
                                {"German", "DE", &LanguageInfo::German},   {"Japanese", "JA", &LanguageInfo::Japanese},
                                {"Korean", "KO", &LanguageInfo::Korean},   {"Russian", "RU", &LanguageInfo::Russian},
                                {"Italian", "IT", &LanguageInfo::Italian}, {"Chinese", "ZH", &LanguageInfo::TraditionalChinese},
                                {"Spanish", "ES", &LanguageInfo::Spanish}, {"Portuguese", "PT", &LanguageInfo::Portugal}};

// The positions of a text's letters, as they are drawn
struct Measure : Text
{
    static const TextLayout &Layout(Text &text)
    {
        // A member pointer named through the derived Measure lets C++ reach a protected member on
        // a plain Text, which text.inside would not. Place comes before the layout is read, so
        // that the lines belong to the text's present size.
        auto &inside = *(text.*&Measure::inside);
        inside.Place(text.Size());
        return inside.layout;
    }
    static Rect Ink(Text &text)
    {
        // Starts inside out, so that the first line sets all four sides. A line of size 40 with
        // its pen at y = 50 reaches from 20 to 52. Without lines the width stays at -2000000,
        // which Check does not find too large.
        Vec2 first = {1e6f, 1e6f}, last = -first;
        for(const TextLayout::Line &line : Layout(text).Lines())
        {
            first = {std::min(first.x, line.pen.x), std::min(first.y, line.pen.y - 0.75f * line.size)};
            last = {std::max(last.x, line.pen.x + line.width), std::max(last.y, line.pen.y + 0.05f * line.size)};
        }
        return {first.x, first.y, last.x - first.x, last.y - first.y};
    }
};

using Look = std::tuple<std::string, float, float>;
// What has to stay the same for a text to need no second check on another page.
Look LookOf(const Text &text) { return {text.GetText(), text.FontSize(), text.Width()}; }

// "Level 24" and "Level {0}" are both "Level #".
std::string Pattern(const std::string &words, std::vector<std::string> *numbers = nullptr)
{
    std::string pattern;
    for(std::size_t at = 0; at < words.size();)
    {
        // An opening brace without a closing one counts as a plain letter.
        const bool isPlace = words[at] == '{' && words.find('}', at) != std::string::npos;
        // The end lies past the place or the run of digits, and equals at when there is neither.
        // In "Level 24" the letters move at by one each; at 6 the end is 8, so '#' is added and
        // "24" goes to numbers.
        const std::size_t end = isPlace ? words.find('}', at) + 1 : std::min(words.find_first_not_of("0123456789", at), words.size());
        pattern += end > at ? '#' : words[at];
        if(numbers && end > at)
            numbers->push_back(words.substr(at, end - at));
        at = std::max(end, at + 1);
    }
    return pattern;
}

// A row of written_texts.csv: what code writes into a text of a description.
struct Written
{
    std::string Keys;      // one; several with a *; or the column of a table that names them: "CardCcollectInfo.Name"
    std::string Component; // a description or a component in one
    std::string Text;      // the end of its path
    std::string Values;    // for {0}, {1} and so on; translated if they are keys

    static void Columns(auto &&column)
    {
        column("Keys", &Written::Keys);
        column("Component", &Written::Component);
        column("Text", &Written::Text);
        column("Values", &Written::Values);
    }
};

std::string ReadAll(const std::string &file)
{
    std::ostringstream text;
    text << std::ifstream(SOURCE_DIR "/" + file).rdbuf();
    return text.str();
}

class TextFit : public Gallery
{
protected:
    TextFit()
    {
        for(const LanguageInfo &row : texts)
        {
            // Both maps point into texts, which is const and so does not move its rows. Of rows
            // with equal keys the last one wins; of equal patterns insert keeps the first.
            byKey[row.Key] = &row;
            // "12,500" becomes "#,#" and is left out, or other drawn numbers with a comma would be
            // taken for samples of that row.
            if(const std::string pattern = Pattern(row.English); pattern.find_first_not_of("#,") != pattern.npos) // not a mere number
                byPattern.insert({pattern, &row});
        }
        Text::SetTranslator([this](const std::string &key) { return Say(key); });
    }

    void Speak(const Tongue &tongue)
    {
        language = tongue.column;
        Font::SetLanguage(tongue.code);
    }

    std::string Say(const std::string &key) const { return byKey.contains(key) ? byKey.at(key)->*language : key; }

    std::vector<std::string> KeysOf(const std::string &name) const
    {
        std::vector<std::string> keys;
        const std::size_t dot = name.find('.'), star = name.find('*');
        // A table file of that name comes first, then a star, then the name as a single key. With
        // a table file, ConfigTables must list the table and the part after the dot must be one of
        // its columns, as the results of both searches are used at once.
        if(const std::string file = "content/tables/" + name.substr(0, dot) + ".csv"; std::ifstream(SOURCE_DIR "/" + file))
        {
            const ConfigTables tables("");
            const RecordInfo &record = *std::ranges::find(tables.all, name.substr(0, dot), &ConfigTables::Info::name)->record;
            const ColumnInfo &column = *std::ranges::find(record.columns, name.substr(dot + 1), &ColumnInfo::name);
            std::vector<std::string> mistakes;
            for(const auto &row : Csv::Read(file, ReadAll(file), record, mistakes))
                keys.push_back(column.In<std::string>(row.get()));
        }
        else if(star != name.npos)
            for(const auto &[key, row] : byKey)
                if(key.starts_with(name.substr(0, star)) && key.ends_with(name.substr(star + 1)))
                    keys.push_back(key);
        if(keys.empty())
            keys.push_back(name);
        // Unknown keys go last, so that a name which led nowhere leaves the list empty and the
        // caller can report it.
        std::erase_if(keys, [this](const std::string &key) { return !byKey.contains(key); });
        return keys;
    }

    std::string Filled(const std::string &key, const std::vector<std::string> &values) const
    {
        std::string words = Say(key);
        // Each value fills its numbered place and then the first "%s" still there. With the values
        // a and b, "%s / %s" becomes "a / %s" and then "a / b".
        for(std::size_t i = 0; i < values.size(); ++i)
            for(const std::string &place : {"{" + ToText(i) + "}", std::string("%s")})
                if(const std::size_t at = words.find(place); at != words.npos)
                    words.replace(at, place.size(), Say(values[i]));
        return words;
    }

    // "2d 15h" in the current language, or nothing if this is no duration
    std::string Duration(const std::string &sample) const
    {
        // The unit min stands before m because the search takes the first alternative that fits:
        // "5min" would else be read as 5m, with "in" left over.
        static const std::regex variable("\\{count=(\\d+)\\}"), duration("(\\d+(d|h|min|m|s) ?)+"), part("(\\d+)(d|h|min|m|s)");
        // "{count=2}d 15h" first becomes "2d 15h". Then "{0}d" is looked up and filled with 2, the
        // blank is kept from the prefix of the next match, and "{0}h" is filled with 15.
        std::string words, rest = std::regex_replace(sample, variable, "$1");
        if(std::regex_match(rest, duration))
            for(std::smatch one; std::regex_search(rest, one, part); rest = one.suffix())
                words += one.prefix().str() + Filled("{0}" + one[2].str(), {one[1].str()});
        return words;
    }

    // Replaces the sample by the translation of the text that code writes there, if written_texts.csv has it.
    void TranslateSample(Text &text)
    {
        if(const std::string words = Duration(text.GetText()); !words.empty())
            return text.SetText(words);
        // "Level 24" finds the row "Level {0}", gets its words in the current language and then 24
        // as variable 0. Numbers are counted in the order of the sample. Texts with a textKey stay
        // as they are.
        std::vector<std::string> numbers;
        const auto row = byPattern.find(Pattern(text.GetText(), &numbers));
        if(!text.textKey.empty() || row == byPattern.end())
            return;
        text.SetText(row->second->*language);
        for(std::size_t i = 0; i < numbers.size(); ++i)
            text.SetVar(ToText(i), numbers[i]);
    }

    // A line that ends inside a word, or between a number and what it counts
    static bool SplitsWord(const TextLayout &layout)
    {
        const auto isDigit = [](char32_t c) { return c >= '0' && c <= '9'; };
        const auto belongs = [&](char32_t c) { // letters of the ten languages
            return isDigit(c) || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || (c >= 0xc0 && c < 0x530) ||
                   (c >= 0xac00 && c < 0xd7a4);
        };
        const auto isChinese = [](char32_t c) { return c >= 0x3041 && c < 0xa000; };
        for(const TextLayout::Line &line : layout.Lines())
        {
            // An end at or past the last letter closes the text and cannot split anything.
            if(line.end >= int(layout.Letters().size()))
                continue;
            // Letters are shaped and need not match the characters one to one, so the break is
            // looked up through the letter's character index. A digit before an ideograph is a
            // split; an ideograph before a digit or before another ideograph is not.
            const int next = layout.Letters()[line.end].character;
            const char32_t a = layout.Characters()[next - 1], b = layout.Characters()[next];
            if(belongs(a) && (belongs(b) || (isDigit(a) && isChinese(b))))
                return true;
        }
        return false;
    }

    void Check(Text &text, const std::string &where)
    {
        const TextLayout &layout = Measure::Layout(text);
        const Rect ink = Measure::Ink(text);
        const float size = text.FontSize() * layout.Shrunk();
        const auto which = [&] { return Format("{0} {1}: \"{2}\"", where, PathOf(text), text.GetText()); };
        // Drawn small is allowed, shrunk small is not: size 20 passes at factor 1, but 40 shrunk
        // by 0.55 to 22 is reported, and so is 60 at 0.45, though 27 is above 24. Of several
        // faults only the first in this chain is told.
        if(layout.Shrunk() < leastPart || (size < readable && layout.Shrunk() < 1))
            findings.insert(Format("{0} shrinks from {1} to {2}", which(), int(text.FontSize()), int(size)));
        else if(SplitsWord(layout))
            findings.insert(which() + " splits a word");
        else if(ink.width > text.Width() + 1 || ink.height > text.Height() + 0.15f * size)
            findings.insert(Format("{0} needs {1} x {2} in a box of {3} x {4}", which(), int(ink.width), int(ink.height), int(text.Width()),
                                   int(text.Height())));
    }

    // Pairs of texts that run into each other
    static std::set<std::string> Collisions(const std::vector<Text *> &all)
    {
        std::vector<std::pair<Text *, Rect>> seen;
        for(Text *text : all)
            if(IsSeen(*text) && !text->GetText().empty())
                seen.push_back({text, OnStage(*text, Measure::Ink(*text))});
        std::set<std::string> pairs;
        // Ink that meets is a fault only where the boxes themselves stay apart; texts whose boxes
        // already overlap at the margin of 40 are passed over. As b stays below a, each pair is
        // compared once.
        for(std::size_t a = 0; a < seen.size(); ++a)
            for(std::size_t b = 0; b < a; ++b)
                if(Overlap(seen[a].second, seen[b].second, 4) && !Overlap(OnStage(*seen[a].first), OnStage(*seen[b].first), 40))
                    pairs.insert(PathOf(*seen[a].first) + " runs into " + PathOf(*seen[b].first));
        return pairs;
    }

    void TearDown() override
    {
        std::string all;
        for(const std::string &finding : findings)
            all += finding + "\n";
        EXPECT_TRUE(findings.empty()) << all << "Widen the box (data-w), or find shorter words in content/texts.";
    }

    const std::vector<LanguageInfo> texts = ReadTexts();
    std::map<std::string, const LanguageInfo *> byKey, byPattern;
    std::string LanguageInfo::*language = &LanguageInfo::English;
    std::set<std::string> findings;
};
}

TEST_F(TextFit, EveryTextOfEveryPageIsReadableInItsBoxInEveryLanguage)
{
    for(const Exhibit &exhibit : exhibits)
    {
        if(exhibit.url.starts_with("GuiEditor")) // the level editor speaks English only
            continue;
        std::set<std::string> drawnSo; // texts that lie on each other in English are meant to
        for(const Tongue &tongue : languages)
        {
            Speak(tongue);
            Component &component = Open(exhibit, {});
            const std::string where = exhibit.data.name + " in " + tongue.name + ",";
            std::map<Text *, Look> checked; // a page changes few of them
            OnEveryPage(component, [&](const std::string &) {
                const std::vector<Text *> all = All<Text>(component);
                for(Text *text : all)
                    if(checked[text] != LookOf(*text))
                    {
                        if(text->GetText().find("d ") != std::string::npos && !Duration(text->GetText()).empty())
                        {
                            const std::string sample = text->GetText();
                            text->SetText(Duration("23h 59m")); // longer than with days
                            Check(*text, where);
                            // The sample is put back because TranslateSample has to see what was
                            // drawn.
                            text->SetText(sample);
                        }
                        TranslateSample(*text);
                        Check(*text, where);
                        // Stored after translating, so that a page which leaves the text alone
                        // finds it unchanged, while one that writes a new sample gets it
                        // translated and checked again.
                        checked[text] = LookOf(*text);
                    }
                for(const std::string &pair : Collisions(all))
                    if(language == &LanguageInfo::English)
                        drawnSo.insert(pair);
                    else if(!drawnSo.contains(pair))
                        findings.insert(where + " " + pair);
            });
        }
    }
}

TEST_F(TextFit, WhatCodeWritesIsReadableInItsPlace)
{
    std::vector<std::string> mistakes;
    for(const Written &row : Csv::Read<Written>("written_texts.csv", ReadAll("tests/gallery/written_texts.csv"), mistakes))
    {
        const std::vector<std::string> keys = KeysOf(row.Keys);
        // Opened once for all languages: each SetText below replaces the words of the language
        // before.
        std::vector<Text *> places = All<Text>(Open(Named(row.Component), {}));
        // The added dots make only whole names match: "n1" fits "list.n1", but not "list.xn1".
        std::erase_if(places, [&](Text *text) { return !("." + PathOf(*text)).ends_with("." + row.Text); });
        EXPECT_FALSE(keys.empty()) << row.Keys << " is not in content/texts";
        EXPECT_FALSE(places.empty()) << row.Component << " has no text " << row.Text;
        for(const Tongue &tongue : languages)
        {
            Speak(tongue);
            for(const std::string &key : keys)
                for(Text *text : places)
                {
                    text->SetText(Filled(key, Split(row.Values, '|')));
                    Check(*text, row.Component + " in " + tongue.name + ",");
                }
        }
    }
    // What is streamed after the check is evaluated only when it fails, and then there is a first
    // mistake to show.
    EXPECT_TRUE(mistakes.empty()) << mistakes.front();
}

// SHOW=ReviewUIWin draws a window in all languages, for native readers.
TEST_F(TextFit, DrawsWhatIsAskedForInEveryLanguage)
{
    if(!std::getenv("SHOW"))
        GTEST_SKIP();
    std::filesystem::create_directories("pictures/languages");
    for(const Exhibit &exhibit : exhibits)
    {
        std::vector<Picture> pictures;
        for(const Tongue &tongue : languages)
        {
            Speak(tongue);
            Component &component = Open(exhibit, {});
            FillPictures(component);
            for(Text *text : All<Text>(component))
                TranslateSample(*text);
            Settle();
            pictures.push_back(Draw(0.5f));
        }
        SavePicture(Sheet(pictures), "languages/" + exhibit.data.name);
    }
}

TEST_F(TextFit, AllThatTheTeddySaysFitsHisBubble)
{
    for(const Exhibit &exhibit : exhibits)
    {
        if(exhibit.data.name != "GuideTipCom")
            continue;
        // One bubble serves all rows: Check lays the text out anew after each SetText.
        Text &words = *Open(exhibit, {}).Find<Text>("n1");
        for(const Tongue &tongue : languages)
        {
            Speak(tongue);
            for(const LanguageInfo &row : texts)
                if(row.Key.find("指引") != std::string::npos)
                {
                    words.SetText(row.*language);
                    Check(words, row.Key + " in " + tongue.name + ",");
                }
        }
    }
}

TEST_F(TextFit, TheFontsHaveEveryLetterOfEveryLanguage)
{
    // Without rows the loops below would find nothing to report and pass.
    ASSERT_GT(texts.size(), 100u);
    for(const Tongue &tongue : languages)
    {
        Speak(tongue);
        for(const LanguageInfo &row : texts)
        {
            const std::u32string characters = ToCharacters(row.*language);
            std::vector<Font::Letter> letters;
            TestFont().Shape(characters, letters);
            // Shape 0 counts as missing only if the letter takes up room. The index in
            // letter.character leads back to the code point for the message.
            for(const Font::Letter &letter : letters)
                if(letter.shape == 0 && letter.advance > 0)
                    findings.insert(
                        Format("{0} in {1}: no font has character {2}", row.Key, tongue.name, int(characters[letter.character])));
            if(characters.empty())
                findings.insert(Format("{0} has no words in {1}", row.Key, tongue.name));
        }
    }
}

// A text that code replaces has digits in its drawing, or data-key="".
TEST_F(TextFit, EveryTextCanBeTranslated)
{
    for(const auto &[url, component] : exhibits)
    {
        // Empty keys pass, so checkAll can hand over "" for values that are no keys.
        const auto check = [&, &where = url](const std::string &key) {
            EXPECT_TRUE(key.empty() || byKey.contains(key)) << where << ": \"" << key << "\" is not in content/texts";
        };
        const auto checkAll = [&, &where = url](const std::vector<gui::Value> &values) {
            for(const gui::Value &value : values)
            {
                check(value.property == Property::Key ? value.text : "");
                // A drawn text that equals a key is reported if it holds a digit but does not
                // begin with one: were both keys, "Lv2" would be reported and "2x" would not.
                EXPECT_FALSE(value.property == Property::Text && byKey.contains(value.text) && std::ranges::any_of(value.text, ::isdigit) &&
                             !std::isdigit(value.text[0]))
                    << where << ": \"" << value.text << "\" stays English. Digits make it a sample; add data-key";
            }
        };
        for(const PageRule &rule : component.rules)
            checkAll({rule.value});
        for(const ElementData &element : component.elements)
        {
            check(element.key);
            checkAll(element.overrides);
            for(const ListData &list : element.lists)
                for(const RowData &row : list.rows)
                    checkAll(row.overrides);
        }
    }
}
