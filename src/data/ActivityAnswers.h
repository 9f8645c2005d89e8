#pragma once

// What the player's records ask the activities. These answers are those of a game without any; the activities give their own.
class ActivityAnswers
{
public:
    virtual ~ActivityAnswers() = default;

    // What a won level adds to each
    virtual bool CollectsGoods() const { return false; } // its golden goods count
    virtual bool FillsStarChest() const { return false; }
    virtual bool FillsLevelChest() const { return false; }
    virtual int BattlePassProgress(int /*levelHard*/) const { return 0; }
    virtual int InstanceTickets(int /*levelHard*/) const { return 0; }
    virtual bool DungeonFillsBattlePass() const { return false; }

    // Something waits on the home screen, with these stars and levels not yet counted there.
    virtual bool NeedReturnToMainMenu(int /*stars*/, int /*levels*/) const { return false; }
    virtual bool PigCanBeBought() const { return false; }
};
