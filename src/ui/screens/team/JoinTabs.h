#pragma once
#include "ui/GuiGameStage/UI_CreateCom.h"
#include "ui/GuiGameStage/UI_RecommendCom.h"
#include "ui/GuiGameStage/UI_SearchCom.h"
#include "ui/screens/home/album/GoodPictures.h"

// The three tabs of the club page that lead into a club.

// Lists the clubs that the server recommends. Requests a new list every time it opens.
class RecommendTab
{
public:
    RecommendTab(GuiGameStage::UI_RecommendCom &recommendCom, GoodPictures &pictures) : recommendCom(recommendCom), pictures(pictures) {}
    void InitRecommendTeam();

private:
    Task<> Load();

    GuiGameStage::UI_RecommendCom &recommendCom;
    GoodPictures &pictures;
    Task<> loading;
};

// Finds clubs by name.
class SearchTab
{
public:
    explicit SearchTab(GuiGameStage::UI_SearchCom &searchCom);
    void InitSearchTeam();
    void InitSearchLanguage();

private:
    void OnClickSearchTeam();
    Task<> Search(std::string name);

    GuiGameStage::UI_SearchCom &searchCom;
    Task<> searching;
};

// Creates a club. The price is charged when the server has accepted it.
class CreateTab : public Trackable
{
public:
    explicit CreateTab(GuiGameStage::UI_CreateCom &createCom);
    void InitCreateTeam();
    void InitCreateLanguage();

private:
    int Price() const;
    void OnUpdateBadgeSelect();
    void OnClickCreateTeam();
    Task<> Create();

    GuiGameStage::UI_CreateCom &createCom;
    Task<> creating;
};
