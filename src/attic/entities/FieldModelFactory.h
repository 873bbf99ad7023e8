// Makes entities by the ids of their types. An id that no table knows throws std::out_of_range.
#pragma once

#include "attic/entities/Models.h"

#include <set>

namespace entities {

class FieldModelFactory {
public:
    std::shared_ptr<CellModel> createCell(int index, int typeId, CellPosition position,
                                          std::vector<Directions> gravity, bool spawning, bool collecting);
    std::shared_ptr<PlatformModel> createPlatform(int index, int typeId,
                                                  std::vector<std::shared_ptr<CellModel>> cells, int step);
    std::shared_ptr<GemModel> createGem(int index, int typeId);
    std::shared_ptr<TimeBombModel> createTimeBomb(int index, int typeId, int countdown);
    std::shared_ptr<ShredModel> createShred(int index, int typeId, int health);
    std::shared_ptr<IngredientModel> createIngredient(int index, int typeId);

    void removeProduct(const std::shared_ptr<EnumerableModel>& product); // into its pool, where it has one
    void close();                                                        // empties the pools that it drew on

private:
    template <class Model, class Type, class Input>
    std::shared_ptr<Model> createProduct(int index, int typeId, Input input);

    std::set<void (*)()> _emptyPools;
};

}
