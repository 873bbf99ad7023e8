// Dialogs that features would like to show unasked. A feature says when its dialog is due; the prompts choose
// among those that are, so neither has to know the other.
//
//     offerings.offer(Occasion::FIRST_MAP, StarterPack{}, [sale] { return sale->isAvailable(); });
#pragma once

#include "framework/dialogs/ShowRequest.h"

#include <functional>
#include <vector>

enum class Occasion : uint8_t {
    FIRST_MAP, // the map comes up for the first time in a run
    EVERY_MAP,
    IDLE_ON_MAP, // the player has touched nothing for a while
    IDLE_IN_LEVEL,
};

class Offerings {
public:
    // `chosen` is for a feature that counts how often its dialog comes up.
    void offer(Occasion occasion, ShowRequest dialog, std::function<bool()> isDue,
               std::function<void()> chosen = nullptr) {
        _offers.push_back({occasion, std::move(dialog), std::move(isDue), std::move(chosen)});
    }

    void tellChosen(Occasion occasion, TypeKey dialog) const {
        for (const Offer& offer : _offers)
            if (offer.occasion == occasion && offer.dialog.type() == dialog && offer.chosen)
                offer.chosen();
    }

    // In the order in which they were offered.
    std::vector<ShowRequest> due(Occasion occasion) const {
        std::vector<ShowRequest> dialogs;
        for (const Offer& offer : _offers)
            if (offer.occasion == occasion && offer.isDue())
                dialogs.push_back(offer.dialog);
        return dialogs;
    }

private:
    struct Offer {
        Occasion occasion;
        ShowRequest dialog;
        std::function<bool()> isDue;
        std::function<void()> chosen;
    };

    std::vector<Offer> _offers;
};
