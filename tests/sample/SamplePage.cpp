/*
 * Fills a page of controls with a small shop, a stock counter, a greeting and a clock, drawn over
 * a 3D cupboard. The constructor loads the content, connects each control to a method and starts
 * the countdown. Coins and stock are the state: Buy and Restock change them and then bring the
 * controls up to date. The callbacks hold this page, so it must stay in place until its destructor
 * has detached them.
 */
#include "tests/sample/SamplePage.h"
#include "engine/app/Window.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Text.h"
#include "engine/graphics/Font.h"
#include "engine/graphics/Texture.h"
#include "engine/gui/Package.h"
#include "engine/scene/Showcase.h"
#include "ui/Binders.h"
#include <epoxy/gl.h>

// Runs while the page's ui reference is initialised. Fonts, packages and class bindings come
// before CreateInstance, and the stage's root takes the new component, so the page holds only a
// reference.
static gui::Component &Create()
{
    Font::Load(Bundle::Load(CONTENT_DIR "/fonts.bundle"));
    for(const char *bundle : {"gamestage", "uisample"})
        gui::Packages::Add(Bundle::Load(std::string(CONTENT_DIR "/") + bundle + ".bundle"));
    BindUIClasses("Sample");
    return gui::Stage::Current().Root().AddNew(Sample::UI_SamplePage::CreateInstance());
}

SamplePage::SamplePage(App &app)
    : app(app), models(scene::Models::Load(CONTENT_DIR "/goods.bundle")), wares{{"Gift", "gift", 30},     {"Clock", "clock", 45},
                                                                                {"Star", "star", 20},     {"Basket", "basket", 15},
                                                                                {"Trophy", "trophy", 90}, {"Chest", "chest_closed", 60},
                                                                                {"Magnet", "magnet", 25}},
      ui(static_cast<Sample::UI_SamplePage &>(Create()))
{
    ui.SetSize(app.stage.Size());
    cupboard = std::make_unique<CupboardDemo>(*models, app.window.Width(), app.window.Height());
    app.drawScene.Set([this] { cupboard->world.Draw(cupboard->camera); });

    // Inside the lambda a plain app would name the constructor's parameter, which is not captured,
    // hence this->app.
    ui.m_Btn_Close.OnClick([this] { this->app.Close(); });
    ui.m_Btn_Greet.OnClick([this] { Greet(); });
    ui.m_Name.Submitted.Set([this] { Greet(); });
    ui.m_Btn_Less.OnClick([this] { Restock(-1); });
    ui.m_Btn_More.OnClick([this] { Restock(1); });
    ui.m_Btn_Dance.OnClick([this] { ui.m_Dance.Play(); });
    ui.m_Light.Changed().Set([this] { ui.m_Light.Selected() ? ui.m_Lamp.Play() : ui.m_Lamp.Stop(); });
    ui.m_Window.SetGuest(std::make_unique<scene::Showcase>(models, "rocket"));
    scene::ManualRotation(ui.m_Window, ui.m_Window);
    ui.m_Stock.SetLimits(0, 5);
    // Adding 0 leaves the stock at 3 but sets the bar and both buttons to match it.
    Restock(0);
    ui.m_Lamp.Stop();
    ShowWares();
    ui.m_Open.Play();
    app.routines.Run(CountDown());
}

SamplePage::~SamplePage()
{
    // The app lives longer than the page, so its draw callback and the countdown must end before
    // the members they use are gone.
    app.drawScene.Clear();
    app.routines.Cancel();
    ui.RemoveFromParent();
}

void SamplePage::ShowWares()
{
    ui.m_Coins.SetTitle(ToText(coins));
    ui.m_Wares.Show<Sample::UI_SampleWare>(int(wares.size()), [this](int index, Sample::UI_SampleWare &row) {
        const Ware &ware = wares[index];
        row.m_Icon.SetUrl(ware.picture);
        row.m_Name.SetText(ware.name);
        row.m_Btn_Buy.SetTitle(ToText(ware.price));
        row.m_Btn_Buy.SetEnabled(ware.price <= coins);
        // The handler keeps a reference into wares, so that vector must not be resized while rows
        // are shown.
        row.m_Btn_Buy.OnClick([this, &ware] { Buy(ware); });
    });
}

void SamplePage::Buy(const Ware &ware)
{
    // The price is not checked here: ShowWares disables the button of a ware that costs more than
    // the coins left. It runs again below because each purchase can put more wares out of reach.
    coins -= ware.price;
    app.preferences.SetInteger("coins", coins);
    ui.m_Coins.FindTransition("Hop")->Play();
    ShowWares();
}

void SamplePage::Restock(int more)
{
    stock = std::clamp(stock + more, 0, 5);
    ui.m_Stock.TweenValue(float(stock), 0.3f);
    ui.m_Btn_Less.SetEnabled(stock > 0);
    ui.m_Btn_More.SetEnabled(stock < 5);
}

void SamplePage::Greet()
{
    const std::string name = ui.m_Name.GetText();
    ui.m_Greeting.SetWords(name.empty() ? "Who is there?" : "Good morning, " + name + "!");
}

Task<> SamplePage::CountDown()
{
    for(int left = 272; left >= 0; --left)
    {
        // Builds minutes and seconds digit by digit: 272 gives 0, 4, 3 and 2, shown as 04:32. The
        // last digit may use left % 10 because 60 is a multiple of 10.
        ui.m_Clock.SetText(Format("{0}{1}:{2}{3}", left / 600, left / 60 % 10, left % 60 / 10, left % 10));
        co_await Seconds(1);
    }
}
