#pragma once
#include "engine/base/Task.h"
#include "engine/gui/Picture.h"
#include <deque>
#include <string>

// Fills frames with pictures of goods, one after the other: each has to be drawn first, and a page of them at once would be felt.
class GoodPictures
{
public:
    void Show(gui::Loader &frame, const std::string &good);

private:
    Task<> Draw();

    std::deque<std::pair<Weak<gui::Loader>, std::string>> wanted;
    Task<> drawing;
};
