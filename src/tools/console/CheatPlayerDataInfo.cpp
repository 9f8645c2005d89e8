/*
 * Shows the tunables of EffectConfig as editable rows and writes accepted text back to them. Show
 * builds the entries on its first call and the rows on every call, while RefreshValues only renews
 * the displayed values. The rows refer to the entries and share their order, so the entries must
 * stay in place as long as rows exist.
 */
#include "tools/console/CheatPlayerDataInfo.h"
#include "data/tables/ToolTexts.h"
#include "engine/base/Log.h"
#include "engine/gui/List.h"
#include "frame/EffectConfig.h"
#include "ui/GuiConsole/UI_CheatTunable.h"

using GuiConsole::UI_CheatTunable;

bool CheatableData::SaveValue() const
{
    if(data->ResetValue(content))
        return true;
    Log::Exception(data->key, std::make_exception_ptr(std::invalid_argument(Format("\"{0}\" is no value for {1}", content, displayName))));
    return false;
}

// Names the default of a changed value, so that one finds the way back.
static std::string NameOf(const CheatableData &entry)
{
    // A value of 5 with a usual 3 is shown as the name followed by \"(default 3)\"; an unchanged
    // one has the name alone.
    const std::string usual = entry.data->DefaultText();
    return entry.data->ToString() == usual ? entry.displayName : Format("{0} (default {1})", entry.displayName, usual);
}

std::string CheatPlayerDataInfo::Title() const { return English(EffectConfig::Cheatable().displayName); }

void CheatPlayerDataInfo::Show(gui::List &rows)
{
    // Filled only once, so text typed but not yet saved survives a change of page. The callbacks
    // below hold references into this vector, which growing it could invalidate.
    if(cheatableDataDic.empty())
        for(const CheatableAttribute &value : EffectConfig::Cheatable().values)
            cheatableDataDic.push_back({English(value.displayName), value.data, value.data->ToString()});
    for(CheatableData &entry : cheatableDataDic)
    {
        auto &row = static_cast<UI_CheatTunable &>(rows.AddRow(UI_CheatTunable::URL));
        row.m_Name.SetWords(NameOf(entry));
        row.m_Field.SetText(entry.content);
        // Copies each edit into the entry, from which SaveValue reads and the next Show restores
        // the field.
        row.m_Field.Changed.Set([&entry, &row] { entry.content = row.m_Field.GetText(); });
        // Shared by the field's submit and the button. Refused text stays in the field for
        // correction, and the next successful save brings back the name and its colour.
        const auto save = [&entry, &row] {
            const bool saved = entry.SaveValue();
            row.m_Name.SetWords(saved ? NameOf(entry) : Format("\"{0}\" is no value here", entry.content));
            row.m_Name.SetColor(saved ? Color::Hex(0xffffff) : Color::Hex(0xff8a80));
        };
        row.m_Field.Submitted.Set(save);
        row.m_Change.OnClick(save);
    }
    RefreshValues(rows);
}

void CheatPlayerDataInfo::RefreshValues(gui::List &rows) const
{
    // Expects a list that Show has filled: row i must be a UI_CheatTunable and belong to entry i.
    for(int i = 0; i < rows.Count(); ++i)
        static_cast<UI_CheatTunable *>(rows.RowAt(i))->m_Value.SetText(cheatableDataDic[i].data->ToString());
}
