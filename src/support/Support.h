// What support needs to know when a player asks for help: which game on which device, who plays it, and how
// far they are. It posts that to a support desk as a ticket, with the log and a picture of the screen.
#pragma once

#include "core/net/URLRequester.h"
#include "platform/basics/Json.h"

class SystemManager;

class Support {
public:
    static constexpr const char* LOG = "support";
    using Answer = std::function<void(const std::optional<std::string>& answer)>; // none: it didn't arrive

    // `startHeader`: the build and the device, as the log of this run begins. A web page around the game is
    // offered "createSupportData" and "getScreenshot".
    Support(SystemManager& systemManager, std::string startHeader);

    // What goes with a snapshot.
    bool isAttachScreenShot = true, isAttachLog = true;

    // Stands beneath the log in bug reports and snapshots.
    const std::string& bottomLogData() const { return _bottomLogData; }
    Json userData() const; // "user_id", "name", "lang" and so on; never for the log

    // Calls back with what the desk answers, or with "Error". Nothing uses it yet.
    void sendTicket(const std::string& url, const std::string& message,
                    std::function<void(const std::string& answer)> callback = nullptr);
    // Tells at once who asks and how the files will be called, and sends them a moment later.
    Json createSupportData(const std::string& url, Answer callback = nullptr);
    void uploadSnapshot(const std::string& url, const Json& ticket, Answer callback = nullptr,
                        const std::string& screenShotField = "file0", const std::string& logField = "file1");

private:
    void offerToPage();
    void supportCalled(); // adds how far the player is now to the bottom text

    SystemManager& _systemManager;
    std::string _bottomLogData;
    URLRequesterQueue _requests;
    std::vector<Listener> _pageOffers;
    Listener _playerListener;
    Alive _alive;
};
