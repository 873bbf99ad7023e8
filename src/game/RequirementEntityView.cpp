/*
 * Composes the picture of a goal from up to two layers: the gem or cell feature named by
 * pictureOf, and the mark of a special gem named by markOf. Both functions only choose texture
 * names, and an empty name, or one for which the pack has no textures, leaves its layer out. The
 * constructor fits each layer into the same square, adding the mark after the picture.
 */
#include "game/RequirementEntityView.h"

#include "match3/board/cells/CellTypes.h"
#include "match3/board/gems/GemTypes.h"
#include "platform/display/Image.h"
#include "resource/AssetManagerExt.h"

static std::string pictureOfFeature(int type) {
    return type == CellFeatureTypes::GRID_FEATURE_ELEMENT ? "entity_21"
           : type == CellFeatureTypes::TRACERY            ? "entity_23"
                                                          : "cellFeature_" + std::to_string(type);
}

static std::string pictureOf(const LevelObjectiveVO& goal, bool isEntry) {
    const int type = goal.type();
    if (goal.objectiveType() == LevelObjectiveTypes::CELL_FEATURE_TYPE)
        return pictureOfFeature(type);
    // Must come before the general butterfly case below, which would give them all one picture.
    // BUTTERFLY_1 becomes entity_12_1 and the type after it entity_12_2; those beyond BUTTERFLY_3
    // have none.
    if (GemTypes::isButterflyType(type) && isEntry)
        return type <= GemTypes::BUTTERFLY_3 ? "entity_12_" + std::to_string(type - GemTypes::BUTTERFLY_1 + 1)
                                             : "";
    if (GemTypes::isButterflyType(type))
        return "entity_12_3";
    if (goal.isLabel())
        return "mark";
    switch (goal.subType()) {
    case GemSubType::COLOR_BOMB:
        return "entity_" + std::to_string(GemTypes::HAS_NO_COLOR);
    case GemSubType::CHAIN_AROUND_BOMB:
    case GemSubType::CHAIN_CLONE_BOMB:
    case GemSubType::PAINTER_BOMB:
        // With a true colour these go on to the type switch and get the plain gem as picture, over
        // which markOf lays their mark.
        if (!GemTypes::isTrueColorType(type))
            return ""; // their marks stand alone
        break;
    case GemSubType::BUG:
        return "entity_0_11";
    case GemSubType::TIMER_BOMB:
        return "entity_" + std::to_string(GemTypes::BOMB_TYPE + type);
    }
    switch (type) {
    case GemTypes::PATCH:
        return "entity_11_";
    case GemTypes::STONE:
        return "entity_stone0";
    case GemTypes::GUN_BULLET:
        return "entity_42";
    case GemTypes::COCOON:
        return "entity_22_";
    }
    return "entity_" + std::to_string(type);
}

// The stripes, cross or ring of a special gem; empty for any other.
static std::string markOf(const LevelObjectiveVO& goal, bool isEntry) {
    static constexpr const char* MARKS[] = {"1", "0", "3", "2", "4", "4"}; // by their subtypes, from 1
    const int subType = goal.subType();
    const std::string marksOfType = "entity_" + std::to_string(goal.type()) + "sub";
    // Tested before the colour, because these marks are named by subtype alone and are shown even
    // where pictureOf returns nothing.
    if (subType == GemSubType::CHAIN_AROUND_BOMB || subType == GemSubType::CHAIN_CLONE_BOMB ||
        subType == GemSubType::PAINTER_BOMB)
        return "entity_" + std::to_string(subType) + "sub";
    if (!isEntry && GemTypes::isButterflyType(subType))
        return "entity_12_3";
    // Without a true colour there is one mark per type, whatever the subtype, as long as it isn't
    // 0.
    if (!GemTypes::isTrueColorType(goal.type()))
        return subType != 0 ? marksOfType : "";
    // Keeps the index into MARKS within its six entries; a change to the order or range of these
    // subtypes needs the table changed too.
    if (subType < GemSubType::H_BOMB || subType > GemSubType::BIG_AROUND_BOMB)
        return "";
    // Type 2 with H_BOMB gives entity_2sub_1, and with the subtype after it entity_2sub_0.
    return marksOfType + "_" + MARKS[subType - GemSubType::H_BOMB];
}

RequirementEntityView::RequirementEntityView(const AssetManagerExt& pack, const LevelObjectiveVO& objective,
                                             float side, Place place) {
    const bool isEntry = place == Place::ENTRY;
    setTouchable(false);
    for (const std::string& name : {pictureOf(objective, isEntry), markOf(objective, isEntry)}) {
        // Some have only pictures of their states; the first of them stands for all.
        const auto textures = name.empty() ? std::vector<std::shared_ptr<Texture>>() : pack.getTextures(name);
        if (textures.empty())
            continue;
        auto image = std::make_shared<Image>(textures.front());
        // The longer side decides, so the proportions stay: for a side of 40, a picture of 100 by
        // 50 becomes 40 by 20. The position is set afterwards because it needs the scaled size,
        // here (0, 10), to centre it.
        image->setScale(side / std::max(image->width(), image->height()));
        image->setPosition(Point{side - image->width(), side - image->height()} * 0.5f);
        add(std::move(image));
    }
}
