// Runs the timed event: counts its time down, fetches its levels, and knows in which phase of five levels the
// player is.
#pragma once

#include "core/net/Attempts.h"
#include "features/event/EventLocationModel.h"
#include "platform/machine/Http.h"
#include "server/SaveBook.h"

class LevelsModel;
class SystemManager;

class EventLocationController : public EventDispatcher {
public:
    static constexpr const char* LOG = "EventLocationController";
    static constexpr Event<> TIME_CHANGE{"timeChange"};                        // every second
    static constexpr Event<> AVAILABLE_STATUS_CHANGE{"availableStatusChange"}; // it is over
    static constexpr Event<> PHASE_CHANGED{"phaseChanged"};

    // The levels and the event's model must be registered before.
    explicit EventLocationController(SystemManager& systemManager);

    // It goes on, its levels are there, and the last reward is not yet taken.
    bool canShowEventDialog() const;
    std::string getTimeLeft() const; // "1d 02h 03m "

    int getCurrentPhase() const; // from 1; 0 for an event of a single phase
    // "12", or "12_2" in its second phase: its map, texts and pictures have this in their names.
    std::string getLocationUniqueKeyId() const;
    std::string getLocationAssetName() const { return "LocationEvent" + getLocationUniqueKeyId(); }
    std::string getLocationDescriptionKey() const { return "challenge_descr" + getLocationUniqueKeyId(); }
    int getEventLastCompletedLevel() const; // of those won one after the other
    int finalLevel() const { return levelCount() > 0 ? _model.getEventLevelId(levelCount()) : 0; }
    bool isNextPhaseAvailable(int level) const;
    void goToNextPhase(); // lets screen and map follow, once the invitation has closed

    int levelWithReward() const; // the first one that was won and whose reward was not taken, or 0
    // Asks for the reward of a level that was won. False where there is none.
    bool showAwardDialog(int level);

private:
    void playerChanged();
    void tick();
    void loadLevels();
    void levelsLoaded(const HttpAnswer& answer, int eventId);
    int levelCount() const; // of the event that goes on
    void addLevels(const Json& file, int eventId);
    void checkIsInEventLocation();
    LevelsModel& levels() const;

    SystemManager& _systemManager;
    EventLocationModel& _model;
    HttpTransfer _transfer;
    std::pair<int, std::string> _asked; // the event whose levels were asked for last, and their address
    std::map<int, int> _levelCounts;    // of the events whose levels are there
    Attempts _attempts{30};
    bool _wasAvailable = false;
    PlayerID _player; // whose event it is
    std::vector<Listener> _listeners;
    Alive _alive;
};
