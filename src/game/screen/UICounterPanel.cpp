/*
 * Shows the moves or the time left and up to four goals, and gives the objectives the global
 * points to which collected things fly. Events of the board refresh the count and, when the goals
 * change, the items. `showObjectives` picks the places and the background sheet, and `arrange`
 * relies on both, so it has to follow each change of them. On an ordinary level each item reports
 * its own centre; on a boss level every objective points at the boss instead.
 */
#include "game/screen/UICounterPanel.h"

#include "core/utils/DateUtil.h"
#include "framework/dialogs/DialogConstants.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/layouts/Placement.h"
#include "framework/layouts/ResizeManager.h"
#include "match3/board/level/BossLevelModel.h"
#include "platform/text/Text.h"

#include <algorithm>

static constexpr const char *ITEM = "Elements.PanelIngrid.PanelIngridItem",
                            *BOSS_ITEM = "Elements.PanelIngrid.PanelIngridBoss",
                            *BACKGROUND = "Elements.PanelIngrid.IngridBg",
                            *PLATE = "Elements.PanelIngrid.PanelPoints",
                            *STOPWATCH = "Elements.PanelTimeMoves.Stopwatch";

UICounterPanel::UICounterPanel(std::shared_ptr<GameFieldModel> board, Pack pictures)
    : _board(std::move(board)),
      _pictures(std::move(pictures)) {}

void UICounterPanel::assignView() {
    showObjectives();
    showCount();
    if (hasPart(STOPWATCH)) // it covers the sign of the moves
        part(STOPWATCH).setVisible(_board->levelType() == LevelType::TIME);
    keep(_board->on(BaseGameFieldEvent::GAME_COUNT_UI_UPDATE, [this] { showCount(); }));
    // The next part of a long level has goals of its own.
    keep(_board->on(BaseGameFieldEvent::GAME_ALL_OBJECTIVES_CHANGE_BY_LONG_FIELD, [this] {
        showObjectives();
        arrange();
    }));
    keep(screenManager()->on(DialogConstants::SHOW_COMPLETE, [this] { arrange(); }));
}

static bool isSpecialOfBoss(int type) {
    return std::ranges::count(BossLevelModel::SPECIALS, type) > 0;
}

void UICounterPanel::showObjectives() {
    // The old items are disposed of first, since the new ones may take the same places in the
    // view.
    for (auto& item : _items)
        item->dispose();
    _items.clear();
    for (int place = 1; place <= ITEMS_COUNT; ++place) {
        part(ITEM + std::to_string(place)).setVisible(false);
        part(BOSS_ITEM + std::to_string(place)).setVisible(false);
        // The sheets are named by the number of goals, but the one for four has no number, so
        // place 4 gives the bare name.
        part(BACKGROUND + (place < ITEMS_COUNT ? std::to_string(place) : "")).setVisible(false);
    }
    const bool isOfBoss = _board->checkIsBossLevel();
    for (int place = 1; place <= std::min<int>(ITEMS_COUNT, _board->objectives().size()); ++place) {
        const ObjectivePtr& objective = _board->objectives()[place - 1];
        // A skipped special still uses up its number, so the places after it keep theirs and a gap
        // may stay until `arrange` spreads the items.
        if (isOfBoss && isSpecialOfBoss(objective->type()))
            continue;
        const std::string path = (isOfBoss ? BOSS_ITEM : ITEM) + std::to_string(place);
        part(path).setVisible(true);
        _items.push_back(makeComponent<UIRequirement>(objective, _pictures, isOfBoss));
        _items.back()->setViewObject(getViewChildByPath(path));
        attach(_items.back());
    }
    const int shown = static_cast<int>(_items.size());
    // An ordinary level takes the sheet for as many goals as are shown, at least 1. A boss level
    // has two choices: sheet 1 for one or two items, sheet 3 for any other number. So 4 items take
    // the bare name on an ordinary level and sheet 3 against a boss.
    const int sheets = !isOfBoss ? std::max(1, shown) : shown == 1 || shown == 2 ? 1 : 3;
    _background = BACKGROUND + (sheets < ITEMS_COUNT ? std::to_string(sheets) : "");
    part(_background).setVisible(true);
    if (!hasPart(PLATE))
        return;
    DisplayObject &sheet = part(_background), &plate = part(PLATE);
    plate.setVisible(isOfBoss);
    // The plate hangs centred below the sheet and overlaps its lower edge by 8, so its place
    // depends on the sheet chosen above.
    plate.setPosition({Placement::middleX(plate, sheet), sheet.y() + sheet.height() - 8});
}

void UICounterPanel::updateTexts() {
    if (hasPart(PLATE))
        translate(std::string(PLATE) + ".txt", "boss_weakness");
}

void UICounterPanel::showCount() {
    text("Elements.PanelTimeMoves.tfMovesCount")
        .setText(_board->freezeStepOrTimeCounter
                     ? DateUtil::convertSecondsToTimeString(_board->shownCount(),
                                                            {.minutes = true, .seconds = true})
                     : std::to_string(_board->shownCount()));
}

void UICounterPanel::arrange() {
    // The order matters: the panel is moved first, then the items within it, and only then are the
    // global fly points read. Points read earlier would be those of the old places.
    if (resizeManager()->isPortraitOrientation())
        centerObjectives();
    if (_board->checkIsBossLevel())
        spreadOverSheet();
    for (auto& item : _items)
        item->setFlyPosition();
    if (!_board->checkIsBossLevel())
        return;
    const Point boss = bossPoint();
    // `setFlyPosition` does nothing for a boss's items, so the points are set here, also for the
    // specials that have no item.
    for (const ObjectivePtr& objective : _board->objectives()) {
        objective->viewPointX = boss.x;
        objective->viewPointY = boss.y;
    }
}

// In portrait the goals hang in the middle below the moves.
void UICounterPanel::centerObjectives() {
    const DisplayObject &moves = panelTimeMoves(), &sheet = part(_background);
    part("Elements.PanelIngrid").setX(moves.x() + (moves.width() - sheet.width()) / 2);
}

// What hurts a boss stands in a row, but on a tall sheet in a column, or in pairs where there are four.
void UICounterPanel::spreadOverSheet() {
    constexpr float RIM = 0.05f; // of the sheet's width
    const DisplayObject& sheet = part(_background);
    const int count = static_cast<int>(_items.size());
    const bool isTall = count > 2 && sheet.height() > sheet.width();
    // Three items on a tall sheet give 1 column and 3 rows, four give 2 and 2, and on a wide sheet
    // all stand in 1 row. With no items `columns` is still 1, which keeps the division valid, and
    // the loop doesn't run.
    const int columns = std::max(1, !isTall ? count : count == ITEMS_COUNT ? 2 : 1), rows = count / columns;
    const float rim = RIM * sheet.width();
    for (int i = 0; i < count; ++i) {
        const Point room{(sheet.width() - 2 * rim) / float(columns),
                         (sheet.height() - 2 * rim) / float(rows)};
        DisplayObject& slot = *_items[i]->viewObject();
        // Items are only ever made smaller. On a sheet 400 wide the rim is 20, so three columns
        // have 120 each, and an item 160 wide is scaled to 0.75. The scale is set before the
        // position, which uses the resulting width and height.
        slot.setScale(std::min(1.0f, room.x / slot.ownBounds().width));
        slot.setPosition(sheet.position() +
                         Point{rim + room.x * (float(i % columns) + 0.5f) - slot.width() / 2,
                               rim + room.y * (float(i / columns) + 0.5f) - slot.height() / 2});
    }
}

Point UICounterPanel::bossPoint() {
    const DisplayObject& boss = part("BossPosition.ContainerBoss");
    return boss.toGlobal(boss.ownBounds().center());
}
