// Requests that only go through the network and into the statistics; the game server hears nothing of them.
#pragma once

#include "social/FriendsService.h"

// Offers several kinds of request that all end in sendRequest(), with the same message and
// callback but a different report. It keeps no state between calls, so requests may overlap.
class RequestController {
public:
    static constexpr const char *RESPONSE_INVITED_FIELD = "invited", *RESPONSE_SENT_FIELD = "sent";
    // askHelp() compares its help type with these by content.
    static constexpr const char *HELP_TYPE_LIVES = "helpLives", *HELP_TYPE_MOVES = "helpMoves";
    static constexpr const char *GIFT_TYPE_LIFE = "life", *GIFT_TYPE_MOVES = "moves",
                                *GIFT_TYPE_TIME = "time";

    using IDs = FriendsService::IDs;
    using Callback = std::function<void(const Json& answer)>; // whatever the network says; may be none
    // Used for the statistics alone; the network receives just the ids and the message.
    struct Gift {
        std::string type, name;
        int amount;
    };

    // Social is kept by reference and must outlive this object.
    explicit RequestController(Social& social) : _social(social) {}

    void invite(const IDs& friendIDs, const std::string& message, Callback callback);
    void askHelp(const IDs& friendIDs, const std::string& message, std::string_view helpType,
                 Callback callback);
    void sendGift(const IDs& friendIDs, const std::string& message, const Gift& gift, Callback callback);
    // Counted in the statistics as a gift, since it is passed on unchanged.
    void sendHelp(const IDs& friendIDs, const std::string& message, const Gift& gift, Callback callback) {
        sendGift(friendIDs, message, gift, std::move(callback));
    }
    // Without a report nothing is counted, and the callback may be empty too.
    void sendRequest(const IDs& friendIDs, const std::string& message, Callback callback,
                     std::function<void(const SentRequest&)> report = nullptr);

private:
    Social& _social;
};
