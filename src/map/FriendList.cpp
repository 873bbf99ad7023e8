/*
 * Builds the paged list of friends and picks the two who stand beside it. updateFriendsList()
 * rebuilds everything and announces all three parts; after that the left and right friend move on
 * by themselves when the queue locks the one on show. Both sides share next() but keep their own
 * turn.
 */
#include "map/FriendList.h"

#include "core/SystemManager.h"
#include "player/PlayerController.h"

FriendList::FriendList(SystemManager& systemManager)
    : _players(*systemManager.getController<PlayerController>()),
      _queue(*systemManager.getController<SmartViralQueueController>()) {
    updateFriendsList();
    _lockListener = _queue.on(SmartViralQueueController::USER_LOCK_CHANGED, [this] {
        if (_queue.isLocked(_left, RequestType::RESOURCE))
            shiftLeftSideData();
        if (_queue.isLocked(_right, RequestType::INVITE))
            shiftRightSideData();
    });
}

// Friends who don't play yet only fill a page that others have begun.
void FriendList::updateFriendsList() {
    std::vector<const PlayerModel*> players;
    Friends others;
    for (const auto& user : _players.friendPlayerModelVec())
        user->isInGame ? players.push_back(user.get()) : others.push_back(user->socialID());
    std::ranges::stable_sort(players, std::greater(), &PlayerModel::level);

    _friends.clear();
    for (const PlayerModel* player : players)
        _friends.push_back(player->socialID());
    // Seven players and four others give 7 + 3 = 10 places, and the fourth is left out. With five
    // players, or none, no other friend gets in.
    for (const std::string& id : others)
        if (_friends.size() % ITEMS_COUNT != 0)
            _friends.push_back(id);
    // Even without friends there is one page of free places, which page() and the clamp in
    // showFrom() rely on.
    while (_friends.empty() || _friends.size() % ITEMS_COUNT != 0)
        _friends.emplace_back();
    showFrom(_index);
    shiftLeftSideData();
    shiftRightSideData();
}

FriendList::Friends FriendList::page() const {
    return {_friends.begin() + _index, _friends.begin() + _index + ITEMS_COUNT};
}

void FriendList::showFrom(int index) {
    _index = std::clamp(index, 0, static_cast<int>(_friends.size()) - ITEMS_COUNT);
    dispatch(CENTER_DATA_CHANGED);
}

void FriendList::shiftLeftSideData() {
    _left = next(_queue.getAllUsers(RequestType::RESOURCE), _leftTurn);
    dispatch(LEFT_DATA_CHANGED);
}

void FriendList::shiftRightSideData() {
    _right = next(_queue.getAllInviteUsers(RequestType::INVITE), _rightTurn);
    dispatch(RIGHT_DATA_CHANGED);
}

// One after the other, and then from the beginning.
const std::string& FriendList::next(const std::vector<PlayerModel*>& users, size_t& turn) const {
    static const std::string NOBODY;
    // The queue may have become shorter since the last turn.
    if (turn >= users.size())
        turn = 0;
    return users.empty() ? NOBODY : users[turn++]->socialID();
}
