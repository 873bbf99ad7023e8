// What is seen of one step of a level's lesson: dim gems, a pointing hand, a few words, and a mask that keeps
// all touches from what the step isn't about. All of it goes with the step.
#pragma once

#include "game/tutorial/BubbleText.h"
#include "game/tutorial/HelpArrow.h"
#include "game/tutorial/LessonStep.h"
#include "game/tutorial/TutorialMask.h"

class CellModel;
class GameScreen;
class GemView;

class LessonView {
public:
    LessonView(GameScreen& screen, const LessonStep& step) : _screen(screen), _step(step) {}
    ~LessonView();
    LessonView(const LessonView&) = delete;

    // What the step is about
    void showGems(const LessonStep& stepBefore);
    void add(std::shared_ptr<DisplayObject> companion) { _highlighted.push_back(std::move(companion)); }
    void pointAt(std::shared_ptr<DisplayObject> thing) { add(_pointed = std::move(thing)); }
    void letTouch(std::shared_ptr<DisplayObject> thing) { _touchable.push_back(std::move(thing)); }

    const LessonStep& step() const { return _step; }
    bool isEmpty() const { return _highlighted.empty(); }
    bool hasGems() const { return _hasGems; }
    bool isTapped(Point global) const; // something other than a gem
    const TutorialMask* mask() const { return _mask.get(); }

    // The mask covers the ground, which is the screen or a dialog.
    void layOut(const std::shared_ptr<DisplayObject>& ground);
    void close(); // the step is answered: all stays, but the hand goes, and no touch counts

    void showArrow();
    void moveArrowTo(const DisplayObject& thing);
    void hideArrow() { _arrow = nullptr; }
    void hideHints(); // hand and words, before a dialog comes beneath them
    void nextPoint();

private:
    void dimThorns(const CellModel& cell);
    void showMask(Container& layer);
    void showBubble();
    void makeArrow();
    FreePlaces freePlaces() const;
    const Pack& pack() const;
    std::shared_ptr<DisplayObject> partOfScreen(std::string_view path) const;
    Point stagePlace(CellPosition cellAtStart) const;

    GameScreen& _screen;
    const LessonStep& _step;
    std::weak_ptr<DisplayObject> _ground;
    TutorialMask::Objects _highlighted, _touchable;
    std::shared_ptr<DisplayObject> _pointed;
    bool _hasGems = false;                             // among what is highlighted
    std::vector<std::weak_ptr<GemView>> _gems;         // all that are dimmed, locked or marked
    std::vector<std::weak_ptr<DisplayObject>> _thorns; // that are dimmed
    std::shared_ptr<TutorialMask> _mask;
    std::unique_ptr<BubbleText> _bubble;
    std::unique_ptr<HelpArrow> _arrow;
};
