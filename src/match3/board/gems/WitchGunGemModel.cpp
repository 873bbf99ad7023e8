#include "match3/board/gems/WitchGunGemModel.h"

#include "match3/board/BoardContext.h"
#include "match3/board/gems/MatchDataVO.h"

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
        _colors.push_back(color.color);
    if (_bullets.size() > 3)
        _context.warn("A witch gun has more than three bullets");
}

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
        _colorIndex = -1;
        _colors = colors;
    }
}

void WitchGunGemModel::matchMeBy(const MatchDataVO& data) {
    const bool shot = data.parameters && data.parameters->type == GemTypes::GUN_BULLET;
    if (!shot && !(data.booster && data.booster->destroy))
        return;
    _due = false;
    indestructible = false;
}

int WitchGunGemModel::getNextAimDirection(int steps) const {
    return _rotatable ? directionOf((_angle + ROTATE_ANGLE * steps) % 360) : _aimDirection;
}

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
