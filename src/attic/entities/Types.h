// The tables of types. All entities of a type share its record. The ids of different tables overlap, so
// records are compared by their pointers.
#pragma once

#include "attic/entities/FieldUtil.h"
#include "attic/entities/Inputs.h"
#include "core/types/NamedType.h"

#include <map>
#include <memory>

struct CellSnapshot;

namespace entities {

template <class Type> using Record = std::shared_ptr<const Type>;

// Filled from Type::rows() at the first lookup. Records that were handed out outlive empty().
template <class Type> class Table {
public:
    static Record<Type> getType(int id) {
        const auto found = all().find(id);
        return found == all().end() ? nullptr : found->second;
    }
    static void empty() { _records.clear(); }

protected:
    static const std::map<int, Record<Type>>& all() {
        if (_records.empty())
            for (Type& row : Type::rows()) {
                const int id = row.id;
                _records[id] = std::make_shared<const Type>(std::move(row));
            }
        return _records;
    }

private:
    static inline std::map<int, Record<Type>> _records;
};

// ---- Small tables

struct EntityCategory : NamedType, Table<EntityCategory> {
    enum { CELL, PLATFORM, CELL_FEATURE, GROUND, GEM, TIME_BOMB, INGREDIENT, SHRED, CASKET };
    static std::vector<EntityCategory> rows();
    static Record<EntityCategory> getCategory(int id) { return all().at(id); }
};

struct GravityType : NamedType, Table<GravityType> {
    enum { IN, OUT };
    static std::vector<GravityType> rows();
    static Record<GravityType> getType(int id) { return all().at(id); }
};

struct ColorType : NamedType, Table<ColorType> {
    enum { MULTI, YELLOW, BLUE, ORANGE, VIOLET, GREEN, RED };
    static std::vector<ColorType> rows();

    uint32_t rgb = 0;
    uint32_t matchableMask = 0; // colours match where they share a bit; the multi colour has none
};

struct ReactionType : NamedType, Table<ReactionType> {
    enum { NO, HORIZONTAL, VERTICAL, CROSS, AROUND, SUPER, SPLASH };
    static std::vector<ReactionType> rows();
};

// ---- What a factory makes

// Its category tells the classes of its models and views.
struct ProductType : NamedType {
    Record<EntityCategory> category;
    std::shared_ptr<InputIndexableEntity> input;
    bool poolable = false;
};

struct CellType : ProductType, Table<CellType> {
    enum { CLOSED, NORMAL, MOVABLE };
    static std::vector<CellType> rows();

    bool skinnable = false, ableToSpawn = false, ableToCollect = false;
};

// To this field every cell of the board that is played is a normal one.
inline Record<CellType> typeOf(const ::CellSnapshot&) {
    return CellType::getType(CellType::NORMAL);
}

struct ShapedType : ProductType {
    ShapeFactor shapeFactor{1, 1};
};

struct PlatformType : ShapedType, Table<PlatformType> {
    enum { SIMPLE = 1 };
    static std::vector<PlatformType> rows();
};

struct CollectibleEntity {
    enum { FIELD_ELEMENT, CELL_FEATURE };
};

struct Behaviour {
    bool matchable = false, responsive = false, fixed = false, obstructive = false;
    bool sensitiveToGravity = false, markable = false, shuffled = false, destructible = false;
};

// Gems, ingredients and time bombs take their ids from one range, which ends with the casket.
struct FieldElementType : ShapedType, Behaviour {
    static constexpr int CASKET = 44;

    int collectionId = CollectibleEntity::FIELD_ELEMENT;
    std::string imageAssetKey, iconAssetKey;
    Record<ColorType> color; // only gems and time bombs have one
};

struct GemType : FieldElementType, Table<GemType> {
    // clang-format off
    enum {
        ORANGE = 1, BLUE, YELLOW, GREEN, RED, VIOLET,
        ORANGE_HORIZONTAL_BOMB, ORANGE_VERTICAL_BOMB, ORANGE_T_BOMB, ORANGE_L_BOMB,
        BLUE_HORIZONTAL_BOMB, BLUE_VERTICAL_BOMB, BLUE_T_BOMB, BLUE_L_BOMB,
        YELLOW_HORIZONTAL_BOMB, YELLOW_VERTICAL_BOMB, YELLOW_T_BOMB, YELLOW_L_BOMB,
        GREEN_HORIZONTAL_BOMB, GREEN_VERTICAL_BOMB, GREEN_T_BOMB, GREEN_L_BOMB,
        RED_HORIZONTAL_BOMB, RED_VERTICAL_BOMB, RED_T_BOMB, RED_L_BOMB,
        VIOLET_HORIZONTAL_BOMB, VIOLET_VERTICAL_BOMB, VIOLET_T_BOMB, VIOLET_L_BOMB,
        SUPER_BOMB, SPLASH_BOMB
    };
    // clang-format on
    static std::vector<GemType> rows();
    static Record<GemType> getTypeBy(const ColorType& color, const ReactionType& reaction);

    Record<ReactionType> reaction;
    bool gradable = false;
};

struct IngredientPathType {
    enum { DIRECT = 1, ZIGZAG };
};

struct IngredientType : FieldElementType, Table<IngredientType> {
    enum { CLEW = 33, ZUNT_JEANS_BUTTON, MOON_JEANS_BUTTON, SUN_JEANS_BUTTON, STEEL_JEANS_BUTTON };
    static std::vector<IngredientType> rows();

    int pathTypeId = IngredientPathType::DIRECT;
};

struct TimeBombType : FieldElementType, Table<TimeBombType> {
    enum { ORANGE = 38, BLUE, YELLOW, GREEN, RED, VIOLET };
    static std::vector<TimeBombType> rows();
};

struct ShredType : FieldElementType, Table<ShredType> {
    enum { SINGLE = 1, DOUBLE, TRIPLE, COMPLEX };
    static std::vector<ShredType> rows();
};

struct DropChance {
    void empty() { type.reset(); }

    Record<FieldElementType> type;
    double chance = 0;
};

}
