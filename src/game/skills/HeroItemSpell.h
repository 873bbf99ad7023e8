// A hero's skill on the game screen: its picture, a ring that fills with every matched gem of its colour, and
// a light once it can be used.
#pragma once

#include "heroes/HeroTypes.h"
#include "hud/CircularProgressBar.h"
#include "hud/GameButtons.h"

class SkillEffect;

class HeroItemSpell : public TQButton {
public:
    explicit HeroItemSpell(Pack pictures, HeroTypes::SkillKind skill);

    HeroTypes::SkillKind skill() const { return _skill; }
    void incrementProgress(int units); // one has arrived

private:
    void assignView() override;
    void unassignView() override;
    void showSkill();
    void update(); // as the heroes' controller counts
    void show();

    const Pack _pictures;
    const HeroTypes::SkillKind _skill;
    int _count = 0, _fullCharge = 0;
    std::shared_ptr<CircularProgressBar> _ring;
    std::shared_ptr<DisplayObject> _glow; // behind the picture, while it is full
};
