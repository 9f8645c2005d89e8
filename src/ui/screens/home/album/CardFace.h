/*
 * Puts one card's table row and the player's state of it onto a card item.
 */
#pragma once
#include "data/tables/CardCcollectInfo.h"
#include "frame/LanguageDataComponent.h"
#include "ui/GuiCardCollect/UI_CardItem.h"
#include "ui/screens/common/GuiExtension.h"

// Fills a card's face. `isNew` shows the "!" mark.
inline void ShowCard(GuiCardCollect::UI_CardItem &item, const CardCcollectInfo &card, bool owned, bool isNew)
{
    item.m_Have.Select(owned ? "yes" : "no");
    // Pages count from 0 and stars from 1, so a five-star card selects page 4.
    item.m_Star.Select(card.Star - 1);
    item.m_isNew.Select(isNew ? "yes" : "no");
    item.m_icon.SetUrl(GuiExtension::GetItemUrl(ResBundleEnum::GuiCardCollect, card.Icon));
    item.m_title.SetText(GameEntry::LanguageData().GetLocalization(card.Name));
}
