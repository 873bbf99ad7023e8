/*
 * A window onto the friend list, with one suggested friend on either side of it. When the list
 * changes, both sides step to their next friend and the window is shown again at its old index.
 * The senders at the end pass the ids on to the friends controller, with a text for hearts and
 * resources.
 */
#include "attic/map/FriendPages.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/texts/LanguageManager.h"
#include "player/PlayerController.h"

FriendPages::FriendPages(SystemManager& systemManager, FriendListPanelController& list)
    : _systemManager(systemManager),
      _list(list),
      _queue(*systemManager.getController<SmartViralQueueController>()),
      _listListener(list.on(CENTER_DATA_CHANGED, [this] { listChanged(); })) {
    listChanged();
}

void FriendPages::listChanged() {
    // `_known` is replaced while the old list is compared, so the sides step only on a real
    // change, not on every event.
    if (std::exchange(_known, _list.friends()) != _list.friends()) {
        shiftLeftSideData();
        shiftRightSideData();
    }
    showFrom(_index);
}

FriendPages::Friends FriendPages::page() const {
    const Friends& friends = _list.friends();
    return {friends.begin() + _index, friends.begin() + std::min(count(), _index + ITEMS_COUNT)};
}

void FriendPages::showFrom(int index) {
    if (_list.friends().empty())
        return;
    // The last page stays full: were ITEMS_COUNT 4, index 9 of ten friends would become 6.
    _index = std::clamp(index, 0, count() - ITEMS_COUNT);
    dispatch(CENTER_DATA_CHANGED);
}

void FriendPages::refreshDataIfNeeded(const std::string& id) {
    // A side without a suggestion has an empty id too, so an empty one must not match.
    if (!id.empty() && id == _left.id)
        shiftLeftSideData();
    if (!id.empty() && id == _right.id)
        shiftRightSideData();
    showFrom(_index);
}

void FriendPages::shiftLeftSideData() {
    shift(_left, _queue.getAllUsers(RequestType::RESOURCE));
}

void FriendPages::shiftRightSideData() {
    shift(_right, _queue.getAllInviteUsers(RequestType::INVITE));
}

// A side suggests its friends one after the other, and then begins again.
void FriendPages::shift(Side& side, const std::vector<PlayerModel*>& users) {
    // This also catches a list that has become shorter. Of three users, turns 0, 1 and 2 are
    // followed by 0.
    if (side.turn >= users.size())
        side.turn = 0;
    if (users.empty())
        Log::warn(LOG, this, LOG, side.whenEmpty);
    const std::string next = users.empty() ? "" : users[side.turn++]->socialID();
    // A sole user comes up again with the same id, and no event is sent.
    if (std::exchange(side.id, next) != next)
        dispatch(side.changed);
}

FriendsController& FriendPages::sender() const {
    return *_systemManager.getController<FriendsController>();
}

void FriendPages::sendHeart(const Friends& ids, Done done) {
    // The text names the first friend alone, and stays empty if that friend is unknown.
    const PlayerModel* first =
        ids.empty() ? nullptr
                    : _systemManager.getController<PlayerController>()->getFriendModelBySocialID(ids.front());
    sender().sendSaying(first ? _systemManager.languageManager()->get("post_send_life", {first->firstName()})
                              : "",
                        RequestType::LIFE, ids, std::move(done));
}

void FriendPages::sendResource(const Friends& ids, Done done) {
    const char* key = ids.size() > 1 ? "post_send_coin_many" : "post_send_coin";
    sender().sendSaying(_systemManager.languageManager()->get(key), RequestType::RESOURCE, ids,
                        std::move(done));
}

void FriendPages::sendInvite(const Friends& ids, Done done) {
    sender().send(RequestType::INVITE, ids, std::move(done));
}
