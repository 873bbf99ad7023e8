#include "features/entry/HeroesSelector.h"

#include "framework/layouts/GUIView.h"
#include "heroes/HeroesController.h"
#include "platform/display/Filter.h"

#include <nlohmann/json.hpp>

namespace {

constexpr struct {
    const char* name;
    const char* skin;
} HEROES[] = {{HeroTypes::CAT_NAME, "HeroSkins.PersCat1"},
              {HeroTypes::GIRL_NAME, "HeroSkins.PersRed1"},
              {HeroTypes::PIG_NAME, "HeroSkins.PersPigs2"}};
constexpr int COUNT = std::size(HEROES);

int indexOf(std::string_view name) {
    auto hero = std::ranges::find(HEROES, name, [](const auto& hero) { return std::string_view(hero.name); });
    return hero == std::end(HEROES) ? -1 : static_cast<int>(hero - HEROES);
}

}

void HeroesSelector::assignView() {
    viewObject()->setTouchable(false);
    _room = viewObject()->ownBounds();
    showHero(std::max(indexOf(getController<HeroesController>()->getActivatedHero()), 0));
}

void HeroesSelector::unassignView() {
    if (_hero)
        _hero->removeFromParent(true);
}

void HeroesSelector::showHero(int index) {
    if (_hero)
        _hero->removeFromParent(true);
    _index = (index + COUNT) % COUNT;
    getController<HeroesController>()->setActivatedHero(HEROES[_index].name);
    _hero = GUIView::create(_pack, HEROES[_index].skin, {.isScale = false});
    if (_hero) {
        _hero->setScale(std::min(_room.height / _hero->size().y, _room.width / _hero->size().x));
        _hero->setPosition({_room.center().x - _hero->size().x / 2, _room.bottom() - _hero->size().y});
        if (!getController<HeroesController>()->getAvailabilityHero(HEROES[_index].name)) {
            auto grey = Filter::colors();
            grey->adjustSaturation(-1);
            _hero->setFilter(grey);
        }
        displayContainer()->add(_hero);
    }
    dispatch(CHANGE);
    Log::log(LOG, this, "HeroesSelector.showHero name:", HEROES[_index].skin);
}

void HeroesSelector::selectLastAvailableHero() {
    const HeroesModel& heroes = getController<HeroesController>()->modelHeroes();
    const int index = indexOf(HeroTypes::getName(heroes.latestHeroID()));
    if (index >= 0)
        showHero(index);
    else
        Log::error(LOG, this, "Cannot detect the value of heroID. HeroesModel:",
                   Json{{"latestHeroID", heroes.latestHeroID()}}.dump());
}

std::string HeroesSelector::getHeroName() const {
    return languageManager()->get(HeroTypes::find(std::string_view(HEROES[_index].name))->textKey);
}

bool HeroesSelector::isHeroEnabled() const {
    const std::string_view name = HEROES[_index].name;
    return name == HeroTypes::CAT_NAME || getController<HeroesController>()->getAvailabilityHero(name);
}
