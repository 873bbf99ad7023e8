// A hero at home. Whoever is open to the player lives there and tells of their skills when touched; the
// others are still grey cardboard, with a lock that names the level which opens it.
#pragma once

#include "framework/components/Component.h"
#include "resource/AssetManagerExt.h"

#include <optional>

class CharacterAnimation;

class BaseHero : public Component {
public:
    BaseHero(int heroID, Pack pack);
    ~BaseHero() override;

    void greet();

private:
    void assignView() override;
    void unassignView() override;
    void updateView();
    void touched();

    int _heroID;
    Pack _pack;
    std::optional<bool> _isOpen; // as it is shown
    std::unique_ptr<CharacterAnimation> _figure;
};
