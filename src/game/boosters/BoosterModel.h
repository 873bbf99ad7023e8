// One kind of booster, and how many of it the player has.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"

#include <string>
#include <string_view>

namespace BoosterTypes {

inline constexpr const char *BOOSTER_MAGIC_BOW = "1", *BOOSTER_MAGIC_MIRROR = "2", *BOOSTER_MAGIC_LAMP = "3";

// The keys of what is said about it, and the name of its button on the game screen.
struct Words {
    std::string_view id;
    const char *name, *hint, *button;
};
inline constexpr Words WORDS[] = {
    {BOOSTER_MAGIC_BOW, "booster_magicbow_name", "booster_fireball_hint", "BtnBoostersBow"},
    {BOOSTER_MAGIC_MIRROR, "booster_mirror_name", "booster_lightning_hint", "BtnBoostersMirror"},
    {BOOSTER_MAGIC_LAMP, "booster_magiclamp_name", "booster_tornado_hint", "BtnBoostersLamp"}};
constexpr const Words& wordsOf(std::string_view id) {
    for (const Words& words : WORDS)
        if (words.id == id)
            return words;
    return WORDS[1];
}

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
