#include "frame/GameUtils.h"
#include "engine/base/Log.h"
#include "engine/gui/Component.h"
#include "frame/GameResConfig.h"
#include "frame/LanguageDataComponent.h"
#include <algorithm>

int GameUtils::GetLoopRealID(int realNum, int startLoopNum, int totalCnt)
{
    const int length = totalCnt - startLoopNum + 1;
    return length == 0 ? realNum : startLoopNum + (realNum - startLoopNum) % length;
}

float GameUtils::Remap(const std::vector<float> &originalMap, const std::vector<float> &destinationMap, float referenceValue)
{
    const std::size_t count = originalMap.size();
    if(count != destinationMap.size() || count < 2)
        return -1;
    if(referenceValue < originalMap.front())
        return 0;
    if(referenceValue > originalMap.back())
        return 1;
    const auto next = std::lower_bound(originalMap.begin() + 1, originalMap.end(), referenceValue);
    const std::size_t to = std::min<std::size_t>(next - originalMap.begin(), count - 1), from = to - 1;
    const float part = Remap0_1(originalMap[from], originalMap[to], referenceValue);
    return (destinationMap[from] + part * (destinationMap[to] - destinationMap[from])) / destinationMap.back();
}

float GameUtils::Remap0_1(float min, float max, float referenceValue)
{
    return min == max ? float(referenceValue >= max) : std::clamp((referenceValue - min) / (max - min), 0.f, 1.f);
}

float GameUtils::ParsePrice(std::string_view text)
{
    std::string digits(text);
    std::erase(digits, ',');
    const double price = ToNumber(digits, -1e9);
    if(price > -1e9)
        return float(price);
    if(!text.empty())
        Log::Error("解析价格{0}时出错:{1}", text, "not a number");
    return 0;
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

std::string GameUtils::GetItemUrl(ResBundleEnum bundle, std::string_view name)
{
    return Format("{0}/{1}", GameResConfig::BundleGUIPackageDic(bundle), name);
}
