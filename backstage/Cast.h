// Backstage's networks and their people. Everybody is everybody's friend.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>

namespace backstage {

inline constexpr const char* NETWORKS[] = {"fb", "vk", "ok", "mm"};

constexpr bool isNetwork(std::string_view code) {
    return std::ranges::count(NETWORKS, code) > 0;
}

struct Person {
    const char* id; // also the name of the face in content/backstage/
    const char *firstName, *lastName;
    bool isWoman;
    int level; // 0 for somebody who doesn't play yet
    enum Trait { PLAIN, ONLINE, VIP, STUCK, AWAY } trait = PLAIN;

    bool plays() const { return level > 0; }
    std::string faceAddress(const std::string& site) const {
        return site + "/content/backstage/" + id + ".jpg";
    }
};

inline constexpr const char* PLAYER = "wanderer";

inline constexpr Person CAST[] = {
    {PLAYER, "Wanderer", "of the Woods", false, 1},
    {"hansel", "Hansel", "Breadcrumb", false, 2},
    {"gretel", "Gretel", "Breadcrumb", true, 4, Person::ONLINE},
    {"pinocchio", "Pinocchio", "Pinewood", false, 6, Person::STUCK},
    {"rapunzel", "Rapunzel", "Tower", true, 9},
    {"aladdin", "Aladdin", "Lamplight", false, 13, Person::ONLINE},
    {"vasilisa", "Vasilisa", "the Wise", true, 19, Person::VIP},
    {"gerda", "Gerda", "Rosebush", true, 27, Person::AWAY},
    {"merlin", "Merlin", "Starcloak", false, 38},
    {"kai", "Kai", "Snowflake", false, 0},
    {"alice", "Alice", "Teacup", true, 0, Person::ONLINE},
    {"sinbad", "Sinbad", "the Sailor", false, 0},
    {"yaga", "Yaga", "Henleg", true, 0},
};

constexpr const Person* findPerson(std::string_view id) {
    for (const Person& person : CAST)
        if (person.id == id)
            return &person;
    return nullptr;
}

// Somebody who doesn't play is invited under a token, which is the id with this before it.
inline constexpr std::string_view INVITE_PREFIX = "invite-";

constexpr const Person* findRecipient(std::string_view idOrToken) {
    return findPerson(idOrToken.substr(idOrToken.starts_with(INVITE_PREFIX) ? INVITE_PREFIX.size() : 0));
}

}
