#pragma once

struct RewardSetInfo;

// An activity's window that sells something and shows the purchase with an animation of its own.
class SellingWindow
{
public:
    virtual void BuyOver(const RewardSetInfo &reward) = 0; // the reward has already been granted

protected:
    ~SellingWindow() = default;
};
