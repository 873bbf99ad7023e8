// The wheel of fortune: its prizes, and the one that the game server has drawn for the player.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"

#include <optional>
#include <string>
#include <vector>

class ServerConnection;
struct ServerAnswer;
class SystemManager;

struct PrizeItemVO {
    std::string id, type; // "booster", "coins" or "service"
    int count = 0;

    std::string key() const { return type + "_" + id + "_" + std::to_string(count); }
};

struct WheelItemData {
    const char* imageName;
    const char* itemType; // the key of its prize
};

enum class WheelState {
    READY,          // to be turned, or for its prize to be taken
    BUYING,         // the player is in the store
    EARNING,        // the player asks a friend, and may also leave
    DRAWING,        // the server was asked for the prize
    DRAWING_UNSEEN, // the player has left meanwhile, so the prize is taken for them
    TURNING,        // to the prize that was drawn
};

class WheelModel : public EventDispatcher {
public:
    static constexpr const char* LOG = "WheelModel";
    static constexpr Event<> STATUS_CHANGED{"statusChanged"};
    static constexpr Event<> STATE_CHANGED{"stateChanged"};
    // Whoever shows the wheel turns it to the prize within ROLL_WHEEL_SUCCESS. Else it is taken at once.
    static constexpr Event<> ROLL_WHEEL_SUCCESS{"rollWheelSuccess"}, ROLL_WHEEL_FAILED{"rollWheelFailed"};
    static constexpr Event<> ROLL_END{"rollEnd"}; // the wheel stands still

    // The shop must be registered before.
    explicit WheelModel(SystemManager& systemManager);

    const std::vector<WheelItemData>& wheelItemDataVec() const { return _items; }
    int getItemIndexByType(const std::string& itemType) const; // -1 for a prize that the wheel lacks
    void addItem(WheelItemData item) { _items.push_back(item); }
    void randomizeItems();
    // Those of these prizes that the wheel has come to stand side by side, in this order.
    void makeStrictItemsSequenceByItemTypes(const std::vector<std::string>& itemTypes);
    void makeStrictItemsSequence(const std::vector<WheelItemData>& items); // it adds those that it lacks

    WheelState state() const { return _state; }
    void setState(WheelState state);
    void leave(); // nobody sees the wheel any more
    // From the player's wish until the wheel stands still.
    bool isRolledNow() const { return _state != WheelState::READY && _state != WheelState::DRAWING_UNSEEN; }

    void getWheelStatus(); // the answer comes as STATUS_CHANGED
    void rollWheel();
    void rollWheelForVideoAds(); // once more, for a video
    void takePrize();            // what was won becomes the player's
    // The same for one that the server has refused to hand over, or that was won in an earlier run.
    void takeOwedPrize();
    void playerCame(); // what the last one has won is not theirs

    const std::optional<PrizeItemVO>& prize() const { return _prize; } // won, and not taken yet
    const std::optional<PrizeItemVO>& prizeAtOffline() const { return _prizeAtOffline; } // the latest
    bool prizeIsCached() const { return _cachedStatus != NO; }
    bool prizeIsCachedByFriend() const { return (_cachedStatus & BY_FRIEND) != 0; }
    bool prizeIsCachedByVideoAds() const { return (_cachedStatus & BY_VIDEOADS) != 0; }

    struct Status {
        int coolDown = 0, freeWheelTries = 0, payedRolls = 0, realPackID = 0;
    };
    const Status& status() const { return _status; }

private:
    enum CachedStatus { NO = 0, BY_FRIEND = 1, BY_VIDEOADS = 2, BY_ALL = 3 };

    void roll(int type);
    void draw(int type);
    void rolled(const ServerAnswer& answer);
    void rollFailed();
    void forgetPrize();
    // Whatever the server says, `then` is called.
    void askForPrize(std::function<void()> then = nullptr);
    bool readPrize(const Json& answer);
    void readStatus(const Json& section);
    void prizeTaken(const ServerAnswer& answer);
    void resetWhenOnline();
    bool hasDrawnPrize() const; // which nobody has taken yet

    ServerConnection& _server;
    std::vector<WheelItemData> _items;
    std::optional<PrizeItemVO> _prize, _prizeAtOffline;
    int _cachedStatus = NO; // how the player may turn the wheel once more instead of taking the prize
    WheelState _state = WheelState::READY;
    Status _status;
    bool _isDrawnHere = false;          // the server hasn't told the prize
    bool _isTakingPrize = false;        // nor answered whether it is the player's
    std::function<void()> _afterTaking; // the turn that waits for it
    Listener _statusListener, _internetListener;
    Alive _alive;
};
