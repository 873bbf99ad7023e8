// A match itself, the special gem that it leaves, and gems that stay but change.
#include "framework/audio/SoundType.h"
#include "match3/actions/FieldActionsModel.h"
#include "match3/animators/AnimatorFactory.h"
#include "match3/animators/CellActionAnimator.h"
#include "match3/art/BoardSound.h"
#include "match3/effects/ItemAnimations.h"
#include "platform/motion/Tween.h"

using namespace FieldActionType;

// Each further match of a cascade rings one tone higher.
class MatchAnimator : public FieldActionAnimator {
    // Iterations below 1 count as the first. Iteration 1 plays UPLINE_1, 4 plays UPLINE_1 + 3, and
    // 5 starts over at UPLINE_1.
    void playStartSound() override {
        static constexpr int TONES = 4;
        BoardSound::playOnOwnChannel(SoundType::UPLINE_1 +
                                     std::max(action().cascadeIteration - 1, 0) % TONES);
    }
};

// The gems of a match fly together, and what follows waits for them.
class MatchTransformAnimator : public FieldActionAnimator {
    // Leaves out the gem that already lies in the target cell, and those that have no view or are
    // still moving. If no flight is registered at all, the base carries on at once.
    void createAnimations() override {
        const Point target =
            view().getCellCenterPoint({action().cell.gem->row(), action().cell.gem->column()});
        for (const CellSnapshot& from : action().triggerCells) {
            const auto gem = view().getEntityViewByModel(*from.gem);
            if (from.cell == action().cell.cell || !gem || gem->isAnimatedNow())
                continue;
            gem->parent()->add(gem);
            const auto flight = effects().receiveAnimation<FlyItemToTransformAnimation>();
            flight->init(gem, target);
            registerAnimation(flight);
        }
    }
    bool waitsForItsEffects() const override { return true; }
};

// The new special gem unfolds where the others met.
class ReplaceFieldElementAnimator : public FieldActionAnimator {
    // Children and effects start right away, while the swap waits on this animator's own clock.
    // The inner timer starts only after the swap, so release is asked for about 0.06 seconds after
    // the start.
    void startPlay() override {
        static constexpr double PLACING_DELAY = 0.01, RELEASE_TIME = 0.05;
        clock().call(PLACING_DELAY, [this] {
            FieldActionsModel::apply(action());
            addReplacedGemView();
            clock().call(RELEASE_TIME, [this] { releaseIt(); });
        });
        FieldActionAnimator::startPlay();
    }
    void addReplacedGemView() {
        const GemPtr& gem = action().replacerGem;
        // Any view the gem already has goes first, so that it is not shown twice.
        view().removeEntity(*gem);
        const auto shown = view().addEntity(gem);
        shown->setScaleX(0.1f);
        // The tween runs on the view's clock and takes 0.3 seconds, so the board goes on while the
        // gem unfolds, and the unfolding does not depend on this animator still being there.
        tween(view().clock(), shown, 0.3, Ease::OUT_BACK).to(SCALE_X, 1);
        if (gem->type() == GemTypes::BUTTERFLY_3)
            BoardSound::playOnOwnChannel(SoundType::COLLECT_BUTTERFLY);
        else if (GemTypes::isButterflyType(gem->type()))
            BoardSound::playOnOwnChannel(SoundType::TRANSFORM_BUTTERFLY);
    }
    double releaseTime() const override { return BY_ITSELF; }
};

// The gem loses a life and stays.
class DowngradeFieldElementAnimator : public CellActionAnimator {
    void startPlay() override {
        // A colour bomb may have hidden it.
        if (const auto shown = gemView())
            shown->setVisible(true);
        // Fetched before the children start, because they may end the level and empty this
        // animator. The count is announced last for the same reason.
        const GemPtr changed = gem();
        CellActionAnimator::startPlay();
        changed->updateChangeCount();
    }
    double releaseTime() const override { return 0.03; }
};

// The gem folds up and takes its new colour.
class ColorizeFieldElementAnimator : public CellActionAnimator {
    // The model changes either way: through the callback given to the folding animation, or at
    // once when there is no view or no animation for it.
    void createAnimations() override {
        const auto shown = gemView();
        const auto folding = shown ? effects().receiveAnimation<ColorizeItemAnimation>() : nullptr;
        if (!folding)
            return FieldActionsModel::apply(action());
        folding->init(shown, [this] { FieldActionsModel::apply(action()); });
        registerAnimation(folding);
    }
    // The children start only after the folding. Where none was registered, the base finds no
    // effects, starts them and asks to release directly.
    bool waitsForItsEffects() const override { return true; }
};

void registerMatchAnimators(AnimatorFactory& factory) {
    factory.registerProductConstructor<MatchAnimator>(MATCH);
    factory.registerProductConstructor<MatchTransformAnimator>(MATCH_TRANSFORM);
    factory.registerProductConstructor<ReplaceFieldElementAnimator>(REPLACE_FIELD_ELEMENT);
    factory.registerProductConstructor<DowngradeFieldElementAnimator>(DOWNGRADE_FIELD_ELEMENT);
    factory.registerProductConstructor<ColorizeFieldElementAnimator>(COLORIZE_FIELD_ELEMENT);
}
