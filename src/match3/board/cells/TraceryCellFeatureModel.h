// One part of a picture that covers several cells and is cleared as a whole.
#pragma once

#include "match3/board/cells/CellFeatureModel.h"

class TraceryCellFeatureModel : public CellFeatureModel {
public:
    TraceryCellFeatureModel(const FeatureRecord& record, BoardContext& context);

    // Each screen of a level numbers its own pictures.
    bool isPartOfSamePicture(const TraceryCellFeatureModel& other) const {
        return other._screen == _screen && other._group == _group;
    }
    int group() const { return _group; }
    int part() const { return _part; }
    // How many parts of the picture still have more than one layer.
    int total() const { return _total; }

    void setCount(int count) override;
    void destroy() override;
    std::string toString() const override;

private:
    EventDispatcher& _traceries;
    Listener _totalListener;
    int _screen;
    int _group;
    int _part;
    int _total;
};
