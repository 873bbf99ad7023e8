// The entities: cells, the elements that stand on them, and platforms. Each reads the input record of its
// type when it is made. Cells and elements only point to each other weakly, so either may end first.
#pragma once

#include "attic/entities/Snapshots.h"
#include "platform/basics/Event.h"

namespace entities {

class EnumerableModel : public EventDispatcher, public std::enable_shared_from_this<EnumerableModel> {
public:
    static constexpr Event<> DISPOSED{"disposed"}; // sent while every field still has its value
    static constexpr Event<> TYPE_CHANGED{"typeChanged"};

    int index() const { return _index; }
    const Record<ProductType>& type() const { return _type; } // none once it is disposed
    bool poolable() const { return _type && _type->poolable; }

    virtual std::shared_ptr<IModelSnapshot> makeSnapshot() const { return nullptr; }
    virtual std::string toString() const;
    void dispose(); // a second call does nothing

protected:
    void initialize(Record<ProductType> type);
    void setType(Record<ProductType> type);
    virtual void clear() {} // the fields of the subclass, at its disposal

    template <class Type> Record<Type> typeAs() const { return std::static_pointer_cast<const Type>(_type); }
    template <class Input> const Input& input() const { return static_cast<const Input&>(*_type->input); }

private:
    int _index = 0;
    Record<ProductType> _type;
    bool _isDisposed = false;
};

class FieldElementModel;

class CellModel : public EnumerableModel {
public:
    using Cells = std::vector<std::weak_ptr<CellModel>>; // an entry is empty where the field ends
    static constexpr int DIRECTIONS = DirectionType::NO + 1;

    explicit CellModel(Record<CellType> type);

    CellPosition position() const { return _facts.position; }
    int row() const { return position().row; }
    int column() const { return position().column; }
    bool spawning() const { return _facts.spawning; }
    bool collecting() const { return _facts.collecting; }
    const Directions& gravityIn() const { return _facts.gravityIn; }
    const Directions& gravityOut() const { return _facts.gravityOut; }
    const Cells& prevCellsByGravity() const { return _facts.prevCellsByGravity; }
    const Cells& nextCellsByGravity() const { return _facts.nextCellsByGravity; }
    bool hasPrevCellsByGravity() const { return !prevCellsByGravity().empty(); }
    bool hasNextCellsByGravity() const { return !nextCellsByGravity().empty(); }

    void assignNeighbors(Cells neighbors); // once, with one entry for each direction
    bool hasNeighbors() const { return !_neighbors.empty(); }
    std::shared_ptr<CellModel> getNeighborAt(int direction) const;

    std::shared_ptr<FieldElementModel> owner() const; // the element whose anchor it is
    void designateOwner(const std::shared_ptr<FieldElementModel>& element);

    std::shared_ptr<IModelSnapshot> makeSnapshot() const override { return CellSnapshot::create(_facts); }
    std::string toString() const override;

private:
    void clear() override;

    CellFacts _facts;
    Cells _neighbors;
    std::weak_ptr<FieldElementModel> _owner;
};

class PlatformModel : public EnumerableModel {
public:
    static inline IndexGenerator indexes;

    explicit PlatformModel(Record<PlatformType> type);

private:
    void clear() override { _cells.clear(); }

    std::vector<std::shared_ptr<CellModel>> _cells;
    [[maybe_unused]] int _step = 0;
};

class FieldElementModel : public EnumerableModel {
public:
    static inline IndexGenerator indexes; // for elements of all kinds

    // Its colour, pictures and behaviour are those of its type.
    const FieldElementType& elementType() const { return static_cast<const FieldElementType&>(*type()); }
    virtual bool hasReaction() const { return false; }
    bool inspectToMatch(const FieldElementType* other) const;

    std::shared_ptr<CellModel> cell() const { return _ownCells.empty() ? nullptr : _ownCells.front().lock(); }
    const CellModel::Cells& ownCells() const { return _ownCells; }
    // None takes it off the field. A place where it doesn't fit throws and changes nothing.
    void setCell(const std::shared_ptr<CellModel>& anchor);

    std::string toString() const override;

protected:
    void initialize(Record<FieldElementType> type);
    void clear() override { _ownCells.clear(); }

private:
    CellModel::Cells _ownCells;
};

class GemModel : public FieldElementModel, public Pooled<GemModel> {
public:
    bool hasReaction() const override { return typeAs<GemType>()->reaction->id != ReactionType::NO; }
    std::shared_ptr<IModelSnapshot> makeSnapshot() const override {
        return GemSnapshot::create(GemFacts{typeAs<GemType>()});
    }
    std::string toString() const override { return "{" + FieldElementModel::toString() + "}"; }

private:
    friend Pooled<GemModel>;
    GemModel() = default;
};

class TimeBombModel : public FieldElementModel, public Pooled<TimeBombModel> {
public:
    int countdown() const { return _countdown; }
    std::shared_ptr<IModelSnapshot> makeSnapshot() const override;
    std::string toString() const override;

private:
    friend Pooled<TimeBombModel>;
    TimeBombModel() = default;
    void initialize(Record<FieldElementType> type);
    void clear() override;

    int _countdown = 0;
};

class IngredientModel : public FieldElementModel, public Pooled<IngredientModel> {
    friend Pooled<IngredientModel>;
    IngredientModel() = default;
};

class ShredModel : public FieldElementModel, public Pooled<ShredModel> {
    friend Pooled<ShredModel>;
    ShredModel() = default;
    void initialize(Record<FieldElementType> type);
    void clear() override;

    int _health = 0;
};

}
