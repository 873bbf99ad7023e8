// Every charged gun shoots, the one charged last first. Guns that a shot charges follow at once.
#pragma once

#include "match3/board/gems/BaseGunGemModel.h"
#include "match3/mechanics/queue/GameCommandsMap.h"

class GunsActivateCommand : public BaseGameCommand {
public:
    // Seconds between two shots, where they are seen.
    static constexpr double NEXT_GUN_DELAY = 0.5;
    // A shot that takes longer is given up.
    static constexpr double DEADLOCK_DELAY = 8 * NEXT_GUN_DELAY;

protected:
    // Completes with whether any gun was charged.
    void executeExt() override;
    void destroyExt() override;

private:
    using GunPtr = std::shared_ptr<BaseGunGemModel>;

    void load(const GunPtr& gun);
    void shootNext();
    void shoot();
    void hitBoss();
    std::vector<GemPtr> hitRay();
    void play(std::vector<GemPtr> hit);
    void stopDeadlock();
    void endShot();

    std::vector<GunPtr> _guns;   // all that took part
    std::vector<GunPtr> _loaded; // those still to shoot, the next one last
    GunPtr _gun;                 // the one that shoots
    std::unique_ptr<GameCommandsMap> _playback;
    CallId _watchdog = 0;
    bool _anyShot = false;
};
