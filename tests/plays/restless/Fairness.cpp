/*
 * Follows a robot's game and throws when one of its rules is broken. Three listeners, for dialogs
 * that open, coins that change and fingers that come down, leave their findings in members; look()
 * compares these with the game and does the throwing, so the game's own events aren't cut short by
 * an exception. It judges by what has changed since the last look, so it has to be called often. A
 * new player empties what was known of the old one's coins and heroes, and starts the grace of
 * settle().
 */
#include "plays/restless/Fairness.h"

#include "framework/dialogs/SpinnerManager.h"
#include "heroes/HeroesController.h"
#include "hud/dialogs/SystemDialogs.h"
#include "platform/text/Text.h"
#include "services/MobileController.h"

namespace {

// All that can be read on it, such as "x3 29".
std::string wordsOn(const DisplayObject& object) {
    if (!object.visible())
        return "";
    // The space keeps neighbouring texts apart: "3" and "29" would otherwise read as 329.
    if (const auto* text = dynamic_cast<const Text*>(&object))
        return text->text() + " ";
    std::string words;
    if (const auto* container = dynamic_cast<const Container*>(&object))
        for (const std::shared_ptr<DisplayObject>& child : container->children())
            words += wordsOn(*child);
    return words;
}

// Whatever isn't a digit only divides: "x3 29" gives 3 and 29, but "1,500" gives 1 and 500.
std::set<int64_t> numbersIn(const std::string& words) {
    std::set<int64_t> numbers;
    for (size_t at = 0; (at = words.find_first_of("0123456789", at)) != std::string::npos;) {
        size_t length = 0;
        // Eighteen digits fit into an int64_t, so stoll can't overflow; a longer row is read in
        // pieces. It starts at a digit, so length is at least 1 and the loop moves on.
        numbers.insert(std::stoll(words.substr(at, 18), &length));
        at += length;
    }
    return numbers;
}

}

// The callbacks keep this, so the object must stay where it was built.
Fairness::Fairness(Robot& robot)
    : _robot(robot),
      _dialogs(robot.dialogs().on(DialogConstants::SHOW_START,
                                  [this](const Dialog* dialog) { celebrated(dialog->request()); })),
      _purse(robot.me().on(MePlayerModel::COINS_UPDATED, [this](int coins) { coinsChanged(coins); })),
      _fingers(robot.stage->on(DisplayObject::TOUCH,
                               [this](const Touch& touch) {
                                   if (touch.phase == TouchPhase::BEGAN)
                                       fingerCame(touch);
                               })),
      _coins(robot.me().coins()) {}

std::string Fairness::player() const {
    return _robot.server().socialNetworkCodeAuthorized();
}

// True until look() has taken over a new player, and for as long as the login and the server's
// player record name different networks.
bool Fairness::isPlayerChanging() const {
    return player() != _player || player() != _robot.server().player().network;
}

void Fairness::look() {
    if (isPlayerChanging()) {
        _player = player();
        settle();
        _unexplained.reset();
        // Compared with the old player's balance, the new one's could look like a payment.
        _coins = _robot.me().coins();
        _heroes.clear();
    }
    checkLevel();
    checkHeroes();
    checkLesson();
    checkWay();
    checkVideo();
    if (_unexplained && now() - _unexplained->since > SETTLING_SECONDS)
        _problem = _unexplained->problem;
    if (!_problem.empty())
        throw std::runtime_error(_problem);
}

// ---- What a button showed is what was paid, once for each press

void Fairness::fingerCame(const Touch& touch) {
    const DisplayObject* button = touch.target.get();
    while (button && !button->pressable())
        button = button->parent();
    // Held weakly, as the button may be gone before the finger is. A touch beside all buttons
    // overwrites the finger's earlier entry with nothing.
    _pressed[touch.id] =
        button ? std::const_pointer_cast<DisplayObject>(button->shared_from_this()) : nullptr;
}

// Must run before the stage hears that the touch has ended, for the button's answer may change its
// words.
void Fairness::fingerGoes(int finger) {
    const std::shared_ptr<DisplayObject> button = _pressed[finger].lock();
    if (!button)
        return;
    std::set<int64_t> numbers = numbersIn(wordsOn(*button));
    if (numbers.empty() && button->parent()) // a price may stand beside it
        numbers = numbersIn(wordsOn(*button->parent()));
    _prices.push_back({now(), std::move(numbers)});
}

// Coins that were missing may come in the same frame. What a server has done without an answer is taken twice
// until it says so.
void Fairness::coinsChanged(int coins) {
    constexpr double SLOWEST_PURCHASE_SECONDS = 600; // also by way of the coin shop
    // From 50 to 21 coins gives 29 paid; a gain is negative. _coins is updated before any return,
    // so the next change is measured from here.
    const int paid = std::exchange(_coins, coins) - coins;
    if (_unexplained && _unexplained->coins == -paid)
        _unexplained.reset();
    while (!_prices.empty() && now() - _prices.front().shownAt > SLOWEST_PURCHASE_SECONDS)
        _prices.pop_front();
    if (paid <= 0 || isPlayerChanging() || now() < _settledAt)
        return;
    // The oldest press that showed this number is used up by the payment. Two payments of 29
    // therefore need two presses that showed 29.
    const auto price =
        std::ranges::find_if(_prices, [paid](const Price& shown) { return shown.numbers.contains(paid); });
    if (price != _prices.end())
        return void(_prices.erase(price));
    _unexplained = {now(), paid, std::to_string(paid) + " coins are gone, and the buttons have shown"};
    for (const Price& shown : _prices)
        for (const int64_t number : shown.numbers)
            _unexplained->problem += " " + std::to_string(number);
}

// ---- Nobody plays or learns what is not open to them

void Fairness::checkLevel() {
    const GameScreen* screen = _robot.level();
    if (!screen || !screen->board()) {
        _level.reset();
        return;
    }
    const GameFieldModel& board = screen->board()->model();
    // openUntil starts at 0, so a level that is closed from its first look on gets no grace once
    // the clock has passed SETTLING_SECONDS.
    if (!_level)
        _level = {.player = _player};
    if (std::exchange(_level->isWon, board.countAfterWin() >= 0) != _level->isWon && _level->isWon)
        _wins[_player].insert(board.id());

    const int place = LevelsModel::convertLevelID(board.id());
    const bool isSecret = board.id() > LevelsModel::MIN_LEVEL;
    // At level 12 the ordinary levels up to 12 are open. A secret level needs the one before it
    // completed, unless its place is 1.
    const bool isOpen = isSecret ? place == 1 || _robot.levels().isLevelCompleted(board.id() - 1)
                                 : board.id() <= _robot.me().level();
    const auto& heroes = *_robot.system().getController<HeroesController>();
    const std::string& hero = heroes.getActivatedHero();
    const bool hasHero = hero.empty() || hero == HeroTypes::CAT_NAME || heroes.getAvailabilityHero(hero);
    // Whoever logs in beside a level may see its end.
    if ((isOpen && hasHero) || _level->player != _player)
        _level->openUntil = now();
    else if (now() - _level->openUntil > SETTLING_SECONDS)
        throw std::runtime_error("a player at level " + std::to_string(_robot.me().level()) +
                                 " plays level " + std::to_string(board.id()) + " with " + hero);
}

void Fairness::checkHeroes() {
    const HeroesController& heroes = *_robot.system().getController<HeroesController>();
    if (!heroes.modelHeroes().heroesDataVO())
        return;
    for (const HeroDataVO& hero : *heroes.modelHeroes().heroesDataVO()) {
        // A hero seen for the first time is entered at his present level, so nothing counts as
        // learnt yet.
        const auto [known, isNew] = _heroes.try_emplace(hero.id, hero.level);
        const int before = std::exchange(known->second, hero.level);
        // A hero opens above minLevelUser: with 10 there, he may learn when the player is at 11,
        // but not at 10.
        if (hero.level > before && now() > _settledAt && hero.minLevelUser >= _robot.me().level())
            throw std::runtime_error("hero " + std::to_string(hero.id) + " learns before he is open");
    }
}

// A level's lesson goes on with its level, whoever plays, and ends when the map is there. The others are for
// one player.
void Fairness::checkLesson() {
    const CustomTutorial* lesson = _robot.lessons().getCurrentTutorial();
    if (std::exchange(_lesson, lesson) != lesson)
        _pupil = player();
    const bool isOfLevel = lesson && lesson->tutorialLocation() == CustomTutorial::LOCATION_LEVEL;
    const bool isMapLoading = isOfLevel && !_robot.screens().currentScreen()->isShown();
    // A level's lesson needs a level; any other needs that there is none, and the pupil it began
    // with. Each look that fits restarts the grace, so a short mismatch passes.
    if (!lesson || isMapLoading ||
        (isOfLevel == (_robot.level() != nullptr) && (isOfLevel || _pupil == player())))
        _lessonFits = now();
    else if (now() - _lessonFits > SETTLING_SECONDS)
        throw std::runtime_error(std::string(lesson->logName()) +
                                 " is taught on another screen, or to somebody else");
}

// ---- A win is celebrated once, and by whoever has won

void Fairness::celebrated(const ShowRequest& dialog) {
    std::string news;
    // An announced return is let through once, without being judged.
    if (std::erase(_comesBack, dialog.type()) > 0)
        return;
    if (dialog.type() == TypeKey::of<Victory>()) {
        const int level = dialog.arguments<Victory>().level;
        // Nothing erased means that this player has no such win open: it was celebrated before, or
        // belongs to another.
        if (_wins[player()].erase(level) == 0)
            _problem =
                "the win of level " + std::to_string(level) + " is celebrated again, or by somebody else";
        _winner = player();
        _winnersLevel = _robot.me().level();
        _told.clear();
        return;
    }
    // Whoever invites friends beside them, or is offered the whole game, comes back to them, perhaps logged
    // in.
    if (dialog.type() == TypeKey::of<InviteFriends>() || dialog.type() == TypeKey::of<LoadOriginContent>())
        for (const TypeKey type : {TypeKey::of<Victory>(), TypeKey::of<BeatFriendRecord>()})
            if (_robot.dialogs().checkInQueue(type))
                _comesBack.push_back(type);
    if (dialog.type() == TypeKey::of<FinishLocation>())
        news = "a finished land";
    else if (dialog.type() == TypeKey::of<OvertakeFriend>())
        news = "a friend who is overtaken";
    else if (dialog.type() == TypeKey::of<BeatFriendRecord>())
        news = "a friend's record";
    // An account that goes on where the guest stood has finished their land, too.
    const bool isOurs = _winner == player() || (dialog.type() == TypeKey::of<FinishLocation>() &&
                                                _robot.me().level() == _winnersLevel);
    // The insertion fails for news already told since the last victory, which emptied _told.
    if (!news.empty() && (!isOurs || !_told.insert(news).second))
        _problem = news + " is told again, or to somebody else";
}

// ---- A request that nobody waits for any more leads nowhere

void Fairness::checkWay() {
    SystemManager& system = _robot.system();
    const bool isCalm = _robot.isResting() && !system.touchLock().isHeld() &&
                        !system.spinnerManager()->isShowing() && (!_robot.level() || _robot.canMove());
    if (isCalm && !_calmSince) {
        _calmSince = now();
    } else if (!isCalm && _calmSince) {
        // Calm since 10 and a last deed at 14: an end at 16 was asked for, one at 18 was not. A
        // calm that began less than three seconds ago passes too, as the earlier deed may still be
        // at work.
        _isAsked = now() - std::max(*_calmSince, _lastDeed) < SETTLING_SECONDS;
        _calmSince.reset();
    }

    const Dialog* shown = _robot.screens().currentScreen();
    const TypeKey screen = shown ? shown->request().type() : TypeKey();
    // A change of screen is judged once, at the look that notices it, and after _isAsked was
    // brought up to date above.
    if (std::exchange(_screen, screen) != screen && !_isAsked && screen != TypeKey::of<Start>())
        throw std::runtime_error("nobody has asked for " + std::string(screen.name()));
}

// A video that took long to open plays where it was asked for, or not at all.
void Fairness::checkVideo() {
    const DialogManager& dialogs = _robot.dialogs();
    const Dialog* screen = _robot.screens().currentScreen();
    const bool isOpening =
        _robot.system().getController<MobileController>()->mobile().videoOfferManager().isOpening();
    // Taken at the first look that sees the opening; later dialogs don't move the place.
    if (isOpening && !_videoPlace)
        _videoPlace = (dialogs.currentDialog() ? dialogs.currentDialog() : screen)->request().type();
    if (isOpening || !_videoPlace)
        return;
    const TypeKey place = *std::exchange(_videoPlace, std::nullopt);
    // This button on the stage is the sign that a video plays. The place may still show as a
    // dialog or be the screen itself.
    if (Robot::find(*_robot.stage, "BtnRehearsalClose") && !dialogs.checkShowing(place) &&
        screen->request().type() != place)
        throw std::runtime_error("a video plays, and " + std::string(place.name()) + " has gone");
}
