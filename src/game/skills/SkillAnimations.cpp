/*
 * Puts the puppets of three hero skills onto the field's effects layer and moves them with the
 * field's clock. In the two skills that work on chosen gems, each selection adds to _markers, the
 * beam sequence then reads the gems' places from those markers, and clearing hides them and drops
 * callbacks still pending through _alive. So gems must be selected before a beam is played. The
 * third skill lays helpers over the holes, lights one of them and sends a flight there.
 */
#include "game/skills/SkillAnimations.h"

#include "core/SystemManager.h"
#include "framework/motion/MotionPaths.h"
#include "game/boosters/Flights.h"
#include "platform/display/Image.h"
#include "platform/display/Stage.h"
#include "resource/ConstantsAsset.h"

#include <numbers>

// The cat's exchange

CatUsefulSkillAnimation::CatUsefulSkillAnimation(const Pack& pictures, TQGameFieldView& field)
    : _source{pictures, "AnimSkillCatTwo", ConstantsAsset::HEROES_AND_SKILLS_ANIMATIONS[ConstantsAsset::CAT]},
      _field(field) {}

void CatUsefulSkillAnimation::playSelectGemAnimation(Point gem) {
    // Each gem gets two markers, the splash and then the paw, so two gems leave four entries in
    // _markers: 0 and 1 on the first gem, 2 and 3 on the second. The exchange relies on this
    // order.
    for (auto [puppet, entrance] : {std::pair{"AnimSplashA", "show"}, {"AnimElementPawA", "action"}}) {
        _markers.push_back(_source.addTo(_field.gemsEffectsLayer(), puppet, gem));
        _markers.back()->playThenLoop(entrance, "idle");
    }
}

void CatUsefulSkillAnimation::playBeamAnimations(std::function<void()> complete) {
    _complete = std::move(complete);
    // The front marker stands on the first gem and the back one on the last, so half their sum is
    // the middle: (100, 40) and (300, 40) give (200, 40). At least one gem must have been marked.
    const Point middle = (_markers.front()->position() + _markers.back()->position()) * 0.5f;
    _beamGlow = _source.addTo(_field.gemsEffectsLayer(), "AnimSplashA", middle);
    _beam = _source.addTo(_field.gemsEffectsLayer(), "AnimElementPawB", middle);
    _beamGlow->playThenLoop("show", "idle");
    // The markers set off only when the beam has finished rising.
    _beam->play("show", _alive.guard([this] { exchangeMarkers(); }));
}

void CatUsefulSkillAnimation::exchangeMarkers() {
    _beam->play("action");
    // Both ends are read before any marker flies, so that all paths share the same two places.
    const Point first = _markers.front()->position(), last = _markers.back()->position();
    const double seconds = throwSeconds(distanceOnStage(_field.gemsEffectsLayer(), first, last));
    for (size_t index = 0; index < _markers.size(); ++index) {
        const auto& marker = _markers[index];
        // The first half of the markers goes to the last gem and the second half to the first: of
        // four, 0 and 1 go to last, 2 and 3 to first.
        const CannonBallPath path{.from = marker->position(),
                                  .to = 2 * index < _markers.size() ? last : first};
        // The callback holds its own copy of the pointer, because landed() erases the marker from
        // _markers and still needs it afterwards.
        fly(_field.clock(), marker, path, seconds).onComplete(_alive.guard([this, marker] {
            landed(marker);
        }));
    }
}

void CatUsefulSkillAnimation::landed(const std::shared_ptr<SkillEffect>& marker) {
    std::erase(_markers, marker);
    marker->playLast("hide");
    // Of four markers the first three to land stop here; the fourth takes the beam away.
    if (!_markers.empty())
        return;
    std::exchange(_beamGlow, nullptr)->playLast("hide");
    // The caller hears of the end only after the beam has hidden. Moving _complete out means that
    // it is handed on once.
    std::exchange(_beam, nullptr)->playLast("hide", _alive.guard(std::move(_complete)));
}

// The reset comes first, so that flights and the beam's end no longer reach landed() or the
// caller. _markers is emptied before its puppets hide, which leaves it ready for a new selection.
void CatUsefulSkillAnimation::clearGemAnimations() {
    _alive.reset();
    for (const auto& marker : std::exchange(_markers, {}))
        marker->playLast("hide");
}

// The girl's three chosen gems

GirlDestroySkillAnimation::GirlDestroySkillAnimation(const Pack& pictures, TQGameFieldView& field)
    : _source{pictures, "AnimSkillRedHatOne",
              ConstantsAsset::HEROES_AND_SKILLS_ANIMATIONS[ConstantsAsset::GIRL]},
      _field(field) {}

void GirlDestroySkillAnimation::playSelectGemAnimation(Point gem) {
    _markers.push_back(_source.addTo(_field.gemsEffectsLayer(), "AnimTarget", gem));
    _markers.back()->playThenLoop("AnimTargetEmerging", "AnimTargetIdle");
}

void GirlDestroySkillAnimation::playBeamAnimations(std::function<void()> complete) {
    constexpr double FIRST_SECONDS = 0.2, BETWEEN_SECONDS = 0.05;
    // The count is set before any burst is scheduled; every burst shares one callback, and the one
    // that brings the count to zero calls complete. That takes at least one marker.
    _burstsLeft = _markers.size();
    const std::function<void()> burstEnded = _alive.guard([this, complete = std::move(complete)] {
        if (--_burstsLeft == 0)
            complete();
    });
    // Three markers burst after 0.2, 0.25 and 0.3 seconds.
    double delay = FIRST_SECONDS;
    for (const auto& marker : _markers) {
        const auto burst = _source.addTo(_field.gemsEffectsLayer(), "AnimRedEffect", marker->position());
        // This delayed call is not guarded, so a burst that is already on the layer still plays
        // and removes itself after a clear. Only the counting is dropped then.
        _field.clock().call(delay, [burst, burstEnded] { burst->playLast("RedEffect", burstEnded); });
        delay += BETWEEN_SECONDS;
    }
}

// The targets stay under their bursts until this is called. Called before the last burst has
// ended, it also keeps complete from being called.
void GirlDestroySkillAnimation::clearGemAnimations() {
    _alive.reset();
    for (const auto& marker : std::exchange(_markers, {}))
        marker->playLast("AnimTargetVanish");
}

// The girl's new cell

EmptyFieldHelperAnimation::EmptyFieldHelperAnimation(SkillEffect::Source source)
    : _source(std::move(source)) {
    _source.addTo(*this, "AnimPlusCell")->play();
}

// A repeated call leaves the running highlight alone instead of stacking a second puppet on it.
void EmptyFieldHelperAnimation::highlight() {
    if (_highlight)
        return;
    _highlight = _source.addTo(*this, "AnimSelectCell");
    _highlight->play();
}

void EmptyFieldHelperAnimation::unhighlight() {
    // Emptying the pointer is what lets a later highlight() add a new puppet.
    if (_highlight)
        std::exchange(_highlight, nullptr)->removeFromParent(true);
}

GirlUsefulSkillAnimation::GirlUsefulSkillAnimation(const Pack& pictures, TQGameFieldView& field)
    : _source{pictures, "AnimSkillRedHatTwo",
              ConstantsAsset::HEROES_AND_SKILLS_ANIMATIONS[ConstantsAsset::GIRL]},
      _field(field) {}

void GirlUsefulSkillAnimation::showHelpers(std::span<CellModel* const> holes) {
    for (const CellModel* hole : holes) {
        // The model's address serves as the key by which highlight() finds the helper again.
        const auto helper = _helpers[hole] = std::make_shared<EmptyFieldHelperAnimation>(_source);
        helper->setPosition(_field.getCellCenterPoint(hole->position()));
        _helpersLayer->add(helper);
    }
    _field.gemsEffectsLayer().add(_helpersLayer);
    // The whole layer fades at once, so the helpers need no tweens of their own.
    _helpersLayer->setAlpha(0);
    tween(_field.clock(), _helpersLayer, FADE_SECONDS).to(ALPHA, 1);
}

// A pointer that is not among the helpers, such as null, puts out every highlight.
void GirlUsefulSkillAnimation::highlight(const CellModel* hole) {
    for (const auto& [cell, helper] : _helpers)
        cell == hole ? helper->highlight() : helper->unhighlight();
}

void GirlUsefulSkillAnimation::explode(Point place) {
    const auto explosion = _source.addTo(_field.gemsEffectsLayer(), "AnimGreenExplosion", place);
    explosion->setScale(0.9f);
    explosion->playLast();
}

void GirlUsefulSkillAnimation::playFlyAnimation(Point buttonOnStage, const CellModel& hole,
                                                std::function<void()> complete) {
    constexpr float SPEED = 1200, PI = std::numbers::pi_v<float>;
    tween(_field.clock(), _helpersLayer, FADE_SECONDS).to(ALPHA, 0);
    Container& layer = _field.gemsEffectsLayer();
    // The button's place is given on the stage, while the path and the puppets use the layer's
    // coordinates.
    const CannonBallPath path{.from = layer.toLocal(buttonOnStage),
                              .to = _field.getCellCenterPoint(hole.position()),
                              .offsetCoefficient = 0.1f,
                              .rotationOffset = PI / 2};
    explode(path.from);
    // The bean is a child of the trace: it travels and grows with it, and its own spin is added on
    // top.
    const auto trace = _source.addTo(layer, "AnimTrace", path.from), bean = _source.addTo(*trace, "AnimBean");
    trace->play();
    bean->play("BeanFly");

    Tween& flight =
        fly(_field.clock(), trace, path, flightSeconds(distanceOnStage(layer, path.from, path.to), SPEED));
    flight.onUpdate([&flight, trace, bean] {
        const auto progress = static_cast<float>(flight.progress());
        // The scale goes from 1 over 2 at half way back to 1, while the bean makes one full turn.
        trace->setScale(1 + std::sin(PI * progress));
        bean->setRotation(2 * PI * progress);
    });
    flight.onComplete(_alive.guard([this, trace, bean, complete = std::move(complete)] {
        bean->removeFromParent(true);
        explode(trace->position());
        // The same puppet goes on as the growing bean, so it is set upright first. changePuppet()
        // must come before playLast(), which plays on the current puppet.
        trace->setRotation(0);
        trace->changePuppet("AnimBean");
        trace->playLast("BeanGrow", _alive.guard(complete));
    }));
}
