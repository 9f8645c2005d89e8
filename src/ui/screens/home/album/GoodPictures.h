#pragma once
#include "engine/base/Task.h"
#include "engine/gui/Picture.h"
#include <deque>
#include <string>

// Shows pictures of goods in frames. Renders only one picture at a time, because a whole page at once would cause a visible delay.
class GoodPictures
{
public:
    void Show(gui::Loader &frame, const std::string &good);

private:
    Task<> Draw();

    std::deque<std::pair<Weak<gui::Loader>, std::string>> wanted;
    Task<> drawing;
};
