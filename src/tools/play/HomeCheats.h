#pragma once
#include "engine/base/Task.h"

class App;

// What only developers have on the home screen: a field for the number of the level to play, and keys. C shows the guide to the cards and X
// takes it away, N opens the notice, T gives a hundred hammers.
class HomeCheats
{
public:
    explicit HomeCheats(App &app);
    ~HomeCheats();

private:
    App &app;
    Task<> showingField;
};
