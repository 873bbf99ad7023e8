// One combination: the gems that go together, what took a hit, and the blasts that it set off.
#pragma once

#include "match3/board/GameFieldModel.h"
#include "match3/board/cells/CellFeatureModel.h"
#include "match3/board/gems/GemCombinationType.h"
#include "match3/match/ExtScoreDataVO.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

class GemCombinationModel {
public:
    // Takes a life from each gem and reserves those that go. A selected gem becomes the initiator, else the
    // given one, else the one in the middle.
    GemCombinationModel(int type, std::vector<GemPtr> gems, bool isConvertion, GemPtr initiator = nullptr,
                        std::optional<ExtScoreDataVO> score = {});
    // It is over, and so are its blasts: gives the gems back and ends the features that it finished.
    void finish();

    int type() const { return _type; }
    const std::vector<GemPtr>& gems() const { return _gems; }
    // The gem that turns into the special one; none where nothing does.
    const GemPtr& initiatorOfCombination() const { return _initiator; }
    bool isConvertionType() const { return _convertion; }
    const std::vector<std::unique_ptr<GemCombinationModel>>& subCombinations() const {
        return _subCombinations;
    }
    const std::optional<ExtScoreDataVO>& externalParameters() const { return _score; }
    bool isEmpty() const { return _gems.empty() && cellFeatures.empty() && _subCombinations.empty(); }

    // Adds a blast that it set off; the gem that becomes the special one survives its own.
    void applySubCombination(std::unique_ptr<GemCombinationModel> blast);
    // Another gem, from the middle outwards; where none can, nothing turns into a special gem.
    void changeInitiator();
    // Turns the initiator into the gem that the shape makes, or a butterfly into its next stage.
    void checkConvertationInitiator(const BoardContext& context);
    // Tells the cells beside each gem.
    void updateMatchNeighborsVH(FieldUtils& fieldUtils);
    void removeGem(const BaseGemModel& gem);
    void addGem(const GemPtr& gem) { _gems.push_back(gem); }

    std::vector<std::shared_ptr<FieldEntity>> survivors; // hit, but in neither of the other lists
    std::vector<FeaturePtr> cellFeatures;                // hit or destroyed
    int cascadeIteration = 1;                            // which find of the cascade it is

    // How far it has been played: scored, and then taken off the board.
    enum class Stage { FOUND, SCORED, PLAYED };
    Stage stage = Stage::FOUND;

    std::string toString(const BoardContext& context) const;

private:
    void applyLives();
    void findCentreInitiator();
    bool passOnFromSuperBomb(int rewardType);
    static void growButterfly(BaseGemModel& butterfly);

    int _type;
    std::vector<GemPtr> _gems;
    GemPtr _initiator;
    bool _convertion;
    std::optional<ExtScoreDataVO> _score;
    std::vector<std::unique_ptr<GemCombinationModel>> _subCombinations;
};
