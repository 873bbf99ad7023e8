// Asks the offers server for the player's offers, and tells it what they accept and reach.
#pragma once

#include "core/URLRequester.h"
#include "features/promo/OfferRecords.h"
#include "features/promo/Promotion.h"

// Whom the server is asked for.
struct OffersServiceVO {
    std::string server; // its address, up to the last "/"
    std::string appId;
    std::string userId;
    std::string mobileUserId; // that of the phone, where the player is known by another one
    PromotionAudience audience;
};

class OffersService {
public:
    static constexpr const char* LOG = "CrossPromo_Offers";
    using Answered = std::function<void(std::optional<OffersAnswer>)>; // none after any failure

    // Forgets an answer that is still on its way.
    void load(OffersServiceVO player, Answered answered);
    void accept(const OfferVO& offer);
    void complete(const AcceptedVO& offer, const StepsVO& step, int level);

private:
    void ask(const std::string& userId, Answered answered);
    // One after the other, so that the server hears of them in their order.
    void tell(const char* what, const std::string& userId, HttpValues values);
    bool hasTwoIds() const { return !_player.mobileUserId.empty() && _player.mobileUserId != _player.userId; }

    OffersServiceVO _player;
    URLRequester _question;
    URLRequesterQueue _reports;
};
