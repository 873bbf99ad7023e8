/*
 * Replaces all that is known of a user with one record of the network, then dispatches CHANGE when
 * every field is set.
 */
#include "player/SocialUserModel.h"

#include "core/Log.h"

void SocialUserModel::updateSocialData(const Json& record) {
    JsonReader user(record, "a user of the social network");
    auto text = [&](const char* key) { return user.text(key, ""); };
    _socialID = text("id");
    _socialTokenOrigin = text("token_origin");
    _firstName = text("first_name");
    _lastName = text("last_name");
    _photoURL = text("photo_square");
    _photoBigURL = text("photo_big");
    _country = text("country");
    _languageCode = text("language");
    _birthday = text("birthday");
    _gender = user.integer("gender", 0);
    _isEligiblePromo = user.flag("is_eligible_promo", false);
    _isOnline = user.flag("online", false);
    // A faulty record is only logged: the fields are already replaced, and CHANGE still follows.
    if (!user.ok())
        Log::warn(LOG, this, user.problem());
    dispatch(CHANGE);
}
