/*
 * Counts moves until the gun is due, then chooses what it shoots. modifyInternalAfter loads the
 * period, bullets and colours from the record, setChargeCount picks a bullet once the count
 * reaches the period, and the getters describe that bullet until the next pick. _colors starts as
 * the gun's own list and is replaced by the chosen bullet's list if that has one, so a bullet
 * without colours goes on with the list in use before it.
 */
#include "match3/board/gems/WitchGunGemModel.h"

#include "match3/board/BoardContext.h"
#include "match3/board/gems/MatchDataVO.h"

static constexpr const char* WITCH_GUN_LOG = "[WitchGunGemModel]::";

void WitchGunGemModel::modifyInternalAfter(const GemRecord& record) {
    if (!record.details)
        return;
    BaseGunGemModel::modifyInternalAfter(record);
    _chargeCount = 0;
    _colorIndex = -1;
    _period = record.details->period;
    _bullets = record.details->bullets;
    _colors.clear();
    for (const ColorCount& color : record.details->colors)
        if (color.color >= 0)
            _colors.push_back(color.color);
    for (auto& bullet : _bullets)
        std::erase_if(bullet.colors, [](int color) { return color < 0; });
    if (_bullets.size() > 3)
        _context.write(LogLevel::Warning, WITCH_GUN_LOG, "Wrong bullets count!! ,Must be less than 3");
}

// With a period of 3, the counts 1 and 2 only dispatch CHARGED; 3 also makes the gun due, sets the
// count back to 0 and picks a bullet. The event goes out before that reset and before the pick.
void WitchGunGemModel::setChargeCount(int count) {
    _chargeCount = count;
    _due = count >= _period;
    dispatch(CHARGED);
    if (!_due)
        return;
    _chargeCount = 0;
    _matched = true;
    if (_bullets.empty())
        return;
    _bullet = _context.random.getNextRandomIndex(_bullet, static_cast<int>(_bullets.size()));
    if (const std::vector<int>& colors = _bullets[_bullet].colors; !colors.empty()) {
        if (colors.size() < 2)
            _context.write(LogLevel::Warning, WITCH_GUN_LOG, "Wrong colors count!! ,Must be 2 minimum!");
        // The old index belonged to the list that is now replaced, so the draw starts afresh.
        _colorIndex = -1;
        _colors = colors;
    }
}

void WitchGunGemModel::matchMeBy(const MatchDataVO& data) {
    // Only a gun's bullet or a destroying booster gets past this test; any other match leaves the
    // gun as it was.
    const bool shot = data.parameters && data.parameters->type == GemTypes::GUN_BULLET;
    if (!shot && !(data.booster && data.booster->destroy))
        return;
    _due = false;
    indestructible = false;
}

int WitchGunGemModel::getNextAimDirection(int steps) const {
    return _rotatable ? directionOf((_angle + ROTATE_ANGLE * steps) % 360) : _aimDirection;
}

// Before the first shot _bullet is -1, which gives an empty type here and -1 layers below.
std::string WitchGunGemModel::getBulletType() const {
    return _bullet < 0 ? "" : _bullets[_bullet].type;
}

int WitchGunGemModel::getBulletGradations() const {
    return _bullet < 0 ? -1 : _bullets[_bullet].count;
}

int WitchGunGemModel::getBulletColor() {
    if (_colors.empty())
        return GemTypes::HAS_NO_GEM_TYPE;
    _colorIndex = _context.random.getNextRandomIndex(_colorIndex, static_cast<int>(_colors.size()));
    return _colors[_colorIndex];
}
