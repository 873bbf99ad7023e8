/*
 * Receives levels from the editor over a local connection and puts them into the running game. A
 * message with entities is checked in takeLevel, kept in _nextLevel and handed to approachLevel,
 * which may have to wait for a screen change. SHOW_COMPLETE calls approachLevel again, so a level
 * can pass through it once to leave a running game and once more to start. A newer level replaces
 * one that still waits.
 */
#include "attic/developer/LevelDesignerController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/GameController.h"
#include "game/GameScreen.h"
#include "game/LevelsModel.h"
#include "platform/machine/Machine.h"

static constexpr int EDITED_LEVEL = 1;

LevelDesignerController::LevelDesignerController(SystemManager& systemManager, const std::string& gameCode)
    : _systemManager(systemManager),
      _name("wbrk_" + gameCode),
      _connection(systemManager.clock(), Machine::current().storage.root() / FOLDER) {
    Log::warn(LOG, this, "LevelDesignerController :: LevelDesignerController :: " + gameCode);
    _data = _connection.on(LocalConnection::DATA, [this](const Json& message) { onIncomingData(message); });
    _status = _connection.on(LocalConnection::STATUS, [](const std::string& status) {
        Log::warn(LOG, TypeKey::of<LevelDesignerController>(),
                  "LevelDesignerController :: onStatus :: " + status);
    });
    _screenShown = systemManager.screenManager()->on(DialogConstants::SHOW_COMPLETE, [this] {
        _isScreenChanging = false;
        approachLevel();
    });
}

void LevelDesignerController::start() {
    if (!AppConfig::isDevVersion())
        return;
    // After a successful connect, further calls only repeat the greeting; after a failed one they
    // try again.
    _isListening = _isListening || _connection.connect(_name + "_game");
    if (_isListening)
        send("hello");
}

void LevelDesignerController::send(const Json& message) {
    _connection.send(_name + "_editor", message);
}

void LevelDesignerController::onIncomingData(const Json& message) {
    Log::warn(LOG, this, "LevelDesignerController :: onIncomingData :: " + toText(message));
    if (message == "roger")
        send("hello");
    else if (message.contains("entities") && takeLevel(message))
        send("ok");
}

// True means that the level was accepted and kept, not that it has started. A refused one leaves
// an earlier waiting level in place.
bool LevelDesignerController::takeLevel(Json record) {
    record["id"] = EDITED_LEVEL;
    if (std::string problem; !FieldEditorVO::parse(record, &problem)) {
        Log::error(LOG, this, "(takeLevel) the level is refused:", problem);
        return false;
    }
    _nextLevel = std::move(record);
    approachLevel();
    return true;
}

// A level that is being played is left first, while the catalogue that it came from is still there.
void LevelDesignerController::approachLevel() {
    if (!_nextLevel || _isScreenChanging)
        return;
    _isScreenChanging = true;
    GameController& game = *_systemManager.getController<GameController>();
    LevelsModel& levels = *_systemManager.getModel<LevelsModel>();
    if (_systemManager.screenManager()->shows<PlayLevel>() && levels.gameSessionFieldModel())
        return game.exitGame(false);
    // The exchange empties _nextLevel, so the next SHOW_COMPLETE finds nothing to load and doesn't
    // restart the level.
    levels.completeLoadLevelsModel({{"levels", Json::array({*std::exchange(_nextLevel, std::nullopt)})},
                                    {"additionalLevels", Json::array()}});
    _isScreenChanging = game.startGame(EDITED_LEVEL);
}
