#pragma once
#include "ui/screens/home/shop/ShopList.h"
#include <functional>

namespace gui
{
class Component;
}

// How the rows of the shop look. Their components are used again and again, so each time all of one is written anew.
namespace ShopRows
{
std::string GetURL(ShopListType type); // of the component for such a row

// `take` is what a tap does, on the row or on its button.
void Render(gui::Component &item, const ShopListData &row, const std::function<void()> &take);

void ShowTimeLeft(gui::Component &item, const SpecialBundleData &offer); // of the featured row
}
