/*
 * Turns a drop into icons and lets each fly along its own path over the screens layer, started one
 * interval apart on the shared clock. iconsOf() makes the list, createFlyingResources() stores one
 * flight per icon and launches them, and landed() counts arrivals until the last one completes the
 * whole. The flights are shared state: tweens read their paths on each step, so a path can be
 * replaced in mid-air.
 */
#include "map/chests/FlyingResourceAnimator.h"

#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "framework/layouts/ResizeManager.h"
#include "heroes/HeroLook.h"
#include "match3/match/BoosterTypes.h"
#include "platform/display/Container.h"
#include "platform/display/Image.h"

static const char* resourcePicture(int id) {
    // An id that HeroTypes does not know still gets a picture, so its icon can fly like the
    // others.
    return HeroTypes::hasNameOrID(id) ? HeroLook::of(id).resource : "ImageResource_1";
}

static const char* boosterPicture(std::string_view id) {
    const BoosterTypes::Booster* booster = BoosterTypes::find(id);
    return booster ? booster->prize : BoosterTypes::BOOSTERS[0].prize;
}

// A drop without a table of resources lists them itself.
std::vector<TreasureResourceIcon> FlyingResourceAnimator::iconsOf(const Json& drop) {
    // One icon stands for a whole amount: 30 coins are a single icon with count 30. Coins come
    // first, and are dropped again below when the count is 0.
    std::vector<TreasureResourceIcon> icons{{"IconCoin", true, 0, ObjectUtil::integer(drop, "coins")}};
    const Json &listed = ObjectUtil::valueOf(drop, "resources"),
               &boosters = ObjectUtil::valueOf(drop, "boosters");
    // Where the drop itself serves as the table, its keys "coins" and "boosters" must be passed
    // over, or they would be taken for resources.
    if (const Json& resources = listed.is_null() ? drop : listed; resources.is_object())
        for (const auto& [key, count] : resources.items())
            if (const int id = ObjectUtil::toInteger(key); key != "coins" && key != "boosters")
                icons.push_back({resourcePicture(id), false, id, ObjectUtil::toInteger(count)});
    if (boosters.is_object())
        for (const auto& [id, count] : boosters.items())
            icons.push_back(
                {boosterPicture(id), false, ObjectUtil::toInteger(id), ObjectUtil::toInteger(count)});
    std::erase_if(icons, [](const TreasureResourceIcon& icon) { return icon.count <= 0; });
    return icons;
}

FlyingResourceAnimator::~FlyingResourceAnimator() {
    // The tweens hold this and references into _flights, so they must leave the clock before
    // either is gone.
    for (const Flight& flight : _flights) {
        SystemManager::getInstance()->clock().removeWithTarget(flight.view.get());
        flight.view->removeFromParent(true);
    }
}

void FlyingResourceAnimator::createFlyingResources(Point start, Point home, Point coins, const Json& drop) {
    const Container& layer = *SystemManager::getInstance()->screensLayer();
    for (const TreasureResourceIcon& icon : iconsOf(drop))
        _flights.push_back({icon,
                            std::make_shared<Container>(),
                            {layer.toLocal(start), layer.toLocal(icon.isCoins ? coins : home)}});
    // Launching waits until the list is full, because a later push_back could move the flights
    // that the tweens refer to.
    for (size_t number = 0; number < _flights.size(); ++number)
        launch(_flights[number], number);
    if (_flights.empty())
        dispatch(COMPLETE);
}

void FlyingResourceAnimator::launch(Flight& flight, size_t number) {
    SystemManager& systemManager = *SystemManager::getInstance();
    if (const auto picture = _pictures->getImage(flight.icon.picture))
        flight.view->add(picture);
    flight.view->setScale(systemManager.resizeManager()->appScale() / 2);
    flight.view->setTouchable(false);
    flight.view->setPosition(flight.path.from);
    systemManager.screensLayer()->add(flight.view);

    // The tween runs from 0 to 1 along the path. The third flight waits 0.8 seconds and lands
    // after 1.8.
    tween(systemManager.clock(), flight.view, FLYING_TIME)
        .to([] { return 0.0f; }, [&flight](float position) { flight.path.place(*flight.view, position); }, 1)
        .delay(static_cast<double>(number) * TIME_INTERVAL)
        .onStart([this, &flight] {
            if (&flight == &_flights.back())
                dispatch(LAST_RESOURCE_FLY);
            dispatch(START_RESOURCE_FLY, flight.icon);
        })
        .onComplete([this, &flight] { landed(flight); });
}

void FlyingResourceAnimator::landed(Flight& flight) {
    flight.view->removeFromParent(true);
    dispatch(ONE_RESOURCE_COMPLETE, flight.icon);
    if (++_landed == _flights.size())
        dispatch(COMPLETE);
}

void FlyingResourceAnimator::onAppResize(Point start, Point home) {
    const Container& layer = *SystemManager::getInstance()->screensLayer();
    // A flight under way keeps its position between 0 and 1 and goes on along the new path.
    for (Flight& flight : _flights)
        flight.path = {layer.toLocal(start), layer.toLocal(home)};
}
