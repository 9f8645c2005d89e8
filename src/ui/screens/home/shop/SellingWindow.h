#pragma once

struct RewardSetInfo;

// The window of an activity that sells something, and has its own way to show that it was bought.
class SellingWindow
{
public:
    virtual void BuyOver(const RewardSetInfo &reward) = 0; // it is the player's already

protected:
    ~SellingWindow() = default;
};
