/*
 * Gives the album tests typed access to the album and its windows, and helpers that tap, let the
 * game run and wait for a screen. The casts are static and check nothing, so a test must name the
 * class that the row or window really has.
 */
#pragma once
#include "activities/album/CollectionData.h"
#include "engine/gui/List.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/RewardTest.h"
#include "ui/GuiGameStage/UI_CollectUI.h"

// A player on the home screen at level 24.
struct AlbumTest : RewardTest
{
    using enum UISortingOrder;

    static CollectionData &Collection() { return Data().Get<CollectionData>(); }
    GuiGameStage::UI_CollectUI &Album() { return static_cast<GuiGameStage::UI_CollectUI &>(*Home().m_MenuList.RowAt(1)); }
    template <class UI> UI &Window(UISortingOrder screen) { return static_cast<UI &>(*Part(screen, "BG").Parent()); }
    template <class Row> static Row &RowOf(const gui::List &list, int index) { return static_cast<Row &>(*list.RowAt(index)); }

    void TapAndWait(const gui::Object &object)
    {
        hand.Tap(object);
        game.Pass(0.7);
    }
    // The tabs lie inside the album, so home's album button has to be tapped first.
    void OpenAlbum(const gui::Object &tab)
    {
        TapAndWait(Home().m_BottomCom.m_Btn_Bottom1);
        TapAndWait(tab);
    }
    bool Opens(UISortingOrder screen)
    {
        return WaitFor([&] { return Shows(screen); });
    }
};
