#include "plays/restless/Restless.h"

#include "services/MobileController.h"

namespace {

constexpr int FIRST_FINGER = 0, SECOND_FINGER = 1;

}

RestlessPlayer::RestlessPlayer(Robot& robot, uint64_t seed, World& world, std::string& story)
    : _robot(robot),
      _seed(seed),
      _story(story),
      _random(seed),
      _world(world),
      _watchers(robot),
      _promises(robot) {
    _watchers.expectTrouble(_world.isOther());
}

void RestlessPlayer::act() {
    struct Deed {
        int weight;
        void (RestlessPlayer::*run)();
    };
    static constexpr Deed DEEDS[] = {
        {30, &RestlessPlayer::tapButton},     {8, &RestlessPlayer::tapAnywhere},
        {5, &RestlessPlayer::holdButton},     {8, &RestlessPlayer::liftFinger},
        {5, &RestlessPlayer::drag},           {18, &RestlessPlayer::makeMove},
        {4, &RestlessPlayer::playOn},         {6, &RestlessPlayer::pressBackKey},
        {4, &RestlessPlayer::turnWindow},     {3, &RestlessPlayer::resizeWindow},
        {2, &RestlessPlayer::leaveAndReturn}, {4, &RestlessPlayer::linger},
        {2, &RestlessPlayer::changeWeather},  {1, &RestlessPlayer::changePlayer},
    };
    int lot = _random.below(100);
    for (const Deed& deed : DEEDS)
        if ((lot -= deed.weight) < 0) {
            (this->*deed.run)();
            break;
        }

    if (const std::string event = _world.turn(_robot); !event.empty())
        note(event);

    // Most deeds come while the last one is still being answered.
    wait(_random.below(3) == 0 ? _random.unit() * 2 : _random.unit() * 0.4);
    if (_random.below(100) == 0)
        _robot.stage->render();
}

void RestlessPlayer::tapButton() {
    tap(anyButton());
}

void RestlessPlayer::tapAnywhere() {
    tap({"anywhere", anyPlace()});
}

void RestlessPlayer::tap(const Target& target) {
    note("tap " + target.name);
    _robot.stage->touch(FIRST_FINGER, TouchPhase::BEGAN, target.place);
    wait(_random.unit() * 0.15);
    _robot.stage->touch(FIRST_FINGER, TouchPhase::ENDED, target.place);
}

// A button, or any place on the board, where a thumb may rest.
void RestlessPlayer::holdButton() {
    liftFinger();
    const Target target = _random.below(2) == 0 ? anyButton() : Target{"anywhere", anyPlace()};
    note("hold " + target.name);
    _heldFinger = target.place;
    _robot.stage->touch(SECOND_FINGER, TouchPhase::BEGAN, target.place);
}

void RestlessPlayer::liftFinger() {
    if (!_heldFinger)
        return;
    note("lift the second finger");
    _robot.stage->touch(SECOND_FINGER, TouchPhase::ENDED, *std::exchange(_heldFinger, std::nullopt));
}

void RestlessPlayer::drag() {
    note("drag");
    const Point from = anyPlace();
    _robot.stage.drag(from, anyPlace(), _random.between(1, 12));
}

void RestlessPlayer::makeMove() {
    if (!_robot.level() || !_robot.canMove())
        return tapButton();
    const auto swap = _robot.level()->board()->model().availableCombinationSwap;
    if (!swap)
        return;
    note("move");
    if (_heldFinger)
        _robot.stage->touch(SECOND_FINGER, TouchPhase::MOVED, *_heldFinger + Point{2, 2}); // it trembles
    if (_random.below(4) > 0)
        return _robot.stage.drag(_robot.middle(swap->first), _robot.middle(swap->second));
    // Two taps within one slow frame.
    for (const CellPosition cell : {swap->first, swap->second})
        for (const TouchPhase phase : {TouchPhase::BEGAN, TouchPhase::ENDED})
            _robot.stage->touch(FIRST_FINGER, phase, _robot.middle(cell));
}

// Without some patience no level would ever end.
void RestlessPlayer::playOn() {
    for (int moves = 0; moves < 10 && _robot.level() && !_robot.dialogs().currentDialog(); ++moves) {
        makeMove();
        for (int frame = 0; frame < 150 && !_robot.canMove(); ++frame)
            wait(_frame);
    }
}

void RestlessPlayer::pressBackKey() {
    note("back key");
    _robot.stage->key({.back = true});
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
    _heldFinger.reset();
    _robot.stage->setActive(false);
    _robot.skipTime(hours * 3600);
    wait(_random.unit() * 3);
    _robot.stage->setActive(true);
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
    const std::vector<std::string>& log = _robot.logged.lines;
    const size_t linesBefore = log.size();
    wait(60);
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
                                            "store/",
                                            "facebook/"};
    static constexpr std::pair<Fault::Kind, const char*> FAULTS[] = {{Fault::SLOW, "slow"},
                                                                     {Fault::SILENT, "silent"},
                                                                     {Fault::GONE, "gone"},
                                                                     {Fault::LOST, "lost"},
                                                                     {Fault::TERSE, "terse"}};
    if (!_robot.hasBackstage())
        return;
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

// The guest, or one of two accounts.
void RestlessPlayer::changePlayer() {
    static constexpr const char* NETWORKS[] = {"no", "fb", "vk"};
    if (!_robot.hasBackstage() || _robot.level())
        return tapButton();
    const std::string network = NETWORKS[_random.below(std::size(NETWORKS))];
    note("play as " + network);
    _robot.system().getController<MobileController>()->mobile().socialLogIn(network);
}

// Whatever listens to touches and would get one in its middle counts as a button.
void RestlessPlayer::findButtons(const Container& container, std::vector<Target>& found) const {
    for (int i = 0; i < container.count(); ++i) {
        const std::shared_ptr<DisplayObject>& child = container.at(i);
        if (!child->visible() || !child->touchable())
            continue;
        const auto* inner = dynamic_cast<const Container*>(child.get());
        if (child->hasListener(DisplayObject::TOUCH.name)) {
            const Point middle = StageForTests::middle(*child);
            const auto touched = _robot.stage->hitTest(_robot.stage->toLocal(middle));
            if (Robot::isWithin(*child, touched.get()))
                found.push_back({container.name() + "." + child->name(), middle});
        }
        if (inner)
            findButtons(*inner, found);
    }
}

RestlessPlayer::Target RestlessPlayer::anyButton() {
    std::vector<Target> buttons;
    findButtons(*_robot.stage, buttons);
    if (buttons.empty())
        return {"anywhere", anyPlace()};
    return buttons[_random.below(static_cast<int>(buttons.size()))];
}

Point RestlessPlayer::anyPlace() {
    const auto x = static_cast<float>(_random.unit()), y = static_cast<float>(_random.unit());
    return {x * _robot.stage->stageWidth(), y * _robot.stage->stageHeight()};
}

void RestlessPlayer::wait(double seconds) {
    for (; seconds > 0; seconds -= _frame) {
        _robot.step(std::min(seconds, _frame));
        _watchers.look();
        _promises.look();
    }
}

void RestlessPlayer::note(const std::string& deed) {
    constexpr size_t KEPT = 25;
    _deeds.push_back(std::to_string(_robot.stage->clock().now()) + " s, " + _watchers.scene() + ": " + deed);
    if (_deeds.size() > KEPT)
        _deeds.pop_front();
    _story = "Seed " + std::to_string(_seed) + ":\n" + _world.name() + "\n";
    for (const std::string& done : _deeds)
        _story += done + '\n';
}
