// Finds what matches on a board, lets it go off, and keeps it for whoever shows and scores it.
#pragma once

#include "match3/match/CombinationsInfo.h"
#include "match3/match/GemActivateFabricGenerator.h"
#include "match3/match/GemCombinationModel.h"
#include "match3/match/MatchMasks.h"

#include <memory>
#include <vector>

class CombinationsModel {
public:
    explicit CombinationsModel(GameFieldModel& board);
    ~CombinationsModel() { clearCurrentCombinations(); }

    // Other shapes than the board's rules ask for. With a type, every shape reports that one.
    void registerPatterns(bool useMatch4SCombo, std::optional<int> typeOverride = {}) {
        _useMatch4SCombo = useMatch4SCombo;
        _typeOverride = typeOverride;
    }

    // Searches the whole board and applies every find at once. True when there is anything to play, what
    // was left from before included.
    bool searchCombinations();
    // Whether anything matches; changes nothing. Also after a swap of two neighbours, which it takes back.
    bool hasMatch();
    bool hasMatchAfterSwap(CellModel& a, CellModel& b);
    // The gems of the first match, in the order of its shape; none without one.
    std::vector<GemPtr> firstMatch();

    // Makes a combination of gems that do not form a shape.
    void generateMatchCombination(int type, std::vector<GemPtr> gems, bool isConvertion = false,
                                  std::optional<ExtScoreDataVO> score = {});
    // The next phase of bombs that go off more than once; true when there was one.
    bool checkForPhaseActivated();
    void matchEntitiesBy(const std::vector<GemPtr>& gems, const MatchDataVO& data);

    // Whoever plays one holds it, because what it tells of may clear them all.
    const std::vector<std::shared_ptr<GemCombinationModel>>& currentCombinations() const { return _current; }
    void clearCurrentCombinations(); // and finishes them, the last one first
    // Grows until it is cleared, as each turn does.
    CombinationsInfo& combinationsInfo() { return _info; }

private:
    // The cells of a shape, in its order.
    struct Find {
        std::array<CellModel*, MatchShape::STEPS_MAX + 1> cells;
        int count = 0;
        std::vector<GemPtr> gems() const;
    };

    // False where the last look over the board rules the shape out.
    bool mayFind(const MatchShape& shape) const;
    Find follow(const MatchShape& shape, CellModel* start) const;
    Find findFast();
    bool searchShapes();
    void complete(const MatchShape& shape, const Find& find);
    void searchSingles();
    void record(const GemCombinationModel& combination);

    GameFieldModel& _board;
    GemActivateFabricGenerator _activation;
    bool _useMatch4SCombo;
    std::optional<int> _typeOverride;
    MatchMasks _masks;
    std::vector<std::shared_ptr<GemCombinationModel>> _current;
    CombinationsInfo _info;
    int _cascadeIteration = 1; // goes on through the searches of one cascade
};
