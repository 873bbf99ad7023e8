// The bar beside the board. It fills with the score and lights a star at each of the level's three targets.
// On a boss level it shows how much life the boss has left, until there is none.
#pragma once

#include "framework/components/Component.h"
#include "match3/board/GameFieldModel.h"

class GameScoreController;

class GameFieldProgressBar : public Component {
public:
    explicit GameFieldProgressBar(GameScoreController& score) : _score(score) {}

    // A new level, or the same one from the start.
    void showBoard(std::shared_ptr<GameFieldModel> board);

    // In stars, from 0 to 3.
    double fillingPercentage() const { return _fillingPercentage; }
    void setFillingPercentage(double stars);

private:
    static constexpr int MAX_STARS = 3;

    void assignView() override;
    void unassignView() override;
    void changeViewToBoss();
    void changeViewToScore();
    void showScore();
    void showBar(bool isBoss);
    void showLife();
    void bossHit();
    double starsOf(int score) const;

    float lengthOf(double stars);
    void setProgress(float length);

    GameScoreController& _score;
    std::shared_ptr<GameFieldModel> _board;
    std::vector<Listener> _bossListeners;
    bool _isBoss = false;
    Rect _bar; // the whole of it
    double _fillingPercentage = 0;
    float _progress = 0; // length of what is filled
};
