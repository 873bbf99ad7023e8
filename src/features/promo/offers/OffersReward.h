// Shows the presents that the player has got for what was done in another game.
#pragma once

#include "features/promo/offers/OfferRecords.h"
#include "framework/dialogs/DialogManager.h"

struct OffersPresent {
    std::vector<StepsVO> steps; // each has its own dialog, the last one first
};

class OffersReward : public DialogFor<OffersPresent> {
public:
    OffersReward() { setViewClassName("PopupsPack_1.PopupReward"); }

    // The first present of a step, in the part of a dialog that has a picture for each kind.
    static void showPrize(const StepsVO& step, Container& plate);
    // Whatever tells of several steps has a dialog for each, the last one first.
    template <class Request> static void showOthers(Request request) {
        if (request.steps.size() < 2)
            return;
        request.steps.pop_back();
        dialogManager()->show(std::move(request));
    }

private:
    void assignView() override;
    void updateTexts() override;
    void onHideComplete() override;
    StepsVO step() const { return arguments().steps.empty() ? StepsVO() : arguments().steps.back(); }
};
