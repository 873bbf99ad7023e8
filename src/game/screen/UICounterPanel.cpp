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
    for (auto& item : _items)
        item->dispose();
    _items.clear();
    for (int place = 1; place <= ITEMS_COUNT; ++place) {
        part(ITEM + std::to_string(place)).setVisible(false);
        part(BOSS_ITEM + std::to_string(place)).setVisible(false);
        part(BACKGROUND + (place < ITEMS_COUNT ? std::to_string(place) : "")).setVisible(false);
    }
    const bool isOfBoss = _board->checkIsBossLevel();
    for (int place = 1; place <= std::min<int>(ITEMS_COUNT, _board->objectives().size()); ++place) {
        const ObjectivePtr& objective = _board->objectives()[place - 1];
        if (isOfBoss && isSpecialOfBoss(objective->type()))
            continue;
        const std::string path = (isOfBoss ? BOSS_ITEM : ITEM) + std::to_string(place);
        part(path).setVisible(true);
        _items.push_back(makeComponent<UIRequirement>(objective, _pictures, isOfBoss));
        _items.back()->setViewObject(getViewChildByPath(path));
        attach(_items.back());
    }
    const int shown = static_cast<int>(_items.size());
    // What hurts a boss stands side by side in portrait, and in pairs otherwise.
    const bool isInPairs = isOfBoss && !resizeManager()->isPortraitOrientation();
    const int sheets = std::max(1, isInPairs ? (shown + 1) / 2 : shown);
    _background = BACKGROUND + (sheets < ITEMS_COUNT ? std::to_string(sheets) : "");
    part(_background).setVisible(true);
    if (!hasPart(PLATE))
        return;
    DisplayObject &sheet = part(_background), &plate = part(PLATE);
    plate.setVisible(isOfBoss);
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
    if (resizeManager()->isPortraitOrientation())
        centerObjectives();
    else if (_board->checkIsBossLevel() && _items.size() == 3) // the odd one below the pair
        _items.back()->viewObject()->setX((_items[0]->viewObject()->x() + _items[1]->viewObject()->x()) / 2);
    for (auto& item : _items)
        item->setFlyPosition();
    if (!_board->checkIsBossLevel())
        return;
    const Point boss = bossPoint();
    for (const ObjectivePtr& objective : _board->objectives()) {
        objective->viewPointX = boss.x;
        objective->viewPointY = boss.y;
    }
}

// Below the moves; those of a boss level side by side over the whole sheet.
void UICounterPanel::centerObjectives() {
    const DisplayObject &moves = panelTimeMoves(), &sheet = part(_background);
    part("Elements.PanelIngrid").setX(moves.x() + (moves.width() - sheet.width()) / 2);
    if (!_board->checkIsBossLevel() || _items.empty())
        return;
    const float width = _items.front()->viewObject()->width();
    const float gap = sheet.width() / static_cast<float>(_items.size()) - width;
    float x = gap / 2;
    for (auto& item : _items) {
        item->viewObject()->setX(x);
        x += width + gap;
    }
}

Point UICounterPanel::bossPoint() {
    const DisplayObject& boss = part("BossPosition.ContainerBoss");
    return boss.toGlobal(boss.ownBounds().center());
}
