// Settings of the game server's connection and of the phone's services. Those that are secret lie in
// embedded/settings.json, which comes with the game.
#pragma once

#include <string>

class Folder;

struct MobileConfigVO {
    std::string platform = "android"; // or "ios", "amazon"
    double requestTimeout = 10;       // seconds without a single byte
    bool isGameServerEncodeBase64 = false;
    bool isGameServerSymmetricEncodingEnabled = false; // allows scrambled requests
    std::string requestKey;                            // the game's own part of the key that scrambles them
    std::string saveSalt;                              // goes into the signature of every save

    static MobileConfigVO read(const Folder& install);
};
