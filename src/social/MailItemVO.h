// A letter from a friend, or from the cat: a present, or a wish. It lies on the game server until the player
// accepts it.
#pragma once

#include "platform/basics/Json.h"
#include "player/HeroIDs.h"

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
    static constexpr int FOR_EVER = std::numeric_limits<int>::max(); // the lifetime of one that doesn't end

    // None where the server's record is wrong; the log says why.
    static std::optional<MailItemVO> read(const Json& record);
    static std::vector<MailItemVO> readAll(const Json& list);

    int64_t id = 0;
    MailType mailType = MailType::GIFT;
    std::string userFromID;
    std::string requestID; // of the social network
    bool backReward = false;
    int64_t sendDate = 0; // milliseconds since 1970
    int64_t expires = 0;  // a moment of the server's time

    int lifetime() const;                            // the seconds left
    bool isFake() const { return requestID == "0"; } // no request of a network stands behind it
    bool isFromCat() const { return userFromID == std::to_string(HeroTypes::CAT_ID); }
    // The sender gets something back before it is accepted. The cat wants nothing.
    bool isRequest() const { return backReward && !isFromCat(); }
    bool operator==(const MailItemVO&) const = default;
};

// Letters of one kind, which are accepted together.
struct UpdatedMailItemVO {
    MailType mailType = MailType::GIFT;
    std::vector<MailItemVO> list;

    int minLifetime() const;
    std::vector<int64_t> mailIDArray() const;
    std::vector<std::string> requestUserIDArray() const; // a friend stands here once for each such letter
    bool operator==(const UpdatedMailItemVO&) const = default;
};
