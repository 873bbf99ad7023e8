/*
 * Stores a win in the offline save under one key and reads it back from there; keep overwrites the
 * entry, so at most one win waits at a time.
 */
#include "game/NewWin.h"

#include "core/utils/ObjectUtil.h"
#include "server/GameServerManager.h"

#include <nlohmann/json.hpp>

static constexpr const char* NEW_WIN = "new_win";

std::optional<NewWin> NewWin::of(GameServerManager& server) {
    const Json& win = ObjectUtil::valueOf(server.getOfflineSave(), NEW_WIN);
    // The null that forget writes is not an object, so a forgotten win reads as none.
    if (!win.is_object())
        return std::nullopt;
    // Only a JSON true counts; a number or text in its place reads as false.
    const auto is = [&win](const char* key) { return ObjectUtil::valueOf(win, key) == Json(true); };
    return NewWin{ObjectUtil::integer(win, "level"), ObjectUtil::integer(win, "score"),
                  ObjectUtil::integer(win, "stars"), is("is_boss"), is("is_first")};
}

Json NewWin::progress() const {
    return {{"level", level}, {"score", points}, {"stars", stars}};
}

void NewWin::keep(GameServerManager& server) const {
    Json win = progress();
    win.update({{"is_boss", isBoss}, {"is_first", isFirst}});
    server.saveOfflineSave({{NEW_WIN, win}}, false, false);
}

void NewWin::forget(GameServerManager& server) {
    server.saveOfflineSave({{NEW_WIN, nullptr}}, false, false);
}
