/*
 * Runs the UI packer on small content folders and checks what comes out: messages, bundles,
 * generated classes and file times. Each test makes its own Content, which starts with a few
 * pictures and tables that pack without an error. Write and Describe add or replace files, Pack
 * runs the packer, and only after that do Package, Component and Generated have something to read.
 * Errors are compared as text, results as the data that is read back from the bundles.
 */
#include "engine/assets/Bundle.h"
#include "engine/base/Text.h"
#include "engine/gui/Data.h"
#include "packer/Cache.h"
#include "packer/ui/Drawings.h"
#include "packer/ui/Packer.h"
#include "tests/support/TemporaryFolder.h"
#include <algorithm>
#include <fstream>
#include <gtest/gtest.h>
#include <set>
#include <sstream>

namespace fs = std::filesystem;
using gui::Property;

namespace
{
// A content folder with a few pictures, and what the packer makes of it.
class Content
{
public:
    // Both colour tables are equal at first, so drawings keep their tones. A test that rewrites
    // palette.csv alone changes what the tones of drawn_tones.csv turn into.
    Content()
    {
        for(const char *file : {"pictures/palette.csv", "pictures/drawn_tones.csv"})
            Write(file, "colour,top,middle,bottom,edge,line\ngreen,#c6f56a,#6fd536,#3db021,#237a17,#1b6411\n"
                        "red,#ffab98,#fa5b48,#dc3338,#a01c2e,#740f25\n");
        // Gives ui/dot a second name, under which it can be found in the bundle as well.
        Write("pictures/names.csv", "name,picture\n道具,ui/dot\n");
        // One drawing in the tones of green serves as button, button_green and button_red. Its
        // fill is the bottom tone of the green row.
        Write("pictures/kit/button.svg",
              "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 320 176\" data-colour=\"green\" data-slice=\"92 72 92 72\">"
              "<rect width=\"320\" height=\"176\" rx=\"60\" fill=\"#3db021\"/></svg>");
        // The circle is 40 wide in a box of 100, which leaves a clear border to cut off. Its fill
        // is the edge tone of the red row.
        Write("pictures/icons/ui/dot.svg", "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 100 100\"><circle cx=\"50\" cy=\"50\" "
                                           "r=\"20\" fill=\"#a01c2e\"/></svg>");
        // The word own makes GuiLoading carry its pictures itself instead of pointing to those of
        // GuiGameStage.
        Write("ui/packages.csv", "package,bundle,pictures\nGuiGameStage,gamestage,\nGuiLoading,uiloading,own\n");
    }

    void Write(const std::string &file, const std::string &text) const
    {
        // The stream lives only for the next statement, so the file is closed and complete when
        // the function returns.
        fs::create_directories(fs::path(folder / "content/" + file).parent_path());
        std::ofstream(folder / "content/" + file) << text;
    }
    void Describe(const std::string &name, const std::string &inside, const std::string &attributes = "") const
    {
        Write("ui/GuiGameStage/" + name + ".svg",
              "<svg viewBox=\"0 0 1080 1920\" text-anchor=\"middle\" " + attributes + ">\n" + inside + "\n</svg>\n");
    }

    // The packer's error message; empty if there was none.
    std::string Pack() const
    {
        std::ostringstream messages;
        const bool good = PackUI(folder / "content", folder / "bundles", folder / "generated", messages);
        // Success and silence have to go together: a failure without a message, or a message after
        // a success, fails every test that packs.
        EXPECT_EQ(good, messages.str().empty());
        return messages.str();
    }
    gui::PackageData Package(const std::string &bundle = "gamestage") const
    {
        gui::PackageData package;
        // Reads what the last Pack left on disk. If that fails, the test is marked as failed and
        // goes on with whatever is in the package, at worst an empty one.
        const auto loaded = Bundle::Load(folder / "bundles/" + bundle + ".bundle");
        EXPECT_TRUE(loaded && gui::Read(*loaded->Find("package"), package));
        return package;
    }
    gui::ComponentData Component(const std::string &name) const
    {
        // Searches the gamestage bundle only. The loop keeps the temporary package alive, and the
        // component is returned as a copy, so it stays valid afterwards.
        for(const gui::ComponentData &component : Package().components)
            if(component.name == name)
                return component;
        // Marks the failure without leaving the test, as an ASSERT macro cannot be used in a
        // function that returns a value.
        ADD_FAILURE() << "no component " << name;
        return {};
    }
    std::string Generated(const std::string &file) const
    {
        // A file that does not exist gives an empty string.
        std::ifstream in(folder / "generated/ui/" + file);
        return {std::istreambuf_iterator<char>(in), {}};
    }

    const TemporaryFolder folder;
};

// The result points into the component passed in, so that has to be kept in a variable for as long
// as the element is used. After a failed search the first element is returned, to have something
// to refer to.
const gui::ElementData &Element(const gui::ComponentData &component, const std::string &name)
{
    for(const gui::ElementData &element : component.elements)
        if(element.name == name)
            return element;
    ADD_FAILURE() << component.name << " has no " << name;
    return component.elements.at(0);
}
}

TEST(UIPacker, SaysWhereAMistakeIsAndWhatBelongsThere)
{
    struct Case
    {
        const char *inside, *place, *expected;
    } const cases[] = {
        {"<text id=\"A\" x=\"12\" y=\"ten\">Hi</text>", ":2: <text id=\"A\">", "expected numbers"},
        {"\n<kit n=\"buton_green\"/>", ":3: <kit n=\"buton_green\">", "no picture \"buton_green\""},
        {"<kit n=\"button_green\" widht=\"9\"/>", ":2: <kit", "unknown attribute \"widht\""},
        {"<text class=\"geen\">Hi</text>", ":2: <text>", "expected paper, sticker, own, dim or a colour"},
        {"<g id=\"A\" data-is=\"GrenButton\"/>", ":2: <g id=\"A\">", "there is no component \"GrenButton\""},
        {"<g id=\"A\" data-class=\"Row\"><text id=\"t\"/></g>\n<g id=\"B\" data-is=\"Row\"><text id=\"tx\"/></g>", ":3: <text id=\"tx\">",
         "has no child \"tx\"; there is t"},
        {"<path id=\"A\" d=\"M1 2\"/>\n<path id=\"A\" d=\"M1 2\"/>", ":3: <path id=\"A\">", "there is such a name already"},
        {"<controller name=\"Hard\" pages=\"no yes\"/>\n<text id=\"A\" data-page=\"Hard=maybe\">Hi</text>", ":3: <text id=\"A\">",
         "there is no, yes"},
        {"<transition name=\"Open\"><tween on=\"Panel\" alpha=\"0 1\"/></transition>", ":2: <tween on=\"Panel\">",
         "has no child \"Panel\""},
        {"<transition name=\"Open\"><sound name=\"dorbell\"/></transition>", ":2: <sound name=\"dorbell\">", "no sound \"dorbell\""},
        {"<rect width=\"9\" height=\"9\" filter=\"url(#blur)\"/>", ":2", "filters are not drawn"},
        {"<g id=\"A\" data-class=\"Test\"/>", ":2: <g id=\"A\">", "already"},
        {"<g id=\"A\"><text>\n", ":4", "not XML"},
        {"<g id=\"A\" data-is=\"Test\"/>", ":1: <svg>", "lies in itself"},
    };
    for(const auto &[inside, place, expected] : cases)
    {
        // A new folder for each case, so that only the mistake in question can cause a message.
        const Content content;
        content.Describe("Test", inside);
        const std::string message = content.Pack();
        EXPECT_NE(message.find(std::string("content/ui/GuiGameStage/Test.svg") + place), std::string::npos) << inside << "\n" << message;
        EXPECT_NE(message.find(expected), std::string::npos) << inside << "\n" << message;
    }
}

TEST(UIPacker, SaysWhatIsWrongWithAPictureOrAColour)
{
    const std::string header = "colour,top,middle,bottom,edge,line\n",
                      svg = "<svg viewBox=\"0 0 9 9\" xmlns=\"http://www.w3.org/2000/svg\">";
    const struct
    {
        std::string file, text, expected;
    } cases[] = {
        {"pictures/palette.csv", header + "mint,#ffab98,#fa5b48,#dc333,#a01c2e,#740f25\n",
         "palette.csv: row mint: a colour such as #3db021 is expected, not \"#dc333\""},
        {"pictures/palette.csv", header + "mint,#ffab98,#fa5b48\n", "palette.csv:2: row mint: 6 cells are expected, 3 found"},
        {"pictures/palette.csv", "colour;top\nmint;#ffab98\n", "palette.csv: the columns are separated by semicolons"},
        {"pictures/icons/ui/cup.png", "", "content/pictures/icons/ui/cup.png is no SVG file"},
        {"pictures/backgrounds/Home_Pier.svg", svg + "\n<text>Pier</text></svg>", "Home_Pier.svg:2: <text>: only font-family=\"Dosis\""},
    };
    for(const auto &[file, text, expected] : cases)
    {
        const Content content;
        content.Write(file, text);
        // The PNG case also gets a screen that asks for ui/cup.
        if(file.ends_with(".png"))
            content.Describe("Test", "<kit n=\"ui/cup\"/>");
        const std::string message = content.Pack();
        EXPECT_NE(message.find(expected), std::string::npos) << expected << "\n" << message;
    }
}

TEST(UIPacker, NothingInADescriptionWithoutTouchTakesTouches)
{
    // Packs one screen and returns four flags: whether Test itself takes touches, then its parts A
    // and B, then the component Row made from B. If packing fails, the message is returned
    // instead, which the last check uses.
    const auto touches = [](const char *attribute) {
        const Content content;
        content.Describe("Test", "<rect id=\"A\" width=\"9\" height=\"9\"/><g id=\"B\" data-class=\"Row\" data-touch=\"none\"/>",
                         attribute);
        const std::string message = content.Pack();
        if(!message.empty())
            return message;
        const gui::ComponentData test = content.Component("Test");
        return Format("{0} {1} {2} {3}", test.opaque, Element(test, "A").touchable, Element(test, "B").touchable,
                      content.Component("Row").opaque);
    };
    // B refuses touches in each of the three, since it says so itself, but Row stays opaque: the
    // attribute belongs to this use of Row and not to the component.
    EXPECT_EQ(touches(""), "true true false true");
    // With through only the ground of the screen lets touches pass and A still takes them; with
    // none A loses them too.
    EXPECT_EQ(touches("data-touch=\"through\""), "false true false true");
    EXPECT_EQ(touches("data-touch=\"none\""), "false false false true");
    EXPECT_NE(touches("data-touch=\"non\"").find("data-touch=\"non\": expected none, through"), std::string::npos);
}

TEST(UIPacker, AnEditedRowOfThePaletteRecoloursAllDrawingsAndNoOtherColour)
{
    const Content content;
    // Green becomes what red was, and red becomes something new.
    content.Write("pictures/palette.csv", "colour,top,middle,bottom,edge,line\ngreen,#ffab98,#fa5b48,#dc3338,#a01c2e,#740f25\n"
                                          "red,#000001,#000002,#000003,#000004,#000005\n");
    // The drawings are loaded directly, without packing, so the recoloured SVG text can be
    // searched.
    Drawings drawings(content.folder / "content/pictures");
    // The button's #3db021 is the bottom tone of green and becomes #dc3338. That was the bottom
    // tone of red, so replacing row after row would turn it on into #000003; each tone may be
    // exchanged only once. The dot's #a01c2e is the edge tone of red and becomes #000004.
    const std::pair<const char *, const char *> cases[] = {
        {"button", "#dc3338"}, {"button_green", "#dc3338"}, {"button_red", "#000003"}, {"ui/dot", "#000004"}};
    for(const auto &[name, tone] : cases)
        EXPECT_NE(drawings.Find(name)->svg.find(tone), std::string::npos) << name << ": " << drawings.Find(name)->svg;
}

TEST(UIPacker, AnIconGoesIntoThePackageThatShowsIt)
{
    const Content content;
    // Replaces the first table: GuiLoading is gone, GuiRace is new, and ui/listed is asked for by
    // GuiGameStage although no screen there shows it.
    content.Write("ui/packages.csv", "package,bundle,pictures\nGuiGameStage,gamestage,ui/listed\nGuiRace,uirace,\n");
    std::string shown = "<kit n=\"button_green\"/><kit n=\"ui/dot\"/>"; // names.csv names the dot
    for(const std::string name : {"duck", "listed"})
    {
        content.Write("pictures/icons/ui/" + name + ".svg",
                      "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 9 9\"><circle r=\"9\"/></svg>");
        shown += "<kit n=\"ui/" + name + "\"/>";
    }
    // The only screen that shows these pictures belongs to GuiRace, so whatever is found in
    // gamestage got there for another reason.
    content.Write("ui/GuiRace/Race.svg", "<svg viewBox=\"0 0 1080 1920\">" + shown + "</svg>");
    ASSERT_EQ(content.Pack(), "");
    const auto has = [&](const std::string &bundle, const std::string &name) {
        const auto pictures = content.Package(bundle).pictures;
        return std::any_of(pictures.begin(), pictures.end(), [&](const auto &picture) { return picture.name == name; });
    };
    // The flag shared stands for the gamestage bundle, own for uirace. The button stays shared
    // although only the race shows it, and the duck moves to the race alone. The dot has an entry
    // in names.csv and the listed icon one in packages.csv, so these two are in both.
    struct Case
    {
        const char *picture;
        bool shared, own;
    } cases[] = {{"button_green", true, false}, {"ui/duck", false, true}, {"ui/dot", true, true}, {"ui/listed", true, true}};
    for(const auto &[picture, shared, own] : cases)
    {
        EXPECT_EQ(has("gamestage", picture), shared) << picture;
        EXPECT_EQ(has("uirace", picture), own) << picture;
    }
}

TEST(UIPacker, NamesEveryBrokenFileAtOnce)
{
    const Content content;
    content.Describe("A", "<kit n=\"missing\"/>");
    content.Describe("B", "<g id=\"Inner\" data-is=\"A\"/>");
    content.Describe("C", "<text x=\"1 2\">Hi</text>");
    // The packer must go on after the first broken file. Each mistake takes one line, so counting
    // the line breaks counts the messages.
    const std::string message = content.Pack();
    EXPECT_NE(message.find("A.svg:2"), std::string::npos) << message;
    EXPECT_NE(message.find("C.svg:2"), std::string::npos) << message;
    EXPECT_EQ(std::count(message.begin(), message.end(), '\n'), 2) << message; // B only shows A
}

TEST(UIPacker, AnOpenEditorAndWindowsLineEndsAreNoMistake)
{
    const Content content;
    content.Describe("Shop", "<kit n=\"button_green\"/>");
    // Names such as editors and systems leave beside the real files. Their content is no XML, so
    // reading even one of them as a drawing would give an error.
    for(const char *file : {"ui/GuiGameStage/.#Shop.svg", "ui/GuiGameStage/Shop.svg~", "pictures/icons/ui/._dot.svg"})
        content.Write(file, "no drawing");
    // Starts with a byte order mark and has Windows line ends. Left in place, the mark would
    // become part of the first column's name.
    content.Write("pictures/names.csv", "\ufeffname,picture\r\n道具,ui/dot\r\n");
    EXPECT_EQ(content.Pack(), "");
    EXPECT_EQ(ReadText(content.folder / "content/pictures/names.csv"), "name,picture\n道具,ui/dot\n");
}

TEST(UIPacker, PagesShowAndChangeElements)
{
    const Content content;
    // Pages are counted from 0, so hard is 1 and super is 2, and a rule may use the name or the
    // number. Both depends on two controllers and gets a rule for each. The page called code gives
    // no rule: Later just starts hidden.
    content.Describe("Test", R"(
        <controller name="Hard" pages="normal hard super" selected="hard"/>
        <controller name="Free" pages="no yes"/>
        <kit id="Ribbon" n="button_green" x="10"/>
        <text id="Both" x="9" y="9" data-page="Hard=hard,2 Free=yes">Hello there</text>
        <text id="Not" x="9" y="9" data-page="Hard!=normal">3</text>
        <text id="Later" x="9" y="9" data-page="code">3</text>
        <page is="Hard=super"><set on="Ribbon" n="button_red" x="30" alpha=".5" time=".2"/></page>)");
    ASSERT_EQ(content.Pack(), "");
    const gui::ComponentData data = content.Component("Test");
    EXPECT_EQ(data.controllers.at(0).selected, 1);
    EXPECT_FALSE(Element(data, "Later").visible);

    // Turns each rule into a line of text, so that a difference shows up readably: element,
    // controller with the digits of its pages, property and value.
    std::vector<std::string> rules;
    for(const gui::PageRule &rule : data.rules)
    {
        std::string text = data.elements[rule.element].name + " " + data.controllers[rule.controller].name;
        for(const int page : rule.pages)
            text += std::to_string(page);
        // Any property other than these three is written as picture, which is enough for the rules
        // of this screen.
        const char *what = rule.value.property == Property::Visible ? " visible"
                           : rule.value.property == Property::Shift ? " shift"
                           : rule.value.property == Property::Alpha ? " alpha"
                                                                    : " picture";
        // A value with a text is shown by it. A number is cut to four characters, so 20.000000
        // becomes 20.0 and 0.500000 becomes 0.50.
        rules.push_back(text + what + " " + (rule.value.text.empty() ? std::to_string(rule.value.x).substr(0, 4) : rule.value.text));
    }
    // Not means every page but normal, which leaves 1 and 2. The ribbon moves from x 10 to 30, and
    // the rule stores the difference, 20, not the new place.
    const std::vector<std::string> expected = {"Both Hard12 visible 1.00", "Both Free1 visible 1.00",
                                               "Not Hard12 visible 1.00",  "Ribbon Hard2 shift 20.0",
                                               "Ribbon Hard2 alpha 0.50",  "Ribbon Hard2 picture GuiGameStage/button_red"};
    EXPECT_EQ(rules, expected);
}

TEST(UIPacker, NamesInAHolderBelongToItsComponent)
{
    const Content content;
    // The raw string needs the mark svg at its ends, because a bracket followed by a quote occurs
    // inside, after each transform.
    content.Describe("Test", R"svg(
        <g id="Panel" transform="translate(90 560)" data-pivot="50 25">
          <g transform="translate(10 0)"><text id="Title" x="40" y="35" font-size="20" data-w="60">Hello</text></g>
        </g>
        <g id="Own" data-class="Row" transform="translate(5 6)"><text id="Inner">Hello</text></g>)svg");
    ASSERT_EQ(content.Pack(), "");
    const gui::ComponentData data = content.Component("Test");
    const gui::ElementData &panel = Element(data, "Panel"), &title = Element(data, "Title");
    EXPECT_EQ(panel.source, "");
    EXPECT_EQ(panel.position, (Vec2{90, 560}));
    // The pivot is kept as a share of the size, so only the product gives back the 50 and 25 of
    // the description.
    EXPECT_EQ(panel.pivot * panel.size, (Vec2{50, 25}));
    // The group between the two has no name and leaves no element, so the parent of the title is
    // the panel itself. Comparing addresses works because both refer into the same data.
    EXPECT_EQ(&data.elements[title.parent], &panel);
    // The shift of 10 from the nameless group and the x of 40 make 50. The text is anchored in the
    // middle, so this is its centre and not its left edge.
    EXPECT_EQ(title.position.x + title.size.x / 2, 50);
    // The line is at 35 and the letters are 20 high: 35 - 0.35 * 20 = 28.
    EXPECT_EQ(title.position.y + title.size.y / 2, 28); // 0.35 of the size above the line that the letters stand on
    EXPECT_EQ(Element(data, "Own").source, "GuiGameStage/Row");

    const std::string header = content.Generated("GuiGameStage/UI_Test.h");
    EXPECT_NE(header.find("gui::Component &m_Panel;"), std::string::npos) << header;
    EXPECT_NE(header.find("gui::Text &m_Title;"), std::string::npos) << header;
    EXPECT_NE(header.find("GuiGameStage::UI_Row &m_Own;"), std::string::npos) << header;
    // Inner belongs to Row, which the screen holds as a single member, so the class of the screen
    // must not have it as well.
    EXPECT_EQ(header.find("m_Inner"), std::string::npos) << header;
}

TEST(UIPacker, InstancesSayWhatDiffersFromTheirComponent)
{
    const Content content;
    // The two colours make two components from one description, GreenButton and RedButton.
    content.Describe("Button", "<kit id=\"ground\" n=\"button_green\"/><text id=\"title\" x=\"160\" y=\"108\" class=\"green\">Play</text>",
                     "data-kind=\"button\" data-colours=\"green red\"");
    content.Describe("Test", R"svg(
        <g id="A" data-is="RedButton" data-size="400 176">Go on</g>
        <g id="B" data-is="GreenButton"><text id="title" x="170">x5</text></g>
        <g id="C" data-is="GreenButton" data-at="button=disabled"/>)svg");
    ASSERT_EQ(content.Pack(), "");
    const gui::ComponentData data = content.Component("Test");
    // Overrides come in pairs: the first value names the child in its text, the second says what
    // to set there. An empty name means the instance itself. Each pair becomes child, number of
    // the property, text and whole x, with nothing between the last two.
    const auto changes = [&](const std::string &name) {
        std::string text;
        const std::vector<gui::Value> &list = Element(data, name).overrides;
        for(std::size_t i = 0; i < list.size(); i += 2)
            text += list[i].text + ":" + std::to_string(int(list[i + 1].property)) + ":" + list[i + 1].text +
                    std::to_string(int(list[i + 1].x)) + " ";
        return text;
    };
    const auto number = [](Property property) { return std::to_string(int(property)); };
    EXPECT_EQ(Element(data, "A").source, "GuiGameStage/RedButton");
    EXPECT_EQ(Element(data, "A").size, (Vec2{400, 176}));
    EXPECT_EQ(Element(data, "A").key, "Go on");
    // The 0 after the text is the unused x of the value, not a part of the label.
    EXPECT_EQ(changes("A"), "title:" + number(Property::Key) + ":Go on0 ");
    EXPECT_EQ(Element(data, "B").key, ""); // a number, not a text to translate
    // The title moves from 160 to 170, which is stored as a shift of 10. The second entry is the
    // text x5 followed by its unused x of 0.
    EXPECT_EQ(changes("B"), "title:" + number(Property::Shift) + ":10 title:" + number(Property::Text) + ":x50 ");
    // C says nothing about its title, so its key is the text of the component.
    EXPECT_EQ(Element(data, "C").key, "Play");
    // The child is empty since the page belongs to the button itself; disabled is page 4 of its
    // controller.
    EXPECT_EQ(changes("C"), ":" + number(Property::Page) + ":button4 ");
    // The description names button_green, and the red component gets the picture of its own
    // colour.
    EXPECT_EQ(content.Component("RedButton").elements[0].source, "GuiGameStage/button_red");
}

TEST(UIPacker, PicturesAreSharedExceptByWhatIsLoadedFirst)
{
    const Content content;
    // The dot is shown here at half its size of 100, and below at its full size. The size of each
    // copy in its bundle depends on that.
    content.Describe("Test",
                     "<kit n=\"ui/dot\" w=\"50\"/><circle r=\"9\" fill=\"#fff\"/><rect x=\"900\" y=\"900\" width=\"9\" height=\"9\"/>");
    content.Write("ui/GuiLoading/LoadingUI.svg", "<svg viewBox=\"0 0 100 100\"><kit n=\"ui/dot\" w=\"100\"/></svg>");
    ASSERT_EQ(content.Pack(), "");
    const gui::PackageData shared = content.Package(), first = content.Package("uiloading");
    EXPECT_EQ(shared.components.at(0).elements.at(0).source, "GuiGameStage/ui/dot");
    EXPECT_EQ(shared.components.at(0).elements.size(), 3u); // two drawings: nothing lies between them
    EXPECT_EQ(first.components.at(0).elements.at(0).source, "GuiLoading/ui/dot");

    const auto find = [](const gui::PackageData &package, const std::string &name) {
        return *std::find_if(package.pictures.begin(), package.pictures.end(),
                             [&](const gui::PictureData &picture) { return picture.name == name; });
    };
    const gui::PictureData dot = find(shared, "ui/dot");
    // The second name points to the same place, so the picture is stored once.
    EXPECT_EQ(find(shared, "道具").place, dot.place);
    EXPECT_EQ(dot.size, (Vec2{100, 100}));
    // The circle is 40 wide, and 4 on each side stay as a border, which makes 48.
    EXPECT_EQ(dot.part, (Vec2{48, 48})); // with little of its clear border
    EXPECT_EQ(dot.place.width, 24);      // as large as it is shown
    // Half of 48 gave 24 above, that is 20 for the circle and 2 on each side. At full size the
    // circle takes 40, and the same 2 on each side make 44.
    EXPECT_EQ(find(first, "ui/dot").place.width, 44);
}

TEST(UIPacker, WritesOnlyWhatChanges)
{
    const Content content;
    // With 26 components the last check can tell whether a change to one of them rewrites a single
    // Classes file or more.
    for(char name = 'A'; name <= 'Z'; ++name)
        content.Describe(std::string(1, name), "<text id=\"Title\" x=\"9\" y=\"9\">Hello</text>");
    const fs::file_time_type before = fs::file_time_type::clock::now() - std::chrono::hours(1);
    // Lists the names of files newer than the chosen time, outside the content folder, which the
    // test itself writes to.
    const auto written = [&] {
        std::set<std::string> files;
        for(const fs::directory_entry &file : fs::recursive_directory_iterator(content.folder.path))
            if(file.is_regular_file() && file.path().string().find("/content/") == std::string::npos && fs::last_write_time(file) > before)
                files.insert(file.path().filename());
        return files;
    };
    // Puts everything an hour back, to exactly the time that written compares with, so that only
    // files written afterwards count as newer.
    const auto age = [&] {
        for(const fs::directory_entry &file : fs::recursive_directory_iterator(content.folder.path))
            fs::last_write_time(file, before);
    };
    ASSERT_EQ(content.Pack(), "");
    age();
    ASSERT_EQ(content.Pack(), "");
    EXPECT_EQ(written(), std::set<std::string>());

    // A new part without a name changes the package's bundle and the file with its constructor, but no header.
    content.Describe("F", "<kit n=\"ui/dot\" w=\"50\"/><text id=\"Title\" x=\"9\" y=\"9\">Hello</text>");
    ASSERT_EQ(content.Pack(), "");
    std::set<std::string> files = written();
    // Erasing returns how many entries were removed, so 1 proves that the bundle was written
    // again.
    EXPECT_EQ(files.erase("gamestage.bundle"), 1u);
    EXPECT_EQ(std::count_if(files.begin(), files.end(), [](const std::string &file) { return file.starts_with("Classes"); }), 1);
    // A header that is left alone keeps its time, so a build that goes by file times need not
    // compile again what includes it.
    EXPECT_EQ(std::count_if(files.begin(), files.end(), [](const std::string &file) { return file.ends_with(".h"); }), 0);
}

TEST(UIPacker, ADeletedPictureLeavesNoBundle)
{
    const Content content;
    // This background gets a bundle of its own, small_pier, apart from the screens.
    content.Write("pictures/backgrounds/Home_Pier.svg", "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 1440 1920\"/>");
    ASSERT_EQ(content.Pack(), "");
    EXPECT_TRUE(fs::exists(content.folder / "bundles/small_pier.bundle"));
    fs::remove(content.folder / "content/pictures/backgrounds/Home_Pier.svg");
    ASSERT_EQ(content.Pack(), "");
    // A second run has to remove what the first one made from a file that is gone; a packer that
    // only wrote bundles would leave it there. The bundle of the screens must survive this.
    EXPECT_FALSE(fs::exists(content.folder / "bundles/small_pier.bundle"));
    EXPECT_TRUE(fs::exists(content.folder / "bundles/gamestage.bundle"));
}
