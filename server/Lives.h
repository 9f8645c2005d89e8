#pragma once
#include "net/protocol/Messages.pb.h"
#include "server/World.h"

pb::Bank BankOf(World &world, long long player);

// A life for whoever asked. Throws a Refusal when the ask is settled, the giver's own, or was answered by them before.
void GiveLife(World &world, const Person &giver, long long ask);

static constexpr int livesPerAsk = 5;
