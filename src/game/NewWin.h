// A win, from the moment in which the goals are reached until the map has celebrated it. It lies in the save
// of whoever has won: the game may be killed while the last gems still fall, or another answer may tell of
// the win first.
#pragma once

#include "platform/basics/Json.h"
#include "player/DialogRequests.h"

#include <optional>

class GameServerManager;

struct NewWin {
    static std::optional<NewWin> of(GameServerManager& server);
    void keep(GameServerManager& server) const;
    static void forget(GameServerManager& server);

    Json progress() const; // as the map hears of it
    Victory victory() const { return {level, points, stars, isBoss}; }

    int level = 0, points = 0, stars = 0;
    bool isBoss = false;
    bool isFirst = false; // of this level
};
