#pragma once

// What the player's records ask of the activities. The defaults mean that no activity is running. Higher layers ask the activities
// directly: see activities/core/Roles.h.
class ActivityAnswers
{
public:
    virtual ~ActivityAnswers() = default;

    virtual bool CollectsGoods() const { return false; } // golden goods count
    virtual bool FillsStarChest() const { return false; }
    virtual bool FillsLevelChest() const { return false; }
    virtual int BattlePassProgress(int /*levelHard*/) const { return 0; } // keys that the level earns
    virtual int InstanceTickets(int /*levelHard*/) const { return 0; }    // tickets that the level earns
    virtual bool DungeonFillsBattlePass() const { return false; }
    virtual bool PigCanBeBought() const { return false; }
    // True if something waits on the home screen, given these stars and levels that have not been booked there yet.
    virtual bool NeedReturnToMainMenu(int /*stars*/, int /*levels*/) const { return false; }
};
