#pragma once

// Selects the endless treasure chain for players who unlock its steps with videos.
struct Activity_ETLayerAD
{
    int id = 0;
    int RewardADControllerID = 0, RewardConfigId = 0, RewardConfigId2 = 0;

    static void Columns(auto &&column)
    {
        column("id", &Activity_ETLayerAD::id);
        column("RewardADControllerID", &Activity_ETLayerAD::RewardADControllerID);
        column("RewardConfigId", &Activity_ETLayerAD::RewardConfigId);
        column("RewardConfigId2", &Activity_ETLayerAD::RewardConfigId2);
    }
};
