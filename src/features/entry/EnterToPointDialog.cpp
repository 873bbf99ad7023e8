/*
 * Adds the goals of a level and the play button to the common entry dialog. assignOwnParts
 * attaches the button and lays out the goals, whose frames and pictures stay hidden at first. They
 * are kept in two lists of equal order, which starsShown hands to the animation.
 */
#include "features/entry/EnterToPointDialog.h"

#include "framework/widgets/ZButton.h"
#include "game/LevelsModel.h"
#include "game/RequirementEntityView.h"
#include "hud/motion/DialogTweenHelper.h"
#include "platform/display/Filter.h"
#include "platform/text/Text.h"
#include "services/CurrentMobile.h"

void EnterToPointDialog::assignOwnParts() {
    _btnPlay = &attach<ZButton>("BtnNext").click([this] { startLevel(); });
    setTasks();
    // The dialog closes after a login, because that account may not have reached this level.
    Mobile& mobile = ::mobile();
    // Neither event closes the dialog by itself: both lead to the same question, whether the
    // player is in a network now.
    for (const Event<>& event : {SocialManager::INITIALIZED, SocialManager::NOT_INITIALIZED})
        keep(mobile.on(event, [this, &mobile] {
            if (mobile.isInSocialNetwork())
                hide();
        }));
}

void EnterToPointDialog::unassignView() {
    // setTasks appends to both lists, so a new view would otherwise animate the parts of the old
    // one as well.
    _tasks.clear();
    _icons.clear();
}

void EnterToPointDialog::updateOwnTexts() {
    translate("tfTask", "start_lvl_text");
}

void EnterToPointDialog::allowStart(bool isAllowed) {
    _btnPlay->setEnabled(isAllowed);
}

// The goals stand in the middle, however many there are. Each can be seen once its picture has popped.
void EnterToPointDialog::setTasks() {
    // Stays empty for an unknown level, which hides all four places. A goal with an iteration of 3
    // is entered three times, one with 0 still once.
    std::vector<ObjectiveRecord> goals;
    if (const auto record = getModel<LevelsModel>()->getLevelById(level()))
        for (const ObjectiveRecord& goal : record->screens.front().objectives)
            goals.insert(goals.end(), std::max(1, goal.iteration), goal); // it may come several times
    Container& box = container("ContainerItems");
    const Rect room = box.ownBounds();
    auto row = std::make_shared<Container>();
    for (int number = 1; number <= REQUIREMENTS_MAX_COUNT; ++number) {
        const std::string name = "ContainerItems.TaskItem_" + std::to_string(number);
        auto task = part(name).shared_from_this();
        // With two goals, places 3 and 4 stay hidden and are not moved into the row, so they don't
        // count when it is centred.
        task->setVisible(false);
        if (number > std::ssize(goals))
            continue;
        const LevelObjectiveVO goal(goals[number - 1]);
        text(name + ".txt").setText(std::to_string(goal.objectiveCount()));
        // Measured in the box's coordinates while the task is still in its old place; the icon
        // becomes a child of the row, not of the task.
        const Rect place = part(name + ".IconPlace").bounds(&box);
        auto icon = std::make_shared<RequirementEntityView>(*assetManager(), goal, place.width,
                                                            RequirementEntityView::Place::ENTRY);
        icon->setFilter(Filter::dropShadow(4, 0.785f, 0x000000, 0.4f, 1));
        icon->setPosition({place.x, place.y});
        icon->setVisible(false);
        row->add(task);
        _tasks.push_back(task);
        _icons.push_back(icon);
    }
    // The icons come after all the tasks, so no frame covers a picture.
    for (const auto& icon : _icons)
        row->add(icon);
    box.add(row);
    // The row still stands at 0, so the difference of the centres is its place: a room centred at
    // 200 and goals centred at 150 move it by 50.
    row->setX(room.center().x - row->bounds().center().x);
}

void EnterToPointDialog::starsShown() {
    DialogTweenHelper::animateEntity(_icons, _tasks);
}
