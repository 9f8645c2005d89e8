/*
 * Turns a level's table row into component URLs, and draws or animates the map rows made from
 * them. ShowHouseRow and ShowCloudRow put a row into its resting state at once; PlayCloudOpenAni
 * and PlayDecoAni animate the same parts over time. A row is fetched from its list by index and
 * can be null, so the helpers that collect clouds and decorations return an empty list for a null
 * row.
 */
#include "ui/screens/activities/instance/InstanceListItemComInfo.h"
#include "data/tables/Activity_InstanceLvlInfo.h"
#include "engine/base/Text.h"
#include "engine/gui/List.h"
#include "engine/gui/Package.h"
#include "ui/GuiInstance/UI_CloudCom.h"
#include "ui/GuiInstance/UI_InstanceCloud1.h"
#include "ui/GuiInstance/UI_InstanceCom.h"

using namespace GuiInstance;

// For family "Cloud" and type "2" this looks for GuiInstance/InstanceCloud2 and, if that is not
// found, returns GuiInstance/InstanceCloud1.
static std::string ItemUrl(const std::string &family, const std::string &type, const std::string &fallback)
{
    const std::string prefix = "GuiInstance/Instance" + family;
    return prefix + (gui::Packages::FindComponent(prefix + type) ? type : fallback);
}

// The cloud layer also takes its type from ListGrassType, so a change to that column affects two
// layers.
InstanceListItemComInfo::InstanceListItemComInfo(const Activity_InstanceLvlInfo &level)
    : HouseItemURL(ItemUrl("GListItemType", level.ListItemType, "00")), RoadItemURL(ItemUrl("RoadType", level.ListRoadType, "1")),
      GrassItemURL(ItemUrl("Grass", level.ListGrassType, "1")), CloudItemURL(ItemUrl("Cloud", level.ListGrassType, "1"))
{
}

// ---- clouds ----

static std::vector<UI_CloudCom *> GetClouds(const gui::Component *row)
{
    std::vector<UI_CloudCom *> clouds;
    for(int i = 0; row && i < row->ChildCount(); ++i)
        if(auto *cloud = dynamic_cast<UI_CloudCom *>(&row->ChildAt(i)))
            clouds.push_back(cloud);
    return clouds;
}

static void StopCloudOpenAni(UI_CloudCom &cloud)
{
    cloud.m_MoveClouds.Stop();
    cloud.m_ResetClouds.Play();
}

void ShowCloudRow(gui::Component &row, int level, bool isOpen)
{
    // Level 4 gives 4 % 3 = 1, the balloon, and level 5 gives the tent. The index must not be
    // negative, so neither may the level.
    static constexpr const char *toys[] = {"yes", "balloon", "tent"};
    if(auto *clouds = dynamic_cast<UI_InstanceCloud1 *>(&row))
        clouds->m_CloudCom.m_Toys.Select(toys[level % 3]);
    for(UI_CloudCom *cloud : GetClouds(&row))
    {
        StopCloudOpenAni(*cloud);
        // Set after the stop and the reset, because a finished opening animation hides its cloud.
        cloud->SetVisible(!isOpen);
    }
}

Task<> PlayCloudOpenAni(gui::List &clouds, int index)
{
    // The clouds start together and the wait is the length of the last one's animation, or zero if
    // the row has none.
    float length = 0;
    for(UI_CloudCom *cloud : GetClouds(clouds.RowAt(index)))
    {
        cloud->m_MoveClouds.Play([cloud] { cloud->SetVisible(false); });
        length = cloud->m_MoveClouds.Length();
    }
    co_await Seconds(length);
}

// ---- decorations ----

static constexpr const char *popDecos = "Decoration", *fadeDecos = "Flowers";

// The row's children with that name and a number, counting from 0.
static std::vector<UI_InstanceCom *> GetDecos(const gui::Component *row, const char *name)
{
    // The size of the list is the next number to look for, so a gap ends the search: with
    // Decoration0, Decoration1 and Decoration3, just the first two are found.
    std::vector<UI_InstanceCom *> decos;
    while(auto *deco = row ? row->Find<UI_InstanceCom>(name + ToText(int(decos.size()))) : nullptr)
        decos.push_back(deco);
    return decos;
}

static void ShowDecos(gui::Component &row, bool visible)
{
    for(const char *name : {popDecos, fadeDecos})
        for(UI_InstanceCom *deco : GetDecos(&row, name))
            deco->SetVisible(visible);
}

void ShowHouseRow(gui::Component &row, bool isDecorated, bool isNext)
{
    row.FindController("Type")->Select(isDecorated);
    ShowDecos(row, true);
    if(gui::Object *light = row.Find("Light"))
        light->SetVisible(isNext);
}

Task<> PlayDecoAni(gui::List &houses, int index)
{
    if(!houses.RowAt(index))
        co_return;
    ShowHouseRow(*houses.RowAt(index), true, false);
    // ShowHouseRow has just made the decorations visible; they are hidden again so that each can
    // appear with its own animation.
    ShowDecos(*houses.RowAt(index), false);

    // The row is looked up anew after each wait, since it may have left the view meanwhile; the
    // list of decorations is then empty and the loop ends. Three pops start at 0, 0.15 and 0.3
    // seconds.
    for(std::size_t i = 0; i < GetDecos(houses.RowAt(index), popDecos).size(); ++i)
    {
        UI_InstanceCom &deco = *GetDecos(houses.RowAt(index), popDecos)[i];
        deco.SetVisible(true);
        deco.m_Pop.Play();
        co_await Seconds(0.15);
    }
    co_await Seconds(0.7); // the rest of the last pop, and a pause

    float length = 0;
    for(UI_InstanceCom *deco : GetDecos(houses.RowAt(index), fadeDecos))
    {
        deco->SetVisible(true);
        deco->m_Fade.Play();
        length = deco->m_Fade.Length();
    }
    co_await Seconds(length);
}
