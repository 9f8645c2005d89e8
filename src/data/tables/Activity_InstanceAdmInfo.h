/*
 * Keeps one ticket count per difficulty side by side in a row, each 0 until set, and offers them
 * to a visitor by column name.
 */
#pragma once

// Tickets for a won level, by its difficulty.
struct Activity_InstanceAdmInfo
{
    int id = 0;
    int NormalAdmCnt = 0, DifficultAdmCnt = 0, VeryDifficultAdmCnt = 0;

    static void Columns(auto &&column)
    {
        column("id", &Activity_InstanceAdmInfo::id);
        column("NormalAdmCnt", &Activity_InstanceAdmInfo::NormalAdmCnt);
        column("DifficultAdmCnt", &Activity_InstanceAdmInfo::DifficultAdmCnt);
        column("VeryDifficultAdmCnt", &Activity_InstanceAdmInfo::VeryDifficultAdmCnt);
    }
};
