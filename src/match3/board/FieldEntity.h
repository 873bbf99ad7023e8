// What lies in a cell, takes hits and may count toward an objective: a gem or a cell feature.
#pragma once

#include "platform/basics/Event.h"

#include <string>

class LevelObjectiveVO;
struct MatchDataVO;

class FieldEntity : public EventDispatcher {
public:
    int type() const { return _type; }
    int row() const { return _row; }
    int column() const { return _column; }

    // The objective this one was counted for; none until it is counted.
    LevelObjectiveVO* requirement = nullptr;

    // Whether it counts toward the objective when it is cleared now, and whether it did before it last
    // changed.
    virtual bool isRequiredBy(const LevelObjectiveVO& objective) const = 0;
    virtual bool isPreviousRequiredBy(const LevelObjectiveVO& objective) = 0;

    virtual void matchMeBy(const MatchDataVO&) {}
    // Whether it has taken its hit already, as a charged gun has.
    bool isMatched() const { return _matched; }

    virtual std::string toString() const = 0;

protected:
    int _type = 0;
    int _row = -1;
    int _column = -1;
    bool _matched = false;
};
