/*
 * Shows a gem of the board and follows its changes. Events of the model lead through update to
 * updateSubType, which throws the children away and builds them again from a GemLook, as a puppet
 * where there is one and as images and texts otherwise. One animator at a time may move the view;
 * it holds a plain pointer to it, so it is ended before the children are rebuilt and before the
 * view is disposed.
 */
#include "match3/view/GemView.h"

#include "match3/board/BoardEvents.h"
#include "match3/board/gems/BaseGunGemModel.h"
#include "match3/effects/ColorSplash.h"
#include "match3/view/GemLook.h"
#include "platform/display/Image.h"
#include "platform/motion/Skeleton.h"
#include "platform/text/Text.h"

#include <algorithm>

static const TextStyle DISC_NUMBER{.font = "Comfortaa Bold", .color = 0x5b2b1b, .wrap = false};
static const TextStyle NUMBER{.font = "Comfortaa Bold Brown", .color = 0xfff3d6, .wrap = false};

// These gems stay until the player has seen their last number.
static bool countsDown(const BaseGemModel& gem) {
    return gem.type() == GemTypes::BASKET || gem.type() == GemTypes::PIZZA ||
           GemTypes::isCocoonType(gem.type()) || GemTypes::isDoorButtonType(gem.type());
}

GemView::GemView(GemPtr gem, std::shared_ptr<const BoardArt> art, std::shared_ptr<Clock> clock)
    : FieldEntityView(std::move(art), std::move(clock)),
      _gem(std::move(gem)) {
    setTouchable(false);
    const auto follow = [this](auto event) {
        _listeners.push_back(_gem->on(event, [this] {
            update();
            unfold(1.2f, countsDown(*_gem));
        }));
    };
    // A repainted gem does not swell, because whatever repaints it has an animation of its own.
    _listeners.push_back(_gem->on(GemEvent::COLOR_CHANGE, [this] { update(); }));
    follow(GemEvent::COUNT_CHANGE);
    follow(GemEvent::TIMER_CHANGE);
    follow(GemEvent::DOOR_COLOR_CHANGE);
    follow(GemEvent::PIZZA_ROTATE);
    follow(BaseGunGemModel::COLOR_CHANGE);
    follow(BaseGunGemModel::ROTATION_CHANGE);
    follow(BaseGunGemModel::CHARGED);
    update();
}

void GemView::update() {
    updateSubType(_gem->subType());
}

void GemView::showLast() {
    // From here on the model may change unseen. The last update is left out if the gem has already
    // become another kind than the one shown, so the old picture stays.
    _listeners.clear();
    if (_kind == std::pair{_gem->type(), _gem->subType()})
        update();
}

void GemView::updateSubType(int subType) {
    // The animator has pictures of its own among the children and has changed the view, so it must
    // clean up before they are removed.
    stopAnimation();
    // The frame of a chosen gem outlives the pictures.
    if (_frame)
        _frame->removeFromParent();
    removeAll(true);
    if (_frame)
        add(_frame);
    _kind = {_gem->type(), subType};
    // The same limits as in GemLook::of, so that takePiece finds the top sheet: a count of 5 shows
    // three sheets, and the top one is number 2.
    _sheets = _gem->isPatch() ? std::clamp(_gem->count(), 1, 3) : 0;
    const GemLook look = GemLook::of(*_gem, subType);
    if (!showPuppet(look))
        build(*this, look);
    if (!_gem->hasLabel()) {
        _label = nullptr;
        return;
    }
    // The label is a whole view on top of the pictures, made anew with each update.
    add(_label = std::make_shared<GemView>(_gem->label(), sharedArt(), clock()));
}

bool GemView::showPuppet(const GemLook& look) {
    // The head start comes from the cell: row 2, column 3 gives 4.7 seconds. Off the board the sum
    // is -2 and is raised to 0.
    _puppet = look.puppet.empty() ? nullptr : addPuppet(look.puppet, look.skin);
    // Each starts at another moment of its move, so that they do not all blink together. A gem that has left
    // the board has the row and the column -1.
    if (playMove("idle"))
        _puppet->advance(std::max(0.0, _gem->row() * 1.3 + _gem->column() * 0.7));
    return _puppet != nullptr;
}

bool GemView::playMove(const char* move) {
    if (!_puppet || !_puppet->hasAnimation(move))
        return false;
    _puppet->play(move);
    return true;
}

void GemView::activate() {
    if (playMove("action"))
        _moveEnd = _puppet->on(Armature::COMPLETE, [this] { playIdleAnimation(); });
}

void GemView::animateDestruction() {
    // A gem with a puppet keeps it and gets no bubble.
    if (_puppet)
        return;
    removeAll(true);
    _puppet = addPuppet("AnimBubble");
    playMove("anim_bubble_destroy");
}

void GemView::build(Container& into, const GemLook& look) const {
    for (const GemLook::Part& part : look.parts) {
        const auto image = art().image(part.picture, part.place);
        image->setScale(part.scale);
        image->setRotation(part.turn);
        into.add(image);
    }
    for (const GemLook::Number& number : look.numbers) {
        TextStyle style = number.onDisc ? DISC_NUMBER : NUMBER;
        style.size = number.size;
        // The box is twice as wide as the letters are high, and half of it is taken off to centre
        // it: size 52 gives a box of 104, moved by 52.
        const float width = number.size * 2;
        auto text = std::make_shared<Text>(width, width, std::to_string(number.value), style);
        text->setPosition(number.place - Point{width / 2, width / 2});
        into.add(text);
    }
}

GemAnimator* GemView::animate(std::shared_ptr<GemAnimator> animator) {
    stopAnimation();
    _animator = std::move(animator);
    _animator->setUp(*this);
    clock()->add(_animator);
    // A butterfly's animator is set up but waits until the caller plays it through the returned
    // pointer.
    if (!GemTypes::isButterflyType(_gem->type()))
        _animator->play();
    return _animator.get();
}

void GemView::stopAnimation() {
    // The member is emptied first, so a completion callback that starts another animation does not
    // meet the old one here.
    if (const auto animator = std::exchange(_animator, nullptr))
        animator->destroy();
}

void GemView::dispose() {
    stopAnimation();
    FieldEntityView::dispose();
}

void GemView::setSelected(bool isSelected) {
    if (isSelected == (_frame != nullptr))
        return;
    if (isSelected)
        insert(_frame = art().image("Selection"), 0);
    else
        std::exchange(_frame, nullptr)->removeFromParent(true);
}

std::shared_ptr<DisplayObject> GemView::takePiece() {
    if (_sheets == 0 || !parent())
        return nullptr;
    // The piece goes to the parent, at the gem's place, and so does not depend on this view's
    // children.
    const auto piece = art().image(GemLook::sheetOfPatch(_sheets - 1), position());
    parent()->add(piece);
    return piece;
}

std::shared_ptr<Container> GemView::copy() const {
    auto copy = std::make_shared<Container>();
    // Built from the model, so the copy has neither puppet, frame nor label, and a subtype shown
    // only through updateSubType is not in it.
    build(*copy, GemLook::of(*_gem, _gem->subType()));
    copy->setMatrix(matrix());
    return copy;
}

std::shared_ptr<Image> GemView::splash() const {
    return art().image(splashPictureOf(_gem->isHidden() ? GemTypes::HAS_NO_COLOR : _gem->type()));
}
