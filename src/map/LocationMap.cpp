/*
 * Adds to a plain sub-location what a whole land has: a second half that loads later, bosses, a
 * decoration, an airship and a treasure chest. The chest's state lives in TreasureChestModel, and
 * its events, a touch or the end of the avatar's walk lead to showChest() or openChest().
 * wayAfterWin() decides what the avatar does after a win and remembers a secret level in
 * _centredBonusLevel. The last methods turn that memory and the player's progress into a place to
 * scroll to, and hand it to DragAndMove.
 */
#include "map/LocationMap.h"

#include "core/config/Device.h"
#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/layouts/ResizeManager.h"
#include "framework/motion/Puppet.h"
#include "game/GameController.h"
#include "game/LevelsModel.h"
#include "game/figures/BossViews.h"
#include "game/tutorial/HeroLevelUpTutorial.h"
#include "game/tutorial/TutorialController.h"
#include "map/DragAndMove.h"
#include "map/MapBranchesModel.h"
#include "map/MapController.h"
#include "map/airship/AirShipController.h"
#include "map/chests/TreasureChest.h"
#include "match3/board/level/BossLevelModel.h"
#include "platform/display/Image.h"
#include "published/LocationList.h"
#include "resource/ResourceManager.h"
#include "services/CurrentMobile.h"

// The index counts from 0 and _number from 1; chests, branches and boss packs go by _number.
LocationMap::LocationMap(int index) : SubLocationMap(LocationList::packOf(index)), _number(index + 1) {}

LocationMap::~LocationMap() = default;

void LocationMap::assignView() {
    addChest();
    SubLocationMap::assignView();
    showChest();
    addSecondHalf();
    addBosses();
    addDecoration();
}

void LocationMap::unassignView() {
    SubLocationMap::unassignView();
    if (_decoration)
        std::exchange(_decoration, nullptr)->dispose();
    _secondHalfSpinner.reset();
}

// Until the second half is loaded, a transparent placeholder gives the map its whole width.
void LocationMap::addSecondHalf() {
    const std::string name = viewClassName() + "Bg";
    // Measured before the placeholder is added, which would otherwise count towards the width.
    const Rect firstHalf = size();
    const auto placeholder = std::make_shared<Quad>(firstHalf.width, firstHalf.height);
    placeholder->setX(firstHalf.right());
    placeholder->setAlpha(0);
    container(name).add(placeholder);

    const auto arrived = [this, name, placeholder] {
        if (const auto half = _secondHalf->getImage(name + "_2")) {
            half->setX(placeholder->x());
            container(name).add(half);
        }
        // The placeholder goes and the event is sent even if the pack holds no such picture, so
        // listeners aren't left waiting.
        placeholder->removeFromParent(true);
        _secondHalfSpinner.reset();
        dispatch(CREATE_SECOND_PART_MAP);
    };
    _secondHalf = resourceManager()->getAssetManagerByPackName(viewClassName() + "_2");
    if (!_secondHalf->isLoaded())
        _secondHalfSpinner = spinnerUnlessCurtain(_secondHalf->name());
    clock().call(0, forView([this, arrived] { _secondHalf->load(forView(arrived)); })); // after "ready"
}

void LocationMap::addBosses() {
    _bossPictures = resourceManager()->getAssetManagerByPackName(IMapController::bossPack(_number));
    _bossPictures->load(forView([this] {
        for (const auto& point : points().points())
            addBoss(*point);
    }));
}

void LocationMap::addBoss(const MapPoint& point) {
    const auto level = getModel<LevelsModel>()->getLevelById(point.idLevel());
    const std::string place = named(point.isBonus() ? "MobLocation" : "BossLocation");
    if (!level || !level->isBossLevel() || !hasPart(place))
        return;
    // The view is given a reference to the model, and behind a unique_ptr the model keeps its
    // address when _bosses grows.
    _bosses.push_back(std::make_unique<BossLevelModel>(*level->boss));
    attach(makeComponent<BossView>(_bossPictures, *_bosses.back())).setViewObject(getViewChildByPath(place));
}

void LocationMap::addDecoration() {
    // The place for the puppet carries its name either plainly or with "Container" before it.
    const std::string name = "Anim" + viewClassName(), place = hasPart(name) ? name : "Container" + name;
    if (!hasPart(place) || !(_decoration = makePuppet(*assetManager(), viewClassName(), name)))
        return;
    container(place).add(_decoration->display());
    container(place).setTouchable(false);
    _decoration->play("tmp");
}

void LocationMap::showAirShip(Rect window) {
    // Later calls only pass on the new window; the landmarks are gathered once, measured in this
    // view.
    if (_airShip)
        return _airShip->setWindow(window);
    std::vector<Rect> landmarks;
    for (const char* name : {"ChestLocation", "BossLocation", "MobLocation", "PicnicLocation"})
        if (hasPart(named(name)))
            landmarks.push_back(part(named(name)).bounds(viewObject().get()));
    _airShip = makeComponent<AirShipController>(points(), std::move(landmarks), window);
    attach(_airShip).setViewObject(viewObject());
}

// The way of the avatar

SubLocationMap::Way LocationMap::wayAfterWin(int unlockedLevel) {
    Way way = SubLocationMap::wayAfterWin(unlockedLevel);
    // A win on the secret path makes levelOfInterest() prefer this level to the player's place on
    // the main way.
    if (MapBranchesModel::branchOf(unlockedLevel) == _number)
        _centredBonusLevel = unlockedLevel;
    if (way.deed == Way::WALK && playerLevel() > finalLevel()) // after the last land it walks no more
        way = {Way::STARS, way.from};
    if (way.deed != Way::WALK)
        return way;
    if (isLessonChest())
        way.walk.onAvatarMoveComplete = [this] { openChest(); };
    const auto firstSecret = points().getPointByLevelId(_number * LevelsModel::MIN_LEVEL + 1);
    // Only the win that unlocks this land's branch leads the avatar on to the first secret level;
    // any other keeps the usual way.
    if (getModel<MapBranchesModel>()->unlockedFromLevel(_number) != unlockedLevel || !firstSecret)
        return way;
    // The points have to be hidden before the walk so that reveal can bring them in. Its done
    // callback is passed along and runs only after they are shown and the chest has its mark.
    points().hideBonusPoints();
    way.walk.to = firstSecret;
    way.walk.reveal = [this](std::function<void()> done) {
        points().revealBonusPoints([this, done = std::move(done)] {
            if (_chest)
                _chest->showExclamationMark();
            done();
        });
    };
    return way;
}

// The chest

void LocationMap::addChest() {
    const std::string place = named("ChestLocation") + ".ContainerImage";
    if (!hasPart(place))
        return;
    _chest = makeComponent<TreasureChest>(_number, [this](const Json& drop) {
        audioManager()->playSound(AudioName::CHEST_OPEN);
        dispatch(SHOW_FLYING_RESOURCES, {*chestMouth(), drop});
    });
    _chest->initialize(assetManager(), std::dynamic_pointer_cast<Container>(getViewChildByPath(place)));
    attach(_chest);
    // A chest that found no view is dropped, so that the rest of the class need only ask whether
    // _chest is set.
    if (!_chest->viewObject())
        return _chest.reset();
    // A negative horizontal scale means that the land shows its chest mirrored, so the time on it
    // is turned back.
    if (part(place).matrixTo(viewObject().get()).a < 0)
        _chest->setTimeContainerInvert();

    auto& chests = *getModel<TreasureChestModel>();
    keep(chests.on(TreasureChestModel::EVENT_CHESTS_UPDATE, [this] { showChest(); }));
    keep(chests.on(TreasureChestModel::OPEN_CHEST_FROM_TOPMENU, [this](int location) {
        if (location == _number)
            openChest();
    }));
    _chest->viewObject()->setPressable(true);
    keep(_chest->viewObject()->on(DisplayObject::TOUCH, [this](const Touch& touch) {
        // A touch that was cancelled ends as well, but must not open the chest.
        if (touch.phase == TouchPhase::ENDED && !touch.cancelled)
            chestTouched();
    }));
}

// The first land's chest holds enough to raise the cat's level, and a lesson shows how.
bool LocationMap::isLessonChest() const {
    return _chest && _number == HeroLevelUpTutorial::TUTORIAL_MAP_LOCATION_ID &&
           getModel<TreasureChestModel>()->isChestReadyToBeOpened(_number) &&
           getController<TutorialController>()->isAvailableHeroLevelUpTutorial();
}

void LocationMap::showChest() {
    const auto& chests = *getModel<TreasureChestModel>();
    if (!_chest)
        return;
    // A chest with a record is already open, and that comes before the mark for one that is ready.
    if (const ChestVO* record = chests.getOpenData(_number))
        _chest->open(*record);
    else if (chests.isChestReadyToBeOpened(_number))
        _chest->showExclamationMark();
}

static bool isCutOffFromNetwork() {
    const SocialManager& social = mobile().socialManager();
    // Guests are never cut off in this sense: without a social network there is no connection to
    // miss.
    return !social.isNoSocialNetwork() && social.isSocOffline();
}

void LocationMap::chestTouched() {
    // A finger that lifts over the chest after pushing the map was dragging, not tapping.
    if (_chest->isOpened() || getController<MapController>()->mapIsMoved())
        return;
    if (isCutOffFromNetwork())
        dialogManager()->showConnectionErrorDialogServer();
    else
        openChest();
}

void LocationMap::openChest() {
    auto& chests = *getModel<TreasureChestModel>();
    // Checked here again because the top menu and the avatar's walk come here without passing
    // chestTouched().
    if (!chests.isChestReadyToBeOpened(_number) || isCutOffFromNetwork())
        return;
    // Whether it is a lesson is settled before the request, since isLessonChest() asks for a chest
    // that is still ready to be opened.
    chests.open(_number, forView([this, &chests, isLesson = isLessonChest()](const Json& drop) {
                    // Without a drop the chest goes back to what the model says of it.
                    if (drop.is_null() || !_chest)
                        return showChest();
                    // By now the map may make room for a level.
                    if (auto& lessons = *getController<TutorialController>();
                        isLesson && dialogManager()->isRight({.place = Needs::MAP}))
                        lessons.createTutorial(std::make_shared<HeroLevelUpTutorial>(lessons));
                    const ChestVO* record = chests.getOpenData(_number);
                    _chest->open(record ? *record : ChestVO{}, drop);
                }));
}

std::optional<Point> LocationMap::chestMouth() const {
    return _chest ? std::optional(_chest->viewObject()->toGlobal({0, 30 * Device::qualityCoeff()}))
                  : std::nullopt;
}

// Where the player wants to look

int LocationMap::levelOfInterest() const {
    MapController& map = *getController<MapController>();
    // The order matters: a secret level just won comes first, then the player's own level if this
    // is the latest land, then the last level played if it lies here, and at last the land's first
    // level.
    if (_centredBonusLevel > 0)
        return _centredBonusLevel;
    if (map.getLatestLocationIndex() == _number - 1)
        return std::min(playerLevel(), finalLevel());
    const int last = getController<GameController>()->lastLevelPlayed();
    return points().getPointByLevelId(last) ? last
                                            : map.modelLocations().firstLevelOfLocationByLocations(_number);
}

// The secret path has been won to its end. Its last level and the chest then share the window, once.
bool LocationMap::isBranchFinished() const {
    // After the last secret win _centredBonusLevel is one past the end of the path, where no point
    // stands. That is why pointOfInterest() subtracts 1.
    return LevelsModel::convertLevelID(_centredBonusLevel) > MapBranchesModel::LEVELS;
}

void LocationMap::branchWasShown() {
    // Taking one off makes isBranchFinished() false from now on, so later looks centre the last
    // secret level alone.
    if (isBranchFinished())
        --_centredBonusLevel;
}

float LocationMap::pointOfInterest(bool isForChest) {
    const std::string chest = named("ChestLocation");
    const float chestMiddle = hasPart(chest) ? part(chest).bounds(viewObject().get()).center().x : 0;
    if (isForChest)
        return chestMiddle;
    const auto point =
        points().getPointByLevelId(isBranchFinished() ? _centredBonusLevel - 1 : levelOfInterest());
    if (!point)
        return 0;
    const float middle = points().viewObject()->matrixTo(viewObject().get()).map(point->slot().center()).x;
    // With the level at 1000 and the chest at 1600 the middle of the window goes to 1300, between
    // the two.
    return isBranchFinished() && hasPart(chest) ? (middle + chestMiddle) / 2 : middle;
}

float LocationMap::centre(DragAndMove& drag, bool isForChest, bool isAnimated) {
    const float halfScreen = resizeManager()->screenIn(*viewObject()).width / 2;
    // On a screen 1000 wide a point at 900 gives an offset of 400, while one at 300 would give
    // -200 and stays at 0. This must come before branchWasShown(), which changes the point of
    // interest.
    const float offset = std::clamp(pointOfInterest(isForChest) - halfScreen, 0.0f, drag.furthestOffset());
    if (!isForChest)
        branchWasShown();
    if (isAnimated)
        drag.setViewXPosition(-static_cast<int>(offset), true, true);
    else
        drag.resetPositionMap(-offset);
    return offset;
}

void LocationMap::bringIntoView(DragAndMove& drag) {
    const LocationVO* record = getController<MapController>()->modelLocations().location(_number);
    if (!record)
        return Log::error(LOG, this, "locationData error", _number - 1);
    // A point at 1700 with the screen's middle at 1200 gives 500, and the layer jumps left by that
    // much, as far as its limits allow. If the point isn't right of the middle, the record's x is
    // the distance instead.
    const float beyondMiddle = pointOfInterest(false) - resizeManager()->screenIn(*viewObject()).center().x;
    branchWasShown();
    drag.setViewXPosition(beyondMiddle > 0 ? static_cast<int>(beyondMiddle) : record->x, true);
}
