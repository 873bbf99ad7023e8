/*
 * Changes the cell's model first and then tells the view about new pieces, if the session has a
 * view. A stone or grid that is already there gets new layers instead of being joined by a second
 * one.
 */
#include "match3/mechanics/BoardChanges.h"

#include "match3/board/gems/GemModelGenerator.h"

void BoardChanges::replaceGem(GameSession& session, CellModel& cell, const GemRecord& record) {
    // Made before the cell is touched, so that a record which yields no gem leaves the old one in
    // place.
    const GemPtr gem = GemModelGenerator::create(record, session.board.context());
    if (!gem)
        return;
    // Keeps the old gem alive for the view once the cell has let go of it.
    const GemPtr old = cell.gemPtr();
    cell.clearGem();
    cell.putGem(gem);
    if (!session.view)
        return;
    if (old)
        session.view->gemRemoved(old);
    session.view->gemAdded(gem);
}

void BoardChanges::putStone(GameSession& session, CellModel& cell, int layers) {
    if (!cell.gem() || cell.gem()->type() != GemTypes::STONE)
        return replaceGem(session, cell,
                          {.type = GemTypes::STONE, .count = layers, .movable = false, .canJump = false});
    // Layers are set, not added: 3 on a stone of 1 makes 3.
    cell.gem()->setCount(layers);
    if (session.view)
        session.view->gemChanged(cell.gemPtr());
}

void BoardChanges::putGrid(GameSession& session, CellModel& cell, int layers) {
    if (CellFeatureModel* grid = cell.getFeatureByType(CellFeatureTypes::GRID_FEATURE_ELEMENT)) {
        grid->setCount(layers);
        grid->updateCountChange();
        return;
    }
    const FeaturePtr grid = CellFeatureModel::create(CellFeatureTypes::GRID_FEATURE_ELEMENT, layers);
    cell.addFeature(grid);
    if (session.view)
        session.view->featureAdded(grid);
}

void BoardChanges::putReed(GameSession& session, CellModel& cell, CellModel& from) {
    const FeaturePtr reed = CellFeatureModel::create(CellFeatureTypes::REED_FEATURE_ELEMENT);
    cell.addFeature(reed);
    if (session.view)
        session.view->reedGrown(reed, from);
}
