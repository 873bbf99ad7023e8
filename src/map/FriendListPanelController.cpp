#include "map/FriendListPanelController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/texts/LanguageManager.h"
#include "player/PlayerController.h"

FriendListPanelController::FriendListPanelController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _players(*systemManager.getController<PlayerController>()),
      _queue(*systemManager.getController<SmartViralQueueController>()),
      _dataListener(_players.on(PlayerController::FRIENDS_DATA_UPDATED_FROM_GAME_SERVER,
                                [this] { refreshDataIfNeeded(); })),
      _playerListener(_players.on(PlayerController::PLAYER_CHANGED, [this] {
          _friends.clear();
          initialize();
      })) {
    initialize();
}

void FriendListPanelController::initialize() {
    _index = 0;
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
    for (const std::string& id : others)
        if (_friends.size() % ITEMS_COUNT != 0)
            _friends.push_back(id);
    while (_friends.empty() || _friends.size() % ITEMS_COUNT != 0)
        _friends.emplace_back();
    showFrom(_index);
    shiftLeftSideData();
    shiftRightSideData();
}

FriendListPanelController::Friends FriendListPanelController::page() const {
    return {_friends.begin() + _index, _friends.begin() + std::min(count(), _index + ITEMS_COUNT)};
}

void FriendListPanelController::showFrom(int index) {
    if (_friends.empty())
        return;
    _index = std::clamp(index, 0, count() - ITEMS_COUNT);
    dispatch(CENTER_DATA_CHANGED);
}

void FriendListPanelController::refreshDataIfNeeded(const std::string& id) {
    if (!id.empty() && id == _left.id)
        shiftLeftSideData();
    if (!id.empty() && id == _right.id)
        shiftRightSideData();
    showFrom(_index);
}

void FriendListPanelController::shiftLeftSideData() {
    shift(_left, _queue.getAllUsers(RequestType::RESOURCE));
}

void FriendListPanelController::shiftRightSideData() {
    shift(_right, _queue.getAllInviteUsers(RequestType::INVITE));
}

// A side suggests its friends one after the other, and then begins again.
void FriendListPanelController::shift(Side& side, const std::vector<PlayerModel*>& users) {
    if (side.turn >= users.size())
        side.turn = 0;
    if (users.empty())
        Log::warn(LOG, this, LOG, side.whenEmpty);
    const std::string next = users.empty() ? "" : users[side.turn++]->socialID();
    if (std::exchange(side.id, next) != next)
        dispatch(side.changed);
}

FriendsController& FriendListPanelController::sender() const {
    return *_systemManager.getController<FriendsController>();
}

void FriendListPanelController::sendHeart(const Friends& ids, Done done) {
    const PlayerModel* first = ids.empty() ? nullptr : _players.getFriendModelBySocialID(ids.front());
    sender().sendSaying(first ? _systemManager.languageManager()->get("post_send_life", {first->firstName()})
                              : "",
                        RequestType::LIFE, ids, std::move(done));
}

void FriendListPanelController::sendResource(const Friends& ids, Done done) {
    const char* key = ids.size() > 1 ? "post_send_coin_many" : "post_send_coin";
    sender().sendSaying(_systemManager.languageManager()->get(key), RequestType::RESOURCE, ids,
                        std::move(done));
}

void FriendListPanelController::sendInvite(const Friends& ids, Done done) {
    sender().send(RequestType::INVITE, ids, std::move(done));
}
