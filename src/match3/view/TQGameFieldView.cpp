/*
 * Turns what the board's commands report into motion. By the time most of these methods run the
 * model has already changed, so they find or make the views, let them glide from where they are to
 * where the model says, and call complete when the player has seen it. Gems in flight move to a
 * layer above the others and are put back or removed at the end. The selection, hint, pulse and
 * chain are remembered between calls, so that the next call can undo them, and a full draw forgets
 * them all.
 */
#include "match3/view/TQGameFieldView.h"

#include "core/Log.h"
#include "match3/art/BoardSound.h"
#include "match3/board/gems/BaseGunGemModel.h"
#include "match3/board/gems/GemModelGenerator.h"
#include "match3/board/machinery/LongField.h"
#include "match3/effects/ExplosionAnimations.h"
#include "match3/effects/ItemAnimations.h"
#include "match3/mechanics/queue/BaseGameCommand.h"
#include "match3/view/scenes/BoardOverlay.h"
#include "match3/view/scenes/ChainGemCollectAnimator.h"
#include "match3/view/scenes/GameFieldBlowUpAnimator.h"
#include "match3/view/scenes/ViewFullDownGems.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"

#include <algorithm>
#include <cmath>
#include <numbers>

static constexpr double SWAP_TIME = 0.2;

// Hands back the tween, so that a caller can add a turn, a fade, a way back or a callback to the
// same motion.
static Tween& glide(Clock& clock, std::shared_ptr<DisplayObject> view, Point place, double seconds,
                    Ease ease = Ease::LINEAR) {
    return tween(clock, std::move(view), seconds, ease).to(X, place.x).to(Y, place.y);
}

static Point placeOf(const BaseGemModel& gem) {
    return BoardGround::middleOf({gem.row(), gem.column()});
}

// The base is built first, so the arrows can take their layer and the clock from it. The clock
// they get is the base's own, not the parameter of the same name.
TQGameFieldView::TQGameFieldView(std::shared_ptr<Container> parent, std::shared_ptr<GameFieldModel> board,
                                 std::shared_ptr<const BoardArt> art, Clock& clock, BoardScreen& screen,
                                 EffectsFactory::Set effects)
    : BaseGameFieldView(std::move(parent), board, art, clock, effects),
      _screen(screen),
      _arrows(*board, *art, gravitationLayer(), this->clock()),
      _touches(cellsGroundLayer().on(DisplayObject::TOUCH, [this](const Touch& touch) {
          if (touch.phase == TouchPhase::ENDED)
              _arrows.waitAgain();
      })) {
    cellsGroundLayer().setPressable(true); // a finger on the gems doesn't mean a button beside them
}

// Whatever points at old views is let go before they are cleared. The arrows stay paused until the
// board reports that it rests, and drawAll must have made a view for each feature before the loop
// asks for it.
void TQGameFieldView::draw() {
    _arrows.pause();
    _shake = nullptr;
    _hinted.clear();
    _chain.clear();
    _selected = _pulsing = nullptr;
    clear();
    drawAll();
    for (const CellModel* cell : board().cells())
        for (const FeaturePtr& feature : cell->getFeatures())
            getCellFeatureByModel(*feature)->animate(CellFeatureView::Animation::ACTION);
    if (board().hasGemModelGenerator())
        _newGems = board().gemModelGenerator().on(
            GameFieldEvent::GAME_FIELD_GEM_ADDED,
            [this](const GameFieldEvent::Added& added) { gemEntered(*added.cell, added.gem); });
}

void TQGameFieldView::shake(int times, std::function<void()> onComplete) {
    // The old animator has to end before the new one is made. A plain assignment would build the
    // second while the first still had hold of the same screen object.
    _shake = nullptr;
    _shake = std::make_unique<GameFieldTiltAnimator>(_screen.screenObject(), clock());
    _shake->tiltGameField(times, std::move(onComplete));
}

// Gems that go somewhere

// The gem grows and shrinks again, as if it leapt over the other.
static void leap(Clock& clock, const std::shared_ptr<GemView>& gem, double delay = 0) {
    // Half the time goes up and half comes down: 0.1 seconds each for a swap of 0.2, so the leap
    // lands together with the glide.
    tween(clock, gem, SWAP_TIME / 2).delay(delay).to(SCALE, 2).repeat(2, true);
}

// The first gem is the one that sets out from the cell "from", wherever the model keeps it now. A
// real move takes 0.2 seconds; a refused one goes there and back in 0.4, and complete waits for
// both ways.
void TQGameFieldView::showSwap(CellModel& from, CellModel& to, bool isMove, std::function<void()> complete) {
    // In a real move the gems have changed places already.
    const auto first = addEntity((isMove ? to : from).gemPtr());
    const auto second = addEntity((isMove ? from : to).gemPtr());
    BoardSound::play(AudioName::SWAP);
    // Adding it again to its own parent brings it to the front, so it passes over the other gem.
    first->parent()->add(first);
    first->setScale(1);
    leap(clock(), first);
    Tween& there = glide(clock(), first, getCellCenterPoint(to.position()), SWAP_TIME);
    Tween& here = glide(clock(), second, getCellCenterPoint(from.position()), SWAP_TIME);
    here.onComplete(std::move(complete));
    if (isMove)
        return;
    // Both go back again, and now the other one leaps.
    there.repeat(2, true);
    // On the way back the second gem is the upper one, and its leap is delayed by one swap time to
    // match.
    here.repeat(2, true).onRepeat([second] { second->parent()->add(second); });
    leap(clock(), second, SWAP_TIME);
}

// A new gem waits unseen one cell against its cell's gravity, until the fall moves it.
void TQGameFieldView::gemEntered(const CellModel& cell, const GemPtr& gem) {
    const auto view = addEntity(gem);
    // With gravity straight down, a gem for row 0, column 3 waits at row -1, column 3.
    const CellPosition outside = cell.position() - DirectionType::relativePosition(cell.gravityDirection());
    view->setPosition(view->placeIn(getCellCenterPoint(outside)));
    view->setVisible(false);
}

void TQGameFieldView::showFall(const GemFallSteps& steps, std::function<void()> complete) {
    // Holds for an empty list as well, so a cascade in which nothing falls goes on at once,
    // without a frame of delay.
    if (std::ranges::all_of(steps, [](const auto& step) { return step.empty(); }))
        return complete();
    const ViewFullDownGems::Options options{
        .onStartBounceCallback = [] { BoardSound::play(SoundType::FALL_GEM); }};
    clock().add(std::make_shared<ViewFullDownGems>(steps, *this, options, std::move(complete)));
}

void TQGameFieldView::showShuffle(std::function<void()> complete) {
    static constexpr double SHUFFLE_TIME = 1;
    Log::info(BaseGameCommand::LOG, "SHUFFLE : START SYNCHRONIZATION MODEL");
    for (const GemPtr& gem : board().fieldUtils().getCurrentGemsList())
        glide(clock(), addEntity(gem), placeOf(*gem), SHUFFLE_TIME, Ease::OUT);
    // One call for the whole board, as long as the glides, so complete runs once however many gems
    // there are, and also when there are none.
    clock().call(SHUFFLE_TIME, std::move(complete));
}

// The bug's model already stands in its new cell. The other gem is put in its place without a
// glide, while the bug climbs above it in the flight layer.
void TQGameFieldView::showBugClimb(const GemPtr& bug, const GemPtr& other, std::function<void()> complete) {
    static constexpr double CLIMB_TIME = 0.35;
    const auto climber = addEntity(bug);
    addEntity(other)->setPosition(placeOf(*other));
    layerFlight().add(climber);
    climber->playSwapAnimation();
    glide(clock(), climber, placeOf(*bug), CLIMB_TIME)
        .onComplete([this, climber, complete = std::move(complete)] {
            climber->playIdleAnimation();
            // Index 0 puts the bug at the bottom of the gems' layer again, behind the others.
            entitisLayer().insert(climber, 0);
            complete();
        });
}

void TQGameFieldView::showBugFly(const GemPtr& bug, std::function<void()> complete) {
    static constexpr double FLY_TIME = 0.75;
    const auto view = pullOutEntity(*bug);
    // With no view there is nothing to fly, but the command that waits must still go on.
    if (!view)
        return complete();
    layerFlight().add(view);
    // The counter belongs to the screen, so its centre is turned into the flight layer's own
    // coordinates first.
    glide(clock(), view, layerFlight().toLocal(_screen.movesCounterCenter()), FLY_TIME)
        .to(ROTATION, -std::numbers::pi_v<float> / 2)
        .onComplete([view, complete = std::move(complete)] {
            view->removeFromParent(true);
            complete();
        });
}

// Cells that go somewhere

void TQGameFieldView::showPlatformHop(const std::vector<CellModel*>& cells, std::function<void()> complete) {
    static constexpr double HOP_TIME = 0.5;
    for (CellModel* cell : cells) {
        const Point place = getCellCenterPoint(cell->position());
        for (const FeaturePtr& feature : cell->getFeatures())
            glide(clock(), addCellFeatureView(feature), place, HOP_TIME);
        if (cell->gem())
            glide(clock(), addEntity(cell->gemPtr()), place, HOP_TIME);
    }
    // Until they have landed, cells that go the same way are a board of their own.
    std::map<std::pair<int, int>, std::vector<BoardGround::Tile>> rafts;
    for (CellModel* cell : cells) {
        const CellPosition start = _ground->placeOf(*cell);
        // A cell drawn at row 2, column 1 that now stands at row 2, column 4 goes to the raft {0,
        // 3}. Its tile keeps the old place, and the raft as a whole moves three cells to the
        // right.
        rafts[{cell->row() - start.row, cell->column() - start.column}].push_back({cell, start});
    }
    // The old places have all been read by now; once the ground is drawn anew they could no longer
    // be asked for.
    drawGround(cells);
    for (auto& [way, tiles] : rafts) {
        const auto raft = std::make_shared<BoardGround>(board(), art(), clock());
        raft->show(std::move(tiles));
        addGround(raft);
        const Point end =
            Point{static_cast<float>(way.second), static_cast<float>(way.first)} * BoardArt::CELL;
        glide(clock(), raft, end, HOP_TIME);
        // The markers are an object apart from the raft, so they need the same glide to stay with
        // it.
        glide(clock(), raft->markers(), end, HOP_TIME);
    }
    clock().call(HOP_TIME, [this, complete = std::move(complete)] {
        drawGround();
        complete();
    });
}

// Lays out the old and the new screen side by side, slides the holder across, and then draws the
// new screen at the origin.
void TQGameFieldView::showWindowMove(std::function<void()> complete) {
    static constexpr double DURATION_PER_CELL = 0.08, DURATION_MIN = 0.5;
    _arrows.pause();
    LongField& field = board().longField();
    const CellPosition from = field.prevPosition(), to = field.currentPosition();
    const int rows = board().rowCount(), columns = board().columnCount();
    const CellPosition way{to.row - from.row, to.column - from.column};

    // Both screens and what lies between them, placed as the old one saw them.
    std::vector<BoardGround::Tile> tiles;
    // With nine rows and a way of three down, the rows run from 0 to 11; with three up, from -3 to
    // 8. Either way both screens are covered.
    for (int row = std::min(way.row, 0); row < rows + std::max(way.row, 0); ++row)
        for (int column = std::min(way.column, 0); column < columns + std::max(way.column, 0); ++column) {
            // The long field counts from its own start, so the old window's position is added; the
            // views are placed by the row and column of the loop instead.
            CellModel& cell = field.getCellAt(from.row + row, from.column + column);
            const CellPosition place{row, column};
            tiles.push_back({&cell, place});
            const auto put = [&](const auto& view) { view->setPosition(getCellCenterPoint(place)); };
            if (cell.gem())
                put(addEntity(cell.gemPtr()));
            for (const FeaturePtr& feature : cell.getFeatures())
                put(addCellFeatureView(feature));
        }
    _ground->show(std::move(tiles));
    const float width = static_cast<float>(columns) * BoardArt::CELL;
    const float height = static_cast<float>(rows) * BoardArt::CELL;
    // Cells beyond the window are laid out as well, and the clip hides them but leaves room for
    // the frame on each side.
    _window->setClip(Rect{-FRAME, -FRAME, width + 2 * FRAME, height + 2 * FRAME});

    const double distance = std::hypot(way.row, way.column);
    // Three cells would take 0.24 seconds and are stretched to 0.5; nine take 0.72.
    const double seconds = std::max(distance * DURATION_PER_CELL, DURATION_MIN);
    Log::log(BaseGameCommand::LOG, "The board slides for", seconds, "seconds, easeOut");
    // The window moves one way over the field, so the picture has to move the other way.
    const Point end = Point{static_cast<float>(way.column), static_cast<float>(way.row)} * -BoardArt::CELL;
    glide(clock(), _holder, end, seconds, Ease::OUT).onComplete([this, complete = std::move(complete)] {
        // The holder's return and the new drawing belong together: the cells now get places
        // counted from the new window, and with the old offset they would stand one slide too far.
        _holder->setPosition({});
        _window->setClip({});
        drawAll();
        // Shows them at once although they are paused. Afterwards they plan another showing only
        // if the board has come to rest in the meantime.
        _arrows.play();
        complete();
    });
}

// The end of a level

void TQGameFieldView::showBombBlast(const GemPtr& bomb, std::function<void()> complete) {
    BoardSound::play(AudioName::BOOM_BOMB);
    shake(4);
    // The command waits for the blow-up, not for the shake, which runs beside it without a
    // callback.
    GameFieldBlowUpAnimator(*this, *bomb).blowByOrderFromTarget(std::move(complete));
}

void TQGameFieldView::showBlastOver(const GemPtr& bomb) {
    GameFieldBlowUpAnimator(*this, *bomb).clear();
}

void TQGameFieldView::showBonusTime(std::function<void()> complete) {
    BoardOverlay::show(BoardOverlay::BONUS_TIME, _screen.heroName(), clock(),
                       [complete = std::move(complete)] {
                           // The music starts when the overlay is done, just before the game goes
                           // on.
                           BoardSound::playMusic(SoundType::MUSIC_BONUS_TIME);
                           complete();
                       });
}

void TQGameFieldView::showVictory(std::function<void()> complete) {
    const Point size{static_cast<float>(board().columnCount()), static_cast<float>(board().rowCount())};
    // Half the board's size is its middle: with eight columns and six rows, four cells to the
    // right and three down.
    art()->burst("AnimPopupWin", layerFlight(), size * (BoardArt::CELL / 2), clock());
    BoardOverlay::show(BoardOverlay::VICTORY, {}, clock(), std::move(complete));
}

// What the player chooses

bool TQGameFieldView::isGemLocked(const BaseGemModel& gem) const {
    const auto view = getEntityViewByModel(gem);
    // A gem without a view counts as free.
    return view && view->disabled;
}

// A kept choice gives only the sound and leaves the frame alone. With no gem the old frame goes
// and nothing new is chosen.
void TQGameFieldView::showSelected(const GemPtr& gem, bool isKept) {
    if (isKept)
        return BoardSound::play(AudioName::CHOOSE);
    const auto view = gem ? getEntityViewByModel(*gem) : nullptr;
    if (_selected)
        _selected->setSelected(false);
    if ((_selected = view))
        view->setSelected(true);
}

void TQGameFieldView::showHint(const std::vector<GemPtr>& gems, std::function<void()> complete) {
    // The last hint is stopped before the new one is gathered, since a gem may be part of both.
    for (const auto& view : std::exchange(_hinted, {}))
        view->stopAnimation();
    for (const GemPtr& gem : gems)
        if (const auto view = getEntityViewByModel(*gem))
            _hinted.push_back(view);
    // The callback goes to the last view alone, so it isn't called once for each gem.
    for (const auto& view : _hinted)
        view->animate(GemRocking{
            .repeatCount = 2, .fps = 15, .onComplete = view == _hinted.back() ? complete : nullptr});
}

// Gets the whole chain each time and compares it with the one before, so that only gems that left
// or joined are touched.
void TQGameFieldView::showChain(const std::vector<GemPtr>& chain) {
    for (const GemPtr& gem : _chain)
        if (const auto view = getEntityViewByModel(*gem); view && std::ranges::count(chain, gem) == 0) {
            view->setSelected(false);
            view->highlight = false;
            // Brings back the gem's real subtype, in case the chain had lent it another.
            view->update();
        }
    // A bomb at the chain's start makes bombs of its kind of all that follow.
    const int subType = chain.size() > 1 ? GemSubType::isSpecial(chain[1]->subType()) : GemSubType::SIMPLE;
    // A gem that already has its frame is passed over: when A, B becomes A, B, C, only C is
    // marked. Interactive gems keep their own look.
    for (const GemPtr& gem : chain)
        if (const auto view = getEntityViewByModel(*gem); view && !view->isSelected()) {
            view->setSelected(true);
            view->highlight = true;
            if (subType != GemSubType::SIMPLE && !gem->interactive())
                view->updateSubType(subType);
        }
    // Sounds from one gem to two, but not for the first gem, nor when the chain gets shorter.
    if (chain.size() > _chain.size() && chain.size() > 1)
        BoardSound::play(SoundType::ACTIVATE_CHAIN_STEP);
    if (chain.empty())
        showPulse(nullptr);
    // Stored last, because the steps above still need the old chain.
    _chain = chain;
}

void TQGameFieldView::showPulse(const GemPtr& gem) {
    static constexpr double PULSE_TIME = 0.7;
    if (_pulsing) {
        clock().removeWithTarget(_pulsing.get());
        // The pulse may have been stopped anywhere between 1 and 1.1, so the size is set back by
        // hand.
        _pulsing->setScale(1);
    }
    // The tween has no end of its own and swings until the next call takes it off the clock.
    if ((_pulsing = gem ? getEntityViewByModel(*gem) : nullptr))
        tween(clock(), _pulsing, PULSE_TIME).to(SCALE, 1.1f).repeat(0, true);
}

void TQGameFieldView::showChainCollect(const std::vector<GemPtr>& chain, std::function<void()> complete) {
    // The gems keep the marks that the chain gave them, and lose only their frames.
    for (const GemPtr& gem : std::exchange(_chain, {}))
        if (const auto view = getEntityViewByModel(*gem)) {
            view->setSelected(false);
            view->highlight = false;
        }
    showPulse(nullptr);
    ChainGemCollectAnimator(*this, chain).play(std::move(complete));
}

// What changes without a combination

void TQGameFieldView::gunShot(BaseGunGemModel& gun) {
    // The gun must stand in a cell, because that cell is where the search ahead begins. A row
    // becomes a distance down and a column a distance to the right.
    const CellPosition step = DirectionType::relativePosition(gun.aimDirection());
    const Point oneCell =
        Point{static_cast<float>(step.column), static_cast<float>(step.row)} * BoardArt::CELL;
    const FieldUtils& cells = board().fieldUtils();
    const auto ahead = cells.getCellsFromStartToDirection(gun.aimDirection(), *cells.getCellByEntity(gun));
    // Targets that are set already stay as they are. Otherwise the list is made even when no cell
    // lies ahead, and then it is empty rather than missing.
    if (!gun.targetPositions) {
        gun.targetPositions.emplace();
        for (const CellModel* cell : ahead)
            gun.targetPositions->push_back(getCellCenterPoint(cell->position()));
    }
    if (gun.type() == GemTypes::WITCH_GUN)
        burstSpark(placeOf(gun), oneCell);
    else
        shootStar(placeOf(gun), oneCell * (static_cast<float>(ahead.size()) + 0.5f));
    if (const auto view = getEntityViewByModel(gun))
        view->unfold(1.3f);
    BoardSound::play(AudioName::CANNON_FIRE);
}

// The farthest gem leaves first, so the star crosses the board in a flash and leaves a streak behind.
void TQGameFieldView::shootStar(Point gun, Point way) {
    static constexpr double FLIGHT_TIME = 0.15;
    // The streak is left out when the effects have none to give; the star flies all the same.
    if (const auto streak = effects().receiveAnimation<LinearExplosionAnimation>()) {
        streak->init(0, way.length());
        streak->setPosition(gun);
        // The angle counts from the right, so a shot to the right needs no turn and one straight
        // down a quarter turn.
        streak->setRotation(std::atan2(way.y, way.x));
        layerFlight().add(streak);
        playEffect(streak);
    }

    const auto star = art()->image("entity_43", gun);
    layerFlight().add(star);
    // The callback holds the star itself, so it lives until it has been removed.
    glide(clock(), star, gun + way, FLIGHT_TIME).onComplete([star] { star->removeFromParent(true); });
}

// A witch's spark only bursts at her hat, because all that it brings is there at once.
void TQGameFieldView::burstSpark(Point gun, Point way) {
    static constexpr double BURST_TIME = 0.3;
    const auto spark = art()->image("entity_44_shot", gun);
    spark->setScale(0.6f);
    layerFlight().add(spark);
    // It drifts one cell ahead while it turns once, grows from 0.6 to 1.6 and fades out.
    glide(clock(), spark, gun + way, BURST_TIME)
        .to(ROTATION, 2 * std::numbers::pi_v<float>)
        .to(SCALE, 1.6f)
        .to(ALPHA, 0)
        .onComplete([spark] { spark->removeFromParent(true); });
}

void TQGameFieldView::gemAdded(const GemPtr& gem) {
    addEntity(gem)->unfold(0.5f);
}

void TQGameFieldView::gemChanged(const GemPtr& gem) {
    if (const auto view = getEntityViewByModel(*gem)) {
        // The new look comes first, so that it is the new gem that unfolds.
        view->update();
        view->unfold(1.4f);
    }
}

void TQGameFieldView::reedGrown(const FeaturePtr& reed, CellModel& from) {
    const CellFeatureModel* parent = from.getFeatureByType(CellFeatureTypes::REED_FEATURE_ELEMENT);
    // The feature found in the old cell may be the new reed itself; then there is no parent to
    // move.
    if (const auto view = parent && parent != reed.get() ? getCellFeatureByModel(*parent) : nullptr)
        view->animate(CellFeatureView::Animation::ACTION);
    // The new reed is told the middle of the cell it came from, which need not be its own.
    addCellFeatureView(reed)->animate(CellFeatureView::Animation::CREATE,
                                      getCellCenterPoint(from.position()));
    if (!from.gem() || from.gem()->type() != GemTypes::REED_GENERATOR)
        return;
    const auto generator = addEntity(from.gemPtr());
    // Brought to the front of its layer, so that its neighbours don't cover its move.
    generator->parent()->add(generator);
    generator->activate();
}

// Any change draws the features and the ground anew; the tumbling tile is for cells that can no
// longer hold a gem.
void TQGameFieldView::cellChanged(CellModel& cell) {
    removeFeaturesThatAreGone();
    drawGround();
    if (cell.ableToContain())
        return;
    // A cell that the board has lost tumbles off, so that the player sees where the hole came from.
    const auto tile = _ground->drawCell(cell);
    // The wood goes in at the bottom, beneath all that the tile already shows.
    tile->insert(art()->image("board_wood"), 0);
    tile->setPosition(getCellCenterPoint(cell.position()));
    layerFlight().add(tile);
    const auto fall = effects().receiveAnimation<DropItemAnimation>();
    fall->init(tile);
    playEffect(fall);
}
