/*
 * Counts down the layers of one part of a picture and clears the picture as a whole. The parts
 * share no object for this: each holds its own copy of the total and listens on the board's common
 * dispatcher. A part that reaches its last layer lowers its copy and sends it round, and at zero
 * the parts drop that layer.
 */
#include "match3/board/cells/TraceryCellFeatureModel.h"

#include "match3/board/BoardContext.h"
#include "match3/board/BoardEvents.h"
#include "match3/board/level/FieldEditorVO.h"

TraceryCellFeatureModel::TraceryCellFeatureModel(const FeatureRecord& record, BoardContext& context)
    : CellFeatureModel(record.type, record.count),
      _traceries(context.traceries),
      _screen(record.screen),
      _group(record.group),
      _part(record.part),
      _total(record.total) {
    _totalListener = _traceries.on(CellFeatureEvent::TOTAL_CHANGED, [this](CellFeatureModel* sender) {
        const auto& changed = static_cast<const TraceryCellFeatureModel&>(*sender);
        if (!isPartOfSamePicture(changed))
            return;
        _total = changed._total;
        if (_total == 0)
            changeCount(0);
    });
}

// A part keeps its last layer until every part of the picture is down to one; then all go together.
void TraceryCellFeatureModel::setCount(int count) {
    if (count > 1) {
        changeCount(count);
    } else if (count == 1 && _count > 1) {
        // The count goes to 1 before the event, since with a total of 1 the event takes this part
        // to 0 at once. Counts of 0 or less, and a repeated 1, do nothing.
        changeCount(1);
        --_total;
        _traceries.dispatch(CellFeatureEvent::TOTAL_CHANGED, this);
    }
}

void TraceryCellFeatureModel::destroy() {
    _totalListener.stop();
    CellFeatureModel::destroy();
}

std::string TraceryCellFeatureModel::toString() const {
    return "[Tracery:" + std::to_string(_type) + " {" + std::to_string(_row) + "," + std::to_string(_column) +
           "} " + std::to_string(_count) + " {group: " + std::to_string(_group) +
           ", part: " + std::to_string(_part) + ", total: " + std::to_string(_total) + "}] ";
}
