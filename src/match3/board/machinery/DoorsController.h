// Opens and closes doors for the buttons that were pressed.
#pragma once

#include <vector>

class GameFieldModel;

class DoorsController {
public:
    explicit DoorsController(GameFieldModel& board) : _board(board) {}

    // Collects the colours of the buttons that went off.
    void setDoorButtonsActivated();
    // True when there was something to apply; gems may then fall again.
    bool updateDoors();
    // Marks the cells that closed doors shut off from the board's edge.
    void checkClosedAreas();

private:
    GameFieldModel& _board;
    std::vector<int> _singleColors;
    std::vector<int> _multiColors;
};
