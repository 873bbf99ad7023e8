// One kind of booster, and how many of it the player has.
#pragma once

#include "platform/basics/Event.h"

#include <string>
#include <string_view>

namespace BoosterTypes {

inline constexpr const char *BOOSTER_MAGIC_BOW = "1", *BOOSTER_MAGIC_MIRROR = "2", *BOOSTER_MAGIC_LAMP = "3";

// The keys of what is said about it, and the name of its button on the game screen.
struct Words {
    std::string_view id, key; // the key is its name in the shop
    const char *name, *hint, *button;
};
inline constexpr Words WORDS[] = {
    {BOOSTER_MAGIC_BOW, "bow", "booster_magicbow_name", "booster_fireball_hint", "BtnBoostersBow"},
    {BOOSTER_MAGIC_MIRROR, "mirror", "booster_mirror_name", "booster_lightning_hint", "BtnBoostersMirror"},
    {BOOSTER_MAGIC_LAMP, "lamp", "booster_magiclamp_name", "booster_tornado_hint", "BtnBoostersLamp"}};
// An unknown booster is spoken of as the mirror.
constexpr const Words& wordsOf(std::string_view id) {
    for (const Words& words : WORDS)
        if (words.id == id)
            return words;
    return WORDS[1];
}
// The key of its name among the texts; none for a name that the shop has and the game doesn't know.
constexpr const char* nameOf(std::string_view key) {
    for (const Words& words : WORDS)
        if (words.key == key)
            return words.name;
    return nullptr;
}

}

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
