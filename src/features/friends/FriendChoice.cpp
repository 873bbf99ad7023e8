/*
 * Keeps three lists of social ids: everybody, those whom the search leaves, and those chosen. A
 * refresh fills the first from the queue, find() narrows it to the second, and the choice is then
 * made among those of the second who aren't locked. Locks are asked of the queue each time, not
 * stored here.
 */
#include "features/friends/FriendChoice.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "platform/basics/Utf8.h"
#include "player/PlayerController.h"

// Latin and Cyrillic letters, which names are written with in the game's languages.
static std::u32string lowerCase(std::string_view text) {
    std::u32string letters = fromUtf8(text);
    // Capitals lie a fixed distance before their small letters: 'А' is U+0410 and 'а' U+0430, 32
    // further, while 'Ё' is U+0401 and 'ё' U+0451, 80 further. The sign × stands among the Latin
    // capitals but has no small form.
    for (char32_t& letter : letters)
        if ((letter >= U'A' && letter <= U'Z') || (letter >= U'À' && letter <= U'Þ' && letter != U'×') ||
            (letter >= U'А' && letter <= U'Я'))
            letter += 32;
        else if (letter >= U'Ѐ' && letter <= U'Џ')
            letter += 80;
    return letters;
}

FriendChoice::FriendChoice(SystemManager& systemManager, RequestType type)
    : _players(*systemManager.getController<PlayerController>()),
      _queue(*systemManager.getController<SmartViralQueueController>()),
      _type(type) {}

void FriendChoice::refresh(const std::string& firstFriendID) {
    const bool isInviting = _type == RequestType::INVITE;
    auto friends = isInviting ? _queue.getAllInviteUsers(_type) : _queue.getAllUsers(_type);
    const auto locked = isInviting ? _queue.getLockedInviteUsers(_type) : _queue.getAllLockedUsers(_type);
    friends.insert(friends.end(), locked.begin(), locked.end());
    // Runs after the locked friends were added, so the first friend leads even when locked. Being
    // stable, it leaves the others in their order.
    std::ranges::stable_partition(friends,
                                  [&](const PlayerModel* user) { return user->socialID() == firstFriendID; });
    _all.clear();
    for (const PlayerModel* user : friends)
        _all.push_back(user->socialID());
    find();
    chooseAll(true);
}

void FriendChoice::refreshKeepingChoice(const std::string& firstFriendID) {
    // Must be asked before refresh(), which chooses everybody. If A alone was chosen of A and B,
    // and C appears, refresh() chooses all three and the last step leaves A. If all were chosen, C
    // is chosen too.
    const bool hasChosen = canChoose() && !isAllChosen();
    const Friends before = _chosen;
    refresh(firstFriendID);
    if (hasChosen)
        std::erase_if(_chosen, [&](const std::string& id) { return std::ranges::count(before, id) == 0; });
}

void FriendChoice::search(const std::string& name) {
    // Taken before find(), because it compares the choice with the list that find() replaces.
    const bool wasAllChosen = isAllChosen();
    _name = lowerCase(name);
    std::erase(_name, U' ');
    find();
    chooseAll(wasAllChosen);
}

void FriendChoice::endSearch() {
    _name.clear();
    find();
}

void FriendChoice::find() {
    _found = _all;
    // An empty search is the beginning of every name, so it drops only ids whose friend is no
    // longer known.
    std::erase_if(_found, [this](const std::string& id) {
        const PlayerModel* user = _players.getFriendModelBySocialID(id);
        return !user || !lowerCase(user->firstName()).starts_with(_name);
    });
}

FriendChoice::Friends FriendChoice::available() const {
    Friends friends = _found;
    std::erase_if(friends, [this](const std::string& id) { return isLocked(id); });
    return friends;
}

// Five friends give 5 - 3 + 1 = 3 pages; three or fewer, even none, give one.
int FriendChoice::pagesCount() const {
    return std::max(static_cast<int>(_found.size()) - FRIENDS_ON_PAGE, 0) + 1;
}

FriendChoice::Friends FriendChoice::page(int page) const {
    // Pages count from 1, and one out of range becomes the nearest. Of five friends, page 2 holds
    // indexes 1 to 3.
    const int first = std::clamp(page, 1, pagesCount()) - 1;
    const int end = std::min(first + FRIENDS_ON_PAGE, static_cast<int>(_found.size()));
    return {_found.begin() + first, _found.begin() + end};
}

bool FriendChoice::isChosen(const std::string& id) const {
    return std::ranges::find(_chosen, id) != _chosen.end();
}

void FriendChoice::choose(const std::string& id, bool isChosen) {
    // Removing first keeps an id from standing twice; choosing it again moves it to the end.
    std::erase(_chosen, id);
    if (isChosen && !isLocked(id))
        _chosen.push_back(id);
    Log::info(LOG, this, isChosen ? "added" : "removed", id, "chosen:", _chosen.size());
}

bool FriendChoice::isAllChosen() const {
    // With nobody to choose both counts are 0, and the first test makes that false.
    return !_chosen.empty() && _chosen.size() == available().size();
}

void FriendChoice::chooseAll(bool isChosen) {
    _chosen = isChosen ? available() : Friends();
    Log::info(LOG, this, "all:", isChosen, "found:", _found.size(), "chosen:", _chosen.size());
}
