/*
 * Draws the simulated panel and the simulated banner straight onto the root of the stage. Ask
 * builds a Panel, starts routines that follow the stage size and fill the bar, and waits until a
 * button sets the answer. The lifetime of the local Panel and Banner objects decides how long
 * their components stay on the stage, since their destructors remove them.
 */
#include "platform/device/SimulationPanelUI.h"
#include "engine/base/Scheduler.h"
#include "engine/gui/Picture.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Text.h"
#include "frame/LanguageDataComponent.h"

static constexpr int aboveEverything = 900;
static constexpr Vec2 size = {880, 760}, button = {390, 110}, banner = {1080, 130};
static constexpr Color night = Color::Hex(0x2a1440, 0.68f), paper = Color::Hex(0xfffbf2), border = Color::Hex(0xefc28a),
                       ink = Color::Hex(0x7a3f16), teal = Color::Hex(0x2fb3a6), blue = Color::Hex(0x4b9be0);

namespace
{
gui::Graph &Add(gui::Component &parent, Rect place, gui::GraphData shape)
{
    // Callers give only colours, lines and corners; the shape is set here for all of them.
    shape.shape = gui::Shape::Rectangle;
    gui::Graph &graph = parent.AddNew(std::make_unique<gui::Graph>());
    graph.SetShape(shape);
    graph.SetPosition(place.Corner());
    graph.SetSize(place.Size());
    return graph;
}

void Add(gui::Component &parent, Rect place, const std::string &words, float fontSize, Color color)
{
    gui::ElementData data;
    data.kind = gui::Kind::Text;
    data.position = place.Corner();
    data.size = place.Size();
    data.texts.push_back({.size = fontSize, .color = color, .wrap = true});
    parent.AddNew(std::make_unique<gui::Text>(data)).SetWords(words);
}

// An empty key stays an empty text and is not looked up.
std::string Translate(const std::string &key) { return key.empty() ? "" : GameEntry::LanguageData().GetLocalization(key); }

// Shows the panel while it exists.
struct Panel : Trackable
{
    Panel(gui::Stage &stage, const SimulationPanel::Question &question, const Later<int> &answer)
        : all(stage.Root().AddNew(std::make_unique<gui::Component>()))
    {
        all->SetSortingOrder(aboveEverything);
        all->SetOpaque(true);
        // The ground has no size yet; Fit gives it that of the stage.
        ground = &Add(*all, {}, {.fill = night});

        gui::Component &card = all->AddNew(std::make_unique<gui::Component>());
        window = &card;
        // Fit uses the ground and the window, so both must be set before this call.
        Fit(stage.Size());
        card.SetSize(size);
        Add(card, {0, 0, size.x, size.y}, {.fill = paper, .line = border, .lineWidth = 8, .corner = 48});
        Add(card, {50, 50, size.x - 100, 120}, Translate(question.title), 52, ink);
        Add(card, {50, 180, size.x - 100, 130}, Translate(question.text), 44, ink);
        // The price is shown as it was given, unlike the title and the text, which are keys.
        Add(card, {50, 320, size.x - 100, 100}, question.price, 72, ink);
        if(question.seconds > 0)
        {
            Add(card, {70, 380, size.x - 140, 36}, {.fill = border, .corner = 18});
            bar = &Add(card, {70, 380, 36, 36}, {.fill = teal, .corner = 18});
        }

        const int count = int(question.buttons.size());
        for(int i = 0; i < count; ++i)
        {
            // With an odd number of buttons, the last has no neighbour and is centred in its row.
            const bool alone = i == count - 1 && i % 2 == 0;
            gui::Component &one = card.AddNew(std::make_unique<gui::Component>());
            // Buttons stand in rows of two, counted up from the lower edge. With three, there are
            // two rows: buttons 0 and 1 are at y 460 with x 40 and 450, and button 2 is at y 590
            // with x 245.
            one.SetPosition({alone   ? (size.x - button.x) / 2
                             : i % 2 ? size.x - 40 - button.x
                                     : 40.f,
                             size.y - 40 - (button.y + 20) * float((count + 1) / 2 - i / 2)});
            one.SetSize(button);
            one.SetOpaque(true);
            Add(one, {0, 0, button.x, button.y}, {.fill = i ? blue : teal, .corner = 40});
            Add(one, {20, 10, button.x - 40, button.y - 20}, Translate(question.buttons[i]), 42, paper);
            // The handler holds its own copy of the answer; the number, counted from 0, is what
            // Ask returns.
            one.OnClick([answer, i] { answer.Set(i); });
        }
    }
    ~Panel()
    {
        // The stage owns the components and this object only refers to them weakly, so they may
        // already be gone.
        if(all)
            all->RemoveFromParent();
    }
    Panel(const Panel &) = delete;

    void Fit(Vec2 screen) const
    {
        all->SetSize(screen);
        ground->SetSize(screen);
        window->SetPosition((screen - size) / 2);
    }

    Weak<gui::Component> all, window;
    Weak<gui::Graph> ground, bar;
};
}

static Task<> Fill(Weak<gui::Graph> bar, double seconds)
{
    const double begin = Scheduler::Current().RealNow();
    // The bar is tested again after each frame, because it can disappear with the panel while this
    // routine waits.
    for(double part = 0; part < 1 && bar; co_await NextFrame())
    {
        // Progress follows the elapsed time and not the number of frames, so a slow frame does not
        // delay the end. Ask starts this routine only if there is a bar, which means that the
        // seconds are above 0.
        part = std::min(1., (Scheduler::Current().RealNow() - begin) / seconds);
        // The width grows from 36, the size of the first round piece, to 740, the full width of
        // the track.
        bar->SetWidth(36 + float(part) * (size.x - 140 - 36));
    }
}

static Task<> FollowResizing(const Panel *panel, const gui::Stage *stage)
{
    while(panel->all)
    {
        panel->Fit(stage->Size());
        co_await NextFrame();
    }
}

Task<int> SimulationPanelUI::Ask(Question question)
{
    const Later<int> answer;
    const Panel panel(stage, question, answer);
    // The routine keeps a plain pointer to the panel. It is declared after the panel, so its Task
    // is destroyed first; keep this order.
    const Task<> following = FollowResizing(&panel, &stage);
    Task<> filling;
    if(panel.bar)
        filling = Fill(panel.bar, question.seconds);
    co_return co_await answer;
}

static Task<> KeepBanner(gui::Stage *stage)
{
    struct Banner
    {
        explicit Banner(gui::Stage &stage) : strip(stage.Root().AddNew(std::make_unique<gui::Component>()))
        {
            // One below the panel, so that a question covers the banner.
            strip->SetSortingOrder(aboveEverything - 1);
            Add(*strip, {0, 0, banner.x, banner.y}, {.fill = paper});
            Add(*strip, {0, 35, banner.x, 60}, Translate("Simulated ad"), 44, ink);
        }
        ~Banner()
        {
            if(strip)
                strip->RemoveFromParent();
        }
        Weak<gui::Component> strip;
    };
    // The place is worked out anew in each frame, so the strip stays centred at the lower edge
    // when the stage changes its size. On a stage of 1200 by 1920 it is at 60, 1790.
    for(const Banner shown(*stage); shown.strip; co_await NextFrame())
        shown.strip->SetPosition({(stage->Size().x - banner.x) / 2, stage->Size().y - banner.y});
}

void SimulationPanelUI::ShowBanner(bool visible)
{
    if(!visible)
        showingBanner.Cancel();
    else if(showingBanner.Done())
        showingBanner = KeepBanner(&stage);
}
