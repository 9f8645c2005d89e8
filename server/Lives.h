#pragma once
#include "net/protocol/Messages.pb.h"
#include "server/World.h"

pb::Bank BankOf(World &world, long long player);

// Gives a life to a player who asked for it. Throws a Refusal if the request is complete, is the giver's own, or was answered by the giver
// before.
void GiveLife(World &world, const Person &giver, long long ask);

static constexpr int livesPerAsk = 5;
