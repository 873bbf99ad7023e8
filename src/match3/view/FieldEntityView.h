// The picture of whatever stands in a cell, drawn about its own middle.
#pragma once

#include "match3/effects/BoardArt.h"
#include "platform/Clock.h"
#include "platform/Container.h"

#include <memory>

class FieldEntityView : public Container {
public:
    // It has finished an animation of its own, or will never do so.
    static constexpr Event<> ANIMATION_COMPLETE{"GEM_ANIMATION_COMPLETE"};

    // While it moves by itself, whoever wants to take it away waits for it.
    bool isAnimatedNow() const { return _isAnimated; }

    void dispose() override;

protected:
    explicit FieldEntityView(std::shared_ptr<const BoardArt> art) : _art(std::move(art)) {}

    void setAnimatedNow(bool isAnimated);
    const BoardArt& art() const { return *_art; }
    const std::shared_ptr<const BoardArt>& sharedArt() const { return _art; }

private:
    std::shared_ptr<const BoardArt> _art;
    bool _isAnimated = false;
};
