// Each time that somebody has logged in, asks the game server how much they pay for the game, and tells the
// adverts for other games whom they would speak to.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"

class SystemManager;

struct PromotionAudience {
    int age = 0; // in years; 0 where the player doesn't say
    int gender = 0;
    int level = 0;
    int paidType = 0;
    int daysInGame = 0;
    std::string country;
};

class Promotion : public EventDispatcher {
public:
    static constexpr const char* LOG = "Promotion";
    static constexpr Event<PromotionAudience> AUDIENCE_KNOWN{"audienceKnown"};

    // The mobile controller must be registered before.
    explicit Promotion(SystemManager& systemManager);

    // Of somebody born on "1990-3-25", at a moment in seconds since 1970.
    static int ageOf(const std::string& birthday, int64_t now);

    // Opens another game's page outside of this one. Only web and store pages: the address is a server's.
    static bool open(const std::string& address);
    // The page in the store's own program, where the address names the game by its id.
    static std::string inStore(const std::string& address);

private:
    void askPaidType();
    void paidTypeAnswered(const Json& data);

    SystemManager& _systemManager;
    Listener _loginListener;
    Alive _alive;
};
