/*
 * Gathers the offer activities for the window tests and adds The<T>(), which fetches the live
 * instance that the data manager holds, not a copy.
 */
#pragma once
#include "activities/offers/ActivityBreakIce.h"
#include "activities/offers/ActivityFestival.h"
#include "activities/offers/ActivityLimitedGifts.h"
#include "activities/offers/ActivityNewPlayerBundle.h"
#include "activities/offers/ActivityNoAd.h"
#include "activities/offers/ActivityPreroundBuff.h"
#include "activities/offers/ActivitySurprise.h"
#include "tests/support/Belongings.h"

template <class T> T &The() { return GameEntry::DataManager().Get<T>(); }
