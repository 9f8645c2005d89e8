#pragma once
#include "ui/screens/home/shop/ShopList.h"
#include <functional>

namespace gui
{
class Component;
}

// Draws the rows of the shop. Components are reused, so each call sets everything in the row.
namespace ShopRows
{
std::string GetURL(ShopListType type); // component for this type of row

// `take` is called when the row or its button is tapped.
void Render(gui::Component &item, const ShopListData &row, const std::function<void()> &take);

void ShowTimeLeft(gui::Component &item, const SpecialBundleData &offer); // for the featured row
}
