// A letter from a friend, or from the cat: a present, or a wish. It lies on the game server until the player
// accepts it.
#pragma once

#include "platform/basics/Json.h"

#include <limits>

enum class MailType {
    GIFT = 1,
    LIFE = 2,
    ASK_LIFE = 3,
    MOVES = 4,
    TIME = 5,
    JAMMED_HELP = 46, // for whoever can't get past a level
    ASK_RESOURCE = 51,
    RESOURCE = 52
};

constexpr bool isAsking(MailType type) {
    return type == MailType::ASK_LIFE || type == MailType::ASK_RESOURCE;
}

struct MailItemVO {
    static constexpr const char* LOG = "game.mail.letter";
    static constexpr const char* CAT_ID = "3"; // the hero writes as well, and wants nothing back

    // None where the server's record is wrong; the log says why.
    static std::optional<MailItemVO> read(const Json& record);

    int64_t id = 0;
    MailType mailType = MailType::GIFT;
    std::string userFromID;
    std::string requestID; // of the social network
    bool backReward = false;
    int64_t expires = 0; // a moment of the server's time

    int lifetime() const;                            // the seconds left
    bool isFake() const { return requestID == "0"; } // no request of a network stands behind it
    // The sender gets something back before it is accepted.
    bool isRequest() const { return backReward && userFromID != CAT_ID; }
};

// Letters of one kind, which are accepted together.
struct MailGroup {
    MailType mailType = MailType::GIFT;
    std::vector<MailItemVO> list;

    int minLifetime() const;
    std::vector<int64_t> mailIDs() const;
    std::vector<std::string> requestUserIDs() const; // a friend stands here once for each such letter
};
