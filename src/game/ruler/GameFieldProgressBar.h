// The ruler beside the board. It fills with the score and lights a star at each of the level's three targets.
// Where a friend has more than three stars' worth, it then begins anew and leads up to that champion. While a
// boss lives, it shows the boss's life instead.
#pragma once

#include "game/ruler/BossLife.h"
#include "game/ruler/RulerAvatars.h"
#include "platform/basics/Json.h"

#include <optional>

class GameScoreController;

class GameFieldProgressBar : public Component {
public:
    static constexpr size_t MAX_FRIENDS_ON_LEVEL = 15;

    GameFieldProgressBar(GameScoreController& score, Pack pictures);

    // A new level, or the same one from the start.
    void showBoard(std::shared_ptr<GameFieldModel> board);
    // The friends' scores in this level. Without a call nobody stands on the ruler.
    void showPeople(const Json& levelTop);

private:
    static constexpr int MAX_STARS = RulerFill::MAX_STARS;
    enum class Stage {
        STARS,
        FALLING, // after three stars, back to the start
        RACE,    // up to the champion
    };
    struct Entry {
        const PlayerModel* user;
        int score;
    };

    void assignView() override;
    void unassignView() override;

    double starsOf(int score) const; // goes on beyond three
    float lengthOf(double stars);
    void showScore();
    void setFillingPercentage(double fillingPercentage);
    void edgeMoved();
    void changeViewToBoss();
    void changeViewToScore();
    void showParts();

    void readTop(const Json& levelTop);
    void showFriends();
    void checkChampion();
    void beginRace();

    GameScoreController& _score;
    const Pack _pictures;
    std::shared_ptr<GameFieldModel> _board;
    std::shared_ptr<RulerFill> _fill;
    std::shared_ptr<BossLife> _boss; // while it lives
    Stage _stage = Stage::STARS;
    double _fillingPercentage = 0; // the stars that the fill goes to

    std::shared_ptr<RulerAvatars> _avatars; // none for a guest
    std::vector<Entry> _entries;            // the best first
    std::optional<Entry> _champion;         // the best of them, where that is worth three stars
    bool _isMeChampion = false;
};
