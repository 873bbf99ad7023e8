// The three skills of the hero who goes along, each with a ring that shows its charge. Those that the hero
// has not learned yet are grey and locked.
#pragma once

#include "framework/components/Component.h"
#include "heroes/HeroTypes.h"
#include "resource/AssetManagerExt.h"

#include <array>

class CircularProgressBar;
class Image;

class HeroSkillsBar : public Component {
public:
    explicit HeroSkillsBar(Pack pack) : _pack(std::move(pack)) {}

    void showSkillsForActivatedHero();
    void setFullSkillProgressForTutorial(HeroTypes::SkillKind skill); // until another hero comes on stage
    void createSkillItems(); // one in each of the next frames; then they fade in

private:
    struct Slot {
        std::shared_ptr<CircularProgressBar> ring;
        std::shared_ptr<Image> icon, lock;
    };
    void assignView() override;
    void unassignView() override;
    Slot makeSlot(int number);
    void fillSlots();
    void animateShow();
    float charge(int number) const;

    Pack _pack;
    std::vector<Slot> _slots;
    int _fullSkill = 0; // the number of the one that a lesson shows as charged
};
