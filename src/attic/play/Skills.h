// What could be seen of the heroes' skills besides.
#pragma once

#include "game/skills/PigSkillAnimations.h"
#include "heroes/SkillsController.h"
#include "match3/view/TQGameFieldView.h"

namespace laterSkills {

inline constexpr Event<> UPDATE_PASSIVE_SKILL{"updatePassiveSkill"};
inline void updatePassiveSkills(SkillsController& skills) {
    skills.dispatch(UPDATE_PASSIVE_SKILL);
}

inline void clearHoverSelection(PigDestroySkillAnimation& chain) {
    chain.touchHover(nullptr);
}

// Lets a gem turn round and round, until it is told to stop.
void spin(const std::shared_ptr<GemView>& gem, Clock& clock, bool isSpinning);

// Lights on all gems of one colour, for as long as it lives.
class ColourLights {
public:
    ColourLights(const Pack& pictures, TQGameFieldView& field, int color);
    ~ColourLights() { _lights->removeFromParent(true); }
    ColourLights(const ColourLights&) = delete;

private:
    const std::shared_ptr<Container> _lights = std::make_shared<Container>();
};

// A picture that follows the touch in place of the system's pointer.
class CursorHelper {
public:
    CursorHelper(const Pack& pictures, Container& container, const std::string& cursorTextureName = "");
    ~CursorHelper();

    void moveCursor(Point global);
    void setVisible(bool isVisible);

private:
    Container& _container;
    std::shared_ptr<DisplayObject> _image;
};

}
