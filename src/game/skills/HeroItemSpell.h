// A hero's skill on the game screen: its picture, a ring that fills with every matched gem of its colour, and
// a light once it can be used.
#pragma once

#include "framework/widgets/ZButton.h"
#include "game/skills/SkillEffect.h"
#include "heroes/HeroTypes.h"
#include "hud/widgets/CircularProgressBar.h"

class HeroItemSpell : public ZButton {
public:
    static constexpr const char* LOG = "HeroItemSpell";

    HeroItemSpell(Pack pictures, HeroTypes::SkillKind skill);

    HeroTypes::SkillKind skill() const { return _skill; }
    void incrementProgress(int units);
    // While the skill is aimed a cross on its button says that a tap puts it back.
    void showAimed(bool isAimed);

private:
    void assignView() override;
    void unassignView() override;
    std::shared_ptr<DisplayObject> addPicture(const char* place, const std::string& name);
    void showSkill();
    void readCount();
    void showCharge();

    const Pack _pictures;
    const HeroTypes::SkillKind _skill;
    int _count = 0, _fullCharge = 0;
    std::shared_ptr<CircularProgressBar> _ring;
    std::shared_ptr<SkillEffect> _glow;                 // behind the picture, while it is full
    std::vector<std::shared_ptr<DisplayObject>> _added; // to the view, which outlasts a restart
};
