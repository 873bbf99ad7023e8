#include "plays/restless/Watchers.h"

#include "attic/shop/ShopSaleDialog.h"
#include "framework/dialogs/SpinnerManager.h"
#include "heroes/SkillsController.h"
#include "match3/board/gems/DoorButton.h"
#include "match3/board/level/TextBoard.h"
#include "match3/turn/GameScoreController.h"
#include "services/BackKey.h"

namespace {

constexpr double PATIENCE_SECONDS = 30;

// A video that is closed early, a purchase that is refused while another runs, and an answer to a player who
// has gone are logged as errors.
constexpr const char* PLAYERS_DOING[] = {"Error Show Video Offer Cancel", "another player has come",
                                         "Last process purchase dont complete!"};
// So is whatever a failing backstage has not answered.
constexpr const char *REFUSAL = "has not let the player in", *NO_ANSWER = "has failed:";
constexpr const char* TROUBLE[] = {"no answer to",
                                   NO_ANSWER,
                                   "was not confirmed",
                                   "no picture from",
                                   "callbackGetPaidType",
                                   "ioErrorHandler",
                                   "IO_ERROR",
                                   "IO Error",
                                   REFUSAL,
                                   "Timeout was reached",
                                   "transfer closed",
                                   "Error Show Video Offer",
                                   "not enough coins",
                                   "neither an answer nor",
                                   "could not be fetched"};

int64_t numberIn(const Json& value) {
    if (value.is_string())
        return std::atoll(value.get<std::string>().c_str());
    return value.is_number() ? value.get<int64_t>() : 0;
}

// Of all numbers under this key, however deep they lie.
int64_t sumOf(const Json& value, const char* key) {
    int64_t sum = value.is_object() && value.contains(key) ? numberIn(value[key]) : 0;
    if (value.is_structured())
        for (const Json& inner : value)
            sum += sumOf(inner, key);
    return sum;
}

}

Watchers::Watchers(Robot& robot)
    : _robot(robot),
      _touches(robot.stage->on(DisplayObject::TOUCH,
                               [this](const Touch& touch) {
                                   _fingersDown += touch.phase == TouchPhase::BEGAN;
                                   _fingersDown -= touch.phase == TouchPhase::ENDED;
                               })),
      _lastAnswer(now()),
      _before(belongings()) {}

void Watchers::look() {
    readLog();
    checkAnswers();
    checkGoods();
    checkOffer();
}

// A dialog or a lesson that can't be left leaves the player stuck, though the game still answers.
void Watchers::countDeed() {
    constexpr int PATIENCE_DEEDS = 200;
    const CustomTutorial* lesson = _robot.lessons().getCurrentTutorial();
    const std::string sight = scene() + _before.board + std::to_string(_before.coins) +
                              std::to_string(lesson ? lesson->currentStep() : 0);
    _deedsInVain = std::exchange(_sight, sight) == sight ? _deedsInVain + 1 : 0;
    if (_deedsInVain > PATIENCE_DEEDS)
        throw std::runtime_error("the player is stuck in " + scene());
}

// What was asked during the trouble may still fail a while after it.
void Watchers::expectTrouble(bool isExpected) {
    constexpr double AFTERMATH_SECONDS = 120;
    _troubleUntil = isExpected ? INFINITY : now() + AFTERMATH_SECONDS;
}

std::string Watchers::scene() const {
    const Dialog* screen = _robot.screens().currentScreen();
    std::string scene(screen ? screen->request().type().name() : "no screen");
    for (const TypeKey& dialog : _robot.dialogs().showedDialogTypeArray())
        scene += ", " + std::string(dialog.name());
    return scene;
}

// Whose session is refused ends the level first, and the server answers nothing more.
void Watchers::readLog() {
    const std::vector<std::string>& lines = _robot.logged.lines;
    while (_linesRead < lines.size()) {
        const std::string& line = lines[_linesRead++];
        if (line.find("ask_life was not posted") != std::string::npos)
            _lastAnswer = now(); // friends are asked after that, which may take as long again
        if (!Log::isMistake(line))
            continue;
        const auto isIn = [&line](const char* words) { return line.find(words) != std::string::npos; };
        const bool isKnown = std::ranges::any_of(PLAYERS_DOING, isIn) ||
                             (now() < _troubleUntil && std::ranges::any_of(TROUBLE, isIn)) ||
                             (_isRefusalExpected && (isIn(REFUSAL) || isIn(NO_ANSWER)));
        if (!isKnown)
            throw std::runtime_error("an error in the log: " + line);
        if (isIn(REFUSAL))
            _isRefusalExpected = false;
    }
}

void Watchers::expectLogin() {
    _lastAnswer = now();
}

void Watchers::checkAnswers() {
    if (isAnswering())
        _lastAnswer = now();
    if (now() - _lastAnswer < PATIENCE_SECONDS)
        return;
    SystemManager& system = _robot.system();
    throw std::runtime_error("the game answers no more; touches are held by [" +
                             system.touchLock().holders() + "], the screen by [" +
                             system.screensTouchLock().holders() + "], the spinner by [" +
                             system.spinnerManager()->holders() + "], the back key by [" +
                             system.getController<BackKey>()->holders() + "]");
}

bool Watchers::isAnswering() {
    SystemManager& system = _robot.system();
    // A long bonus round takes no touches, but its points are seen to come.
    const int score = system.getController<GameScoreController>()->currentScore();
    if (std::exchange(_score, score) != score || !_robot.stage->active())
        return true;
    if (system.touchLock().isHeld() || system.spinnerManager()->isShowing() || !_robot.isResting())
        return false;
    if (_robot.dialogs().currentDialog())
        return true;
    if (system.screensTouchLock().isHeld())
        return false;
    const auto* play = system.getController<TQSwapGamePlayController>();
    return !_robot.level() || _robot.canMove() || play->lockBoosters() ||
           (play->chainCommand() && _fingersDown > 0);
}

// Goods may come a little before their price is taken, or after it. The sale that sleeps also sells lives to
// whoever has all, and moves to whoever plays no level.
void Watchers::checkGoods() {
    constexpr double EARLY_SECONDS = 5;
    const Belongings after = belongings();
    const bool isOfNoUse = _robot.me().timeLifeRecoverSec() == 0 || !_robot.level();
    bool hasGot = after.network != _before.network || after.boosters > _before.boosters ||
                  after.board != _before.board || (isOfNoUse && _robot.dialogs().checkShowing<ShopSale>());
    for (size_t i = 0; i < after.goods.size(); ++i)
        hasGot = hasGot || after.goods[i] > _before.goods[i];
    const bool hasPaid = after.coins < _before.coins || after.boosters < _before.boosters;
    if (hasGot) {
        _lastGoods = now();
        _paidAt.reset();
    } else if (hasPaid && !_paidAt && now() - _lastGoods > EARLY_SECONDS) {
        _paidAt = now();
        _paidIn = scene();
    }
    _before = after;
    if (_paidAt && now() - *_paidAt > PATIENCE_SECONDS)
        throw std::runtime_error("nothing came for what was paid at " + std::to_string(*_paidAt) + " s in " +
                                 _paidIn);
}

// Nobody is offered what is not open to them, or belongs to another screen.
void Watchers::checkOffer() {
    constexpr double CLOSING_SECONDS = 3;
    const Dialog* dialog = _robot.dialogs().currentDialog();
    if (!dialog || _robot.dialogs().isRight(dialog->request().needs()))
        _lastRightOffer = now();
    else if (now() - _lastRightOffer > CLOSING_SECONDS)
        throw std::runtime_error("not here, or not for this player: " + scene());
}

Watchers::Belongings Watchers::belongings() const {
    const MePlayerModel& me = _robot.me();
    const Json& save = _robot.server().getOfflineSave();
    const auto sum = [&save](const char* section, const char* key) {
        return save.contains(section) ? sumOf(save[section], key) : 0;
    };
    const auto all = [&save](const char* section) {
        int64_t sum = 0;
        for (const Json& count : ObjectUtil::valueOf(save, section))
            sum += numberIn(count);
        return sum;
    };
    const auto& skills = *_robot.system().getController<SkillsController>();
    // A login changes the save first, and the player when the server has answered.
    Belongings own{.network =
                       _robot.server().player().network + " " + _robot.server().socialNetworkCodeAuthorized(),
                   .coins = me.coins(),
                   .boosters = static_cast<int>(sum("user_boosters", "amount"))};
    own.goods = {me.lifeCount(),
                 me.infiniteLifeTimeSec(),
                 me.vipExpiresTime(),
                 all("resources"),
                 all("boss_power"),
                 sum("heroes", "level"),
                 skills.currentHeroActiveSkillsCount(HeroTypes::DESTROY_SKILL).value_or(0),
                 skills.currentHeroActiveSkillsCount(HeroTypes::USEFUL_SKILL).value_or(0),
                 0};
    if (const GameScreen* level = _robot.level(); level && level->board()) {
        const GameFieldModel& board = level->board()->model();
        own.goods.back() = board.count();
        own.board = toText(board);
        for (const CellModel* cell : board.fieldUtils().cells()) {
            if (cell->gem() && cell->gem()->isBomb()) // its offer sells more turns for it
                own.board += std::to_string(cell->gem()->timer()) + " ";
            if (const auto* button = dynamic_cast<const DoorButton*>(cell->gem())) // a mirror presses it
                own.board += std::to_string(button->doorCurColor()) + " ";
        }
    }
    return own;
}
