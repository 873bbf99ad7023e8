// What belongs to one build of the game and not to the program: its keys, and the ids that stores and
// networks know it by. They lie in embedded/settings.json, which docs/server.md describes.
#pragma once

#include <map>
#include <string>
#include <vector>

class Folder;

struct MobileConfigVO {
    bool isDamaged = false;           // there is no such file, or it lacks what signs the saves
    std::string platform = "android"; // or "ios", "amazon"
    int buildNumber = 1;
    bool isInternational = true; // notifications speak the device's language, and not Russian

    // The configuration's server, and the game server
    std::vector<std::string> configEnterPoints;
    std::string configScheme = "https";
    std::string liveLogURL;
    std::string consoleKeys;    // typed on a keyboard, they show the log over the game
    double requestTimeout = 10; // seconds without a single byte
    bool isGameServerEncodeBase64 = false;
    bool isGameServerSymmetricEncodingEnabled = false; // allows scrambled requests
    std::string requestKey;                            // the game's own part of the key that scrambles them
    std::string saveSalt;                              // goes into the signature of every save

    // The store
    bool billingDoServerVerify = false; // on in the game: nothing is given before the server agrees
    std::string billingStorePrefix;     // in front of every product's id
    std::string billingAndroidPublicKey;
    std::string purchaseSalt; // goes into the digest with which the server confirms a purchase
    std::string appleAppID;
    int rateboxActionsCountRequired = 10, rateboxConditionValueRequired = 10;

    // Networks and the phone's services
    std::string socialOKSecretKey, socialMailruSecretKey;
    std::vector<std::string> placeholderAvatars;
    std::string pushGCMProjectID;
    // Seconds for the sign-in. With 0 the start screen ends the wait.
    double gameServiceInitializingTimeout = 0;
    std::string achievementsDefaultLeaderboardName;
    std::map<std::string, std::string> achievements; // the games service's ids, by keys such as "BOSS_1_15"

    static const MobileConfigVO& installed(); // those of this game, read once in a run
};
