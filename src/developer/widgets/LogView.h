// Coloured lines of a log, broken to fit its width. A drag over them or over the bar at their right scrolls.
#pragma once

#include "core/ScreenLog.h"
#include "platform/display/Container.h"

class Quad;
class Text;

class LogView : public Container {
public:
    LogView();

    bool autoScroll = true; // at the last line it follows new ones

    void layOut(float width, float height, float fontSize, float scrollBarWidth);
    void setLines(std::vector<ScreenLog::Line> lines);
    std::string shownText() const; // the rows that are in sight

private:
    void breakLines();
    void scrollTo(float row);
    float lastTopRow() const;

    std::vector<ScreenLog::Line> _lines, _rows;
    std::shared_ptr<Quad> _paper, _track, _thumb;
    std::vector<std::shared_ptr<Text>> _rowTexts;
    size_t _columns = 1;
    float _rowHeight = 1;
    float _topRow = 0;
    Listener _paperTouches, _trackTouches;
};
