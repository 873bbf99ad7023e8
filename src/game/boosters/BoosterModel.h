// One kind of booster, and how many of it the player has.
#pragma once

#include "platform/Event.h"
#include "platform/Json.h"

#include <string>

namespace BoosterTypes {

inline constexpr const char *BOOSTER_MAGIC_BOW = "1", *BOOSTER_MAGIC_MIRROR = "2", *BOOSTER_MAGIC_LAMP = "3";

}

class BoosterModel : public EventDispatcher {
public:
    static constexpr Event<> CHANGE{"change"};

    explicit BoosterModel(std::string id) : _id(std::move(id)) {}

    const std::string& id() const { return _id; }
    int amount() const { return _amount; }
    void setAmount(int amount) {
        _amount = amount;
        dispatch(CHANGE);
    }

    bool isAlreadyOpen = false; // the player was told of it in this run of the game

private:
    std::string _id;
    int _amount = 0;
};
