// A field of entities: it reads a level's cells and keeps every cell, element and platform by its index.
//
//     FieldModel::sizeFactor = {2, 3};
//     field.modify(JsonReader(level, "level")); // throws where the cells don't fill that size
//     field.addFieldElementToCell(4, field.createGem(GemType::ORANGE));
#pragma once

#include "attic/entities/FieldModelFactory.h"
#include "attic/entities/SerializationObject.h"

namespace entities {

class FieldModel : public SerializationObject {
public:
    using Cell = std::shared_ptr<CellModel>;
    using Element = std::shared_ptr<FieldElementModel>;

    static constexpr const char* LOG = "core.games.match3";
    static constexpr int MAX_SHUFFLING = 25;
    // All fields share these. The size is set before a level is read.
    static inline SizeFactor sizeFactor{0, 0};
    static inline CellPosition position;

    FieldModel();
    ~FieldModel() override { destroy(); }
    std::unique_ptr<FieldModel> clone() const; // reads the same level again

    Cell createCell(int typeId, CellPosition place, std::vector<Directions> gravity, bool spawning,
                    bool collecting);
    void assignNeighborsToCells();
    std::shared_ptr<PlatformModel> createPlatform(int typeId, std::vector<Cell> cells, int step);
    // New elements stand on no cell yet.
    std::shared_ptr<GemModel> createGem(int typeId);
    std::shared_ptr<TimeBombModel> createTimeBomb(int typeId, int countdown);
    std::shared_ptr<ShredModel> createShred(int typeId, int health);
    std::shared_ptr<IngredientModel> createIngredient(int typeId);

    void addFieldElementToCell(int cellIndex, const Element& element); // throws where there is no such cell
    void removeFieldElementFromCell(int cellIndex) { addFieldElementToCell(cellIndex, nullptr); }
    void removeFieldElement(const FieldElementModel& element); // only from the list

    // Empty slots count.
    int cellsTotal() const { return static_cast<int>(_cells.size()); }
    int fieldElementsTotal() const { return static_cast<int>(_elements.size()); }
    int platformsTotal() const { return static_cast<int>(_platforms.size()); }

    Cell getCellAt(int index) const;
    Cell getCellByPositionAt(int row, int column) const;
    Element getFieldElementAt(int index) const;
    std::shared_ptr<PlatformModel> getPlatformAt(int index) const;
    // Outside the field these throw when they are strict, and are empty otherwise.
    std::vector<Cell> getCellsByRow(int row, bool isStrict = true) const;
    std::vector<Cell> getCellsByColumn(int column, bool isStrict = true) const;
    // From the highest index down.
    std::vector<Cell> getCellsByType(const Record<CellType>& type) const;
    std::vector<Element> getFieldElementsByType(const Record<FieldElementType>& type) const;
    const std::vector<Cell>& getCellsByFallingOrder(); // each after the cells that it feeds

    FieldModelFactory& factory() { return _factory; }
    Element selectedFieldElement() const { return _selected; }
    void selectFieldElement(Element element) { _selected = std::move(element); }
    void deselectFieldElement() { _selected.reset(); }
    int currentTutorialStep() const { return _tutorialStep; }
    void setCurrentTutorialStep(int step); // one that the tutorial lacks is ignored

    bool shuffling = false;
    // Nothing fills these yet.
    std::vector<int> tutorial;
    std::vector<DropChance> chances;
    std::vector<Element> availableCombination;

private:
    void modifyInternalBefore(const JsonReader& level) override;
    void destroyExt() override;
    void readCells(const Json& rows);
    void disposeEntities();
    template <class Entity, class Make>
    auto add(std::vector<std::shared_ptr<Entity>>& slots, const Make& make);
    template <class Entity>
    void keep(std::vector<std::shared_ptr<Entity>>& slots, const std::shared_ptr<Entity>& entity);

    FieldModelFactory _factory;
    std::vector<Cell> _cells, _fallingOrder, _replacedCells;
    std::vector<Element> _elements;
    std::vector<std::shared_ptr<PlatformModel>> _platforms;
    std::map<const EnumerableModel*, Listener> _watched; // hears the disposal of all that it has made
    Element _selected;
    int _tutorialStep = 0;
};

}
