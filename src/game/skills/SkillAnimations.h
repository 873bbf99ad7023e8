// What is seen of the cat's and the girl's skills. None of it changes the board: each sequence calls back
// at its end, unless it was cleared before. Places are those of the board's layers.
#pragma once

#include "game/skills/SkillEffect.h"
#include "match3/view/TQGameFieldView.h"

// A paw marks each chosen gem; a beam rises between them, and the marks fly across.
class CatUsefulSkillAnimation {
public:
    CatUsefulSkillAnimation(const Pack& pictures, TQGameFieldView& field);

    void playSelectGemAnimation(Point gem);
    void playBeamAnimations(std::function<void()> complete);
    void clearGemAnimations();

private:
    void exchangeMarkers();
    void landed(const std::shared_ptr<SkillEffect>& marker);

    SkillEffect::Source _source;
    TQGameFieldView& _field;
    std::vector<std::shared_ptr<SkillEffect>> _markers;
    std::shared_ptr<SkillEffect> _beam, _beamGlow;
    std::function<void()> _complete;
    Alive _alive;
};

// A cake marks each chosen gem, and they burst one after the other.
class GirlDestroySkillAnimation {
public:
    GirlDestroySkillAnimation(const Pack& pictures, TQGameFieldView& field);

    void playSelectGemAnimation(Point gem);
    void playBeamAnimations(std::function<void()> complete);
    void clearGemAnimations();

private:
    SkillEffect::Source _source;
    TQGameFieldView& _field;
    std::vector<std::shared_ptr<SkillEffect>> _markers;
    size_t _burstsLeft = 0;
    Alive _alive;
};

// Marks one hole that may be mended.
class EmptyFieldHelperAnimation : public Container {
public:
    explicit EmptyFieldHelperAnimation(SkillEffect::Source source);

    void highlight();
    void unhighlight();

private:
    SkillEffect::Source _source;
    std::shared_ptr<SkillEffect> _highlight;
};

// A spool flies from the skill's button into the chosen hole and sews a cell there.
class GirlUsefulSkillAnimation {
public:
    GirlUsefulSkillAnimation(const Pack& pictures, TQGameFieldView& field);
    ~GirlUsefulSkillAnimation() { _helpersLayer->removeFromParent(true); }

    void showHelpers(std::span<CellModel* const> holes);
    void highlight(const CellModel* hole); // and no other
    void playFlyAnimation(Point buttonOnStage, const CellModel& hole, std::function<void()> complete);

private:
    static constexpr double FADE_SECONDS = 0.2;

    void explode(Point place);

    SkillEffect::Source _source;
    TQGameFieldView& _field;
    std::shared_ptr<Container> _helpersLayer = std::make_shared<Container>();
    std::map<const CellModel*, std::shared_ptr<EmptyFieldHelperAnimation>> _helpers;
    Alive _alive;
};
