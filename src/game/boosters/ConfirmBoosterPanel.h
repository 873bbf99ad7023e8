// Takes the place of the boosters while one of them is aimed: uses it, for its price where none is left, or
// puts it back.
#pragma once

#include "framework/components/Component.h"

class PlayStage;

class ConfirmBoosterPanel : public Component {
public:
    explicit ConfirmBoosterPanel(const PlayStage& stage) : _stage(stage) {}

    // A touch on the bar does not aim the booster. Apply works only while the last touch asked about was one.
    bool isContainPoint(Point global);

private:
    void assignView() override;
    void unassignView() override;
    void show();
    void hide();
    void confirm();
    void cancel();
    void showCoins();
    void showBooster();
    void placeButtons();

    const PlayStage& _stage;
    std::shared_ptr<DisplayObject> _booster; // the one that is aimed
    bool _isPressInside = true;
    Listener _priceListener; // while it is seen
};
