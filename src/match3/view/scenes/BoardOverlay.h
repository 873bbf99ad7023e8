// An announcement over the whole board: it unfolds, and in the end swells out of the picture.
#pragma once

#include "framework/components/GUIComponentExt.h"

class BoardOverlay : public GUIComponentExt, public std::enable_shared_from_this<BoardOverlay> {
public:
    enum Kind { BONUS_TIME, VICTORY };

    // Calls back once when it is over, at once where nothing can be shown. It ends with `clock`. `hero` is
    // the name of the one who was chosen for the level, who shows himself for the bonus round.
    static void show(Kind kind, const std::string& hero, Clock& clock, std::function<void()> complete);

    explicit BoardOverlay(Kind kind);
    ~BoardOverlay() override { dispose(); }

protected:
    void assignView() override;
    void updateTexts() override;
    void onAppResize() override { placeParts(); } // its size is the movement's
    void placeParts() override;

private:
    void play(Clock& clock, std::function<void()> complete);

    Kind _kind;
    std::string _hero;
};
