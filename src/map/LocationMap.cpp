#include "map/LocationMap.h"

#include "core/Lock.h"
#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/GameController.h"
#include "game/LevelsModel.h"
#include "game/figures/BossViews.h"
#include "game/tutorial/HeroLevelUpTutorial.h"
#include "game/tutorial/Tutorial.h"
#include "map/AirShip.h"
#include "map/MapBranchesModel.h"
#include "map/MapController.h"
#include "match3/board/level/BossLevelModel.h"
#include "platform/display/Image.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "resource/ResourceManager.h"

LocationMap::LocationMap(int index) : LocationMap("Location" + std::to_string(index + 1), index) {}

LocationMap::LocationMap(const std::string& name, int index) : _index(index) {
    setViewClassName(name);
    viewOptions.isScale = false;
}

LocationMap::~LocationMap() {
    dispose();
}

int LocationMap::branchLevel() const {
    return (_index + 1) * MapBranchesModel::MIN_LEVEL + 1;
}

void LocationMap::build(std::shared_ptr<Container> layer, std::function<void()> onReady) {
    _land = resourceManager()->getAssetManagerByPackName(viewClassName(), {"CommonElements"});
    _land->load(_loading.guard([this, layer = std::move(layer), onReady = std::move(onReady)] {
        initialize(_land, layer);
        if (viewObject())
            onReady();
    }));
}

void LocationMap::assignView() {
    _points = makeComponent<MapPoints>(_land);
    _points->setViewObject(getViewChildByPath("Points"));
    attach(_points);
    addSecondHalf();
    addChest();
    addBoss();
    addPlayer();
    _friends = std::make_unique<MapFriends>(_land, *_points, _player.get());
    attach(makeComponent<AirShip>(_points)).setViewObject(viewObject());
}

void LocationMap::unassignView() {
    _friends.reset();
    _boss.reset();
    _player.reset();
    _chest.reset();
    _points.reset();
    _loading.reset();
}

// The near half is seen at once.
void LocationMap::addSecondHalf() {
    const std::string name = "Location" + number() + "Bg";
    if (!hasPart(name))
        return;
    _secondLand = resourceManager()->getAssetManagerByPackName("Location" + number() + "_2");
    _secondLand->load(_loading.guard([this, name] {
        const auto half = _secondLand->getImage(name + "_2");
        if (!half)
            return;
        half->setX(part(name).ownBounds().right());
        container(name).add(half);
    }));
}

Rect LocationMap::land() {
    const std::string name = viewClassName() + "Bg";
    return (hasPart(name) ? part(name) : *viewObject()).ownBounds();
}

void LocationMap::addChest() {
    const std::string place = "ChestLocation" + number() + ".ContainerImage";
    if (!hasPart(place))
        return;
    _chest = makeComponent<TreasureChest>(_index + 1);
    _chest->initialize(_land, std::dynamic_pointer_cast<Container>(getViewChildByPath(place)));
    _chest->onOpened = [this](const Json& drop) {
        if (onChestOpened)
            onChestOpened(drop, _chest->mouth());
    };
    attach(_chest);
    if (isLessonChest())
        getController<Tutorial>()->createTutorial(
            std::make_shared<HeroLevelUpTutorial>(*getController<Tutorial>()));
}

// What lies in the first one lets the cat learn something, so a lesson follows.
bool LocationMap::isLessonChest() const {
    return _chest && _index + 1 == HeroLevelUpTutorial::TUTORIAL_MAP_LOCATION_ID &&
           getModel<TreasureChestModel>()->isChestReadyToBeOpened(_index + 1) &&
           getController<Tutorial>()->isAvailableHeroLevelUpTutorial();
}

void LocationMap::addBoss() {
    const std::string place = "BossLocation" + number();
    auto& levels = *getModel<LevelsModel>();
    const auto found = std::ranges::find_if(_points->points(), [&](const auto& point) {
        return levels.getLevelTypeById(point->idLevel()) == LevelType::ERA_OF_TRANSITION;
    });
    if (found == _points->points().end() || !hasPart(place))
        return;
    const int level = (*found)->idLevel();
    const std::string name = "BossLocation_" + std::string(_index < 9 ? "0" : "") + number();
    _bossPictures = resourceManager()->getAssetManagerByPackName(name);
    _bossPictures->load(_loading.guard([this, place, level] {
        _bossModel = std::make_unique<BossLevelModel>(*getModel<LevelsModel>()->getLevelById(level)->boss);
        _boss = makeComponent<BossView>(_bossPictures, *_bossModel);
        _boss->setViewObject(getViewChildByPath(place));
    }));
}

// The player

std::shared_ptr<MapPoint> LocationMap::nextPoint() const {
    return _points->getPointByLevelId(
        std::min(getController<PlayerController>()->mePlayerModel().level(),
                 getController<MapController>()->modelLocations().finalLevel()));
}

bool LocationMap::canEnterLevels() const {
    return screenManager()->shows<Lobby>();
}

void LocationMap::addPlayer() {
    auto& levels = *getModel<LevelsModel>();
    const auto& branches = *getModel<MapBranchesModel>();
    const int level = getController<PlayerController>()->mePlayerModel().level();
    const int finalLevel = getController<MapController>()->modelLocations().finalLevel();
    const int unlocked = levels.unlockLevel;
    auto target = nextPoint();
    std::shared_ptr<MapPoint> start;
    bool isRevealed = false;
    if (unlocked > MapBranchesModel::MIN_LEVEL) { // on the secret path
        start = _points->getPointByLevelId(unlocked - 1);
        if (const auto next = _points->getPointByLevelId(unlocked); start && next)
            target = next;
    } else if (unlocked > 1) {
        start = _points->getPointByLevelId(unlocked - 1);
        // The secret path has just opened and leads on.
        const auto secret = _points->getPointByLevelId(branchLevel());
        isRevealed = secret && branches.unlockedFromLevel(_index + 1) == level;
        if (isRevealed)
            target = secret;
    }
    if (!target)
        return;
    _player = makeComponent<MapPlayerAvatar>();
    _player->initialize(_land, _points->displayContainer());
    attach(_player);
    if (!start || start == target) {
        _player->stand(*target, level > finalLevel);
        if (!start && unlocked == target->idLevel())
            _goOn = [this, first = target->idLevel()] { arrived(first); };
        return;
    }
    _player->stand(*start, !start->isBonus());
    start->hideStars();
    if (isRevealed)
        _points->hideBonusPoints();
    _goOn = [this, start, target, isRevealed] {
        const auto touches = std::make_shared<Hold>(systemManager()->touchLock().hold("the avatar's walk"));
        const auto walk = [this, start, target, touches] {
            _player->walk(*start, *target, [this, touches, level = target->idLevel()] {
                touches->reset();
                arrived(level);
            });
        };
        if (isRevealed)
            _points->revealBonusPoints(walk);
        else
            walk();
    };
}

void LocationMap::goOn() {
    _points->update();
    if (const auto goOn = std::exchange(_goOn, nullptr))
        goOn();
}

void LocationMap::arrived(int level) {
    getModel<LevelsModel>()->unlockLevel = 0;
    audioManager()->playSound(AudioName::OPEN_POINT);
    if (isLessonChest())
        _chest->open();
    else if (canEnterLevels())
        getController<MapController>()->mapPointSelected(level);
}

float LocationMap::pointOfInterest(bool isForChest) const {
    const std::string chest = "ChestLocation" + number();
    if (isForChest && hasPart(chest))
        return getViewChildByPath(chest)->x();
    const MapController& map = *getController<MapController>();
    int level = getController<PlayerController>()->mePlayerModel().level();
    if (map.getLatestLocationIndex() != _index)
        level = getController<GameController>()->lastLevelPlayed();
    if (const int unlocked = getModel<LevelsModel>()->unlockLevel; unlocked > MapBranchesModel::MIN_LEVEL)
        level = unlocked;
    auto point = _points->getPointByLevelId(level);
    if (!point && !_points->points().empty())
        point = map.getLatestLocationIndex() == _index ? _points->points().back() : _points->points().front();
    if (!point)
        return 0;
    return middleOf(*point);
}

float LocationMap::middleOf(const MapPoint& point) const {
    return viewObject()->toLocal(_points->viewObject()->toGlobal(point.slot().center())).x;
}
