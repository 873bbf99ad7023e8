/*
 * Keeps the server's variables as text under their names. A section that arrives overwrites the
 * names it holds and leaves the others as they were; a change of player empties the whole store,
 * so that nobody reads the values of the player before.
 */
#include "attic/services/VariableModel.h"

#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"

#include <nlohmann/json.hpp>

VariableModel::VariableModel(SystemManager& systemManager) {
    static constexpr Event<Json> VARIABLES{"variables_change"};
    auto& server = *systemManager.getController<ServerConnection>();
    server.registerServiceEvent("variables", VARIABLES);
    _sectionListener = server.on(VARIABLES, [this](const Json& section) {
        for (const auto& [name, value] : section.items())
            _values[name] = ObjectUtil::toText(value);
    });
    _playerListener = systemManager.getController<PlayerController>()->on(PlayerController::PLAYER_CHANGED,
                                                                          [this] { _values.clear(); });
}

// A variable that is stored as empty text cannot be told from one that is missing.
std::string VariableModel::get(const std::string& name) const {
    const auto found = _values.find(name);
    return found == _values.end() ? "" : found->second;
}
