// Every charged gun shoots, the one charged last first; guns that a shot charges follow at once.
#pragma once

#include "match3/board/BaseGunGemModel.h"
#include "match3/mechanics/GameCommandsMap.h"

class GunsActivateCommand : public BaseGameCommand {
protected:
    // Completes with whether any gun was charged.
    void executeExt() override;
    void destroyExt() override;

private:
    using GunPtr = std::shared_ptr<BaseGunGemModel>;

    void load(const GunPtr& gun);
    void shootNext();
    void countShot(BaseGunGemModel& gun);
    void hitBoss();
    std::vector<GemPtr> hitRay(const CellModel& start, int direction);
    void pressButtonsAndTellNeighbors(std::vector<GemPtr>& hit);
    void play(std::vector<GemPtr> hit);
    void endShot();
    void finishShot();
    void rest();

    std::vector<GunPtr> _seen;
    std::vector<GunPtr> _loaded; // the next one last
    GunPtr _gun;                 // whose shot is played
    std::unique_ptr<GameCommandsMap> _playback;
    CallId _watchdog = 0;
    bool _anyShot = false;
};
