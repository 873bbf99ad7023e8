// Asks the offers server for the player's offers, and tells it what they accept and reach.
#pragma once

#include "features/promo/OfferRecords.h"
#include "features/promo/PromotionAudience.h"
#include "platform/basics/Event.h"

#include <deque>

// Whom the server is asked for.
struct OffersServiceVO {
    std::string server; // its address, up to the last "/"
    std::string appId;
    std::string userId;
    std::string mobileUserId; // that of the phone, where the player is known by another one
    PromotionAudience audience;

    Json data() const;
};

class OffersService {
public:
    static constexpr const char* LOG = "CrossPromo_Offers";
    using Answered = std::function<void(std::optional<OffersModel>)>; // none after any failure

    // Forgets an answer that is still on its way.
    void load(OffersServiceVO player, Answered answered);
    void doAcceptRequest(const OfferVO& offer);
    // These go out one after the other, so that the server hears of the steps in their order.
    void doneOfferRequest(int level, const AcceptedVO& offer, const StepsVO& step);

private:
    struct Completion {
        int offerId, level, stepId;
    };

    void ask(bool isForPhone, Answered answered);
    void sendNextCompletion();
    // With a copy under the phone's id where `isCopied`. Nobody waits for the copy.
    void tell(const std::string& title, const char* path, Json values, bool isCopied,
              std::function<void()> ended);
    bool hasTwoIds() const { return !_player.mobileUserId.empty() && _player.mobileUserId != _player.userId; }

    OffersServiceVO _player;
    HttpTransfer _question;
    std::deque<Completion> _completions; // the first is on its way
    Alive _alive;
};
