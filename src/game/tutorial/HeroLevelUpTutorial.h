// The lesson of a hero's first upgrade. It leads from the map to the home, from there to the cat, and then to
// the button that teaches him his second skill. Each of these places only says that it can be seen:
//
//     HeroLevelUpTutorial::arrived(HeroLevelUpTutorial::HOME, *this);
#pragma once

#include "game/tutorial/CustomTutorial.h"
#include "game/tutorial/HelpArrow.h"
#include "services/BackKey.h"

class Component;
class TutorialController;

class HeroLevelUpTutorial : public CustomTutorial {
public:
    static constexpr const char* LOG = "HeroLevelUpTutorial";
    static constexpr const char* TUTORIAL_NAME = "heroLevelUpTutorial";
    // Of the location whose chest brings what the cat needs. The map creates the lesson when it is ready.
    static constexpr int TUTORIAL_MAP_LOCATION_ID = 1;

    enum Place { NOWHERE, MAP, HOME, SKILLS };

    explicit HeroLevelUpTutorial(TutorialController& lessons) : _lessons(lessons) {}
    ~HeroLevelUpTutorial() override { clear(); }

    // Called when the chest's presents have arrived. Nothing happens where no lesson was created, and it ends
    // where the cat has learnt already.
    static void begin(const Component& map);
    // Begins it for whoever has what the cat needs and has not taught him yet. A chest may open only once, so
    // this is the way back for a player who ended the game in the lesson.
    static void beginAgain(const Component& map);
    // The lesson goes on here if it has come that far.
    static void arrived(Place place, const Component& screen);
    // Its last button was pressed. It ends as well where the cat lacks what he needs.
    static void finish(bool hasLearnt);

    void drawTutorial() override;
    int currentStep() const override { return _step; }
    const char* tutorialName() const override { return TUTORIAL_NAME; }
    const char* logName() const override { return "[HeroLevelUpTutorial]"; }
    Location tutorialLocation() const override { return LOCATION_MAP; }
    const TutorialMask* mask() const override { return _mask.get(); }

private:
    void show();
    void point(const std::shared_ptr<DisplayObject>& screen);
    void screenGone();
    void clear();

    TutorialController& _lessons;
    int _step = NOWHERE, _toldSteps = 0;
    std::weak_ptr<DisplayObject> _screens[SKILLS + 1]; // of each place
    std::shared_ptr<TutorialMask> _mask;
    std::unique_ptr<HelpArrow> _arrow;
    Hold _backHold;
    std::vector<Listener> _listeners;
    Alive _alive;
};
