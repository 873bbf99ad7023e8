/*
 * Answers small questions about offers from the models alone, without starting or completing one.
 * The list of accepted offers can be absent or present but empty, and the functions here keep
 * these two states apart where it matters.
 */
#include "attic/presents/OfferQuestions.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "features/promo/offers/Offers.h"
#include "features/promo/offers/OffersHelper.h"
#include "player/PlayerController.h"

bool canShowRewards(OffersModel model) {
    return !model.getRewardSteps().empty();
}

void clearAccList(OffersModel& model) {
    // This leaves an empty list, not an absent one, so checkCompletedOfferSteps then reports no
    // offers rather than no data.
    model.accepted.emplace();
}

int indexOfferVO(const OffersModel& model) {
    // The answer is 0 for a list of whatever length, and -1 for an empty or absent one.
    return model.accepted && !model.accepted->empty() ? 0 : -1;
}

bool isOfferAvailable(const OfferVO& offer) {
    return OffersHelper::isMobileFacebook() ||
           (offer.platformTo != OfferType::SOC && offer.platformFrom != OfferType::MOB);
}

void checkCompletedOfferSteps(SystemManager& systemManager) {
    const OffersHelper& helper = *systemManager.getController<OffersHelper>();
    const auto& accepted = systemManager.getModel<Offers>()->model().accepted;
    if (!accepted)
        return Log::log(OffersHelper::LOG, &helper, "checkCompletedOfferSteps :: no acceptedData");
    if (accepted->empty())
        return Log::log(OffersHelper::LOG, &helper, "checkCompletedOfferSteps :: no acceptedOffers");
    const int level = systemManager.getController<PlayerController>()->mePlayerModel().level();
    for (const AcceptedVO& offer : *accepted)
        for (const StepsVO& step : offer.steps)
            if (step.quest == StepsVO::INSTALL || (step.quest == StepsVO::LEVEL && step.quest_count == level))
                Log::log(OffersHelper::LOG, &helper, "OffersHelper :: callStepCompleted", step.step_id);
}
