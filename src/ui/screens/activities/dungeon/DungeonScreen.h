#pragma once
#include "activities/dungeon/ActivityDungeon.h"
#include "engine/base/Text.h"
#include "frame/TimeComponent.h"
#include "frame/ui/ScreenOf.h"

// Base of the dungeon's screens.
template <class UI> class DungeonScreen : public ScreenOf<UI>
{
protected:
    static ActivityDungeon &Dungeon() { return GameEntry::DataManager().Get<ActivityDungeon>(); }

    // The text of a key that exists once per dungeon, such as "副本弹窗开始标题_".
    static std::string ThemeText(const std::string &key)
    {
        return BaseUIView::GetLang(key + ToText(Dungeon().GetSmallUiContorllerIndex() + 1));
    }
    static std::string DungeonTitle() { return ThemeText("副本弹窗开始标题_"); }
    static std::string Background() { return Format("BigBg_FuBen{0}", Dungeon().GetSmallUiContorllerIndex()); }

    // Gives parts of a screen, such as its title and its timer, the colours of the dungeon's theme.
    static void SetTitleColor(auto &...parts) { (parts.m_DungeonType.Select(Dungeon().GetUiContorllerIndex()), ...); }

    // Does the same for the body that the greeting and the window before a level share, and its picture.
    static void ShowTheme(auto &window)
    {
        SetTitleColor(window.m_Title, window.m_TimeCom);
        window.m_Picture.m_DungeonSmallType.Select(Dungeon().GetSmallUiContorllerIndex());
        window.m_Picture.m_Loader.SetUrl(Background());
    }

    // The badge disappears when no time is left.
    static void ShowTime(auto &badge)
    {
        const std::int64_t left = Dungeon().GetActivityRemainTime();
        badge.SetVisible(left > 0);
        badge.SetTitle(TimeComponent::GetTimeStringLimitTime(double(left)));
    }
};
