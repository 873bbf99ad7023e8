// The gem rules in which the games of this family differ.
#pragma once

#include "match3/board/gems/GemTypes.h"

#include <span>

namespace OptionsSetKeys {

inline constexpr int PELLOMA = 0;
inline constexpr int SORVANITH_SET = 1; // this game
inline constexpr int WRENFOLD_SET = 2;

}

class GemOptions {
public:
    constexpr explicit GemOptions(int optionKey = OptionsSetKeys::SORVANITH_SET) : _key(optionKey) {}

    constexpr int optionKey() const { return _key; }

    constexpr std::span<const int> getPatchTypes() const {
        if (_key == OptionsSetKeys::PELLOMA)
            return PELLOMA_PATCHES;
        return {&GemTypes::PATCH, isKnownSet() ? 1u : 0u};
    }
    constexpr bool isPatchType(int type) const {
        if (_key == OptionsSetKeys::PELLOMA)
            return type >= getPatchTypes().front() && type <= getPatchTypes().back();
        return type == GemTypes::PATCH && isKnownSet();
    }
    // The kind of patch that witch guns shoot.
    constexpr int firstPatchType() const {
        return isKnownSet() ? getPatchTypes().front() : GemTypes::HAS_NO_GEM_TYPE;
    }
    constexpr bool isPatchLikeType(int type) const { return type == GemTypes::STONE || isPatchType(type); }
    constexpr bool isCanMatchType(int type) const {
        return !isPatchLikeType(type) && type != GemTypes::GUN && type != GemTypes::REED_GENERATOR;
    }
    // Whether a match beside a gem of this type takes one of its layers.
    constexpr bool isMatchByNeighboursMatch(int type, bool isCovered) const {
        return type == GemTypes::COCOON ? !isCovered : type == GemTypes::GUN || isPatchLikeType(type);
    }
    constexpr int getLabelElementType() const { return isKnownSet() ? GemTypes::LABEL_ELEMENT_TYPE : -1; }
    constexpr bool isBallElement(int type) const { return type == GemTypes::BALL && isKnownSet(); }
    constexpr bool isIngridientElement(int type) const { return GemTypes::isCollectableType(type); }
    constexpr bool canByActivatedByMatchController(int type) const {
        return type != GemTypes::REED_GENERATOR;
    }

    constexpr bool isSuperColorBomb(int subType) const { return subType == GemSubType::COLOR_BOMB; }
    constexpr bool isSuperBomb(int subType) const {
        return (_key == OptionsSetKeys::SORVANITH_SET && subType == GemSubType::BIG_AROUND_BOMB) ||
               (_key == OptionsSetKeys::WRENFOLD_SET && subType == GemSubType::AROUND_BOMB);
    }
    // How often a bomb goes off before it leaves the board.
    constexpr int getPhaseExplosion(int subType) const { return isSuperBomb(subType) ? 2 : 0; }
    constexpr bool isAroundBomb(int subType) const {
        return subType == GemSubType::AROUND_BOMB || subType == GemSubType::BIG_AROUND_BOMB;
    }
    constexpr bool isMovable(int subType) const { return subType != GemSubType::CHAIN_CLONE_BOMB; }
    constexpr bool checkIsInteractive(int subType) const {
        return subType == GemSubType::CHAIN_AROUND_BOMB || subType == GemSubType::CHAIN_CLONE_BOMB;
    }
    constexpr bool isLinkEntity(int subType) const { return checkIsInteractive(subType); }

    // The type a gem really has when it is given `type` and `subType`.
    constexpr int processType(int type, int subType) const;

    // Whether a gem tells of a new count at once, instead of when its animation shows it.
    constexpr bool needCountUpdate() const { return _key == OptionsSetKeys::PELLOMA; }
    constexpr bool hasSplashBomb() const {
        return _key == OptionsSetKeys::PELLOMA || _key == OptionsSetKeys::WRENFOLD_SET;
    }
    constexpr bool hasSuperColorBomb() const { return _key == OptionsSetKeys::WRENFOLD_SET; }
    constexpr bool hasSquareCombinations() const { return _key == OptionsSetKeys::WRENFOLD_SET; }

private:
    static constexpr int PELLOMA_PATCHES[] = {10, 11, 12, 13, 14};

    constexpr bool isKnownSet() const {
        return _key >= OptionsSetKeys::PELLOMA && _key <= OptionsSetKeys::WRENFOLD_SET;
    }

    int _key;
};

constexpr int GemOptions::processType(int type, int subType) const {
    if (GemTypes::isCocoonType(type))
        return GemTypes::COCOON;
    const bool butterfly = GemTypes::isButterflyType(subType);
    if (_key == OptionsSetKeys::SORVANITH_SET) {
        if (GemTypes::isOldBombType(type))
            return GemTypes::getTimerBombColor(type);
        return butterfly ? GemTypes::HAS_NO_GEM_TYPE : type;
    }
    const bool colorless = butterfly || subType == GemSubType::COLOR_BOMB;
    if (_key == OptionsSetKeys::PELLOMA && colorless)
        return GemTypes::HAS_NO_COLOR;
    if (_key == OptionsSetKeys::WRENFOLD_SET &&
        (colorless || subType == GemSubType::CHAIN_CLONE_BOMB || subType == GemSubType::PAINTER_BOMB))
        return GemTypes::HAS_NO_COLOR;
    return type;
}
