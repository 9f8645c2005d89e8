/*
 * Show queues requests, and a single Draw coroutine serves them in order, one per frame.
 */
#include "ui/screens/home/album/GoodPictures.h"
#include "game/flow/GoodModels.h"

void GoodPictures::Show(gui::Loader &frame, const std::string &good)
{
    // A reused list cell asks again for another good; its older request must not overwrite the
    // newer picture.
    std::erase_if(wanted, [&frame](const auto &earlier) { return earlier.first.Get() == &frame; });
    frame.SetTexture(nullptr);
    wanted.emplace_back(frame, good);
    if(drawing.Done())
        drawing = Draw();
}

Task<> GoodPictures::Draw()
{
    while(!wanted.empty())
    {
        co_await NextFrame();
        if(wanted.empty())
            break;
        const auto [frame, good] = wanted.front();
        wanted.pop_front();
        if(frame)
            frame->SetTexture(GameEntry::GoodModels().GetPicture(good));
    }
}
