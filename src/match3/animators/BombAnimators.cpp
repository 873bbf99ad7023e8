// Special gems go off: what they hit follows in a wave that spreads from them.
#include "core/Log.h"
#include "framework/audio/SoundType.h"
#include "match3/animators/AnimatorFactory.h"
#include "match3/animators/CellActionAnimator.h"
#include "match3/art/BoardSound.h"
#include "match3/effects/ExplosionAnimations.h"

#include <numbers>

using namespace FieldActionType;

struct BombKind {
    int actionType;
    int sound;
    std::vector<int> lines; // directions in which light runs, and back
};

// A type listed here gets an animator from registerBombAnimators() at the end, and its animator
// finds its sound and lines here again.
static const std::vector<BombKind> BOMB_KINDS = {
    {ACTIVATE_H_BOMB, SoundType::ACTIVATE_H_BOMB, {DirectionType::RIGHT}},
    {ACTIVATE_V_BOMB, SoundType::ACTIVATE_V_BOMB, {DirectionType::DOWN}},
    {ACTIVATE_CROSS_BOMB, SoundType::ACTIVATE_CROSS_BOMB, {DirectionType::DOWN, DirectionType::RIGHT}},
    {ACTIVATE_X_CROSS_BOMB,
     SoundType::ACTIVATE_X_CROSS_BOMB,
     {DirectionType::DOWN_RIGHT, DirectionType::DOWN_LEFT}},
    {ACTIVATE_AROUND_BOMB, SoundType::NO_SOUND, {}},
    {ACTIVATE_BIG_AROUND_BOMB, SoundType::ACTIVATE_BIG_AROUND_BOMB, {}},
    {ACTIVATE_COLOR_BOMB, SoundType::ACTIVATE_COLOR_BOMB, {}},
    {ACTIVATE_PAINTER_BOMB, SoundType::ACTIVATE_PAINTER_BOMB, {}},
};

class ActivateFieldElementAnimator : public CellActionAnimator {
protected:
    // The search has no check for a miss: these animators are registered just for types in the
    // table, so a type added elsewhere needs a row too.
    const BombKind& kind() const {
        return *std::ranges::find(BOMB_KINDS, action().actionType, &BombKind::actionType);
    }

    void createAnimations() override {
        for (const int direction : kind().lines)
            createLinearExplosion(direction);
        // This kind has neither lines nor a sound in the table; its own view shows the blast, if
        // there still is one.
        if (action().actionType == ACTIVATE_AROUND_BOMB && gemView())
            gemView()->activate();
        CellActionAnimator::createAnimations();
    }

    void playStartSound() override { BoardSound::play(kind().sound); }

    // The delay grows with the straight distance from the bomb. A target 3 rows and 4 columns away
    // is 5 cells off and starts after 5 / 30, about 0.17 seconds.
    double getStartSubAnimatorDelay(size_t index) const override {
        static constexpr double CELLS_PER_SECOND = 30;
        const CellSnapshot& hit = action().subActions[index]->cell;
        // A sub-action must have a gem or a feature in its snapshot; the feature is dereferenced
        // unchecked when there is no gem.
        const FieldEntity& target = hit.gem ? static_cast<const FieldEntity&>(*hit.gem) : *hit.cellFeature;
        return std::hypot(target.row() - entity().row(), target.column() - entity().column()) /
               CELLS_PER_SECOND;
    }

private:
    // From edge to edge of the board.
    void createLinearExplosion(int direction) {
        if (Log::isEnabled(Log::INFO_PRIORITY, LOG))
            Log::info(LOG, "createLinearExplosionAnimation()", entity().toString(), direction);
        const CellPosition step = DirectionType::relativePosition(direction);
        // Length from the centre of the bomb's cell to the edge of the board: the cells beyond it
        // plus half of its own. In column 3 of 9, counted from 0, there are 5 cells on the right
        // and 3 on the left, so 5.5 and 3.5 cells, together the full 9. On a diagonal, hypot
        // stretches each step by the root of 2.
        const auto reach = [&](int rows, int columns) {
            int cells = 0;
            for (int row = entity().row() + rows, column = entity().column() + columns;
                 row >= 0 && row < board().rowCount() && column >= 0 && column < board().columnCount();
                 row += rows, column += columns)
                ++cells;
            return (static_cast<float>(cells) + 0.5f) * BoardArt::CELL *
                   std::hypot(float(rows), float(columns));
        };
        const auto light = showEffect<LinearExplosionAnimation>(
            getCellCenterPoint(), reach(-step.row, -step.column), reach(step.row, step.column));
        // Rows grow downwards, so a step along the columns gives an angle of 0 and a step down a
        // quarter turn.
        light->setRotation(std::atan2(float(step.row), float(step.column)));
        view().layerFlight().add(light); // above the splashes, which would hide it
    }
};

// Scraps fly to all targets first. Those of a painter bomb take its colour as they are hit.
class ActivateColorBombAnimator : public ActivateFieldElementAnimator {
    void createAnimations() override {
        std::vector<Point> places;
        // The animator is used again for other actions, and numbers left from the last one would
        // point to the wrong targets.
        _targets.clear();
        int color = -1;
        for (size_t index = 0; index < action().subActions.size(); ++index) {
            const FieldAction& hit = *action().subActions[index];
            const auto target = hit.cell.gem ? view().getEntityViewByModel(*hit.cell.gem) : nullptr;
            // Features, gems without a view and the bomb itself get no scrap. They keep their
            // sub-actions, so target numbers and sub-action numbers can differ: if sub-action 1 of
            // 4 is the bomb, _targets is 0, 2, 3.
            if (!target || target == gemView())
                continue;
            _targets.push_back(index);
            places.push_back(target->position());
            // The effect takes one colour for all its scraps, that of the last target, or -1 if
            // there is none.
            if (isPainter())
                color = hit.paintColor;
        }
        // The callback uses this animator and its _targets, so both have to last until the final
        // scrap has landed.
        const auto onHit = [this](size_t target) { hit(target); };
        if (isPainter())
            showEffect<PainterBombActivateAnimation>(Point{}, getCellCenterPoint(), places, color, onHit);
        else
            showEffect<ColorBombActivateAnimation>(Point{}, getCellCenterPoint(), places, color, onHit);
        ActivateFieldElementAnimator::createAnimations();
    }

    bool isPainter() const { return action().actionType == ACTIVATE_PAINTER_BOMB; }

    // Translates the effect's target number back into that of the sub-action. A painter's hit
    // starts the painting at that moment; a colour bomb's hit merely hides the gem. The view is
    // looked up anew, as it may have gone since the scraps set out.
    void hit(size_t target) {
        const size_t index = _targets[target];
        if (isPainter())
            startPlaySubAnimator(index);
        else if (const auto gone = view().getEntityViewByModel(*action().subActions[index]->cell.gem))
            gone->setVisible(false);
    }

    bool waitsForItsEffects() const override { return true; }

    std::vector<size_t> _targets; // numbers of the sub-actions that hit them
};

// The two kinds that throw scraps get the derived animator, the rest the plain one.
void registerBombAnimators(AnimatorFactory& factory) {
    for (const BombKind& kind : BOMB_KINDS)
        if (kind.actionType == ACTIVATE_COLOR_BOMB || kind.actionType == ACTIVATE_PAINTER_BOMB)
            factory.registerProductConstructor<ActivateColorBombAnimator>(kind.actionType);
        else
            factory.registerProductConstructor<ActivateFieldElementAnimator>(kind.actionType);
}
