// Whom the player can choose in a dialog about friends, and whom they have chosen. Whoever was asked lately
// is there, too, after all others, and can't be chosen.
#pragma once

#include "social/SmartViralQueueController.h"

class FriendChoice {
public:
    static constexpr const char* LOG = "framework.friend.dialogs.controller";
    static constexpr int FRIENDS_ON_PAGE = 3;

    using Friends = std::vector<std::string>; // their social ids

    // For an invitation only those who don't play yet.
    FriendChoice(SystemManager& systemManager, RequestType type);

    // Looks who is there now, and chooses everybody who can be seen. This friend stands first.
    void refresh(const std::string& firstFriendID = {});
    // The same, but whoever is still there stays chosen or not.
    void refreshKeepingChoice(const std::string& firstFriendID);
    // Only those whose first name begins with this; "" for all. All are chosen, if all were before.
    void search(const std::string& name);
    void endSearch(); // all can be seen again, and the choice stays

    // Each page begins one friend after the one before it.
    int pagesCount() const;
    Friends page(int page) const;

    bool isLocked(const std::string& id) const { return _queue.isLocked(id, _type); }
    bool isChosen(const std::string& id) const;
    void choose(const std::string& id, bool isChosen);
    bool canChoose() const { return !available().empty(); }
    bool isAllChosen() const;
    void chooseAll(bool isChosen);
    const Friends& chosen() const { return _chosen; } // in the order they were chosen

private:
    void find();
    Friends available() const; // among those who can be seen

    PlayerController& _players;
    SmartViralQueueController& _queue;
    RequestType _type;
    std::u32string _name; // that was looked for
    Friends _all, _found, _chosen;
};
