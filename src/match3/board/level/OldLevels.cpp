/*
 * Rewrites an old level record in place, so that the readers need to know only today's keys.
 * Goals, bomb settings and thorns move to their new keys and shapes. The order matters:
 * requirements become objectives before the thorn goals among them are rewritten, and the list of
 * features must exist before thorns are added to it.
 */
#include "match3/board/level/OldLevels.h"

#include "match3/board/cells/CellTypes.h"
#include "match3/board/level/LevelTypes.h"

#include <nlohmann/json.hpp>

static constexpr int OLD_THORN_OBJECTIVE = 21; // the type of a goal of thorns

// Removes the key and gives its value; a missing key or a null gives otherwise.
static Json takeKey(Json& object, const char* key, Json otherwise = {}) {
    const auto found = object.find(key);
    if (found == object.end())
        return otherwise;
    // Moved out first, as erasing destroys the element.
    Json value = found->is_null() ? std::move(otherwise) : std::move(*found);
    object.erase(found);
    return value;
}

// A thorn on a gem is a grid on its cell today.
static void moveThorns(Json& rows, int screen, Json& features) {
    // Whatever is no list is passed over here.
    for (size_t row = 0; rows.is_array() && row < rows.size(); ++row)
        for (size_t column = 0; rows[row].is_array() && column < rows[row].size(); ++column) {
            Json& gem = rows[row][column];
            const Json thorn = gem.is_object() ? takeKey(gem, "thorn") : Json();
            // A gem at row 2, column 5 with a thorn of count 3 adds a grid with x 5, y 2 and count
            // 3; without a count it is 1.
            if (!thorn.is_null())
                features.push_back({{"type", CellFeatureTypes::GRID_FEATURE_ELEMENT},
                                    {"x", column},
                                    {"y", row},
                                    {"count", thorn.contains("count") ? thorn["count"] : Json(1)},
                                    {"fieldId", screen}});
        }
}

static bool hasScreens(const Json& gems) {
    return gems.is_array() && !gems.empty() && gems[0].is_array() && !gems[0].empty() &&
           gems[0][0].is_array();
}

// Takes a goal, a list of goals, or a list for each screen.
static void rewriteThornGoals(Json& goals) {
    if (goals.is_array()) {
        for (Json& goal : goals)
            rewriteThornGoals(goal);
    } else if (goals.contains("type") && goals["type"] == OLD_THORN_OBJECTIVE) {
        // Both keys change together, since the new number is a feature of a cell and means that
        // only with the matching requirementType.
        goals["type"] = CellFeatureTypes::GRID_FEATURE_ELEMENT;
        goals["requirementType"] = LevelObjectiveTypes::CELL_FEATURE_TYPE;
    }
}

void OldLevels::rewriteKeys(Json& record) {
    if (!record.is_object())
        return;
    if (record.contains("labelsSettings") && !record["labelsSettings"].is_array())
        record["labelsSettings"] = Json::array({record["labelsSettings"]});
    // emplace adds the key only if it is missing, so a value in the record stays.
    record.emplace("fixEntities", true);
    if (Json goals = takeKey(record, "requirements"); !goals.is_null())
        record["objectives"] = std::move(goals);
    // One of the three is enough; the others become an empty list or 0.
    if (record.contains("oilBombChances") || record.contains("oilBombMax") || record.contains("oilBombTimer"))
        record["bombChances"] = {{"chances", takeKey(record, "oilBombChances", Json::array())},
                                 {"maxCount", takeKey(record, "oilBombMax", 0)},
                                 {"timer", takeKey(record, "oilBombTimer", 0)}};

    // Adds a null where the key is missing, which then becomes an empty list.
    Json& features = record["cellFeatures"];
    if (features.is_null())
        features = Json::array();
    // If the features are something other than a list, the thorns stay on their gems.
    if (const auto gems = record.find("entities"); gems != record.end() && features.is_array()) {
        if (!hasScreens(*gems))
            moveThorns(*gems, -1, features);
        else
            for (size_t screen = 0; screen < gems->size(); ++screen)
                moveThorns((*gems)[screen], static_cast<int>(screen), features);
    }
    if (const auto goals = record.find("objectives"); goals != record.end())
        rewriteThornGoals(*goals);
}
