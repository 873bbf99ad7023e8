/*
 * Turns a combination into a tree of field actions taken from the factory, and changes the board
 * while doing so. The root stands for the match; below it come the gems, the blasts they set off,
 * converted by the same recursive walk, and the cell features. Building has side effects: cells
 * are emptied, and points, requirements and labels are taken from the gems. A combination is
 * therefore to be converted once, and the order in which actions are created matters as well as
 * the order in which they are played.
 */
#include "match3/actions/CombinationToActionsAdapter.h"

#include <algorithm>
#include <utility>

using namespace FieldActionType;

// The blast of one of a combination's own gems.
static const GemCombinationModel* getBlastOf(const GemCombinationModel& combination, const GemPtr& gem) {
    // Searched from the back: of two blasts with the same initiator the later one belongs to the
    // gem, and isLost() counts the earlier one as lost. The combination keeps ownership of the
    // result.
    const auto& blasts = combination.subCombinations();
    const auto found = std::find_if(blasts.rbegin(), blasts.rend(), [&](const auto& blast) {
        return blast->initiatorOfCombination() == gem;
    });
    return found == blasts.rend() ? nullptr : found->get();
}

// A blast whose gem is not part of the combination: it moved there from the gem that becomes a special one.
static bool isLost(const GemCombinationModel& combination, const GemCombinationModel& blast) {
    const GemPtr& initiator = blast.initiatorOfCombination();
    return std::ranges::find(combination.gems(), initiator) == combination.gems().end() ||
           getBlastOf(combination, initiator) != &blast;
}

static bool hasLostBlasts(const GemCombinationModel& combination) {
    return std::ranges::any_of(combination.subCombinations(),
                               [&](const auto& blast) { return isLost(combination, *blast); });
}

// Lost blasts go off where the combination started, but for those of plain lines and super bombs.
static bool anchorsLostBlasts(const GemCombinationModel& combination) {
    const GemPtr& initiator = combination.initiatorOfCombination();
    return combination.type() != GemCombinationType::MATCH_3LINE && initiator && !initiator->isSuperBomb();
}

// A gem flies to the new special gem unless it goes off itself or has to stay as the anchor of
// lost blasts. Without lost blasts the initiator flies like the others.
static bool isFlying(const GemCombinationModel& combination, const GemPtr& gem) {
    const bool anchor = gem == combination.initiatorOfCombination() && anchorsLostBlasts(combination) &&
                        hasLostBlasts(combination);
    return !anchor && !getBlastOf(combination, gem);
}

// Without an initiator there is no gem to turn into the special one. A butterfly initiator is
// enough in any combination but MATCH_SINGLE; other initiators need a conversion type.
static bool leavesSpecialGem(const GemCombinationModel& combination) {
    const GemPtr& initiator = combination.initiatorOfCombination();
    const bool butterfly = initiator && combination.type() != GemCombinationType::MATCH_SINGLE &&
                           GemTypes::isButterflyType(initiator->type());
    return initiator && (butterfly || combination.isConvertionType());
}

// A type without a case of its own falls through to ACTIVATE_BIG_AROUND_BOMB, so a new kind of
// blast needs a case here.
static int getActivation(int combinationType) {
    switch (combinationType) {
    case GemCombinationType::ACTIVATE_H_BOMB:
        return ACTIVATE_H_BOMB;
    case GemCombinationType::ACTIVATE_V_BOMB:
        return ACTIVATE_V_BOMB;
    case GemCombinationType::ACTIVATE_CROSS_BOMB:
        return ACTIVATE_CROSS_BOMB;
    case GemCombinationType::ACTIVATE_X_CROSS_BOMB:
        return ACTIVATE_X_CROSS_BOMB;
    case GemCombinationType::ACTIVATE_AROUND_BOMB:
        return ACTIVATE_AROUND_BOMB;
    case GemCombinationType::ACTIVATE_COLOR_BOMB:
        return ACTIVATE_COLOR_BOMB;
    case GemCombinationType::ACTIVATE_PAINTER_BOMB:
        return ACTIVATE_PAINTER_BOMB;
    default:
        return ACTIVATE_BIG_AROUND_BOMB;
    }
}

FieldAction& CombinationToActionsAdapter::convertToActionsChain(const GemCombinationModel& combination) {
    FieldAction& match = _factory.receive(MATCH);
    match.matchType = combination.type();
    match.cascadeIteration = combination.cascadeIteration;
    const auto& gems = combination.gems();
    // The cells are recorded before the gem actions below begin to empty them.
    for (auto gem = gems.rbegin(); gem != gems.rend(); ++gem)
        match.triggerCells.push_back(snapshot(*gem));
    for (const FeaturePtr& feature : combination.cellFeatures)
        match.triggerCells.push_back({_board.fieldUtils().getCellByEntity(*feature), nullptr, feature});

    if (!leavesSpecialGem(combination)) {
        appendGemActions(match, combination, Part::WHOLE);
        appendFeatureActions(match, combination);
        return match;
    }
    // Built before the actions of the staying gems but added last, because sub-actions are played
    // in list order: the blasts and features come first, then the flight.
    FieldAction& transform = createMatchTransformAction(combination);
    appendGemActions(match, combination, Part::STAYING);
    appendFeatureActions(match, combination);
    match.subActions.push_back(&transform);
    return match;
}

FieldAction& CombinationToActionsAdapter::createMatchTransformAction(const GemCombinationModel& combination) {
    const GemPtr& initiator = combination.initiatorOfCombination();
    FieldAction& transform = receive(MATCH_TRANSFORM, initiator);
    const auto& gems = combination.gems();
    for (auto gem = gems.rbegin(); gem != gems.rend(); ++gem)
        if (isFlying(combination, *gem))
            transform.triggerCells.push_back(snapshot(*gem));
    appendGemActions(transform, combination, Part::FLYING);

    // getActionForGem() may just have taken the initiator off its cell. This action holds on to
    // it, and FieldActionsModel::apply() puts it back when the action is played.
    FieldAction& replace = receive(REPLACE_FIELD_ELEMENT, initiator);
    replace.replacerGem = initiator;
    transform.subActions.push_back(&replace);
    return transform;
}

// FLYING and STAYING split the gems between two calls without overlap; WHOLE takes them all in
// one. A gem with a blast becomes an activation, whose own gems are added by a nested call.
void CombinationToActionsAdapter::appendGemActions(FieldAction& parent,
                                                   const GemCombinationModel& combination, Part part) {
    // An index and not an iterator, since push_back may reallocate the list.
    const auto first = static_cast<std::ptrdiff_t>(parent.subActions.size());
    const auto& gems = combination.gems();
    for (auto gem = gems.rbegin(); gem != gems.rend(); ++gem) {
        if (part != Part::WHOLE && isFlying(combination, *gem) != (part == Part::FLYING))
            continue;
        const GemCombinationModel* blast = getBlastOf(combination, *gem);
        parent.subActions.push_back(blast ? &getActivateAction(*blast, *gem) : &getActionForGem(*gem));
    }
    // The STAYING call adds the lost blasts; adding them here too would play them twice.
    if (part == Part::FLYING)
        return;

    // Lost blasts come first.
    const auto end = static_cast<std::ptrdiff_t>(parent.subActions.size());
    const GemPtr& initiator = combination.initiatorOfCombination();
    const auto& blasts = combination.subCombinations();
    for (auto blast = blasts.rbegin(); blast != blasts.rend(); ++blast)
        if (isLost(combination, **blast))
            parent.subActions.push_back(&getActivateAction(
                **blast, anchorsLostBlasts(combination) ? initiator : (*blast)->initiatorOfCombination()));
    // The lost blasts were created after the gems, so that the anchor's points go to its own
    // action, and now move in front of them. With first = 0 and end = 2, the list g1, g2, lost
    // becomes lost, g1, g2. What the parent held before this call keeps its place.
    const auto actions = parent.subActions.begin();
    std::rotate(actions + first, actions + end, parent.subActions.end());
}

void CombinationToActionsAdapter::appendFeatureActions(FieldAction& parent,
                                                       const GemCombinationModel& combination) {
    for (const FeaturePtr& feature : combination.cellFeatures)
        parent.subActions.push_back(&getActionForCellFeature(feature));
}

// The anchor is the gem from which the blast is shown. For a lost blast it may be the initiator of
// the outer combination and not the gem that set the blast off.
FieldAction& CombinationToActionsAdapter::getActivateAction(const GemCombinationModel& blast,
                                                            const GemPtr& anchor) {
    FieldAction& action = receive(getActivation(blast.type()), anchor);
    appendGemActions(action, blast, Part::WHOLE);
    appendFeatureActions(action, blast);
    takePoints(action); // those of a bomb that leaves now are shown when it does
    return action;
}

// Picks the action from the gem's state and uses that state up: points, requirement, label and the
// counter flag are consumed, so that a second action for the same gem does not count them again.
FieldAction& CombinationToActionsAdapter::getActionForGem(const GemPtr& gem) {
    // A gem that is to be painted stays on the board with its label and requirement. Its colour
    // changes when the action is applied, not here.
    if (gem->reservedColor() != GemTypes::HAS_NO_COLOR) {
        FieldAction& action = receive(COLORIZE_FIELD_ELEMENT, gem);
        action.paintColor = gem->reservedColor();
        takePoints(action);
        return action;
    }

    LevelObjectiveVO* requirement = gem->requirement;
    FieldAction& action = receive(DROP_FIELD_ELEMENT, gem);
    takePoints(action);
    action.requirement = requirement;
    // The gem lost a layer but survives, so its cell is not cleared. With a count of 2 left,
    // resultGradation is 2. A patch is told apart by whether a goal wants it; other gems are
    // downgraded either way.
    if (gem->isElementCounterDecreased) {
        gem->isElementCounterDecreased = false;
        action.resultGradation = gem->count();
        action.actionType = !gem->isPatch() ? DOWNGRADE_FIELD_ELEMENT
                            : requirement   ? COLLECT_FIELD_ELEMENT_GRADATION
                                            : DROP_FIELD_ELEMENT_GRADATION;
    } else {
        // The cell may be empty or hold another gem by now, which must not be removed.
        if (CellModel* cell = action.cell.cell; cell->gem() == gem.get())
            cell->clearGem();
        if (requirement)
            action.actionType = COLLECT_FIELD_ELEMENT;
        else if (gem->isPatch())
            action.actionType = HIDE_FIELD_ELEMENT;
    }
    // The label's action takes its snapshot before the label is removed from the gem. The label of
    // a basket stays on.
    if (gem->type() != GemTypes::BASKET && gem->hasLabel()) {
        action.subActions.push_back(&getActionForLabel(gem->label()));
        gem->removeLabel();
    }
    gem->isJustTransformed = false;
    // Cleared last, since the type of the action above depends on it.
    gem->requirement = nullptr;
    return action;
}

// The label has a requirement of its own, independent of that of its gem. Removing the label is
// left to the caller.
FieldAction& CombinationToActionsAdapter::getActionForLabel(const GemPtr& label) {
    FieldAction& action = receive(label->requirement ? COLLECT_FIELD_ELEMENT : DROP_FIELD_ELEMENT, label);
    action.requirement = label->requirement;
    return action;
}

// Gives a single clearing action when no layers are left, otherwise a downgrade. If several
// objectives want the feature, the last of them is used, as the search does not stop at the first.
FieldAction& CombinationToActionsAdapter::getActionForCellFeature(const FeaturePtr& feature) {
    LevelObjectiveVO* requirement = std::exchange(feature->requirement, nullptr);
    // The other parts of a tracery fly too, though the goal counted only one.
    if (!requirement)
        for (const ObjectivePtr& objective : _board.objectives())
            if (feature->isRequiredBy(*objective))
                requirement = objective.get();

    const CellSnapshot cell{_board.fieldUtils().getCellByEntity(*feature), nullptr, feature};
    const auto receiveCleared = [&]() -> FieldAction& {
        FieldAction& action = _factory.receive(requirement ? COLLECT_CELL_FEATURE : DROP_CELL_FEATURE);
        action.cell = cell;
        action.requirement = requirement;
        return action;
    };
    if (feature->count() == 0)
        return receiveCleared();

    // Layers remain, yet a goal may count this hit. With a count of 1 left and a requirement, the
    // result is a downgrade to 1 with a COLLECT_CELL_FEATURE below it; without a requirement the
    // downgrade stands alone.
    FieldAction& downgrade = _factory.receive(DOWNGRADE_CELL_FEATURE);
    downgrade.cell = cell;
    downgrade.resultGradation = feature->count();
    if (requirement)
        downgrade.subActions.push_back(&receiveCleared());
    return downgrade;
}

// Several actions may be about one gem, and its points are shown once.
void CombinationToActionsAdapter::takePoints(FieldAction& action) {
    if (action.cell.gem)
        action.points = std::exchange(action.cell.gem->points, 0);
}

FieldAction& CombinationToActionsAdapter::receive(int actionType, const GemPtr& gem) {
    FieldAction& action = _factory.receive(actionType);
    action.cell = snapshot(gem);
    return action;
}

// No gem gives an empty snapshot with a null cell, which takePoints() and FieldAction::toJSON()
// check for.
CellSnapshot CombinationToActionsAdapter::snapshot(const GemPtr& gem) const {
    return gem ? CellSnapshot{_board.fieldUtils().getCellByEntity(*gem), gem, nullptr} : CellSnapshot();
}
