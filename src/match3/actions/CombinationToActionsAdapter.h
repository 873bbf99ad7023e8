// Turns a combination into the tree of field actions that shows it. Gems that it destroys leave the board on
// the way; a new special gem comes back when its action is played.
#pragma once

#include "match3/actions/FieldActionFactory.h"
#include "match3/match/GemCombinationModel.h"

class CombinationToActionsAdapter {
public:
    CombinationToActionsAdapter(GameFieldModel& board, FieldActionFactory& factory)
        : _board(board),
          _factory(factory) {}

    // The root of the tree.
    FieldAction& convertToActionsChain(const GemCombinationModel& combination);

private:
    // Where a combination leaves a special gem, the others fly to it; they are shown apart from those that
    // stay.
    enum class Part { WHOLE, FLYING, STAYING };

    FieldAction& createMatchTransformAction(const GemCombinationModel& combination);
    void appendGemActions(FieldAction& parent, const GemCombinationModel& combination, Part part);
    void appendFeatureActions(FieldAction& parent, const GemCombinationModel& combination);
    FieldAction& getActivateAction(const GemCombinationModel& blast, const GemPtr& anchor);
    FieldAction& getActionForGem(const GemPtr& gem);
    FieldAction& getActionForLabel(const GemPtr& label);
    FieldAction& getActionForCellFeature(const FeaturePtr& feature);

    static void takePoints(FieldAction& action);
    FieldAction& receive(int actionType, const GemPtr& gem);
    CellSnapshot snapshot(const GemPtr& gem) const;

    GameFieldModel& _board;
    FieldActionFactory& _factory;
};
