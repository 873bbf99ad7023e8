// A gun that needs no charge: every few moves it shoots something in the player's way.
#pragma once

#include "match3/board/gems/BaseGunGemModel.h"

class WitchGunGemModel : public BaseGunGemModel {
public:
    static constexpr const char* REED_BULLET_TYPE = "reed";
    static constexpr const char* STONE_BULLET_TYPE = "stone";
    static constexpr const char* PATCH_BULLET_TYPE = "patch";
    static constexpr const char* SEWN_BULLET_TYPE = "sewn";
    static constexpr const char* SEWN_LABEL_BULLET_TYPE = "sewn_label";
    static constexpr const char* GRID_BULLET_TYPE = "grid";

    using BaseGunGemModel::BaseGunGemModel;

    // The charge is the number of moves since its last shot; at its period it chooses a bullet and is due.
    void setChargeCount(int count);
    int attackPeriod() const { return _period; }
    bool isPeriodToShoot() const { return _due; }

    int getNextAimDirection(int steps = 1) const;
    // The chosen bullet: its kind, its layers, and a colour for the next gem it changes.
    std::string getBulletType() const;
    int getBulletGradations() const;
    int getBulletColor();

    void matchMeBy(const MatchDataVO& data) override;
    void changeMarker() override {}
    bool isRequiredBy(const LevelObjectiveVO&) const override { return false; }

protected:
    void modifyInternalAfter(const GemRecord& record) override;

private:
    std::vector<BulletRecord> _bullets;
    std::vector<int> _colors; // for the gems that a bullet changes
    int _bullet = -1;
    int _period = 0;
    bool _due = false;
};
