// What was collected flies to its goal's counter. A gem folds up into the token of its colour first; a label
// bursts into bubbles; everything else flies itself.
#pragma once

#include "match3/effects/ItemAnimations.h"

class Image;
class ParticleGenerator;

class CollectItemAnimation : public ItemAnimation {
public:
    static constexpr int TYPE = AnimationType::MATCH3_COLLECT_ITEM;

    enum class Way { TOKEN, ITSELF, BUBBLES };
    struct Flight {
        Point target; // on the stage
        double seconds = 0;
        Way way = Way::ITSELF;
        int color = -1; // of the puffs behind it; none for -1
    };

    // `onArrival` is called when it has reached the counter, and before it swings out there. Bubbles just
    // burst.
    void init(std::shared_ptr<DisplayObject> item, Container& layer, const Flight& flight,
              std::function<void()> onArrival);
    void empty() override;

protected:
    void startPlay() override;

private:
    float scaleOfFlying() const;
    void foldIntoToken();
    void fly(const std::shared_ptr<DisplayObject>& object);
    void swingOut();
    void startTrail();
    void flyAsBubbles();
    std::shared_ptr<Image> addImage(const char* texture, Point place, float scale);

    Flight _flight;
    Point _target; // as the layer sees it
    std::function<void()> _onArrival;
    std::shared_ptr<DisplayObject> _flying;
    std::shared_ptr<ParticleGenerator> _trail;
};

// The plainest flight to a counter: the item swells on its way, and its shadow spreads. The game's factory
// hands out the effect above instead.
class SimpleCollectItemAnimation : public ItemAnimation {
public:
    static constexpr int TYPE = AnimationType::MATCH3_COLLECT_ITEM;

    void init(std::shared_ptr<DisplayObject> item, Container& layer, Point target, double seconds,
              std::shared_ptr<DisplayObject> shadow = nullptr);
    void empty() override;

protected:
    void startPlay() override;

private:
    Point _target; // on the stage
    double _seconds = 0;
    std::shared_ptr<DisplayObject> _shadow;
};
