#include "game/boosters/BoosterCommands.h"

#include "framework/motion/MotionPaths.h"
#include "game/boosters/BoosterModel.h"
#include "game/boosters/BoosterPuppet.h"
#include "match3/effects/BoardSound.h"
#include "match3/mechanics/patterns/ColorCollectorPattern.h"
#include "match3/mechanics/patterns/EraseCellContentPattern.h"
#include "match3/mechanics/patterns/GemsTransformPattern.h"
#include "match3/view/TQGameFieldView.h"

// The bow

MagicBowBoosterCommand::MagicBowBoosterCommand(const PlayStage& stage)
    : AbstractBoosterCommand(BoosterTypes::BOOSTER_MAGIC_BOW, stage,
                             {"AnimBoosterBow", "BowEmerging", "BowIdle", "BowIdle", "BowAction"}) {}

std::unique_ptr<BaseBoosterBehaviorPattern> MagicBowBoosterCommand::createPattern() {
    return std::make_unique<EraseCellContentPattern>(session());
}

void MagicBowBoosterCommand::use() {
    constexpr double ARROW_SECONDS = 0.7;
    _juggler->call(ARROW_SECONDS, [this] { shoot(); });
}

void MagicBowBoosterCommand::shoot() {
    if (!behaviorPattern().applyToCell(target())) {
        // A butterfly that has come out flies off with the next arrow.
        const BaseGemModel* gem = target()->gem();
        const bool isOut = gem && gem->type() == GemTypes::BUTTERFLY_3;
        BoardSound::play(isOut ? SoundType::COLLECT_BUTTERFLY : SoundType::TRANSFORM_BUTTERFLY);
        if (isOut)
            return use();
    }
    commandComplete();
}

// The mirror

MirrorBoosterCommand::MirrorBoosterCommand(const PlayStage& stage)
    : AbstractBoosterCommand(BoosterTypes::BOOSTER_MAGIC_MIRROR, stage,
                             {"AnimBoosterMirror", "AnimMirrorEmerging", "AnimMirrorHover", "AnimMirrorOut",
                              "AnimMirrorClick", 1.5f}) {}

std::unique_ptr<BaseBoosterBehaviorPattern> MirrorBoosterCommand::createPattern() {
    return std::make_unique<ColorCollectorPattern>(session());
}

// It shows what it would draw in.
void MirrorBoosterCommand::hoverOnAnimation() {
    AbstractBoosterCommand::hoverOnAnimation();
    constexpr float SCALE = 0.7f;
    const auto gem = viewOf(*target());
    for (const char* name : {"Container", "Container_0"})
        if (Bone* bone = puppet() && gem ? puppet()->bone(name) : nullptr) {
            auto image = std::make_shared<Container>();
            image->add(gem->copy());
            image->at(0)->setPosition({});
            image->at(0)->setScale(SCALE);
            bone->setDisplay(std::move(image));
        }
}

void MirrorBoosterCommand::use() {
    constexpr double SHAKE_SECONDS = 0.5;
    constexpr int SHAKES = 5;
    if (fieldView())
        fieldView()->shake(3);
    for (const CellModel* cell : behaviorPattern().getTargetCells())
        if (const auto gem = viewOf(*cell))
            gem->animate({.kind = GemAnimation::VIBRATION,
                          .seconds = SHAKE_SECONDS / SHAKES,
                          .repeatCount = SHAKES - 1,
                          .amplitude = BoardArt::CELL / 24});
    _juggler->call(SHAKE_SECONDS, [this] { collect(); });
}

void MirrorBoosterCommand::collect() {
    constexpr double FLIGHT_SECONDS = 0.5;
    for (const CellModel* cell : behaviorPattern().getTargetCells()) {
        const auto gem = viewOf(*cell);
        if (!gem || !puppet() || GemTypes::isDoorButtonType(cell->gem()->type()))
            continue;
        gem->stopAnimation();
        Container& sky = fieldView()->layerFlight();
        const std::shared_ptr<Container> picture = gem->copy();
        picture->setPosition(gem->position());
        sky.add(picture);
        const Point mirror = sky.toLocal(puppet()->display()->toGlobal({}));
        tween(fieldView()->clock(), picture, FLIGHT_SECONDS, Ease::IN)
            .to(X, mirror.x)
            .to(Y, mirror.y)
            .to(SCALE, 0.5f)
            .onComplete([picture] { picture->removeFromParent(true); });
    }
    behaviorPattern().apply();
    commandComplete();
}

// The lamp

MagicLampBoosterCommand::MagicLampBoosterCommand(const PlayStage& stage)
    : AbstractBoosterCommand(
          BoosterTypes::BOOSTER_MAGIC_LAMP, stage,
          {"AnimBoosterLamp", "AnimBoosterLamp", "AnimBoosterLamp", "AnimBoosterLamp", "AnimBoosterLamp"}) {}

std::unique_ptr<BaseBoosterBehaviorPattern> MagicLampBoosterCommand::createPattern() {
    return std::make_unique<GemsTransformPattern>(session(), COUNT_GEMS_FOR_TRANSFORM);
}

void MagicLampBoosterCommand::readyToUse() {
    lockMovingBooster();
    if (hasTarget())
        dispatch(BoosterEvent::TARGET);
}

bool MagicLampBoosterCommand::hasTarget() const {
    return behaviorPattern().getTargetCells().size() == COUNT_GEMS_FOR_TRANSFORM;
}

// Over its button, where it was taken.
void MagicLampBoosterCommand::beginAnimation() {
    AbstractBoosterCommand::beginAnimation();
    const auto button = puppet() && stage().boosterButton ? stage().boosterButton(id()) : std::nullopt;
    if (button)
        puppet()->moveTo(*button);
}

void MagicLampBoosterCommand::use() {
    constexpr double SECONDS_BETWEEN = 0.5;
    double delay = 0;
    for (CellModel* cell : behaviorPattern().getTargetCells()) {
        _juggler->call(delay, [this, cell] { fire(*cell); });
        delay += SECONDS_BETWEEN;
    }
}

void MagicLampBoosterCommand::fire(CellModel& cell) {
    const auto gem = viewOf(cell);
    if (!gem || !puppet())
        return arrived(cell);
    const auto shot = std::make_shared<BoosterPuppet>(stage(), "AnimFire");
    shot->play("AnimFire");
    const Point goal = shot->display()->parent()->toLocal(gem->toGlobal({}));
    const CannonBallPath path{.from = puppet()->place(),
                              .to = goal,
                              .scaleFrom = shot->display()->scaleX(),
                              .scaleTo = shot->display()->scaleX()};
    shot->display()->setPosition(path.from);
    const double seconds = std::clamp(path.distance() / 500.0, 0.5, 2.0) * 2 / 3;
    fly(*_juggler, shot->display(), path, seconds).onComplete([this, shot, &cell] {
        const auto explosion = std::make_shared<BoosterPuppet>(stage(), "AnimExplosion");
        explosion->display()->setPosition(shot->place());
        explosion->play("AnimExplosion");
        explosion->fadeOut();
        arrived(cell);
    });
}

void MagicLampBoosterCommand::arrived(CellModel& cell) {
    constexpr double REST_SECONDS = 0.5;
    behaviorPattern().applyToCell(&cell);
    if (++_transformed == COUNT_GEMS_FOR_TRANSFORM)
        _juggler->call(REST_SECONDS, [this] { commandComplete(); });
}
