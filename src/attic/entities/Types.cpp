/*
 * Builds the rows of each table of types from lists of names. named() numbers the rows, products()
 * adds a category and an input record, and elements() adds behaviour and pooling; the rows()
 * functions then fill in what differs from row to row. Product rows look up their category, and
 * gems and time bombs also their colour, in the other tables by id.
 */
#include "attic/entities/Types.h"

namespace entities {

namespace {

// In the order of the gems' ids, which is not that of the colours' own.
constexpr int GEM_COLORS[] = {ColorType::ORANGE, ColorType::BLUE, ColorType::YELLOW,
                              ColorType::GREEN,  ColorType::RED,  ColorType::VIOLET};

// Shared by gems and time bombs, so a change here affects both. Flags that aren't named keep the
// defaults of Behaviour.
constexpr Behaviour LIKE_A_GEM{.matchable = true,
                               .obstructive = true,
                               .sensitiveToGravity = true,
                               .markable = true,
                               .shuffled = true,
                               .destructible = true};

using Names = std::initializer_list<const char*>;

// Ids follow the order of the names, starting at firstId. Inserting or moving a name shifts the
// ids of those after it, so the list must stay in step with the constants of the type.
template <class Type> std::vector<Type> named(int firstId, Names names) {
    std::vector<Type> rows;
    for (const char* name : names) {
        Type& row = rows.emplace_back();
        row.id = firstId++;
        row.name = name;
    }
    return rows;
}

template <class Type, class Input> std::vector<Type> products(int category, int firstId, Names names) {
    std::vector<Type> rows = named<Type>(firstId, names);
    for (Type& row : rows) {
        row.category = EntityCategory::getCategory(category);
        // Each row gets a record of its own, so filling the input of one type leaves the others
        // alone. Input must be the class that the model of this type casts to when it is made.
        row.input = std::make_shared<Input>();
    }
    return rows;
}

template <class Type, class Input>
std::vector<Type> elements(int category, Behaviour behaviour, int firstId, Names names) {
    std::vector<Type> rows = products<Type, Input>(category, firstId, names);
    for (Type& row : rows) {
        // Assigns just the Behaviour part of the row. The id, name, category and input set before
        // stay as they are.
        static_cast<Behaviour&>(row) = behaviour;
        row.poolable = true;
    }
    return rows;
}

}

std::vector<EntityCategory> EntityCategory::rows() {
    return named<EntityCategory>(CELL, {"cell", "platform", "cell feature", "ground", "gem", "time bomb",
                                        "ingredient", "shred", "casket"});
}

std::vector<GravityType> GravityType::rows() {
    return named<GravityType>(IN, {"in", "out"});
}

std::vector<ColorType> ColorType::rows() {
    auto rows = named<ColorType>(MULTI, {"multi", "yellow", "blue", "orange", "violet", "green", "red"});
    for (ColorType& row : rows)
        row.matchableMask = row.id == MULTI ? 0 : 1u << (row.id - 1);
    return rows;
}

std::vector<ReactionType> ReactionType::rows() {
    return named<ReactionType>(NO, {"no", "horizontal", "vertical", "cross", "around", "super", "splash"});
}

std::vector<CellType> CellType::rows() {
    auto rows = products<CellType, InputCell>(EntityCategory::CELL, CLOSED, {"closed", "normal", "movable"});
    // The comparison is made once and goes to all three flags: false for closed cells, true for
    // normal and movable ones.
    for (CellType& row : rows)
        row.skinnable = row.ableToSpawn = row.ableToCollect = row.id != CLOSED;
    return rows;
}

std::vector<PlatformType> PlatformType::rows() {
    auto rows = products<PlatformType, InputPlatform>(EntityCategory::PLATFORM, SIMPLE, {"simple"});
    // No matrix is given, so all 25 places are covered.
    rows.front().shapeFactor = {5, 5};
    return rows;
}

std::vector<GemType> GemType::rows() {
    // The order is that of the four bomb names within each colour: T-bombs react around, L-bombs
    // in a cross.
    constexpr int BOMBS[] = {ReactionType::HORIZONTAL, ReactionType::VERTICAL, ReactionType::AROUND,
                             ReactionType::CROSS};
    // clang-format off
    auto rows = elements<GemType, InputGem>(EntityCategory::GEM, LIKE_A_GEM, ORANGE, {
        "orange", "blue", "yellow", "green", "red", "violet",
        "orange horizontal bomb", "orange vertical bomb", "orange T-bomb", "orange L-bomb",
        "blue horizontal bomb", "blue vertical bomb", "blue T-bomb", "blue L-bomb",
        "yellow horizontal bomb", "yellow vertical bomb", "yellow T-bomb", "yellow L-bomb",
        "green horizontal bomb", "green vertical bomb", "green T-bomb", "green L-bomb",
        "red horizontal bomb", "red vertical bomb", "red T-bomb", "red L-bomb",
        "violet horizontal bomb", "violet vertical bomb", "violet T-bomb", "violet L-bomb",
        "super bomb", "splash bomb"});
    // clang-format on
    for (GemType& row : rows) {
        // These starting values serve the last two rows, the super bomb and the splash bomb, which
        // have no single colour. Both branches below replace them.
        int color = ColorType::MULTI,
            reaction = row.id == SUPER_BOMB ? ReactionType::SUPER : ReactionType::SPLASH;
        if (row.id <= VIOLET) {
            color = GEM_COLORS[row.id - ORANGE];
            reaction = ReactionType::NO;
        } else if (row.id < SUPER_BOMB) {
            // Bombs come in groups of four per colour, so the quotient picks the colour and the
            // remainder the reaction. The blue T-bomb is number 6 counted from 0: 6 / 4 = 1 gives
            // blue, and 6 % 4 = 2 gives around.
            const int bomb = row.id - ORANGE_HORIZONTAL_BOMB;
            color = GEM_COLORS[bomb / std::size(BOMBS)];
            reaction = BOMBS[bomb % std::size(BOMBS)];
        }
        row.color = ColorType::getType(color);
        row.reaction = ReactionType::getType(reaction);
        // Plain gems are gradable; bombs are not.
        row.gradable = reaction == ReactionType::NO;
    }
    return rows;
}

// Searches by the ids of both parts. Not every pair exists: a multi-coloured gem without a
// reaction gives null, so callers must be ready for that.
Record<GemType> GemType::getTypeBy(const ColorType& color, const ReactionType& reaction) {
    for (const auto& [id, row] : all())
        if (row->color->id == color.id && row->reaction->id == reaction.id)
            return row;
    return nullptr;
}

std::vector<IngredientType> IngredientType::rows() {
    auto rows = elements<IngredientType, InputIngredient>(
        EntityCategory::INGREDIENT, {.obstructive = true, .sensitiveToGravity = true}, CLEW,
        {"clew", "zunt jeans button", "moon jeans button", "sun jeans button", "steel jeans button"});
    // This concerns the clew alone, as the first row. The buttons keep the default path.
    rows.front().pathTypeId = IngredientPathType::ZIGZAG;
    return rows;
}

std::vector<TimeBombType> TimeBombType::rows() {
    auto rows = elements<TimeBombType, InputTimeBomb>(EntityCategory::TIME_BOMB, LIKE_A_GEM, ORANGE,
                                                      {"orange", "blue", "yellow", "green", "red", "violet"});
    for (TimeBombType& row : rows)
        row.color = ColorType::getType(GEM_COLORS[row.id - ORANGE]);
    return rows;
}

std::vector<ShredType> ShredType::rows() {
    // Unlike gems, shreds are given no matching or gravity flags here, and no colour.
    // inspectToMatch() answers false where a colour is missing.
    return elements<ShredType, InputShred>(EntityCategory::SHRED,
                                           {.responsive = true, .fixed = true, .destructible = true}, SINGLE,
                                           {"single", "double", "triple", "complex"});
}

}
