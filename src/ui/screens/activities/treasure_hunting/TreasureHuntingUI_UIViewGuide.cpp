/*
 * Leads a new player through the dig as one coroutine that polls the record. GuideStart runs the
 * steps whose guideNeedClick flags are still false. GuideDig follows real digs made through
 * onClickItem, while GuideStep moves on once a tap on the mask has saved its step. The part being
 * explained is lifted above the mask by its sorting order and put back to 0 afterwards.
 */
#include "activities/treasure_hunting/ActivityTreasureHunting.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiActivityTreasureHunting/UI_LatticeCom.h"
#include "ui/screens/activities/treasure_hunting/TreasureHuntingUI_UIView.h"

// The first visit: dig up one gem, learn the hammers, learn the boxes, read the rules. Each step is saved, so an interrupted guide resumes.

static constexpr int digStep = 1, hammerStep = 3, boxStep = 4;
// Parts at rest have order 0 and lie under the mask; the explained part lies over it, and the text
// and hand lie over both.
static constexpr int maskOrder = 1, raisedOrder = 2, textOrder = 3;

static ActivityTreasureHunting &Hunt() { return GameEntry::DataManager().Get<ActivityTreasureHunting>(); }

Task<> TreasureHuntingUI_UIView::GuideStart()
{
    auto &com = TreasureCom();
    {
        // The inner block ends the lock as soon as the curtain is open; held any longer, it would
        // stop the taps that the steps wait for.
        const InputLock lock(*this);
        co_await Until([&com] { return !com.m_MapCom.m_CurtainOpen.Playing(); });
    }
    com.m_GuideMask.SetSortingOrder(maskOrder);
    com.m_DescriptionBox.SetSortingOrder(textOrder);
    com.m_Hand.SetSortingOrder(textOrder);
    if(!Hunt().guideNeedClick)
        co_await GuideDig();
    if(!Hunt().guideNeedClickProp)
        co_await GuideStep(com.m_PropCom, "寻宝新手引导3", hammerStep);
    if(!Hunt().guideNeedClickBox)
    {
        com.m_TargetCom.SetSortingOrder(raisedOrder); // the text speaks of its gems
        com.m_TargetCom.SetTouchable(false);
        co_await GuideStep(com.m_ProgressCom, "寻宝新手引导4", boxStep);
        com.m_TargetCom.SetTouchable(true);
        com.m_TargetCom.SetSortingOrder(0);
        GameEntry::UIManager().OpenUI(UISortingOrder::TreasureHuntingDescriptionUI_UIView);
    }
    com.m_Guide.Select("none");
    // Set last, because OnOpen starts the guide again as long as isGuild is false.
    Hunt().SetGuild();
}

void TreasureHuntingUI_UIView::ShowGuide(gui::Object &subject, const std::string &key, const char *place)
{
    auto &com = TreasureCom();
    subject.SetSortingOrder(raisedOrder);
    com.m_Guide.Select(place);
    com.m_DescriptionBox.SetVisible(true);
    com.m_DescriptionBox.m_DescriptionTxt.SetText(GetLang(key));
    com.m_DescriptionBox.m_OpenEff.Play();
}

// Offers the cells of the smallest gem one at a time; all others are dimmed and take no tap.
Task<> TreasureHuntingUI_UIView::GuideDig()
{
    auto &com = TreasureCom();
    // Touchability goes to every cell, but a dug one keeps its page and still looks dug.
    const auto setOthers = [this](const char *page, bool touchable) {
        for(DigMap::Cell *cell : map->Cells())
        {
            cell->SetTouchable(touchable);
            if(cell->m_latticeType.PageName() != "dug")
                cell->m_latticeType.Select(page);
        }
    };
    ShowGuide(com.m_MapCom, "寻宝新手引导1", "dig");
    setOthers("waiting", false);
    const std::vector<int> gemCells = Hunt().gemInfos.back().Areas;
    for(const int index : gemCells)
    {
        // Cells dug before an interruption are skipped: if the gem covers 7 and 8 and 7 is dug,
        // the hand goes straight to 8.
        if(Hunt().GetMapLatticeInfo(index))
            continue;
        DigMap::Cell &cell = *map->Cells()[std::size_t(index)];
        cell.m_latticeType.Select("covered");
        cell.SetTouchable(true);
        com.m_Hand.SetPosition(com.FromStage(cell.Center()));
        com.m_Hand.SetVisible(true);
        // The record changes at the tap, before the hammer lands, so hand and text vanish at once.
        // The wait for strikes below holds back the next cell until the blow is over.
        co_await Until([index] { return Hunt().GetMapLatticeInfo(index); });
        cell.SetTouchable(false);
        com.m_Hand.SetVisible(false);
        com.m_DescriptionBox.SetVisible(false);
        co_await Until([this] { return strikes == 0; });
    }
    Hunt().SetGuildProgress(digStep);
    com.m_TargetCom.SetSortingOrder(raisedOrder); // the gem flies there
    // The blow that brought strikes to 0 has also started OnRoundComplete, so this flag covers the
    // gem's flight.
    co_await Until([this] { return !isCompleting; });
    com.m_TargetCom.SetSortingOrder(0);
    com.m_MapCom.SetSortingOrder(0);
    setOthers("covered", true);
}

// Lights one part of the screen and waits for a tap anywhere.
Task<> TreasureHuntingUI_UIView::GuideStep(gui::Object &subject, std::string key, int step)
{
    ShowGuide(subject, key, step == hammerStep ? "hammer" : "boxes");
    // The subject lies above the mask and would take the tap itself; it has to let it through for
    // the mask's handler to save the step.
    subject.SetTouchable(false);
    TreasureCom().m_GuideMask.OnClick([step] { Hunt().SetGuildProgress(step); });
    co_await Until([step] { return step == hammerStep ? Hunt().guideNeedClickProp : Hunt().guideNeedClickBox; });
    subject.SetTouchable(true);
    subject.SetSortingOrder(0);
}
