/*
 * Lays out a number as a row of digit pictures, indexes the goods' models by name and starts
 * capture routines from key presses. The routines only wait one frame.
 */
#include "tools/editor/GrabScene.h"
#include "data/tables/ConfigTables.h"
#include "data/tables/GoodModelInfo.h"
#include "engine/app/App.h"

void GrabFont::Init(int num)
{
    constexpr float pitch = 1.6f;
    // Checked before Clear, so a refused number leaves the old digits standing.
    if(num < 0)
        throw std::invalid_argument("there is no sprite for a minus sign");
    Clear();
    for(const char digit : std::to_string(num))
    {
        gui::Loader &render = content.AddNew(spRenderPrefab());
        render.SetUrl(spNumbers.at(digit - '0'));
        // The digit is not yet in renders, so the first stands at 0, the next at 1.6, then 3.2.
        render.SetPosition({pitch * float(renders.size()), 0});
        render.SetVisible(true);
        renders.push_back(render);
    }
}

void GrabFont::Clear()
{
    // The references are weak: a picture that is already gone is just dropped.
    for(; !renders.empty(); renders.pop_back())
        if(renders.back())
            renders.back()->RemoveFromParent();
}

GrabScene::GrabScene(const ConfigTables &tables, const std::string &dataFolder) : defaultFullPath(dataFolder + "/GameRes/Goods/FBX")
{
    // The dictionary points into the table's rows, so the tables must outlive it.
    for(const auto &[id, row] : *tables.goodModelInfoDic)
        if(!GoodModelInfoDic.emplace(row.modeName, &row).second)
            throw std::runtime_error("two models are named " + row.modeName);
}

Task<> GrabScene::GrabAllGoods(bool) { co_await NextFrame(); }
Task<> GrabScene::GrabScreen(std::string, bool, bool) { co_await NextFrame(); }

GrabKeys::GrabKeys(App &app) : app(app)
{
    app.input.Add(this, [this](const InputEvent &event) {
        if(event.kind != InputEvent::Kind::KeyDown)
            return;
        if(event.key == 'p' || event.key == Key::F12)
            routines.Run(GrabScreen("", event.key == 'p'));
        else if(event.key == 'a')
            routines.Run(GrabAllGoods());
        else if(event.key == 'g' && event.control)
            routines.Run(InitAllGoldGoods());
    });
}

// The handler captures this and must not outlive the object.
GrabKeys::~GrabKeys() { app.input.Remove(this); }

Task<> GrabKeys::GrabScreen(std::string, bool) { co_await NextFrame(); }
Task<> GrabKeys::GrabAllGoods() { co_await NextFrame(); }
Task<> GrabKeys::InitAllGoldGoods() { co_await NextFrame(); }
