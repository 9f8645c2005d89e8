#pragma once
#include "engine/gui/List.h"
#include "team/TeamManager.h"

namespace GuiGameStage
{
class UI_MemberItem;
}
namespace gui
{
class Loader;
class Text;
}

// What the club and rank screens share.
namespace TeamWidgets
{
void ShowBadge(gui::Loader &loader, int badgeId);
void ShowRowGround(gui::Loader &ground, bool own);
void ShowMember(GuiGameStage::UI_MemberItem &row, int index, const MemberInfo &member);
std::string MemberCount(int members); // "12/50"

// A medal for the first three rows, the number for the others. `medal` is a picture name with a place for 1, 2 or 3.
void ShowPlace(gui::Loader &loader, gui::Text &text, int index, const std::string &medal);

std::string Localized(const std::string &key);
void Tip(const std::string &key);              // a toast
void TipFailure(TeamManager::Refusal refusal); // a toast that says why a request failed

// Fills a list from a copy of the records, so a reply that replaces them meanwhile cannot leave it with rows that are gone.
template <class Row, class Record, class Render> void ShowRows(gui::List &list, std::vector<Record> records, Render render)
{
    const int count = int(records.size());
    list.Show<Row>(count, [records = std::move(records), render](int index, Row &row) { render(row, index, records[std::size_t(index)]); });
}
}
