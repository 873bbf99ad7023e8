// A hero at home. Whoever is open to the player lives there and tells of their skills when touched; the
// others still are grey cardboard.
#pragma once

#include "framework/components/Component.h"
#include "resource/AssetManagerExt.h"

#include <optional>

class CharacterAnimation;

class HomeHero : public Component {
public:
    HomeHero(int heroID, Pack pack);
    ~HomeHero() override;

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
