/*
 * Turns a level's scores into rows, cuts them into pages and picks the friend to invite.
 * updateFriends() rebuilds the rows and then chooses an invitation that is not among them;
 * changeInviteData() later goes through all candidates in turn.
 */
#include "game/top/TopFriendsListModel.h"

#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "player/PlayerController.h"
#include "social/SmartViralQueueController.h"

#include <nlohmann/json.hpp>

TopFriendsListModel::TopFriendsListModel(SystemManager& systemManager, int itemsCount)
    : _players(*systemManager.getController<PlayerController>()),
      _queue(*systemManager.getController<SmartViralQueueController>()),
      _itemsCount(itemsCount) {}

void TopFriendsListModel::updateFriends(const Json& levelTop) {
    const PlayerModel* me = &_players.mePlayerModel();
    _rows.clear();
    for (size_t place = 0; place < levelTop.size(); ++place) {
        const Json& entry = levelTop[place];
        const PlayerModel* user = _players.getUserByID(ObjectUtil::text(entry, "user_id"));
        // Unknown users are left out, but place still counts them: if the best is unknown, no row
        // is golden.
        if (user)
            _rows.push_back({user->socialID(), ObjectUtil::integer(entry, "score"), place == 0, user == me});
    }
    // Friends to invite fill up the first page only: with one score and room for two, one is
    // added.
    for (const PlayerModel* user : _queue.getAllInviteUsers(RequestType::INVITE)) {
        if (static_cast<int>(_rows.size()) >= _itemsCount)
            break;
        _rows.push_back({.userID = user->socialID()});
    }
    getNextInviteData();
}

int TopFriendsListModel::pagesCount() const {
    // Pages overlap, each moving on by one row: five rows, two at a time, make four pages, the
    // last with rows 3 and 4. An empty list has one page.
    return std::max(static_cast<int>(_rows.size()) - _itemsCount, 0) + 1;
}

std::vector<TopFriendListItemData> TopFriendsListModel::page(int page) const {
    const int first = std::clamp(page, 1, pagesCount()) - 1;
    const int end = std::min(first + _itemsCount, static_cast<int>(_rows.size()));
    return {_rows.begin() + first, _rows.begin() + end};
}

void TopFriendsListModel::getNextInviteData() {
    SmartViralQueueController::Users shown;
    for (const TopFriendListItemData& row : _rows)
        shown.push_back(_players.getUserByID(row.userID));
    // The former friend is excluded too, so that another one follows; if nobody is left, there is
    // no invitation.
    if (const auto before = std::exchange(_invitable, std::nullopt))
        shown.push_back(_players.getUserByID(before->userID));
    if (const PlayerModel* user = _queue.getNextInviteUserExcept(RequestType::INVITE, shown))
        _invitable = {.userID = user->socialID()};
}

void TopFriendsListModel::changeInviteData() {
    const auto users = _queue.getAllInviteUsers(RequestType::INVITE);
    // The position outlives the call while the list may shrink, so it is checked before use. Three
    // users come as 0, 1, 2 and 0 again.
    if (_shownFriend >= users.size())
        _shownFriend = 0;
    _invitable = {.userID = users.empty() ? "" : users[_shownFriend++]->socialID()};
}
