#include "game/figures/HeroLayer.h"

#include "heroes/HeroesController.h"

void ActivatedHeroLayer::assignView() {
    _figure = CharacterAnimation::hero(getController<HeroesController>()->getActivatedHero(), _pictures);
    if (!_figure)
        return;
    // The feet stand on the lower edge of the place.
    const Rect place = part("ContainerPers").bounds(viewObject().get());
    const Rect figure = _figure->display()->ownBounds();
    const float scale = std::min(place.width / figure.width, place.height / figure.height);
    _figure->display()->setScale(scale);
    _figure->display()->setPosition(
        {place.center().x - figure.center().x * scale, place.bottom() - figure.bottom() * scale});
    _figure->display()->setTouchable(false);
    displayContainer()->add(_figure->display());
    _animator = std::make_unique<HeroAnimator>(*_figure, _board);
}

void ActivatedHeroLayer::unassignView() {
    _animator.reset();
    _figure.reset();
}
