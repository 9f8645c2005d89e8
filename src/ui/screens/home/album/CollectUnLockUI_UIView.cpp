#include "activities/collection/CollectionData.h"
#include "data/config/ConfigManager.h"
#include "data/tables/BGCollectionInfo.h"
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_CollectUnLockUI.h"

// Shows the new place that a level has opened, and moves there.
class CollectUnLockUI_UIView final : public ScreenOf<GuiGameStage::UI_CollectUnLockUI>
{
public:
    void OnOpen(int id)
    {
        const BGCollectionInfo &place = GameEntry::ConfigManager().BGCollectionInfoDic[id];
        ui().m_Icon.SetUrl(place.resName);
        ui().m_Title.SetText(GetLang(place.titleName));
        ui().m_OKBtn.OnClick([this, id] {
            GameEntry::DataManager().Get<CollectionData>().ChangeBg(id);
            Close();
        });
    }
};

static const Screen<CollectUnLockUI_UIView> screen(UISortingOrder::CollectUnLockUI_UIView);
