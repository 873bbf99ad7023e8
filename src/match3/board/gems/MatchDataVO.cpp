/*
 * Picks the gem behind a hit, null without cell or entity.
 */
#include "match3/board/gems/MatchDataVO.h"

#include "match3/board/cells/CellModel.h"

BaseGemModel* MatchDataVO::gem() const {
    return cell ? cell->gem() : entity;
}
