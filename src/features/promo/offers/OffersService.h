// Asks the offers server for the player's offers, and tells it what they accept and reach.
#pragma once

#include "features/promo/PromotionAudience.h"
#include "features/promo/offers/OfferRecords.h"
#include "platform/basics/Event.h"

#include <deque>

// Whom the server is asked for.
struct OffersServiceVO {
    std::string server; // its address, up to the last "/"
    std::string appID;
    std::string userId;
    std::string mobileUserId; // that of the phone, where the player is known by another one
    PromotionAudience audience;

    Json data() const;
    bool hasTwoIds() const { return !mobileUserId.empty() && mobileUserId != userId; }
};

class OffersService {
public:
    using Answered = std::function<void(std::optional<OffersModel>)>; // none after any failure

    void stop() { _question = {}; } // an answer that is still on its way is forgotten
    void load(OffersServiceVO player, Answered answered);
    void doAcceptRequest(const OfferVO& offer);
    // These go out one after the other, so that the server hears of the steps in their order.
    void doneOfferRequest(int level, const AcceptedVO& offer, const StepsVO& step);

private:
    // Something that a player has done, as the server is told of it.
    struct Message {
        OffersServiceVO player; // somebody else may have logged in by the time it is sent
        const char *title, *path;
        std::vector<std::pair<const char*, int>> values;
        bool isCopied; // a copy goes out under the phone's id, and nobody waits for its answer
    };

    void ask(const char* title, const std::string& userId, std::function<void(const HttpAnswer&)> ended);
    void askAsPhone(std::optional<OffersModel> first, Answered answered);
    void sendNextCompletion();
    void tell(const Message& message, std::function<void()> ended);

    OffersServiceVO _player;
    HttpTransfer _question;
    std::deque<Message> _completions; // the first is on its way
    Alive _alive;
};
