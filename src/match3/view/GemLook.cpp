/*
 * Turns a gem's type, subtype and count into a list of pictures and numbers, without drawing
 * anything. GemLook::of picks one branch, and the helpers append to the same look. The order of
 * the parts is the order in which they lie over each other, so a mark or a base has to be added
 * after what it covers. Places are seen from the gem's middle.
 */
#include "match3/view/GemLook.h"

#include "match3/board/gems/BasketGemModel.h"
#include "match3/board/gems/DoorButton.h"
#include "match3/board/gems/PizzaGemModel.h"
#include "match3/board/gems/SorvanithGemTypes.h"
#include "match3/board/gems/WitchGunGemModel.h"

#include <numbers>

static constexpr float MIDDLE = 64;

// A place as the drawings give it, from the upper left corner.
static Point at(float x, float y) {
    // The middle of a drawing, (64, 64), becomes (0, 0), and (64, 80) becomes (0, 16).
    return {x - MIDDLE, y - MIDDLE};
}

static std::string entity(int type) {
    return SorvanithGemTypes::ENTITY_PREFIX + std::to_string(type);
}

static std::string entity(int type, const char* what, int number) {
    return entity(type) + what + std::to_string(number);
}

// What something still wants: a small gem with its number below right.
static void addGoal(GemLook& look, int color, int count, Point place, float width) {
    // A goal that is met, or has no colour, leaves its place empty.
    if (count <= 0 || color < 0)
        return;
    // For a width of 72 the gem is scaled by 64.8 / 128, about 0.51, and moved 4.32 up and left,
    // which makes room for a number of size 47.52.
    look.parts.push_back({entity(color), place - Point{width * 0.06f, width * 0.06f}, width * 0.9f / 128});
    look.numbers.push_back({count, place + Point{width * 0.3f, width * 0.26f}, width * 0.66f});
}

static void addColored(GemLook& look, const BaseGemModel& gem, int subType) {
    using namespace GemSubType;
    const int type = gem.type();
    // Which of a colour's marks each kind of bomb bears.
    static constexpr int MARKS[] = {-1, 1, 0, 3, 2, 5, 4};
    switch (subType) {
    case TIMER_BOMB:
        // Each colour has a bomb picture of its own, found by adding the colour to BOMB_TYPE. A
        // timer below zero still shows 0.
        look.parts.push_back({entity(GemTypes::BOMB_TYPE + type)});
        look.numbers.push_back({std::max(gem.timer(), 0), at(64, 80), 52, true});
        break;
    case BUG:
        // This picture is seen only where no pack has the puppet.
        look.parts.push_back({entity(type, "_", BUG)});
        look.puppet = "AnimElementFrog";
        look.skin = std::to_string(type);
        break;
    case CHAIN_AROUND_BOMB:
    case CHAIN_CLONE_BOMB:
        look.parts.push_back({entity(type)});
        look.parts.push_back({entity(subType) + "sub"});
        break;
    default:
        look.parts.push_back({entity(type)});
        // The subtype is the index into MARKS, so this range must stay within its seven entries.
        // Subtype 2, for example, bears the mark "sub_0".
        if (subType >= H_BOMB && subType <= BIG_AROUND_BOMB)
            look.parts.push_back({entity(type, "sub_", MARKS[subType])});
    }
}

static void addGun(GemLook& look, const BaseGemModel& gem) {
    const auto* gun = dynamic_cast<const BaseGunGemModel*>(&gem);
    const float angle = gun ? static_cast<float>(gun->angleDegree()) * std::numbers::pi_v<float> / 180 : 0;
    // The barrel alone turns, and it comes first so that the base covers its end. 90 degrees
    // become about 1.57 radians; a gem that is no BaseGunGemModel keeps 0.
    look.parts.push_back({entity(gem.type()) + "_barrel", {}, 1, angle});
    look.parts.push_back({entity(gem.type()) + "_base"});
    if (gun && gem.type() == GemTypes::GUN)
        addGoal(look, gun->getCurrentMatchColor(), gun->chargeCount(), at(64, 66), 62);
}

// The first quarter shows the whole plate, so that no other quarter can lie over what it wants.
static void addPizza(GemLook& look, const PizzaGemModel& pizza) {
    if (pizza.part() != 0)
        return;
    static constexpr Point QUARTERS[] = {{0, 0}, {128, 0}, {128, 128}, {0, 128}};
    // Part 0 is the upper left quarter and the others follow clockwise, 128 apart.
    for (int part = 0; part < std::ssize(QUARTERS); ++part)
        look.parts.push_back({entity(GemTypes::PIZZA, "_", part), QUARTERS[part]});
    static constexpr Point DISCS[] = {{-40, -94}, {40, -94}, {94, -40}, {94, 40},
                                      {40, 94},   {-40, 94}, {-94, 40}, {-94, -40}};
    // The discs are measured from the middle of the plate, which is (64, 64) from this quarter's
    // own. The first therefore lands at (24, -30). Goals beyond the eighth are not shown.
    for (size_t side = 0; side < std::min(pizza.goals().size(), std::size(DISCS)); ++side)
        addGoal(look, pizza.goals()[side].color, pizza.goals()[side].count,
                DISCS[side] + Point{MIDDLE, MIDDLE}, 40);
}

GemLook GemLook::of(const BaseGemModel& gem, int subType) {
    GemLook look;
    const int type = gem.type();
    const int count = gem.count();
    // The order of the branches matters. These two bombs look the same whatever the gem's type, so
    // they are tested before the colours, and the chain bombs further down are only those without
    // a colour.
    if (subType == GemSubType::PAINTER_BOMB) {
        look.parts.push_back({"entity_20sub"});
    } else if (subType == GemSubType::COLOR_BOMB) {
        look.parts.push_back({entity(GemTypes::HAS_NO_COLOR)});
    } else if (GemTypes::isTrueColorType(type)) {
        addColored(look, gem, subType);
    } else if (subType == GemSubType::CHAIN_AROUND_BOMB || subType == GemSubType::CHAIN_CLONE_BOMB) {
        look.parts.push_back({"entity_pearl"});
        look.parts.push_back({entity(subType) + "sub"});
    } else if (GemTypes::isButterflyType(type)) {
        // The type after BUTTERFLY_1 gives age 2, and later ones stay at 3, the only age that
        // moves.
        const int age = std::min(type - GemTypes::BUTTERFLY_1 + 1, 3);
        look.parts.push_back({entity(12, "_", age)});
        if (age == 3)
            look.puppet = "AnimElementButterfly";
    } else if (type == GemTypes::REED_GENERATOR) {
        look.parts.push_back({entity(type)});
        look.puppet = "AnimElementJug";
    } else if (GemTypes::isLabelType(type)) {
        look.parts.push_back({"mark"});
    } else if (gem.isPatch()) {
        for (int layer = 0; layer < std::clamp(count, 1, 3); ++layer)
            look.parts.push_back({sheetOfPatch(layer)});
    } else if (type == GemTypes::STONE) {
        // Counts start at 1 and pictures at 0: a count of 3 shows "entity_stone2", and one above 4
        // shows "entity_stone3".
        look.parts.push_back({"entity_stone" + std::to_string(std::clamp(count, 1, 4) - 1)});
    } else if (GemTypes::isCocoonType(type)) {
        look.parts.push_back({entity(GemTypes::COCOON, "_", std::clamp(count, 0, 3))});
    } else if (type == GemTypes::GUN || type == GemTypes::WITCH_GUN) {
        addGun(look, gem);
    } else if (const auto* pizza = dynamic_cast<const PizzaGemModel*>(&gem)) {
        addPizza(look, *pizza);
    } else {
        look.parts.push_back({entity(type)});
        if (const auto* basket = dynamic_cast<const BasketGemModel*>(&gem))
            addGoal(look, basket->getColorType(), basket->getColorCount(), at(64, 82), 72);
        else if (const auto* button = dynamic_cast<const DoorButton*>(&gem))
            addGoal(look, button->doorCurColor(), button->counter(), at(64, 60), 78);
    }
    return look;
}
