// Calls back as the second step of the lesson that goes on is drawn, and at its end.
#pragma once

#include "game/tutorial/TutorialController.h"

class LessonFollower {
public:
    LessonFollower(TutorialController& lessons, std::function<void()> onSecondStep,
                   std::function<void()> onComplete)
        : _step(lessons.on(TutorialController::SHOW_TUTORIAL,
                           [&lessons, onSecondStep] {
                               if (lessons.getCurrentTutorial()->currentStep() == 1)
                                   onSecondStep();
                           })),
          _end(lessons.on(TutorialController::COMPLETE_TUTORIAL, onComplete)) {}

private:
    Listener _step, _end;
};
