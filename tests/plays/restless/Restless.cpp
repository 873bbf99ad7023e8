/*
 * Plays by random deeds while three checkers look for broken rules. act() draws one deed by its
 * weight, lets the world take its turn and waits a while. Fingers go through touch(), and wait()
 * moves the clock in small steps with a look of the checkers after each, so a fault can be thrown
 * from within any wait. Trouble that is made on purpose therefore has to be announced before the
 * clock moves on. note() keeps the last deeds as a story that is ready when an exception comes.
 */
#include "plays/restless/Restless.h"

#include "core/utils/ObjectUtil.h"
#include "hud/dialogs/Curtain.h"
#include "resource/MobileBackloadAssetsUpdater.h"
#include "server/offline/SaveEditor.h"
#include "services/MobileController.h"

#include <fstream>
#include <numeric>

namespace {

// The first finger taps and strokes, the second may rest over many deeds, and the third taps
// within a stroke. Their own numbers let these touches overlap.
constexpr int FIRST_FINGER = 0, SECOND_FINGER = 1, OTHER_HAND_FINGER = 2;

}

RestlessPlayer::RestlessPlayer(Robot& robot, uint64_t seed, World& world, std::string& story)
    : _robot(robot),
      _seed(seed),
      _story(story),
      _random(seed),
      _world(world),
      _watchers(robot),
      _promises(robot),
      _fairness(robot) {
    _watchers.expectTrouble(_world.isOther());
}

void RestlessPlayer::act() {
    struct Deed {
        int weight;
        void (RestlessPlayer::*run)();
    };
    // The weights add up to 123, so tapButton comes in 30 of 123 draws. ALL is summed from the
    // table, so a new line here is enough for a new deed.
    static constexpr Deed DEEDS[] = {
        {30, &RestlessPlayer::tapButton},     {8, &RestlessPlayer::tapAnywhere},
        {4, &RestlessPlayer::tapTwice},       {5, &RestlessPlayer::holdButton},
        {8, &RestlessPlayer::liftFinger},     {5, &RestlessPlayer::drag},
        {20, &RestlessPlayer::makeMove},      {4, &RestlessPlayer::playOn},
        {6, &RestlessPlayer::pressBackKey},   {8, &RestlessPlayer::leaveWhileWaiting},
        {4, &RestlessPlayer::turnWindow},     {3, &RestlessPlayer::resizeWindow},
        {2, &RestlessPlayer::leaveAndReturn}, {4, &RestlessPlayer::linger},
        {2, &RestlessPlayer::changeWeather},  {4, &RestlessPlayer::changeOffers},
        {4, &RestlessPlayer::connect},        {1, &RestlessPlayer::changePlayer},
        {1, &RestlessPlayer::refuseSession},
    };
    constexpr int ALL = std::accumulate(std::begin(DEEDS), std::end(DEEDS), 0,
                                        [](int sum, const Deed& deed) { return sum + deed.weight; });
    // The lot falls through the weights until it is below zero: 43 less 30, 8 and 4 leaves 1, and
    // the 5 of holdButton takes it to -4.
    int lot = _random.below(ALL);
    for (const Deed& deed : DEEDS)
        if ((lot -= deed.weight) < 0) {
            (this->*deed.run)();
            break;
        }

    // An event of the world is noted like a deed, so Fairness accepts a screen that changes
    // because of it.
    if (const std::string event = _world.turn(_robot); !event.empty())
        note(event);

    // Most deeds come while the last one is still being answered.
    wait(_random.below(3) == 0 ? _random.unit() * 2 : _random.unit() * 0.4);
    _watchers.countDeed();
    if (_random.below(100) == 0)
        _robot.stage->render();
}

void RestlessPlayer::tapButton() {
    tap(anyButton());
}

void RestlessPlayer::tapAnywhere() {
    tap({"anywhere", anyPlace()});
}

void RestlessPlayer::touch(int finger, TouchPhase phase, Point place, bool isCancelled) {
    _fairness.deed();
    // The price has to be read before the stage hears of the end: the button's answer may change
    // its words or take the coins at once.
    if (phase == TouchPhase::ENDED)
        _fairness.fingerGoes(finger);
    _robot.stage->touch(finger, phase, place, isCancelled);
}

void RestlessPlayer::tap(const Target& target) {
    note("tap " + target.name);
    touch(FIRST_FINGER, TouchPhase::BEGAN, target.place);
    // The place was fixed before this wait, so the finger may come up over something else that has
    // moved there.
    wait(_random.unit() * 0.15);
    touch(FIRST_FINGER, TouchPhase::ENDED, target.place);
}

// Within one slow frame: the same button, or another one that can be seen.
void RestlessPlayer::tapTwice() {
    // Both targets are chosen before the first tap, and no wait lies between the touches, so the
    // second tap goes to its place even if the first has closed what was there.
    const Target first = anyButton(), second = _random.below(2) == 0 ? first : anyButton();
    note("tap " + first.name + " and " + second.name + " at once");
    for (const Target& target : {first, second})
        for (const TouchPhase phase : {TouchPhase::BEGAN, TouchPhase::ENDED})
            touch(FIRST_FINGER, phase, target.place);
}

// A button, or any place on the board, where a thumb may rest.
void RestlessPlayer::holdButton() {
    // There is one second finger, so a hold that still lasts must end before the next one begins.
    liftFinger();
    const Target target = _random.below(2) == 0 ? anyButton() : Target{"anywhere", anyPlace()};
    note("hold " + target.name);
    _heldFinger = target.place;
    _heldSince = _robot.stage->clock().now();
    touch(SECOND_FINGER, TouchPhase::BEGAN, target.place);
}

void RestlessPlayer::liftFinger() {
    if (!_heldFinger)
        return;
    const bool isTaken = _random.below(4) == 0;
    note(isTaken ? "the system takes the second finger away" : "lift the second finger");
    touch(SECOND_FINGER, TouchPhase::ENDED, *std::exchange(_heldFinger, std::nullopt), isTaken);
}

void RestlessPlayer::drag() {
    note("drag");
    stroke(anyPlace(), anyPlace(), _random.between(1, 12), static_cast<Disturbance>(_random.below(3)));
}

void RestlessPlayer::stroke(Point from, Point to, int steps, Disturbance disturbance) {
    touch(FIRST_FINGER, TouchPhase::BEGAN, from);
    for (int step = 1; step <= steps; ++step) {
        wait(1.0 / 60);
        // The other hand taps once, about halfway: at step 3 of 5, at step 6 of 12, or at the only
        // step.
        if (disturbance == OTHER_HAND && step == (steps + 1) / 2) {
            const Point place = anyPlace();
            touch(OTHER_HAND_FINGER, TouchPhase::BEGAN, place);
            touch(OTHER_HAND_FINGER, TouchPhase::ENDED, place);
        }
        touch(FIRST_FINGER, TouchPhase::MOVED, from + (to - from) * (float(step) / float(steps)));
    }
    touch(FIRST_FINGER, TouchPhase::ENDED, to, disturbance == TAKEN_AWAY);
}

void RestlessPlayer::makeMove() {
    // Callers can't count on a move: without a board that is ready for one, a button is tapped
    // instead.
    if (!_robot.level() || !_robot.canMove())
        return tapButton();
    // Some steps of a lesson leave the move to the player.
    if (const Json* step = _robot.lessonStep();
        step && !step->contains("match") && (step->contains("arrow") || !step->contains("field")))
        return followLesson(step->value("arrow", Json::array()));
    const auto swap = _robot.level()->board()->model().availableCombinationSwap;
    if (!swap)
        return;
    if (swap->second.column < 0) // a gem that needs no other
        return tap({"a special gem", _robot.middle(swap->first)});
    const Point from = _robot.middle(swap->first), to = _robot.middle(swap->second);
    // The held place itself stays as it was, so each tremble goes to the same spot, and
    // liftFinger() ends the touch at the place where it began.
    if (_heldFinger)
        touch(SECOND_FINGER, TouchPhase::MOVED, *_heldFinger + Point{2, 2}); // it trembles
    // Of eight draws, two move by taps, one has the other hand tapping, one loses its finger and
    // four go to followFinger(). Only the last two kinds check what became of the move.
    switch (_random.below(8)) {
    case 0:
    case 1:
        note("move by two taps within one slow frame");
        for (const Point place : {from, to})
            for (const TouchPhase phase : {TouchPhase::BEGAN, TouchPhase::ENDED})
                touch(FIRST_FINGER, phase, place);
        break;
    case 2:
        note("move while the other hand taps");
        stroke(from, to, 5, OTHER_HAND);
        break;
    case 3:
        loseFinger(from);
        break;
    default:
        followFinger(*swap);
    }
}

// `arrow` is the way of the hand that the lesson shows; where it has none, something is to be tapped.
void RestlessPlayer::followLesson(const Json& arrow) {
    std::vector<Point> way; // the picture of the board may go on the way
    for (const Json& cell : arrow)
        way.push_back(_robot.middle({cell[1], cell[0]}));
    // Without any cell the hole is tapped, a single cell is tapped itself, and two or more make a
    // stroke.
    if (way.size() < 2)
        return tap({"what the lesson shows", way.empty() ? _robot.hole() : way[0]});
    note("follow the lesson");
    touch(FIRST_FINGER, TouchPhase::BEGAN, way.front());
    for (const Point place : way) {
        wait(0.1);
        touch(FIRST_FINGER, TouchPhase::MOVED, place);
    }
    touch(FIRST_FINGER, TouchPhase::ENDED, way.back());
}

// A gem that an earlier tap has chosen may take part in the first stroke.
void RestlessPlayer::followFinger(const std::pair<CellPosition, CellPosition>& swap) {
    constexpr int TRIES = 3;
    for (int tries = 0; tries < TRIES; ++tries) {
        note("move");
        const Point from = _robot.middle(swap.first), to = _robot.middle(swap.second);
        // Asked before the stroke, since the stroke changes the board. Unless both ends were free,
        // a stroke without effect proves nothing.
        const bool mustCount = isBoardFree(from) && isBoardFree(to);
        stroke(from, to, 5);
        if (!mustCount || !_robot.canMove() || !isBoardFree(from))
            return;
        // A late answer gets one more second before the next try. The third stroke that should
        // have counted, and didn't, leads to the exception below.
        wait(1);
        if (!_robot.level() || !_robot.canMove())
            return;
    }
    throw std::runtime_error("the board has not followed the finger");
}

// Nothing but a thumb that rests for a while is on the board, and nothing lies over this place.
bool RestlessPlayer::isBoardFree(Point place) const {
    constexpr double AT_ONCE_SECONDS = 0.3; // two fingers that come together are one
    // Each of these may keep a stroke from becoming a move, and then its failure is no fault of
    // the board.
    if (!_robot.level() || _robot.dialogs().currentDialog() || _robot.lessons().hasAnyTutorial() ||
        !_robot.isResting() || (_heldFinger && _robot.stage->clock().now() - _heldSince < AT_ONCE_SECONDS))
        return false;
    // What the finger would hit at this place has to belong to the cells' layer; a thing that lies
    // above it would get the touch instead.
    const auto touched = _robot.stage->hitTest(_robot.stage->toLocal(place));
    return Robot::isWithin(_robot.level()->board()->view()->cellsGroundLayer(), touched.get());
}

// A call comes while a finger is on the board. In the middle of a chain this makes no move.
void RestlessPlayer::loseFinger(Point place) {
    note("the system takes the finger away");
    const GameFieldModel& board = _robot.level()->board()->model();
    const CellModel* pearl = nullptr;
    // The loop doesn't stop at the first find, so the last such gem is taken. Without one, the
    // finger comes and goes at the given place.
    for (const CellModel* cell : board.fieldUtils().cells())
        if (cell->gem() && cell->gem()->interactive())
            pearl = cell;
    const int moves = board.count();
    std::vector<Point> way;
    if (pearl)
        for (const CellModel* next : pearl->allNeighbors())
            way.push_back(_robot.middle(next->position()));
    touch(FIRST_FINGER, TouchPhase::BEGAN, pearl ? _robot.middle(pearl->position()) : place);
    wait(_random.unit() * 0.3);
    // The place moves along with the finger, so that the cancelled end comes where it last was.
    for (const Point next : way)
        touch(FIRST_FINGER, TouchPhase::MOVED, place = next);
    touch(FIRST_FINGER, TouchPhase::ENDED, place, true);
    wait(2);
    if (pearl && _robot.level() && board.levelType() != LevelType::TIME && board.count() < moves)
        throw std::runtime_error("a finger that was taken away has cost a move");
}

// Without some patience no level would ever end. Most dialogs wait at a lost one's.
void RestlessPlayer::playOn() {
    // With 1 to 3 moves left, the ten rounds below have a chance to bring the level to its end.
    if (_robot.level() && _robot.canMove() && !_robot.lessons().hasAnyTutorial() && _random.below(3) == 0) {
        note("few moves are left");
        _robot.level()->board()->model().setCount(_random.between(1, 3));
    }
    for (int moves = 0; moves < 10 && _robot.level() && !_robot.dialogs().currentDialog(); ++moves) {
        makeMove();
        // The wait for the board is limited to 150 frames after each move, so one that doesn't get
        // ready can't hold up the player for good.
        for (int frame = 0; frame < 150 && !_robot.canMove(); ++frame)
            wait(_frame);
    }
}

void RestlessPlayer::pressBackKey() {
    note("back key");
    _robot.stage->key({.back = true});
}

// The player doesn't wait for what they have asked for: they go back, or on to a level.
void RestlessPlayer::leaveWhileWaiting() {
    if (_robot.hasBackstage() && !_isSpoilt) {
        note("the next answer is slow");
        for (const char* call : {backstage::Traffic::SERVER, "video"})
            _robot.spoil(call, {.kind = Fault::SLOW, .times = 1, .seconds = _random.unit() * 6});
        // The rest of a small package is given up sooner, and asked for again.
        if (MobileBackloadAssetsUpdater::isBaseContentUsed())
            _watchers.expectTrouble(_world.isOther());
    }
    tap(buttonWith({"Chest", "Video", "BtnAsk"}));
    // Drawn once, so that all the taps that follow go the same way, either on or back.
    const bool isGoingOn = _random.below(2) == 0;
    for (int taps = _random.between(1, 3); taps > 0; --taps) {
        wait(_random.unit());
        if (isGoingOn)
            tap(buttonWith({"Point_", "BtnNext", "BtnStartBoss", "BtnPlay", "BtnBuy"}));
        else
            pressBackKey();
    }
    // Seven seconds outlast a slow answer, which was given less than six, so it can arrive while
    // nobody does anything.
    if (_random.below(2) == 0)
        wait(7);
}

void RestlessPlayer::turnWindow() {
    note("turn");
    _robot.stage->resizeWindow(_robot.stage->pixelHeight(), _robot.stage->pixelWidth());
}

void RestlessPlayer::resizeWindow() {
    const int width = _random.between(400, 900), height = _random.between(400, 900);
    note("resize to " + std::to_string(width) + " x " + std::to_string(height));
    _robot.stage->resizeWindow(width, height);
}

// Some come back only after hours.
void RestlessPlayer::leaveAndReturn() {
    const int hours = _robot.hasBackstage() && _random.below(3) == 0 ? _random.between(1, 30) : 0;
    note("leave and come back after " + std::to_string(hours) + " hours");
    // No end is sent for a held finger; forgetting it keeps liftFinger() from ending that touch
    // after the return.
    _heldFinger.reset();
    _robot.stage->setActive(false);
    _robot.skipTime(hours * 3600);
    // What was asked before may go unanswered, or be sold after its sale.
    if (hours > 0)
        _watchers.expectTrouble(_isSpoilt || _world.isOther());
    wait(_random.unit() * 3);
    _robot.stage->setActive(true);
    // For SETTLING_SECONDS after the return, Fairness judges neither a loss of coins nor a hero
    // who learns.
    if (hours > 0)
        _fairness.settle();
}

void RestlessPlayer::linger() {
    note("linger");
    if (_random.below(20) == 0)
        rest();
    else
        wait(4);
}

void RestlessPlayer::rest() {
    constexpr int MOST_QUESTIONS = 10;
    wait(60);
    const auto questions = [this] {
        return _robot.hasBackstage() ? _robot.backstage().traffic().questions() : 0;
    };
    const int before = questions();
    // This is a reference and grows during the wait; linesBefore marks where the measured minute
    // begins.
    const std::vector<std::string>& log = _robot.logged.lines;
    const size_t linesBefore = log.size();
    wait(60);
    // Nine requests in the measured minute pass and ten don't. Without backstage the count stays
    // 0, so the rest always ends here.
    if (questions() - before < MOST_QUESTIONS)
        return;
    std::string asked = std::to_string(questions() - before) + " requests in a quiet minute:\n";
    for (size_t line = linesBefore; line < log.size(); ++line)
        if (log[line].find("sending") != std::string::npos)
            asked += log[line] + "\n";
    throw std::runtime_error(asked);
}

// Backstage, or one part of it, becomes slow, silent or gone. Every other time all is well again.
void RestlessPlayer::changeWeather() {
    static constexpr const char* CALLS[] = {backstage::Traffic::SERVER,
                                            backstage::Traffic::SERVER,
                                            "shop/",
                                            "level/",
                                            "payment/",
                                            "video",
                                            "store/",
                                            "facebook/"};
    static constexpr std::pair<Fault::Kind, const char*> FAULTS[] = {{Fault::SLOW, "slow"},
                                                                     {Fault::SILENT, "silent"},
                                                                     {Fault::GONE, "gone"},
                                                                     {Fault::LOST, "lost"},
                                                                     {Fault::TERSE, "terse"}};
    if (!_robot.hasBackstage())
        return;
    // One call spoils and the next one mends, so a second lasting fault isn't laid over the first.
    _isSpoilt = !_isSpoilt;
    _watchers.expectTrouble(_isSpoilt || _world.isOther());
    if (!_isSpoilt) {
        note("backstage is well");
        return _robot.mend();
    }
    const std::string call = CALLS[_random.below(std::size(CALLS))];
    const auto [kind, name] = FAULTS[_random.below(std::size(FAULTS))];
    note(call + " is " + name);
    _robot.spoil(call, {.kind = kind, .seconds = _random.unit() * 25});
}

// A new price list comes, with a sale that ends soon, or some minutes as a VIP.
void RestlessPlayer::changeOffers() {
    const int seconds = _random.between(1, 40);
    // What is on its way was bought by the old list, or it is a login, and the save already another player's.
    if (_robot.server().queue().isBusy())
        return;
    if (_random.below(2) == 0) {
        // Somebody who is a VIP already keeps their term: a shorter one in its place would look to
        // Promises like lost time. For others, 40 seconds at most stay within the 120 that it
        // tolerates.
        if (_robot.me().isVIP())
            return;
        note("a VIP for " + std::to_string(seconds) + " seconds");
        _robot.server().change([seconds](SaveEditor& save) {
            save.profile().update({{"vip_type", 1}, {"vip_expires", Timestamp::time() + seconds}});
        });
        return;
    }
    note("new prices, and a sale of " + std::to_string(seconds) + " seconds");
    std::ifstream file("content/configs/mobile_shop.json");
    Json items = Json::parse(file)["shop_items"];
    const int factor = _random.between(1, 3);
    for (Json& item : items) {
        // The factor applies to the price in the file, so repeated changes don't pile up. A price
        // of 29 with factor 2 becomes 58, and 30 in the sale; a price of 1 stays 1 in the sale.
        const int price = factor * ObjectUtil::integer(item, "price");
        item["price"] = price;
        item["sale"] = {{"price", price / 2 + 1}, {"to_ts", Timestamp::time() + seconds}};
    }
    // Backstage gets the same list as the running game; otherwise the two would go by different
    // prices.
    if (_robot.hasBackstage())
        _robot.backstage().players().changeConfig("shop_items", items);
    _robot.system().getController<ServerConnection>()->dispatchSections({{"shop_items", items}});
    wait(_random.unit());
    tap(buttonWith({"BtnBuy", "BtnStartBoss"}));
}

// By the button of whatever shows, sometimes just after another one was tapped.
void RestlessPlayer::connect() {
    // Chosen before another button is tapped, so the later tap goes to this place even if the
    // screen has changed meanwhile.
    const Target button = buttonWith({"Social", "BtnFb"});
    if (_random.below(3) == 0) {
        tapButton();
        wait(_random.unit() * 0.2);
    }
    tap(button);
}

// The server has forgotten the session, and doesn't let the player in again.
void RestlessPlayer::refuseSession() {
    // Promises holds a single expectation, so one refusal must be used up before the next is
    // brought about.
    if (!_robot.hasBackstage() || !_robot.isLoggedIn() || _isSpoilt || _promises.expectsRefusal())
        return tapButton();
    note("the session is refused");
    _watchers.expectRefusal();
    _promises.expectRefusal();
    // The server's session moves on by one, so the phone's no longer fits. The cancelled "auth"
    // spoils the next attempt to get in, and asking for the profile brings the refusal about now
    // instead of at some later request.
    _robot.changeOnServer(
        [](Json& record) { record["session"] = ObjectUtil::integer(record, "session") + 1; });
    _robot.spoil("auth", {.kind = Fault::CANCELLED, .times = 1});
    _robot.system().getController<PlayerController>()->getUserProfile();
}

// The guest, or one of two accounts.
void RestlessPlayer::changePlayer() {
    static constexpr const char* NETWORKS[] = {"no", "fb", "vk"};
    if (!_robot.hasBackstage() || _robot.level() || _robot.dialogs().checkShowing<Curtain>())
        return tapButton(); // no button leads there
    const std::string network = NETWORKS[_random.below(std::size(NETWORKS))];
    note("play as " + network);
    _watchers.expectLogin();
    _robot.system().getController<MobileController>()->mobile().socialLogIn(network);
}

// Whatever listens to touches and would get one in its middle counts as a button.
void RestlessPlayer::findButtons(const Container& container, std::vector<Target>& found) const {
    for (int i = 0; i < container.count(); ++i) {
        const std::shared_ptr<DisplayObject>& child = container.at(i);
        // What is invisible or can't be touched is left out with all that it contains.
        if (!child->visible() || !child->touchable())
            continue;
        if (_isThrifty && child->name() == "BtnRehearsalBuy")
            continue;
        const auto* inner = dynamic_cast<const Container*>(child.get());
        if (child->hasListener(DisplayObject::TOUCH.name)) {
            const Point middle = StageForTests::middle(*child);
            // Counts only if a touch in the middle would reach the object or something inside it,
            // so a button under a dialog is left out.
            const auto touched = _robot.stage->hitTest(_robot.stage->toLocal(middle));
            if (Robot::isWithin(*child, touched.get()))
                found.push_back({container.name() + "." + child->name(), middle});
        }
        if (inner)
            findButtons(*inner, found);
    }
}

RestlessPlayer::Target RestlessPlayer::anyButton() {
    return buttonWith({""});
}

// One whose name holds any of these words; where none shows, any other.
RestlessPlayer::Target RestlessPlayer::buttonWith(std::initializer_list<std::string_view> words) {
    std::vector<Target> buttons;
    findButtons(*_robot.stage, buttons);
    // The erasure below may leave nothing, and this copy is the way back to any button. Names join
    // container and child, so a word may fit either of them.
    const std::vector<Target> all = buttons;
    std::erase_if(buttons, [&](const Target& button) {
        return std::ranges::none_of(
            words, [&](std::string_view word) { return button.name.find(word) != std::string::npos; });
    });
    if (buttons.empty())
        buttons = all;
    if (buttons.empty())
        return {"anywhere", anyPlace()};
    return buttons[_random.below(static_cast<int>(buttons.size()))];
}

Point RestlessPlayer::anyPlace() {
    const auto x = static_cast<float>(_random.unit()), y = static_cast<float>(_random.unit());
    return {x * _robot.stage->stageWidth(), y * _robot.stage->stageHeight()};
}

void RestlessPlayer::wait(double seconds) {
    // The last step is the remainder, so no more than the asked time passes. With 0 seconds there
    // is no step, and no look either.
    for (; seconds > 0; seconds -= _frame) {
        _robot.step(std::min(seconds, _frame));
        _watchers.look();
        _promises.look();
        _fairness.look();
    }
}

void RestlessPlayer::note(const std::string& deed) {
    constexpr size_t KEPT = 25;
    // Deeds without a touch, such as the back key or a turned window, are made known to Fairness
    // here.
    _fairness.deed();
    _deeds.push_back(std::to_string(_robot.stage->clock().now()) + " s, " + _watchers.scene() + ": " + deed);
    if (_deeds.size() > KEPT)
        _deeds.pop_front();
    // Written anew at each note, so the story is complete whenever a later wait throws. It holds
    // the last 25 deeds at most.
    _story = "Seed " + std::to_string(_seed) + ":\n" + _world.name() + "\n";
    for (const std::string& done : _deeds)
        _story += done + '\n';
}
