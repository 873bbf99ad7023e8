// Somebody as their social network knows them: the player or a friend.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"

#include <string>

class SocialUserModel : public EventDispatcher {
public:
    static constexpr const char* LOG = "SocialUserModel";
    static constexpr Event<> CHANGE{"change"};

    // A network's record of a user; what it lacks becomes empty.
    void updateSocialData(const Json& record);

    const std::string& socialID() const { return _socialID; }
    const std::string& socialTokenOrigin() const { return _socialTokenOrigin; } // the network's own id
    const std::string& firstName() const { return _firstName; }
    const std::string& lastName() const { return _lastName; }
    const std::string& photoURL() const { return _photoURL.empty() ? _photoBigURL : _photoURL; }
    const std::string& photoBigURL() const { return _photoBigURL; }
    const std::string& country() const { return _country; }
    const std::string& languageCode() const { return _languageCode; }
    const std::string& birthday() const { return _birthday; } // "1990-3-25", or empty
    int gender() const { return _gender; }
    bool isEligiblePromo() const { return _isEligiblePromo; }
    bool isOnline() const { return _isOnline; } // in their network, when it was asked

private:
    std::string _socialID, _socialTokenOrigin, _firstName, _lastName, _photoURL, _photoBigURL;
    std::string _country, _languageCode, _birthday;
    int _gender = 0;
    bool _isEligiblePromo = false, _isOnline = false;
};
