#pragma once
#include "engine/base/Task.h"
#include "engine/gui/Picture.h"
#include <map>

class App;
class ConfigTables;
struct GoodModelInfo;

// Hooks for capturing pictures of the goods. The capture routines themselves do nothing yet: each ends after one frame.

// Shows a number as digit sprites, for labelling a capture.
class GrabFont
{
public:
    using Prefab = std::function<std::unique_ptr<gui::Loader>()>;
    GrabFont(std::vector<std::string> spNumbers, Prefab spRenderPrefab, gui::Component &content)
        : spNumbers(std::move(spNumbers)), spRenderPrefab(std::move(spRenderPrefab)), content(content)
    {
    }

    void Init(int num); // throws std::invalid_argument for a negative number
    void Clear();

private:
    std::vector<std::string> spNumbers; // the picture of each digit
    Prefab spRenderPrefab;
    gui::Component &content;
    std::vector<Weak<gui::Loader>> renders;
};

class GrabScene
{
public:
    GrabScene(const ConfigTables &tables, const std::string &dataFolder); // throws if two models have the same name

    Task<> GrabAllGoods(bool withNumber);
    Task<> GrabScreen(std::string name, bool withNumber, bool isPng);

    std::map<std::string, const GoodModelInfo *> GoodModelInfoDic; // by model name
    GrabFont *grabFont = nullptr;
    std::string customFullPath;
    const std::string defaultFullPath;
};

// The developer's capture keys in the running game: P and F12 for the screen, A for all goods, Control and G for the golden ones.
class GrabKeys
{
public:
    explicit GrabKeys(App &app);
    ~GrabKeys();

private:
    static Task<> GrabScreen(std::string name, bool isPng);
    static Task<> GrabAllGoods();
    static Task<> InitAllGoldGoods();

    App &app;
    Scope routines;
};
