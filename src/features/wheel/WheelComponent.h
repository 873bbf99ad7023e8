// The wheel as it is seen: it turns until its prize stands under the tongue, and then holds the prize up.
#pragma once

#include "framework/components/Component.h"
#include "framework/motion/SimpleAnimationComponentExt.h"

class Image;
struct WheelItemData;

class WheelComponent : public Component {
public:
    static constexpr double SPIN_TIME_SEC = 6;
    static constexpr Event<> ROLL_COMPLETED{"rollCompleted"}; // the wheel stands, and the prize is held up

    // What is lifted off the wheel is shown in `animationLayer`, which covers it.
    WheelComponent(Pack pack, std::vector<WheelItemData> items, std::shared_ptr<Container> animationLayer);

    // To the sector at this index. With -1, for a prize that the wheel lacks, nothing is held up.
    void rollWheel(int index);

private:
    void assignView() override;
    void unassignView() override;
    std::shared_ptr<Image> createItem(int index);
    void turned();
    void liftPrize();
    void reset();

    Pack _pack;
    std::vector<WheelItemData> _items;
    std::shared_ptr<Container> _layer, _disc;
    Rect _room; // of the layer
    std::vector<std::shared_ptr<Image>> _pictures;
    SimpleAnimationComponentExt _lights{"AnimFortuneWheel"};
    int _sector = -1; // that has last passed under the tongue
    std::shared_ptr<Image> _prize, _prizeDisc;
    Container* _prizeHolder = nullptr; // where it came from, and how it stood there
    Matrix _prizePlace;
};
