// What could be asked of the offers of other games.
#pragma once

#include "features/promo/offers/OfferRecords.h"

class SystemManager;

bool canShowRewards(OffersModel model);
void clearAccList(OffersModel& model);
int indexOfferVO(const OffersModel& model);
bool isOfferAvailable(const OfferVO& offer);
void checkCompletedOfferSteps(SystemManager& systemManager); // only writes them into the log
