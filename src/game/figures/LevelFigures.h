// Who stands beside the board during one attempt: the hero, and on a boss level the villain with the counter
// of its skill. Its view is that of the whole game screen.
#pragma once

#include "framework/components/Component.h"
#include "match3/board/GameFieldModel.h"
#include "resource/AssetManagerExt.h"

class LevelFigures : public Component {
public:
    LevelFigures(Pack pictures, GameFieldModel& board) : _pictures(std::move(pictures)), _board(board) {}

    // The packs that the level's hero and villain need, besides the game screen's own.
    static std::vector<std::string> packNames(const FieldEditorVO* level);
    bool hasHero() const;

private:
    void assignView() override;

    const Pack _pictures;
    GameFieldModel& _board;
};
