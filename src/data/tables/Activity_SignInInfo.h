#pragma once

// The reward for a day of signing in.
struct Activity_SignInInfo
{
    int id = 0;
    int Group = 0, DayCnt = 0, RewardSetID = 0;

    static void Columns(auto &&column)
    {
        column("id", &Activity_SignInInfo::id);
        column("Group", &Activity_SignInInfo::Group);
        column("DayCnt", &Activity_SignInInfo::DayCnt);
        column("RewardSetID", &Activity_SignInInfo::RewardSetID);
    }
};
