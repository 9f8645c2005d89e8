/*
 * Holds a segment's icon number, its chance as a whole number and its reward set, and names these
 * columns for a visitor.
 */
#pragma once

// A segment of the prize wheel.
struct Activity_TurnTableInfo
{
    int id = 0;
    int IconIndex = 0, Probability = 0, RewardSetID = 0;

    static void Columns(auto &&column)
    {
        column("id", &Activity_TurnTableInfo::id);
        column("IconIndex", &Activity_TurnTableInfo::IconIndex);
        column("Probability", &Activity_TurnTableInfo::Probability);
        column("RewardSetID", &Activity_TurnTableInfo::RewardSetID);
    }
};
