/*
 * Turns a type id and a few values into a model. Each create method fills an input record, and
 * createProduct moves it into the record that belongs to the type, builds the model from that type
 * and empties the record again. Pooled classes hand out their models themselves and are noted in
 * _emptyPools, so that close() can empty just the pools that were used.
 */
#include "attic/entities/FieldModelFactory.h"

namespace entities {

template <class Model, class Type, class Input>
std::shared_ptr<Model> FieldModelFactory::createProduct(int index, int typeId, Input input) {
    const Record<Type> type = Type::getType(typeId);
    // An unknown id is refused before any record is touched.
    if (!type)
        throw std::out_of_range("No entity of this kind has the type " + std::to_string(typeId));
    input.index = index;
    // The record is shared by all models of a type, so it has to be filled anew for each one. The
    // cast requires that the type's record really is an Input.
    static_cast<Input&>(*type->input) = std::move(input);
    // The record is emptied also when the model can't be made.
    const std::shared_ptr<InputIndexableEntity> filled(type->input.get(),
                                                       [](auto* record) { record->empty(); });
    if constexpr (std::is_base_of_v<Pooled<Model>, Model>) {
        // The set holds one function per class, however many models are made.
        _emptyPools.insert(&Model::empty);
        return Model::create(type);
    } else {
        return std::make_shared<Model>(type);
    }
}

std::shared_ptr<CellModel> FieldModelFactory::createCell(int index, int typeId, CellPosition position,
                                                         std::vector<Directions> gravity, bool spawning,
                                                         bool collecting) {
    InputCell input;
    input.position = position;
    input.setGravity(std::move(gravity));
    input.spawning = spawning;
    input.collecting = collecting;
    return createProduct<CellModel, CellType>(index, typeId, std::move(input));
}

std::shared_ptr<PlatformModel>
FieldModelFactory::createPlatform(int index, int typeId, std::vector<std::shared_ptr<CellModel>> cells,
                                  int step) {
    InputPlatform input;
    input.cells = std::move(cells);
    input.step = step;
    return createProduct<PlatformModel, PlatformType>(index, typeId, std::move(input));
}

std::shared_ptr<GemModel> FieldModelFactory::createGem(int index, int typeId) {
    return createProduct<GemModel, GemType>(index, typeId, InputGem());
}

std::shared_ptr<TimeBombModel> FieldModelFactory::createTimeBomb(int index, int typeId, int countdown) {
    InputTimeBomb input;
    input.countdown = countdown;
    return createProduct<TimeBombModel, TimeBombType>(index, typeId, input);
}

std::shared_ptr<ShredModel> FieldModelFactory::createShred(int index, int typeId, int health) {
    InputShred input;
    input.health = health;
    return createProduct<ShredModel, ShredType>(index, typeId, input);
}

std::shared_ptr<IngredientModel> FieldModelFactory::createIngredient(int index, int typeId) {
    return createProduct<IngredientModel, IngredientType>(index, typeId, InputIngredient());
}

// Tells whether the product was of this class, so that the caller can stop at the first match.
template <class Model> static bool removeAs(const std::shared_ptr<EnumerableModel>& product) {
    const auto model = std::dynamic_pointer_cast<Model>(product);
    if (model)
        Model::remove(model);
    return model != nullptr;
}

// Products of the four element classes go back through their own class; others, such as cells and
// platforms, are disposed directly.
void FieldModelFactory::removeProduct(const std::shared_ptr<EnumerableModel>& product) {
    if (!removeAs<GemModel>(product) && !removeAs<TimeBombModel>(product) && !removeAs<ShredModel>(product) &&
        !removeAs<IngredientModel>(product))
        product->dispose();
}

void FieldModelFactory::close() {
    // The set is emptied first, so a second close() does nothing until new pooled models are made.
    for (const auto emptyPool : std::exchange(_emptyPools, {}))
        emptyPool();
}

}
