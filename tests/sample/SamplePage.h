#pragma once
#include "engine/app/App.h"
#include "tests/support/CupboardDemo.h"
#include "ui/Sample/UI_SamplePage.h"
#include "ui/Sample/UI_SampleWare.h"

// Every kind of UI object over a cupboard full of goods. Shows that the parts of the engine work together.
class SamplePage
{
public:
    explicit SamplePage(App &app);
    ~SamplePage();

    int coins = 120;

private:
    struct Ware
    {
        std::string name, picture;
        int price;
    };
    void ShowWares();
    void Buy(const Ware &ware);
    void Restock(int more);
    void Greet();
    Task<> CountDown();

    App &app;
    std::shared_ptr<const scene::Models> models;
    std::unique_ptr<CupboardDemo> cupboard;
    std::vector<Ware> wares;
    int stock = 3;

public:
    Sample::UI_SamplePage &ui;
};
