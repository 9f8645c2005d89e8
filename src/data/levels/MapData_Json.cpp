/*
 * Converts levels between JSON text and MapData. CreateFromJson walks the parsed text through
 * Field, which checks each value it reads and throws an error with the path of a bad one. Write
 * goes the other way, and a pointer to a member of Name tells it which of the two sets of member
 * names to use. The converters chain the two, so a text is fully validated before it is written in
 * the other form. The loaders hand CreateFromJson to ConfigFiles as part of a callback, so that a
 * parse error surfaces inside the read.
 */
#include "data/levels/MapData.h"
#include "data/tables/ConfigFiles.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include <cmath>
#include <nlohmann/json.hpp>
#include <stdexcept>

using Json = nlohmann::ordered_json;

// The members of each part, by their short and their full names.
struct Name
{
    // Write receives a pointer to one of these two members, so a single function produces both
    // forms.
    const char *brief, *full;
};
// A letter is unique only within its own object: "A" is the block list in a layer, the rectangle
// in a block and the function type in a shelf record.
static constexpr Name blocks{"A", "blocks"}, ract{"A", "ract"}, type{"B", "type"}, blockFunctionType{"C", "blockFunctionType"},
    blockFunctionNum{"D", "blockFunctionNum"}, fixedGroupId{"E", "fixedGroupId"}, shelfFunctionType{"A", "shelfFunctionType"},
    shelfFunctionNum{"B", "shelfFunctionNum"};

// ---- reading ----

namespace
{
// A JSON value that knows its path, for error messages. A missing one reads as 0 or as an empty list.
class Field
{
public:
    // Only the address is kept, so the Json must outlive the Field. The same holds for a parent
    // and the fields derived from it.
    explicit Field(const Json &value) : value(&value) {}

    Field Member(const char *name) const
    {
        // nlohmann's find returns end() for anything but an object, so without this check a list
        // or a number would pass for a missing member.
        if(!value->is_null() && !value->is_object())
            Refuse("an object");
        // The conditional yields a reference to one of two existing values. A copy would leave the
        // new Field pointing at a temporary.
        const auto at = value->find(name);
        return Field(at == value->end() ? nothing : *at, this, name, -1);
    }
    // The choice is made for each member, so one file may mix both forms. The short name wins if
    // both are present, and a missing member is reported by its full name.
    Field Member(Name name) const { return Member(value->contains(name.brief) ? name.brief : name.full); }

    template <class Read> void Each(Read read) const
    {
        // A null passes and has size 0, so `read` is then not called.
        if(!value->is_null() && !value->is_array())
            Refuse("a list");
        for(std::size_t i = 0; i < value->size(); ++i)
            read(Field((*value)[i], this, nullptr, int(i)));
    }

    // Accepts 3.0 as 3 but refuses 3.5. A missing value counts as 0, so it is refused when `least`
    // is above 0.
    int Integer(int least, int most) const
    {
        const double number = Number();
        if(number != std::floor(number) || number < least || number > most)
            Refuse(Format("a whole number from {0} to {1}", least, most));
        return int(number);
    }
    // A float holds whole numbers exactly up to 16,777,216, so nothing in this range is rounded on
    // its way through Number().
    int Integer() const { return Integer(-1'000'000, 1'000'000); }
    // `last` must be the highest enumerator, and the values must run from 0 without gaps, because
    // only the range is tested.
    template <class Enum> Enum One(Enum last) const { return Enum(Integer(0, int(last))); }

    float Number() const
    {
        if(value->is_null())
            return 0;
        if(!value->is_number())
            Refuse("a number");
        return value->get<float>();
    }

    [[noreturn]] void Refuse(const std::string &expected) const { throw std::runtime_error(Path() + ": " + expected + " is expected"); }

private:
    Field(const Json &value, const Field *parent, const char *name, int index) : value(&value), parent(parent), name(name), index(index) {}

    // Built from the root down by recursion, and only when a value is refused. A dot goes before a
    // name but not before an index, and the root adds nothing, which gives for example
    // logicMap[0].blocks[2].ract.x.
    std::string Path() const
    {
        const std::string own = name ? name : index >= 0 ? Format("[{0}]", index) : "";
        const std::string before = parent ? parent->Path() : "";
        return before + (before.empty() || !name ? "" : ".") + own;
    }

    // A null value with static lifetime that stands in for missing members, so that `value` can
    // point to it.
    static inline const Json nothing;
    const Json *value;
    const Field *parent = nullptr;
    const char *name = nullptr;
    int index = -1;
};
}

static constexpr int widest = 1000; // of any map, in grid units

static LogicBlock ReadBlock(const Field &field)
{
    // The rectangle's Field is captured by value and lives as long as the lambda, so it is still
    // valid as the parent of `one` when an error path is built.
    const auto side = [place = field.Member(ract)](const char *name, float least) {
        const Field one = place.Member(name);
        const float number = one.Number();
        // Fractions are allowed here, unlike in Integer(). The negated test would also refuse a
        // NaN.
        if(!(number >= least && number <= widest))
            one.Refuse(Format("a number from {0} to {1}", least, widest));
        return number;
    };
    // In the file, z is the width and w the height. Neither may be negative, while the corner may
    // lie left of or below the grid.
    return {.ract = {side("x", -widest), side("y", -widest), side("z", 0), side("w", 0)},
            .type = field.Member(type).One(LogicBlockType::DropShelfBlock),
            .blockFunctionType = field.Member(blockFunctionType).One(BlockFunctionType::BombBlock),
            .blockFunctionNum = field.Member(blockFunctionNum).Integer(),
            .fixedGroupId = field.Member(fixedGroupId).Integer()};
}

static std::vector<int> ReadNumbers(const Field &field)
{
    std::vector<int> numbers;
    field.Each([&](const Field &one) { numbers.push_back(one.Integer()); });
    return numbers;
}

// Older files have no entries for some boards.
template <class T> static void FillUp(std::vector<T> &list, std::size_t boards, const Field &field)
{
    // With 5 boards, a list of 3 gets two default entries (0 or NoFunction), while a list of 6 is
    // refused because its extra entry belongs to no board.
    if(list.size() > boards)
        field.Refuse(Format("an entry for each of the {0} boards", boards));
    list.resize(boards);
}

MapData MapData_Json::CreateFromJson(std::string_view text)
{
    // With exceptions turned off, invalid text gives a discarded value, which is not an object and
    // so fails the next test.
    const Json json = Json::parse(text, nullptr, false);
    if(!json.is_object())
        throw std::runtime_error("no JSON of a level");
    const Field file(json);

    // The default constructor leaves logicMap empty. The one that takes a size already adds two
    // layers, and those of the file would land behind them.
    MapData map;
    const Field size = file.Member("mapSize");
    // A missing size reads as 0 and is refused, since the least is 1.
    map.mapSize = {float(size.Member("x").Integer(1, widest)), float(size.Member("y").Integer(1, widest))};
    map.overScreenRow = file.Member("overScreenRow").Integer(0, widest);
    file.Member("logicMap").Each([&](const Field &layer) {
        LogicLevel &level = map.logicMap.emplace_back();
        layer.Member(blocks).Each([&](const Field &block) { level.blocks.push_back(ReadBlock(block)); });
    });
    file.Member("shelfFunctionRecords").Each([&](const Field &record) {
        map.shelfFunctionRecords.push_back(
            {record.Member(shelfFunctionType).One(ShelfFunctionType::CurtainShelf), record.Member(shelfFunctionNum).Integer()});
    });
    map.boardAngles = ReadNumbers(file.Member("boardAngles"));
    map.boardAxis = ReadNumbers(file.Member("boardAxis"));

    // Must come before logicMap[0] is read below.
    if(map.logicMap.size() < 2)
        file.Member("logicMap").Refuse("a layer of boards and one of boxes");
    // Layer 0 holds the boards, and its length sets that of the three lists per board. They can be
    // filled up only now that all layers are read.
    const std::size_t boards = map.logicMap[0].blocks.size();
    FillUp(map.boardAngles, boards, file.Member("boardAngles"));
    FillUp(map.boardAxis, boards, file.Member("boardAxis"));
    FillUp(map.shelfFunctionRecords, boards, file.Member("shelfFunctionRecords"));

    // Two parallel lists: widths {1, 2} with kinds {5, 3} mean 5 kinds of width 1 and 3 of width
    // 2. Entries without a partner in the other list are dropped.
    const std::vector<int> widths = ReadNumbers(file.Member("Key1List")), kinds = ReadNumbers(file.Member("Value1List"));
    for(std::size_t i = 0; i < std::min(widths.size(), kinds.size()); ++i)
    {
        // Without this test a repeated width would silently replace the earlier count.
        if(map.blockTypeKinds.Contains(widths[i]))
            file.Member("Key1List").Refuse("each width once");
        map.blockTypeKinds[widths[i]] = kinds[i];
    }
    return map;
}

// ---- writing ----

static std::string Write(const MapData &map, const char *Name::*form)
{
    // Whole numbers stay short.
    const auto number = [](float value) { return value == std::floor(value) ? Json((long long)value) : Json(value); };

    Json json = {{"mapSize", {{"x", number(map.mapSize.x)}, {"y", number(map.mapSize.y)}}}, {"overScreenRow", map.overScreenRow}};
    Json &layers = json["logicMap"] = Json::array();
    for(const LogicLevel &level : map.logicMap)
    {
        // Starting from an explicit array makes an empty layer come out as [] instead of null.
        Json &list = layers.emplace_back(Json::object())[blocks.*form] = Json::array();
        for(const LogicBlock &block : level.blocks)
        {
            const Rect &r = block.ract;
            // Mirrors ReadBlock: the width goes to z and the height to w.
            list.push_back({{ract.*form, {{"x", number(r.x)}, {"y", number(r.y)}, {"z", number(r.width)}, {"w", number(r.height)}}},
                            {type.*form, int(block.type)},
                            {blockFunctionType.*form, int(block.blockFunctionType)},
                            {blockFunctionNum.*form, block.blockFunctionNum},
                            {fixedGroupId.*form, block.fixedGroupId}});
        }
    }
    json["boardAngles"] = map.boardAngles;
    json["boardAxis"] = map.boardAxis;
    Json &records = json["shelfFunctionRecords"] = Json::array();
    for(const ShelfFunctionRecord &record : map.shelfFunctionRecords)
        records.push_back({{shelfFunctionType.*form, int(record.shelfFunctionType)}, {shelfFunctionNum.*form, record.shelfFunctionNum}});
    Json &widths = json["Key1List"] = Json::array();
    Json &kinds = json["Value1List"] = Json::array();
    // Both lists grow in the same pass, so equal positions belong together, as CreateFromJson
    // expects.
    for(const auto &[width, count] : map.blockTypeKinds)
    {
        widths.push_back(width);
        kinds.push_back(count);
    }
    return json.dump();
}

std::string MapData_Json::ToMapData_Json(const MapData &map) { return Write(map, &Name::brief); }
std::string MapData_Json::ToFullText(const MapData &map) { return Write(map, &Name::full); }

// The full names hold no capital B, C or D.
bool MapData_Json::IsShort(std::string_view text)
{
    // An A also occurs in boardAngles and boardAxis, which both forms contain, so it is B, C and D
    // that tell the forms apart.
    for(const char letter : {'A', 'B', 'C', 'D'})
        if(text.find(letter) == std::string_view::npos)
            return false;
    return true;
}

static std::optional<std::string> Convert(std::string_view text, const char *Name::*form)
{
    try
    {
        // Reading and writing share one try block, so an invalid field ends up in the log with its
        // path and the caller gets nullopt.
        return Write(MapData_Json::CreateFromJson(text), form);
    }
    catch(const std::exception &error)
    {
        Log::Error("{0}", error.what());
        return std::nullopt;
    }
}

std::optional<std::string> MapData_Json::MapData2MapData_Json(std::string_view mapData)
{
    if(!IsShort(mapData))
        return Convert(mapData, &Name::brief);
    Log::Error("已经是存储文件格式，无需转换");
    return std::nullopt;
}

std::optional<std::string> MapData_Json::MapData_Json2MapData(std::string_view mapData_Json)
{
    if(IsShort(mapData_Json))
        return Convert(mapData_Json, &Name::full);
    Log::Error("不是存储文件格式，无法转换");
    return std::nullopt;
}

void MapData_Json::UseLogicMapData(ConfigFiles &files, int levelIndex, const std::function<void(MapData)> &use)
{
    // Parsing and `use` both run inside the callback, so an exception from either one reaches
    // Read, which can then turn to the packaged file.
    files.Read("LevelData", std::to_string(levelIndex), [&](const std::string &text) { use(CreateFromJson(text)); });
}

MapData MapData_Json::LoadLogicMapDataByIndex(ConfigFiles &files, int levelIndex)
{
    MapData map;
    // CreateFromJson has succeeded before this assignment runs, so a file that fails to parse
    // leaves `map` untouched for the next attempt.
    UseLogicMapData(files, levelIndex, [&map](MapData read) { map = std::move(read); });
    return map;
}
