// Who has what, as it lies on the disk: the saves, and the orders of the store.
#pragma once

#include "tools/TestMachine.h"

#include <nlohmann/json.hpp>

// Where a write has changed nothing of it, the next start of the game would show nothing new.
inline std::string accountsIn(const std::filesystem::path& phone) {
    nlohmann::json accounts;
    for (const char* name : {"storage/offline", "storage/store", "backstage/players", "backstage/store"})
        if (std::filesystem::exists(phone / name))
            for (const auto& entry : std::filesystem::directory_iterator(phone / name)) {
                std::filesystem::path file = entry.path();
                const std::string kind = file.extension();
                // The game reads the previous file where a kill came just as it was replaced.
                if (kind != ".json" && (kind != ".previous" || exists(file.replace_extension(".json"))))
                    continue;
                nlohmann::json& account = accounts[name][file.stem()];
                account = nlohmann::json::parse(contentOf(entry.path()));
                for (const char* requests : {"answers", "seen"}) // which the server has had
                    account.erase(requests);
            }
    return accounts.dump();
}
