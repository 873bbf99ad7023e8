// One kind of booster, and how many of it the player has.
#pragma once

#include "match3/match/BoosterTypes.h"
#include "platform/basics/Event.h"

#include <string>

class BoosterModel : public EventDispatcher {
public:
    static constexpr Event<> CHANGE{"change"};

    explicit BoosterModel(std::string id) : _id(std::move(id)) {}

    const std::string& id() const { return _id; }
    int amount() const { return _amount; }
    const std::string& name() const { return _name; } // as the server last told it
    void updateData(int amount, std::string name) {
        _amount = amount;
        _name = std::move(name);
        dispatch(CHANGE);
    }

private:
    std::string _id, _name;
    int _amount = 0;
};
