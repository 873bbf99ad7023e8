/*
 * Puts the picture of one objective into its slot and, outside boss levels, keeps the count and
 * the check mark up to date from the objective's events. The picture is made with the view and
 * removed with it, and `setFlyPosition` needs it, so it can be called only while there is a view.
 */
#include "game/screen/UIRequirement.h"

#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "game/RequirementEntityView.h"
#include "platform/text/Text.h"

UIRequirement::UIRequirement(ObjectivePtr objective, Pack pictures, bool isOfBoss)
    : _objective(std::move(objective)),
      _pictures(std::move(pictures)),
      _isOfBoss(isOfBoss) {}

void UIRequirement::assignView() {
    Container& place = container("ContainerImage");
    const Rect room = place.ownBounds();
    // The shorter side of the slot sets the size.
    _picture =
        std::make_shared<RequirementEntityView>(*_pictures, *_objective, std::min(room.width, room.height));
    place.add(_picture);
    if (_isOfBoss)
        return;
    // The mark is set before the first `showCount`, so a goal that is complete from the start
    // makes no sound.
    if (hasPart("IconCheck"))
        part("IconCheck").setVisible(_objective->isComplete());
    keep(_objective->on(BaseGameFieldEvent::GAME_COUNT_UI_UPDATE, [this] { showCount(); }));
    keep(_objective->on(BaseGameFieldEvent::GAME_OBJECTIVE_CHANGE, [this] { showCount(); }));
    showCount();
}

void UIRequirement::unassignView() {
    _picture->removeFromParent(true);
}

void UIRequirement::showCount() {
    text("tfCount").setText(std::to_string(_objective->visualCount()) + "/" +
                            std::to_string(_objective->objectiveCount()));
    // The visible mark records that the sound was played, so later updates don't repeat it. A
    // layout without the mark stays silent.
    if (!_objective->isComplete() || !hasPart("IconCheck") || part("IconCheck").visible())
        return;
    part("IconCheck").setVisible(true);
    audioManager()->playSound(AudioName::COLLECT);
}

void UIRequirement::setFlyPosition() {
    if (_isOfBoss)
        return;
    const Point middle = _picture->toGlobal(_picture->ownBounds().center());
    _objective->viewPointX = middle.x;
    _objective->viewPointY = middle.y;
}
