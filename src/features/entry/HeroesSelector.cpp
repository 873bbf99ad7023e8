/*
 * Keeps one hero out of HERO_LOOKS on stage and makes that hero the activated one in
 * HeroesController. Each change of hero goes through showHero, which swaps the picture, stores the
 * choice and only then dispatches CHANGE, so a listener already reads the new hero's name and
 * state.
 */
#include "features/entry/HeroesSelector.h"

#include "framework/layouts/GUIView.h"
#include "heroes/HeroLook.h"
#include "heroes/HeroesController.h"
#include "platform/display/Filter.h"

#include <nlohmann/json.hpp>

namespace {

constexpr int COUNT = std::size(HERO_LOOKS);

const char* nameAt(int index) {
    return HeroTypes::getName(HERO_LOOKS[index].id);
}

int indexOf(int heroID) {
    const auto* look = std::ranges::find(HERO_LOOKS, heroID, &HeroLook::id);
    return look == std::end(HERO_LOOKS) ? -1 : static_cast<int>(look - HERO_LOOKS);
}

}

void HeroesSelector::assignView() {
    viewObject()->setTouchable(false);
    _room = viewObject()->ownBounds();
    // An activated hero without an entry in HERO_LOOKS gives -1, which is raised to 0, so the
    // first look is shown instead.
    showHero(std::max(indexOf(HeroTypes::getId(getController<HeroesController>()->getActivatedHero())), 0));
}

void HeroesSelector::unassignView() {
    if (_hero)
        _hero->removeFromParent(true);
}

void HeroesSelector::showHero(int index) {
    if (_hero)
        _hero->removeFromParent(true);
    // Adding COUNT before the remainder lets both arrows wrap around: with 5 looks, -1 becomes 4
    // and 5 becomes 0. The index must not lie below -COUNT.
    _index = (index + COUNT) % COUNT;
    getController<HeroesController>()->setActivatedHero(nameAt(_index));
    _hero = GUIView::create(_pack, HERO_LOOKS[_index].skin, {.isScale = false});
    if (_hero) {
        // The smaller ratio wins, so the whole figure fits: a room 200 wide and 300 high scales a
        // 100 by 100 hero by 2, not 3.
        _hero->setScale(std::min(_room.height / _hero->size().y, _room.width / _hero->size().x));
        _hero->setPosition({_room.center().x - _hero->size().x / 2, _room.bottom() - _hero->size().y});
        if (!getController<HeroesController>()->getAvailabilityHero(nameAt(_index))) {
            auto grey = Filter::colors();
            grey->adjustSaturation(-1);
            _hero->setFilter(grey);
        }
        displayContainer()->add(_hero);
    }
    dispatch(CHANGE);
    Log::log(LOG, this, "HeroesSelector.showHero name:", HERO_LOOKS[_index].skin);
}

void HeroesSelector::selectLastAvailableHero() {
    const HeroesModel& heroes = getController<HeroesController>()->modelHeroes();
    const int index = indexOf(heroes.latestHeroID());
    if (index >= 0)
        showHero(index);
    else
        Log::error(LOG, this, "Cannot detect the value of heroID. HeroesModel:",
                   Json{{"latestHeroID", heroes.latestHeroID()}}.dump());
}

std::string HeroesSelector::getHeroName() const {
    return languageManager()->get(HeroTypes::find(HERO_LOOKS[_index].id)->textKey);
}

bool HeroesSelector::isHeroEnabled() const {
    const std::string_view name = nameAt(_index);
    return name == HeroTypes::CAT_NAME || getController<HeroesController>()->getAvailabilityHero(name);
}
