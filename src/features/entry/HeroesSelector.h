// Shows the heroes one at a time. Whoever stands on stage goes along into the next level.
#pragma once

#include "framework/components/Component.h"
#include "resource/AssetManagerExt.h"

class GUIView;

class HeroesSelector : public Component {
public:
    static constexpr const char* LOG = "Heroes";
    static constexpr Event<> CHANGE{"change"}; // another hero came on stage

    explicit HeroesSelector(Pack pack) : _pack(std::move(pack)) {}

    void nextHero() { showHero(_index + 1); }
    void previousHero() { showHero(_index - 1); }
    void selectLastAvailableHero();

    std::string getHeroName() const; // in the player's language
    bool isHeroEnabled() const;      // the cat may go along even while he is still grey

private:
    void assignView() override;
    void unassignView() override;
    void showHero(int index);

    Pack _pack;
    int _index = 0;
    Rect _room;
    std::shared_ptr<GUIView> _hero;
};
