// Effects that move something of the board itself, a gem or a piece of one, and draw nothing of their own.
// What becomes of it afterwards is for whoever asked.
#pragma once

#include "match3/effects/EffectsFactory.h"

class ItemAnimation : public BaseAnimation {
public:
    // It moves in this layer, or where it is.
    void init(std::shared_ptr<DisplayObject> item, Container* layer = nullptr);
    void empty() override;

protected:
    // Puts it on top of the layer, without moving it in the player's eyes.
    void lift();

    std::shared_ptr<DisplayObject> _item;
    Container* _layer = nullptr;
};

// Hops up and tumbles off the board like a leaf.
class DropItemAnimation : public ItemAnimation {
public:
    static constexpr int TYPE = AnimationType::MATCH3_DROP_ITEM;

protected:
    void startPlay() override;
};

// Swells and fades where it is.
class HideItemAnimation : public ItemAnimation {
public:
    static constexpr int TYPE = AnimationType::MATCH3_HIDE_ITEM;

protected:
    void startPlay() override;
};

// Swells, turns, and is drawn into the cell where a special gem is made.
class FlyItemToTransformAnimation : public ItemAnimation {
public:
    static constexpr int TYPE = AnimationType::MATCH3_FLY_ITEM_TO_TRANSFORM;

    // `target` as the item's parent sees it.
    void init(std::shared_ptr<DisplayObject> item, Point target);

protected:
    void startPlay() override;

private:
    Point _target;
};

// Folds up, changes, and unfolds again.
class ColorizeItemAnimation : public ItemAnimation {
public:
    static constexpr int TYPE = AnimationType::COLORIZE_ITEM;

    // `onFolded` is called when it cannot be seen.
    void init(std::shared_ptr<DisplayObject> item, std::function<void()> onFolded);
    void empty() override;

protected:
    void startPlay() override;

private:
    std::function<void()> _onFolded;
};
