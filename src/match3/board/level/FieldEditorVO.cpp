/*
 * Rebuilds a level's JSON record with its old keys and thorns rewritten in the newer form.
 * parsedObject works on its own parsed copy, first renaming keys, then moving thorns from gems to
 * cell features, and last rewriting the goals that count them.
 */
#include "match3/board/level/FieldEditorVO.h"

#include "match3/board/level/LevelValues.h"

#include <nlohmann/json.hpp>

// The value is moved out before its key is erased, so a caller can store it under another name. A
// missing key gives the fallback.
static Json takeKey(Json& object, const char* key, Json fallback) {
    Json value = object.contains(key) ? std::move(object[key]) : std::move(fallback);
    object.erase(key);
    return value;
}

// Old levels put a thorn on a gem where new ones put a grid on its cell.
static void moveThorns(Json& rows, int fieldId, Json& features) {
    for (size_t row = 0; rows.is_array() && row < rows.size(); ++row)
        for (size_t column = 0; rows[row].is_array() && column < rows[row].size(); ++column) {
            Json& gem = rows[row][column];
            if (!gem.contains("thorn"))
                continue;
            const Json thorn = takeKey(gem, "thorn", {});
            // A thorn in row 2, column 5 becomes a grid with x 5 and y 2. Without a count of its
            // own it has one layer.
            features.push_back({{"type", CellFeatureTypes::GRID_FEATURE_ELEMENT},
                                {"x", column},
                                {"y", row},
                                {"count", thorn.contains("count") ? thorn["count"] : Json(1)},
                                {"fieldId", fieldId}});
        }
}

// Takes a goal, a list of goals, or a list for each screen.
static void rewriteThornGoals(Json& goals) {
    // The call repeats itself for each nested list, so a goal is found at any depth.
    if (goals.is_array()) {
        for (Json& goal : goals)
            rewriteThornGoals(goal);
    } else if (goals.contains("type") && goals["type"] == LevelValues::OLD_THORN_OBJECTIVE) {
        goals["type"] = CellFeatureTypes::GRID_FEATURE_ELEMENT;
        goals["requirementType"] = LevelObjectiveTypes::CELL_FEATURE_TYPE;
    }
}

Json FieldEditorVO::parsedObject() const {
    // With exceptions off, bad text gives a discarded value, which is no object and so ends as an
    // empty one.
    Json record = Json::parse(recordText, nullptr, false);
    if (!record.is_object())
        return Json::object();
    if (record.contains("labelsSettings") && !record["labelsSettings"].is_array())
        record["labelsSettings"] = Json::array({record["labelsSettings"]});
    // emplace leaves a value that the record already has.
    record.emplace("fixEntities", true);
    if (record.contains("requirements"))
        record["objectives"] = takeKey(record, "requirements", {});
    if (record.contains("oilBombChances") || record.contains("oilBombMax") || record.contains("oilBombTimer"))
        record["bombChances"] = {{"chances", takeKey(record, "oilBombChances", Json::array())},
                                 {"maxCount", takeKey(record, "oilBombMax", 0)},
                                 {"timer", takeKey(record, "oilBombTimer", 0)}};

    // A missing key is created as null here, which then becomes an empty list. For "entities" null
    // simply means no rows to go through.
    Json& features = record["cellFeatures"];
    if (!features.is_array())
        features = Json::array();
    Json& gems = record["entities"];
    if (hasLongField() && gems.is_array())
        for (int screen = 0; screen < std::ssize(gems); ++screen)
            moveThorns(gems[screen], screen, features);
    else
        moveThorns(gems, -1, features);
    // Goals that came under "requirements" have their new key by now, so they are rewritten too.
    if (record.contains("objectives"))
        rewriteThornGoals(record["objectives"]);
    return record;
}
