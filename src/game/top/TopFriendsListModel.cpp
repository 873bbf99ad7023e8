#include "game/top/TopFriendsListModel.h"

#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "framework/dialogs/DialogManager.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "social/SmartViralQueueController.h"

#include <nlohmann/json.hpp>

TopFriendsListModel::TopFriendsListModel(SystemManager& systemManager, int itemsCount)
    : _players(*systemManager.getController<PlayerController>()),
      _queue(*systemManager.getController<SmartViralQueueController>()),
      _dialogs(*systemManager.dialogManager()),
      _itemsCount(itemsCount) {}

void TopFriendsListModel::updateFriends(const Json& levelTop) {
    const PlayerModel* me = &_players.mePlayerModel();
    _rows.clear();
    for (size_t place = 0; place < levelTop.size(); ++place) {
        const Json& entry = levelTop[place];
        const PlayerModel* user = _players.getUserByID(ObjectUtil::text(entry, "user_id"));
        if (user)
            _rows.push_back({user->socialID(), ObjectUtil::integer(entry, "score"), place == 0, user == me});
    }
    for (const PlayerModel* user : friendsToInvite()) {
        if (static_cast<int>(_rows.size()) >= _itemsCount)
            break;
        _rows.push_back({.userID = user->socialID()});
    }
    getNextInviteData();
}

int TopFriendsListModel::pagesCount() const {
    return std::max(static_cast<int>(_rows.size()) - _itemsCount, 0) + 1;
}

std::vector<TopFriendListItemData> TopFriendsListModel::page(int page) const {
    const int first = std::clamp(page, 1, pagesCount()) - 1;
    const int end = std::min(first + _itemsCount, static_cast<int>(_rows.size()));
    return {_rows.begin() + first, _rows.begin() + end};
}

void TopFriendsListModel::getNextInviteData() {
    const auto before = std::exchange(_invitable, std::nullopt);
    for (const PlayerModel* user : friendsToInvite())
        if (const std::string& id = user->socialID();
            std::ranges::find(_rows, id, &TopFriendListItemData::userID) == _rows.end() &&
            (!before || before->userID != id)) {
            _invitable = {.userID = id};
            return;
        }
}

void TopFriendsListModel::changeInviteData() {
    if (!_dialogs.isBound<InviteFriends>())
        return;
    const std::vector<PlayerModel*> users = friendsToInvite();
    if (_shownFriend >= users.size())
        _shownFriend = 0;
    _invitable = {.userID = users.empty() ? "" : users[_shownFriend++]->socialID()};
}

// Nobody, as long as there is no dialog that could invite them.
std::vector<PlayerModel*> TopFriendsListModel::friendsToInvite() const {
    return _dialogs.isBound<InviteFriends>() ? _queue.getAllInviteUsers(RequestType::INVITE)
                                             : std::vector<PlayerModel*>();
}
