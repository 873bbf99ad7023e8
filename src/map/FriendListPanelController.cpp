/*
 * Keeps the ordered list of friends in step with the player controller. initialize() builds it at
 * once if the friends are known, or else waits for the event that says so and tries again. A
 * change of player empties the list and goes through the same steps.
 */
#include "map/FriendListPanelController.h"

#include "core/SystemManager.h"
#include "player/PlayerController.h"

FriendListPanelController::FriendListPanelController(SystemManager& systemManager)
    : _players(*systemManager.getController<PlayerController>()),
      _dataListener(_players.on(PlayerController::FRIENDS_DATA_UPDATED_FROM_GAME_SERVER,
                                [this] {
                                    // An empty list has not been built yet, so there is nothing to
                                    // show anew.
                                    if (!_friends.empty())
                                        dispatch(CENTER_DATA_CHANGED);
                                })),
      _playerListener(_players.on(PlayerController::PLAYER_CHANGED, [this] {
          _friends.clear();
          initialize();
      })) {
    initialize();
}

void FriendListPanelController::initialize() {
    // Drops an earlier wait, so that repeated calls never leave an old subscription to build the
    // list again.
    _listListener.stop();
    if (_players.wasCreatedFriendsPlayerModelVec())
        updateFriendsList();
    else
        _listListener = _players.on(PlayerController::CREATE_SHORTED_FRIENDS_LIST, [this] { initialize(); });
}

// Friends who don't play yet only fill a page that others have begun.
void FriendListPanelController::updateFriendsList() {
    std::vector<const PlayerModel*> players;
    Friends others;
    for (const auto& user : _players.friendPlayerModelVec())
        user->isInGame ? players.push_back(user.get()) : others.push_back(user->socialID());
    std::ranges::stable_sort(players, std::greater(), &PlayerModel::level);

    _friends.clear();
    for (const PlayerModel* player : players)
        _friends.push_back(player->socialID());
    // Six players and two others make eight, and the loop below adds two free places to reach ten.
    for (const std::string& id : others)
        if (_friends.size() % ITEMS_COUNT != 0)
            _friends.push_back(id);
    while (_friends.empty() || _friends.size() % ITEMS_COUNT != 0)
        _friends.emplace_back();
    dispatch(CENTER_DATA_CHANGED);
}
