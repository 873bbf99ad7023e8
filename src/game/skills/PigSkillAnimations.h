// What is seen of the pigs' skills. Each takes all of it away when it ends.
#pragma once

#include "game/PlayStage.h"
#include "game/boosters/TargetGlow.h"
#include "game/skills/SkillEffect.h"

class Text;

// The gems of the colour under the finger glow; those of the chain have rays and are joined by links.
class PigDestroySkillAnimation {
public:
    PigDestroySkillAnimation(const Pack& pictures, TQGameFieldView& field);
    ~PigDestroySkillAnimation();

    void touchHover(const CellModel* cell);
    void applySelectEffect(const CellModel& cell);
    void applyDeselectEffect(const CellModel& cell); // and all that were chosen after it

private:
    struct Link {
        const CellModel* cell;
        std::shared_ptr<Container> view;
    };

    SkillEffect::Source _source;
    TQGameFieldView& _field;
    TargetGlow _glow;
    int _hoveredType = GemTypes::HAS_NO_GEM_TYPE;
    std::vector<Link> _chain;
};

// The ice of the freeze is drawn as a tea break: a tea bag flies to the counter, a cosy comes down over it,
// and the last seconds are counted beside it. It follows the counter when the screen is laid out anew.
class PigUsefulSkillAnimation {
public:
    explicit PigUsefulSkillAnimation(const PlayStage& stage);
    ~PigUsefulSkillAnimation();

    void update(int secondsLeft);

    // Nothing in the game calls this yet.
    void playIceActive(); // for the seconds that are left

private:
    void followCounter();
    void land();

    const PlayStage& _stage;
    SkillEffect::Source _source;
    std::shared_ptr<Container> _layer = std::make_shared<Container>(); // (0, 0) is the counter's middle
    std::shared_ptr<SkillEffect> _ice;
    std::shared_ptr<Text> _countdown;
    int _secondsLeft = 0;
    Clock& _clock;
    Alive _alive;
};
