/*
 * Fills the window from the table row of the given background and starts its effects and sound.
 * Opening changes no data: the home background changes only when the button is tapped, and the
 * window then closes.
 */
#include "activities/album/CollectionData.h"
#include "data/config/ConfigManager.h"
#include "data/tables/BGCollectionInfo.h"
#include "engine/gui/EffectGuest.h"
#include "frame/SoundComponent.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_CollectUnLockUI.h"

// Announces the background that a level has unlocked. Its button makes it the home background.
class CollectUnLockUI_UIView final : public ScreenOf<GuiGameStage::UI_CollectUnLockUI>
{
public:
    void OnOpen(int id)
    {
        const BGCollectionInfo &place = GameEntry::ConfigManager().BGCollectionInfoDic[id];
        ui().m_Icon.SetUrl(place.resName);
        ui().m_Title.SetText(GetLang(place.titleName));
        gui::PlayEffect(ui().m_StarPivot, "CollectStar");
        gui::PlayEffect(ui().m_ParticalSystemPivot, "ClipFlyEffect");
        GameEntry::SoundComponent().PlaySound(SoundType::get_area);
        // The id is copied, because the handler runs long after OnOpen has returned.
        ui().m_OKBtn.OnClick([this, id] {
            GameEntry::DataManager().Get<CollectionData>().ChangeBg(id);
            Close();
        });
    }
};

static const Screen<CollectUnLockUI_UIView> screen(UISortingOrder::CollectUnLockUI_UIView);
