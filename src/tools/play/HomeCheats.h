#pragma once
#include "engine/base/Task.h"

class App;

// Developer controls on the home screen: an input for the number of the level to play, and keys. C shows the guide to the cards, X removes
// it, K grants card debris, N opens the notice, T grants hammers.
class HomeCheats
{
public:
    explicit HomeCheats(App &app);
    ~HomeCheats();

private:
    App &app;
    Task<> showingField;
};
