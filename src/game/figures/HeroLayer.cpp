/*
 * Fits the activated hero's puppet into the drawing's ContainerPers and leaves the layer empty
 * where no puppet can be made.
 */
#include "game/figures/HeroLayer.h"

#include "heroes/HeroesController.h"

void ActivatedHeroLayer::assignView() {
    _figure = CharacterAnimation::hero(getController<HeroesController>()->getActivatedHero(), _pictures);
    if (!_figure)
        return;
    _figure->standIn(*displayContainer(), part("ContainerPers").bounds(viewObject().get()));
    _figure->display()->setTouchable(false);
    _animator = std::make_unique<HeroAnimator>(*_figure, _board);
}

void ActivatedHeroLayer::unassignView() {
    // The animator refers to the figure, so it goes first.
    _animator.reset();
    _figure.reset();
}
