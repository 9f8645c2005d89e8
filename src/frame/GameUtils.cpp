/*
 * Independent helpers for numbers, dates, random picks, escaped text and GUI objects. They keep no
 * state of their own: the random ones draw from a generator that the caller passes in, and the GUI
 * ones change the object they are given.
 */
#include "frame/GameUtils.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/gui/Component.h"
#include "engine/gui/Curve.h"
#include "engine/gui/EffectGuest.h"
#include "frame/LanguageDataComponent.h"
#include "frame/TimeComponent.h"
#include <algorithm>
#include <charconv>
#include <chrono>
#include <numeric>
#include <optional>

// Past totalCnt, numbers repeat the range from startLoopNum to totalCnt. With a loop from 11 to 20
// the length is 10, so 25 becomes 11 + 14 % 10 = 15. An empty loop returns the number unchanged,
// which also avoids a division by zero.
int GameUtils::GetLoopRealID(int realNum, int startLoopNum, int totalCnt)
{
    const int length = totalCnt - startLoopNum + 1;
    return length == 0 ? realNum : startLoopNum + (realNum - startLoopNum) % length;
}

// Follows a curve of straight segments and returns the height as a share of its last value. For
// {0, 10, 20} to {0, 50, 100}, 15 lies halfway along the second segment: (50 + 25) / 100 = 0.75.
// The originalMap must ascend; -1 reports lists that differ in length or have fewer than two
// points.
float GameUtils::Remap(const std::vector<float> &originalMap, const std::vector<float> &destinationMap, float referenceValue)
{
    const std::size_t count = originalMap.size();
    if(count != destinationMap.size() || count < 2)
        return -1;
    if(referenceValue < originalMap.front())
        return 0;
    if(referenceValue > originalMap.back())
        return 1;
    // Searching from the second point keeps the index "from" at 0 or above, even for a value equal
    // to the first point.
    const auto next = std::lower_bound(originalMap.begin() + 1, originalMap.end(), referenceValue);
    const std::size_t to = std::min<std::size_t>(next - originalMap.begin(), count - 1), from = to - 1;
    const float part = Remap0_1(originalMap[from], originalMap[to], referenceValue);
    return (destinationMap[from] + part * (destinationMap[to] - destinationMap[from])) / destinationMap.back();
}

float GameUtils::Remap0_1(float min, float max, float referenceValue)
{
    // An empty range acts as a step, 0 below it and 1 from it on, instead of dividing by zero.
    return min == max ? float(referenceValue >= max) : std::clamp((referenceValue - min) / (max - min), 0.f, 1.f);
}

float GameUtils::Remap(float min, float max, float remapMin, float remapMax, float referenceValue)
{
    // The position is limited to remapMin and remapMax, not stretched between them: for 0 to 10
    // with limits 0.2 and 0.8, 5 gives 0.5 and 9 gives 0.8.
    const float position = min == max ? float(referenceValue >= max) : (referenceValue - min) / (max - min);
    return std::max(remapMin, std::min(position, remapMax));
}

int GameUtils::OddsRandom(const std::vector<int> &rate, Random &random)
{
    // A negative result becomes index 0, so the caller gets no negative index.
    return std::max(0, random.Weighted(std::vector<float>(rate.begin(), rate.end())));
}

// Sorts the caller's list in place. For distinct values the size then equals the span: {3, 5, 4}
// has 5 - 3 + 1 = 3. The 64-bit arithmetic keeps extreme values from overflowing.
bool GameUtils::ListIsConsequent(std::vector<int> &list)
{
    std::ranges::sort(list);
    return !list.empty() && std::ssize(list) == std::int64_t(list.back()) - list.front() + 1;
}

int GameUtils::DaySince1970(const DateTime &date)
{
    using namespace std::chrono;
    // The time of day plays no part; 2 January 1970 gives 1.
    return int(sys_days{year{date.year} / date.month / date.day}.time_since_epoch().count());
}

// The code of the escape at the start of the text, if there is one.
static std::optional<char32_t> ReadEscape(std::u32string_view text)
{
    if(text.size() < 6 || text[0] != U'\\' || (text[1] != U'u' && text[1] != U'U'))
        return std::nullopt;
    const std::string digits = ToUtf8(text.substr(2, 4));
    const char *const end = digits.data() + digits.size();
    unsigned code = 0;
    if(std::from_chars(digits.data(), end, code, 16).ptr != end)
        return std::nullopt;
    return char32_t(code);
}

std::string GameUtils::UnicodeToString(std::string_view text)
{
    const std::u32string characters = ToCharacters(text);
    std::u32string result;
    for(std::u32string_view rest = characters; !rest.empty();)
    {
        const std::optional<char32_t> escaped = ReadEscape(rest);
        const char32_t code = escaped.value_or(rest[0]);
        rest.remove_prefix(escaped ? 6 : 1);
        const bool completesPair = code >= 0xDC00 && code < 0xE000 && !result.empty() && result.back() >= 0xD800 && result.back() < 0xDC00;
        // The two halves arrive as separate escapes: D83D is stored first, then DE00 turns it into
        // 0x10000 + (0x3D << 10) + 0x200 = 0x1F600.
        if(completesPair) // of UTF-16 surrogates
            result.back() = 0x10000 + ((result.back() - 0xD800) << 10) + (code - 0xDC00);
        else
            result += code;
    }
    return ToUtf8(result);
}

void GameUtils::SetLang(gui::Object &object, const std::vector<std::string> &values)
{
    if(object.textKey.empty())
        Log::Error("gui 编辑器未设置多语言");
    else
        object.Apply(
            {.property = gui::Property::Text, .text = ReplacePlaces(GameEntry::LanguageData().GetLocalization(object.textKey), values)});
}

void GameUtils::SetTargetPos(gui::Object &object, const gui::Object &target)
{
    // The target may have another parent, so its place is converted to this object's parent first.
    // Without a parent the object stays where it is.
    if(const gui::Component *parent = object.Parent())
        object.SetPosition(target.ToOther(*parent, {}));
}

void GameUtils::SetParent(gui::Object &object, gui::Component &parent) { parent.Adopt(object); }

void GameUtils::ResetPropItem(gui::Object &item)
{
    item.SetVisible(true);
    item.SetScale(1);
    item.SetAlpha(1);
}

gui::EffectGuest &GameUtils::LoadModel_Effect(gui::Object &graph, const std::string &effectName, Vec2 position)
{
    graph.SetVisible(true);
    graph.SetPosition(position);
    return gui::PlayEffect(graph, effectName);
}

Vec2 GameUtils::GPath::At(float t) const { return gui::OnBezier(start, {startControl, endControl}, end, t); }

GameUtils::GPath GameUtils::CreateGPath(Vec2 startPos, Vec2 endPos, float ctrlStartX, float ctrlStartY, float ctrlEndX, float ctrlEndY)
{
    // The control values are offsets from their own end of the curve: an end at (100, 0) with
    // (-10, 5) puts its control point at (90, 5).
    return {startPos, startPos + Vec2{ctrlStartX, ctrlStartY}, endPos + Vec2{ctrlEndX, ctrlEndY}, endPos};
}

std::vector<int> ListExtension::RandomUnduplicated(int min, int max, int returnCount, Random &random)
{
    // The upper bound is exclusive: 1 to 4 offers 1, 2 and 3, so asking for four numbers throws. A
    // max below min ends here too, before it could become a vector size.
    if(returnCount < 0 || max - min < returnCount)
    {
        Log::Error("UnduplicatedRandom error! num Count doesn't enought");
        throw std::out_of_range(Format("{0} distinct numbers from {1} to below {2}", returnCount, min, max));
    }
    std::vector<int> numbers(max - min);
    std::iota(numbers.begin(), numbers.end(), min);
    // Shuffling the whole range and keeping the front rules out duplicates, at a cost that grows
    // with the range, not with returnCount.
    random.Shuffle(numbers);
    numbers.resize(returnCount);
    return numbers;
}
