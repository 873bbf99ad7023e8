// The ruler beside the board. It fills with the score and lights a star at each of the level's three targets.
// Where a friend has more than three stars' worth, it then begins anew and leads up to that champion. On a
// boss level it shows how much life the boss has left, until there is none.
#pragma once

#include "game/ruler/RulerAvatars.h"
#include "match3/board/GameFieldModel.h"
#include "platform/basics/Json.h"

class GameScoreController;

class GameFieldProgressBar : public Component {
public:
    static constexpr size_t MAX_FRIENDS_ON_LEVEL = 15;

    // `levelTop` holds the scores of friends. It outlives the ruler, which fills it for a guest who logs in.
    GameFieldProgressBar(GameScoreController& score, Pack pictures, std::shared_ptr<const Json>& levelTop);

    // A new level, or the same one from the start.
    void showBoard(std::shared_ptr<GameFieldModel> board);

    // How far it is filled, in stars: 1.5 is halfway between the first marker and the second.
    double fillingPercentage() const { return _fillingPercentage; }
    void setFillingPercentage(double stars);

private:
    static constexpr int MAX_STARS = 3;
    enum class Mode { STARS, FALLING, CHAMPION };
    struct Entry {
        const PlayerModel* user;
        int score;
    };

    void assignView() override;
    void unassignView() override;

    double starsOf(int score) const; // goes on beyond three
    void showScore();
    void changeViewToScore();
    void changeViewToBoss();
    void showLife();
    void bossHit();

    void meetPeople();
    void downloadLevelTop();
    void showPeople();
    void showFriends();
    void checkChampion();
    void endFall();

    void showParts();
    bool isHorizontal() const { return _bar.width > _bar.height; }
    float length() const { return isHorizontal() ? _bar.width : _bar.height; }
    float lengthOf(double stars);
    Point pointAt(float length) const;
    void setProgress(float length);

    GameScoreController& _score;
    const Pack _pictures;
    std::shared_ptr<const Json>& _levelTop;
    std::shared_ptr<GameFieldModel> _board;
    std::vector<Listener> _bossListeners;
    bool _isBoss = false;
    Mode _mode = Mode::STARS;
    Rect _bar; // the whole of it
    double _fillingPercentage = 0;
    float _progress = 0; // the length of what is filled

    std::shared_ptr<RulerAvatars> _avatars; // none for a guest
    std::vector<Entry> _entries;            // the best first
    std::optional<Entry> _champion;         // the best of them, where that is worth three stars
    bool _isMeChampion = false;
    Listener _loginListener;
};
