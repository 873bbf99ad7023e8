/*
 * Lets the ruler show the boss's life in place of the score. assignView() subscribes to damage and
 * healing, and both lead to showLife(); damage also plays a sound and, at the kill, calls the
 * owner back after half a second. unassignView() hides the boss's parts again.
 */
#include "game/ruler/BossLife.h"

#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "match3/board/level/BossLevelModel.h"
#include "platform/text/Text.h"

BossLife::BossLife(std::shared_ptr<GameFieldModel> board, RulerFill& fill, std::function<void()> ended)
    : _board(std::move(board)),
      _boss(*_board->bossLevelModel()),
      _fill(fill),
      _ended(std::move(ended)) {}

void BossLife::assignView() {
    keep(_boss.on(BossEvent::DAMAGE_CHANGE, [this] { hit(); }));
    keep(_boss.on(BossEvent::HEALTH_ADDED, [this] { showLife(); }));
    part("ProgressOverBoss").setVisible(true);
    _fill.showLife(true);
    showLife();
}

void BossLife::unassignView() {
    part("ProgressOverBoss").setVisible(false);
    _fill.showLife(false);
}

void BossLife::showLife() {
    // Scaled to the ruler's stars: 30 of 40 lives gives 0.75 and so, with three stars, the length
    // of 2.25. Without a maximum the share is 0.
    const double share = _boss.lifeMax() > 0 ? double(_boss.life()) / _boss.lifeMax() : 0;
    _fill.fillTo(_fill.lengthOf(RulerFill::MAX_STARS * share));
    text("ProgressOverBoss.tfLifes").setVisible(!_boss.isKilled());
    text("ProgressOverBoss.tfLifes").setText(std::to_string(_boss.life()));
}

void BossLife::hit() {
    constexpr double DEFEAT_SECONDS = 0.5;
    audioManager()->playSound(AudioName::HIT_BOSS);
    showLife();
    if (_boss.isKilled())
        clock().call(DEFEAT_SECONDS, forView([this] { _ended(); }));
}
