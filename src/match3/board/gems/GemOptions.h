// Which gems are special, and in what way: the rules of this game. Two other games of its family play by them
// too, and override what stands at the end.
#pragma once

#include "match3/board/gems/GemTypes.h"

#include <memory>

class BaseGemModel;
struct ObjectiveRecord;

class GemOptions {
public:
    constexpr virtual ~GemOptions() = default;

    constexpr bool isPatchType(int type) const { return type >= _firstPatch && type <= _lastPatch; }
    constexpr int firstPatchType() const { return _firstPatch; } // the kind that witch guns shoot
    constexpr int traitsOf(int type) const {                     // of GemTypes::Trait
        return isPatchType(type) ? GemTypes::OBSTACLE : GemTypes::traitsOf(type);
    }
    constexpr bool isCanMatchType(int type) const { return !(traitsOf(type) & GemTypes::NEVER_MATCHES); }
    // Whether a match beside a gem of this type takes one of its layers.
    constexpr bool isMatchByNeighboursMatch(int type, bool isCovered) const {
        return (traitsOf(type) & GemTypes::HIT_FROM_BESIDE) && !(isCovered && type == GemTypes::COCOON);
    }
    static constexpr int getLabelElementType() { return GemTypes::LABEL_ELEMENT_TYPE; }
    static constexpr bool isBallElement(int type) { return type == GemTypes::BALL; }
    static constexpr bool isIngridientElement(int type) { return GemTypes::isCollectableType(type); }
    static constexpr bool canByActivatedByMatchController(int type) {
        return type != GemTypes::REED_GENERATOR;
    }

    static constexpr bool isSuperColorBomb(int subType) { return subType == GemSubType::COLOR_BOMB; }
    // How often a bomb goes off before it leaves the board.
    int getPhaseExplosion(int subType) const { return isSuperBomb(subType) ? 2 : 0; }
    static constexpr bool isMovable(int subType) { return subType != GemSubType::CHAIN_CLONE_BOMB; }
    static constexpr bool checkIsInteractive(int subType) {
        return subType == GemSubType::CHAIN_AROUND_BOMB || subType == GemSubType::CHAIN_CLONE_BOMB;
    }
    static constexpr bool isLinkEntity(int subType) { return checkIsInteractive(subType); }

    virtual bool isSuperBomb(int subType) const { return subType == GemSubType::BIG_AROUND_BOMB; }
    // The type a gem really has when it is given `type` and `subType`.
    virtual int processType(int type, int subType) const;
    // Whether a gem tells of a new count at once, instead of when its animation shows it.
    virtual bool needCountUpdate() const { return false; }
    virtual bool hasSquareCombinations() const { return false; }
    // A gem of a kind that has no class of its own.
    virtual std::shared_ptr<BaseGemModel> makeGem() const;
    // Not in this game: reading some goals in another way, and changing the first gems of some cells.
    virtual void readGoal(ObjectiveRecord&) const {}
    virtual void startGem(BaseGemModel&, int /*spawnType*/) const {}

protected:
    int _firstPatch = GemTypes::PATCH, _lastPatch = GemTypes::PATCH;
};

// Rules never change and last for the whole run.
inline constexpr GemOptions GAME_RULES;
