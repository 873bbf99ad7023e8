// The files of the pack "default_configs", each with one section of what a server may tell as well.
#pragma once

#include <string_view>
#include <utility>

inline constexpr const char* SHOP_ITEMS = "shop_items";

constexpr const char* defaultSectionOf(std::string_view file) {
    constexpr std::pair<std::string_view, const char*> SECTIONS[] = {
        {"hero_config", "heroes"},       {"resources_config", "resources"}, {"chests_config", "chests"},
        {"branches_config", "branches"}, {"mobile_shop", SHOP_ITEMS},
    };
    for (const auto& [name, section] : SECTIONS)
        if (name == file)
            return section;
    return "";
}
