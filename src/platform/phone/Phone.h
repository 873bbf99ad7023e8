// The phone or tablet the game runs on. On a desktop the window stands for one, an Android tablet.
#pragma once

#include "platform/basics/Event.h"
#include "platform/motion/Clock.h"
#include "platform/phone/Orientation.h"
#include "platform/phone/PhoneServices.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

struct PhoneFacts {
    std::string system = "Android";       // or "iOS"
    std::string systemVersion;            // "6.1"
    std::string systemText;               // as a runtime names it: "Linux 6.1.0"
    std::string manufacturer = "Desktop"; // who made the phone
    std::string model = "Window";         // what the maker calls it
    std::string processor;                // "x86_64", "ARM"
    std::string language = "en";          // two lower-case letters
    std::string carrier;                  // whose mobile network; empty without one
    std::string deviceId;                 // the same for this game on this device at every start
    std::string advertisingId;            // empty where the player allows none
    std::string installReferrer;          // who sent the player to the store
    std::string appId = "paper.theatre";  // the package's name
    std::string appVersion = "1.0.0";
    uint64_t memory = 0;    // bytes
    int screenWidth = 2048; // pixels
    int screenHeight = 1536;
    double screenDpi = 264;
    bool isWindow = true; // on a desktop, which lets the game draw while another window is in front
    bool hasAudio = true;
    bool hasReachability = true;     // the system tells when its network comes and goes
    bool autoOrients = true;         // the picture may follow when the phone is turned
    std::string aspectRatio = "any"; // the shapes that the package allows: or "portrait", "landscape"
};

// A message of the system over the game.
struct Alert {
    std::string title;
    std::string text;
    std::vector<std::string> buttons = {"OK"};
    std::function<void(int button)> done; // exactly once, from a later step of the clock
};

class Phone {
public:
    explicit Phone(Clock& clock); // finds out the facts

    PhoneFacts facts; // start options and tests may change them
    PhoneServices services;
    Orientation orientation = Orientation::DEFAULT; // how it is held; a window has no sensor to change it
    bool executesInBackground = false;              // the system is asked to let the game run on

    bool supportsAlerts() const; // not without a screen
    void alert(Alert alert);     // without support nothing happens and nothing is called
    // Opens a web page, a store page ("market://") or a new mail ("mailto:") outside the game. False for any
    // other address, and where nothing on the device opens it.
    bool openAddress(std::string_view address);

    // What stands in for the system in tests: an alert is answered with the index of a button.
    void setAlerts(std::function<int(const Alert&)> answer) { _answerAlert = std::move(answer); }
    void setBrowser(std::function<bool(const std::string& address)> open) { _openAddress = std::move(open); }

private:
    Clock& _clock;
    std::function<int(const Alert&)> _answerAlert;
    std::function<bool(const std::string&)> _openAddress;
    Alive _alive;
};
