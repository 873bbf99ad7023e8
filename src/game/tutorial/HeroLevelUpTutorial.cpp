/*
 * Leads the player through the cat's first upgrade, screen by screen, with a mask and a hand on
 * the thing to press. begin() activates the lesson through TutorialController, which calls
 * drawTutorial() and so moves _step to MAP; from then on arrived() advances it as the screens
 * report themselves. begin(), arrived() and finish() look the lesson up through current() and do
 * nothing while another lesson, or none, is there. show() and point() build what is on the stage
 * and clear() takes it down, while _step and _screens outlive each rebuild.
 */
#include "game/tutorial/HeroLevelUpTutorial.h"

#include "core/Log.h"
#include "core/config/Device.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/layouts/GUIUtil.h"
#include "framework/layouts/GUIView.h"
#include "framework/layouts/ResizeManager.h"
#include "game/tutorial/TutorialController.h"
#include "heroes/HeroesController.h"
#include "heroes/ResourcesModel.h"

static HeroLevelUpTutorial* current() {
    auto* lessons = SystemManager::getInstance()->getController<TutorialController>();
    return lessons ? dynamic_cast<HeroLevelUpTutorial*>(lessons->getCurrentTutorial()) : nullptr;
}

void HeroLevelUpTutorial::begin(const Component& map) {
    HeroLevelUpTutorial* lesson = current();
    if (!lesson || lesson->_step != NOWHERE)
        return;
    // Stored before the activation, because activateTutorial() runs drawTutorial() at once and
    // show() then reads _screens[MAP].
    lesson->_screens[MAP] = map.viewObject();
    if (lesson->_lessons.isAvailableHeroLevelUpTutorial())
        lesson->_lessons.activateTutorial();
    else
        lesson->_lessons.destroyTutorial();
}

static bool catHasWhatHeNeeds() {
    const SystemManager& systemManager = *SystemManager::getInstance();
    const auto& resources = *systemManager.getModel<ResourcesModel>();
    const HeroDataVO* cat =
        systemManager.getController<HeroesController>()->getHeroByName(HeroTypes::CAT_NAME);
    // Holding exactly the cost is enough: with costs of 10 and 2, holdings of 10 and 2 pass, while
    // 10 and 1 do not.
    return cat && resources.countOf(cat->id) >= cat->nextLevelCost().countResources &&
           resources.countOf(HeroTypes::VIRAL_RESOURCE_ID) >= cat->nextLevelCost().countViralResource;
}

void HeroLevelUpTutorial::beginAgain(const Component& map) {
    auto& lessons = *SystemManager::getInstance()->getController<TutorialController>();
    if (lessons.hasAnyTutorial() || !lessons.isAvailableHeroLevelUpTutorial() || !catHasWhatHeNeeds())
        return;
    // The lesson has to be registered first, since begin() finds it through current().
    lessons.createTutorial(std::make_shared<HeroLevelUpTutorial>(lessons));
    begin(map);
}

void HeroLevelUpTutorial::arrived(Place place, const Component& screen) {
    HeroLevelUpTutorial* lesson = current();
    // In step MAP (1), HOME (2) is accepted and SKILLS (3) ignored. So no place can be skipped,
    // and _step stays within _screens.
    if (!lesson || lesson->_step == NOWHERE || (place != lesson->_step && place != lesson->_step + 1))
        return;
    lesson->_screens[place] = screen.viewObject();
    if (place == lesson->_step) // its view is a new one
        lesson->show();
    else
        lesson->drawTutorial();
}

void HeroLevelUpTutorial::finish(bool hasLearnt) {
    // destroyTutorial() drops the controller's reference to the lesson, so `lesson` must not be
    // used after this call.
    if (const HeroLevelUpTutorial* lesson = current(); lesson && lesson->_step == SKILLS)
        lesson->_lessons.destroyTutorial(hasLearnt);
}

void HeroLevelUpTutorial::drawTutorial() {
    ++_step;
    show();
    // After a return from SKILLS to HOME, _step climbs from 2 to 3 again while _toldSteps is still
    // 3, and nothing is tracked.
    if (_step <= _toldSteps) // a step that is shown again is not counted again
        return;
    _toldSteps = _step;
    _lessons.trackTutorialStep();
}

// A step waits while any dialog is open, except the step in the dialog of the skills.
void HeroLevelUpTutorial::show() {
    clear();
    // If the view is gone or has no parent, the step is left without listeners, and arrived()
    // takes it up when the place reports itself again.
    const auto screen = _screens[_step].lock();
    if (!screen || !screen->parent())
        return;
    const auto keep = [this](Listener listener) { _listeners.push_back(std::move(listener)); };
    keep(screen->on(DisplayObject::REMOVED_FROM_STAGE, [this] { screenGone(); }));
    keep(SystemManager::getInstance()->resizeManager()->on(ResizeManager::RESIZE, [this] {
        // Guarded by _alive, which clear() resets, because the step may be rebuilt or the lesson
        // gone before the delayed call comes.
        SystemManager::getInstance()->clock().call(0, _alive.guard([this] { show(); }));
    }));
    DialogManager& dialogs = *SystemManager::getInstance()->dialogManager();
    if (_step != SKILLS) {
        // Both are kept before the check for an open dialog, so that a waiting step is shown once
        // the queue is complete.
        keep(dialogs.on(DialogConstants::DIALOGS_START, [this] { show(); }));
        keep(dialogs.on(DialogConstants::DIALOGS_QUEUE_COMPLETE, [this] { show(); }));
        if (dialogs.currentDialog())
            return;
    }
    point(screen);
}

// The cat jumps to greet the player, so the hand goes by the empty box that is drawn for him.
static Rect catBelowFeather(const DisplayObject& place) {
    constexpr float FEATHER = 0.15f; // of his height
    const auto* parts = dynamic_cast<const Container*>(&place);
    const DisplayObject& box = parts && parts->count() > 0 ? *parts->at(0) : place;
    const Rect cat = box.matrixTo(SystemManager::getInstance()->dialogsLayer()).map(box.ownBounds());
    // A box at y 100 with a height of 200 gives y 130 and a height of 170.
    return {cat.x, cat.y + FEATHER * cat.height, cat.width, (1 - FEATHER) * cat.height};
}

void HeroLevelUpTutorial::point(const std::shared_ptr<DisplayObject>& screen) {
    // Indexed by Place, so the order must follow the enum; the empty first entry belongs to
    // NOWHERE.
    static constexpr const char* THINGS[] = {"", "BtnHome", "ItemPersAll.ItemPers_1.ContainerPers",
                                             "BtnSkillUp"};
    const float arrow = 200 * Device::qualityCoeff();
    const auto thing = GUIUtil::getChildByPath(THINGS[_step], screen.get());
    const auto* view = dynamic_cast<const GUIView*>(screen.get());
    const auto picture = view ? view->assetManager()->getTexture("BgArrowTutorial") : nullptr;
    if (!thing || !picture)
        return Log::warn(LOG, this, "there is no", THINGS[_step], "to show, or no arrow");
    Container& layer = *screen->parent();
    const Rect area = _step == HOME
                          ? catBelowFeather(*thing)
                          : TutorialMask::areaOf(*thing, SystemManager::getInstance()->dialogsLayer());
    FreePlaces places;
    places.see(*screen);
    places.mark(area, FreePlaces::SUBJECT);
    layer.add(
        _mask = std::make_shared<TutorialMask>(layer, TutorialMask::Objects{thing}, TutorialMask::DARKNESS));
    _arrow = std::make_unique<HelpArrow>(picture,
                                         arrow * SystemManager::getInstance()->resizeManager()->appScale());
    _arrow->pointAt(area, places);
    _backHold = SystemManager::getInstance()->getController<BackKey>()->hold("lesson");
}

// Whoever closes the skills without an upgrade finds the lesson at the cat again.
void HeroLevelUpTutorial::screenGone() {
    clear();
    // In MAP and HOME the step number stays, so the same place can take the step up again through
    // arrived().
    if (_step != SKILLS)
        return;
    _step = HOME;
    show();
}

// Must cope with a step that was never fully built, as show() starts with it and the destructor
// ends with it. _mask is emptied before the mask leaves its parent, so mask() no longer hands it
// out during the removal.
void HeroLevelUpTutorial::clear() {
    _listeners.clear();
    _alive.reset();
    _arrow = nullptr;
    _backHold = nullptr;
    if (_mask)
        std::exchange(_mask, nullptr)->removeFromParent(true);
}
