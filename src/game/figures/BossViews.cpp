/*
 * Shows a boss as a still picture or as an animated figure, and counts the turns of its skill on a
 * ring. Assigning the view calls showBoss; the animated view falls back to the still picture,
 * mirrored, if it gets no figure. top() follows whichever is shown, and the healing label starts
 * there. The counter redraws itself when the cooldown changes, and keeps what it adds in one list
 * so that unassignView can take it all out again.
 */
#include "game/figures/BossViews.h"

#include "core/config/Device.h"
#include "framework/layouts/ResizeManager.h"
#include "match3/board/level/BossLevelModel.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"
#include "platform/text/Text.h"

#include <cmath>
#include <numbers>

// The picture

void BossView::assignView() {
    keep(_boss.on(BossEvent::HEALTH_ADDED, [this] { healed(); }));
    showBoss();
}

void BossView::unassignView() {
    if (_picture)
        std::exchange(_picture, nullptr)->removeFromParent(true);
}

// As large as its place allows, on the lower edge.
void BossView::showPicture(bool isMirrored) {
    constexpr double FADE_SECONDS = 0.15;
    _picture = _pictures->getImage("ImageBoss" + std::to_string(_boss.skin()));
    // Without a picture for this skin the place stays empty, and top() gives the origin.
    if (!_picture)
        return;
    const Rect place = viewObject()->ownBounds(), size = _picture->ownBounds();
    // The smaller ratio fits both sides and keeps the proportions: 200 x 400 in a place of 100 x
    // 100 gets min(0.5, 0.25) = 0.25.
    const float scale = std::min(place.width / size.width, place.height / size.height);
    _picture->setScale(scale);
    _picture->setPosition({place.x, place.bottom() - size.height * scale});
    if (isMirrored) {
        // A negative scale draws the picture to the left of its origin, so the origin moves right
        // by the scaled width to bring it back into its place.
        _picture->setScaleX(-scale);
        _picture->setX(place.x + size.width * scale);
    }
    displayContainer()->insert(_picture, 0);
    _picture->setAlpha(0);
    tween(clock(), _picture, FADE_SECONDS).to(ALPHA, 1);
}

Point BossView::top() const {
    if (!_picture)
        return {};
    const Rect place = _picture->bounds(viewObject().get());
    return {place.center().x, place.y};
}

void BossView::healed() {
    constexpr float WIDTH = 380, HEIGHT = 120, RISE = 20;
    constexpr Color GREEN = 0x00a800, CREAM = 0xfff3d6;
    const auto label =
        std::make_shared<Text>(WIDTH, HEIGHT, "Health +" + std::to_string(_boss.skill.count),
                               TextStyle{.font = "Comfortaa Bold", .size = 58, .color = GREEN});
    label->setGlow(CREAM, 1, 8);
    label->setTouchable(false);
    label->setPivot({WIDTH / 2, HEIGHT / 2});
    label->setScale(resizeManager()->appScale() * Device::qualityCoeff());
    // The label hangs on the root and not in this view, so its place is converted by way of global
    // coordinates.
    Container& root = *systemManager()->displayRoot();
    label->setPosition(root.toLocal(viewObject()->toGlobal(top())));
    root.add(label);
    // The rise is counted in the label's own units: at scale 0.5 it climbs 10, not 20. At the end
    // the label removes itself.
    tween(clock(), label, 1).to(Y, label->y() - RISE * label->scaleY()).onComplete([label = label.get()] {
        label->removeFromParent(true);
    });
}

// The puppet

void BossAnimatedView::showBoss() {
    constexpr int GIANT_SKIN = 71;
    constexpr float GIANT_SCALE = 1.4f;
    _figure = CharacterAnimation::boss(boss().skin(), pictures());
    if (!_figure)
        return showPicture(true);
    const Rect place = viewObject()->ownBounds();
    // The giant outgrows its place by 1.4. Half of the extra width goes to each side and the lower
    // edge stays: in a place 100 wide it starts 20 further left.
    const Point size = Point{place.width, place.height} * (boss().skin() == GIANT_SKIN ? GIANT_SCALE : 1);
    _figure->standIn(*displayContainer(),
                     {place.center().x - size.x / 2, place.bottom() - size.y, size.x, size.y});
    _figure->display()->setTouchable(false);
    _animator = std::make_unique<BossAnimator>(*_figure, _board);
}

void BossAnimatedView::unassignView() {
    // The animator was built on the figure, so it has to go first.
    _animator.reset();
    _figure.reset();
    BossView::unassignView();
}

Point BossAnimatedView::top() const {
    if (!_figure)
        return BossView::top();
    const Rect place = _figure->display()->bounds(viewObject().get());
    return {place.center().x, place.y};
}

// The counter of the skill

static const char* pictureOf(int skill) {
    switch (skill) {
    case BossConstants::REGENERATION_SKILL:
        return "ImageBossSkill_1";
    case BossConstants::BOMB_BLOCKER_SKILL:
        return "ImageBossSkill_2";
    case BossConstants::THORN_BLOCKER_SKILL:
    case BossConstants::REED_BLOCKER_SKILL:
    case BossConstants::STONE_BLOCKER_SKILL:
        return "ImageBossSkill_3";
    case BossConstants::DESTROY_SKILL:
        return "ImageBossSkill_4";
    case BossConstants::COLORIZE_SKILL:
        return "ImageBossSkill_5";
    }
    // For other skills the container stays empty, while the ring and the number are shown all the
    // same.
    return nullptr;
}

void BossSkillCounter::assignView() {
    part("BossSpellProgressFull").setVisible(false); // these two are only patterns in the drawing
    part("BossThorns").setVisible(false);
    if (const char* name = pictureOf(_boss.skillId())) {
        const Rect place = part("ContainerBossSkill").ownBounds();
        if (const auto picture = _pictures->getImage(name)) {
            picture->setScale(place.width / picture->ownBounds().width);
            picture->setPosition({place.x, place.y});
            container("ContainerBossSkill").add(_added.emplace_back(picture));
        }
    }
    // Without this texture there is neither ring nor thorns, and the number alone counts the
    // turns.
    if (const auto texture = _pictures->getTexture("BossSpellProgressFull")) {
        _ring = std::make_shared<CircularProgressBar>(texture);
        container("BossSpellProgressOver").add(_added.emplace_back(_ring));
        addThorns(_boss.cooldown());
    }
    keep(_boss.on(BossEvent::COOLDOWN_CHANGED, [this] { showTurns(); }));
    showTurns();
}

void BossSkillCounter::unassignView() {
    // The tween of showTurns reaches the ring through a raw pointer, so it must leave the clock
    // before the ring is let go.
    if (_ring)
        clock().removeWithTarget(std::exchange(_ring, nullptr).get());
    for (const auto& picture : std::exchange(_added, {}))
        picture->removeFromParent(true);
}

// The first one stands at the top, the others follow clockwise.
void BossSkillCounter::addThorns(int count) {
    constexpr float PI = std::numbers::pi_v<float>;
    const Rect ring = _ring->bounds(viewObject().get());
    for (int number = 0; number < count; ++number) {
        const auto thorn = _pictures->getImage("BossThorns");
        if (!thorn)
            return;
        // Angle 0 points right, so a quarter turn is taken off to begin at the top; as y grows
        // downwards, larger angles go clockwise. Four thorns stand at -90, 0, 90 and 180 degrees.
        const float angle = static_cast<float>(number) / static_cast<float>(count) * 2 * PI - PI / 2;
        thorn->setPivot(thorn->ownBounds().center());
        thorn->setPosition(ring.center() + Point{std::cos(angle), std::sin(angle)} * (ring.width / 2));
        // Gives back the quarter turn: the top thorn stays as drawn, and each other one is turned
        // by its way round the ring.
        thorn->setRotation(angle + PI / 2);
        displayContainer()->insert(_added.emplace_back(thorn), 0);
    }
}

void BossSkillCounter::showTurns() {
    constexpr double SECONDS = 0.25;
    text("TurnsLeft.tfTurns").setText(std::to_string(_boss.cooldownCounter()));
    // The number above is written in any case, but the ring needs a cooldown above 0, by which it
    // divides below.
    if (!_ring || _boss.cooldown() <= 0)
        return;
    // With a cooldown of 5 and 2 turns left, 3 have passed and the ring moves from where it is to
    // 0.6.
    const int passed = _boss.cooldown() - _boss.cooldownCounter();
    tween(clock(), _ring, SECONDS)
        .to([ring = _ring.get()] { return ring->progress(); },
            [ring = _ring.get()](float progress) { ring->setProgress(progress); },
            static_cast<float>(passed) / static_cast<float>(_boss.cooldown()));
}
