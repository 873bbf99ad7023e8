/*
 * Two dialogs about passing a friend, one on the map and one in a level's ranking. Each has a
 * function that fills in the faces; it runs once at opening and again after a login or when the
 * friends have first been loaded, so faces unknown at first can follow. Both can post the event,
 * with an empty name if the friend isn't known.
 */
#include "features/results/FriendDialogs.h"

#include "core/utils/ObjectUtil.h"
#include "framework/widgets/ZButton.h"
#include "game/LevelTitle.h"
#include "game/top/TopFriendsList.h"
#include "hud/friends/FriendFace.h"
#include "hud/friends/Sharing.h"
#include "platform/text/Text.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"

#include <nlohmann/json.hpp>

// Overtaken on the map

void OvertakeFriendDialog::assignView() {
    PlayerController& players = *getController<PlayerController>();
    // Looked up anew at each use and never stored, because the friend may become known, or change,
    // while the dialog is open. The result can be null.
    const auto overtaken = [this, &players] {
        return players.getFriendModelBySocialID(arguments().friendID);
    };
    attach<ZButton>("BtnNextStep").click([this] { hide(); });
    attach<ZButton>("ButtonTellSocial").click([this, overtaken] {
        const PlayerModel* user = overtaken();
        Sharing::post("overtake_friend",
                      {{"recipient", ""},
                       {"friend", user ? user->firstName() : ""},
                       {"id", std::to_string(arguments().level)}},
                      "OvertakeFriend.onPostingDone");
        hide();
    });

    // Somebody may log in or out behind the dialog.
    MobileController& phone = *getController<MobileController>();
    // The faces are attached once, in the captures, and reused at each run. The lookup above is
    // captured by value, since the listeners outlast this method, where it is a local.
    const auto showPlayers = [=, this, &players, &phone, &ahead = attach<FriendFace>("AvatarAhead"),
                              &behind = attach<FriendFace>("Avatars")] {
        ahead.show(&players.mePlayerModel());
        behind.show(overtaken());
        const bool isConnected = phone.mobile().isInSocialNetwork();
        // Only one of the two buttons is visible: sharing needs a social login, and without it
        // there is just the way on.
        part("ButtonTellSocial").setVisible(isConnected);
        part("BtnNextStep").setVisible(!isConnected);
    };
    keep(phone.on(Mobile::MOBILE_AUTHORIZED, showPlayers));
    keep(players.on(PlayerController::ALL_FRIENDS_FIRST_LOAD_COMPLETE, showPlayers));
    // The listeners report only later changes, so the first state has to be shown by hand.
    showPlayers();
}

void OvertakeFriendDialog::updateTexts() {
    translate("tfTitle", "overtake_friend_text");
    translate("tfLevel", "level_text", {arguments().level});
    translate("ButtonTellSocial.txt", "share_btn");
    translate("BtnNextStep.txt", "next_btn");
}

// Beaten in a level

std::string BeatFriendRecordDialog::userID(size_t place) const {
    const auto& top = arguments().levelTop;
    // Places count from 0. Without a ranking, or with a place beyond its end, the result is "": a
    // ranking of two has no ID for place 2.
    return top && place < top->size() ? ObjectUtil::text((*top)[place], "user_id") : "";
}

void BeatFriendRecordDialog::assignView() {
    PlayerController& players = *getController<PlayerController>();
    // Pointers to the attached faces; the list is copied into the callback, so it may outlive this
    // method.
    std::vector<FriendFace*> faces;
    for (const char* place : {"AvatarFirst", "AvatarSecond", "AvatarThird"})
        faces.push_back(&attach<FriendFace>(place));
    const auto showPlayers = [this, &players, faces] {
        for (size_t place = 0; place < faces.size(); ++place) {
            const std::string id = userID(place);
            // An empty place is set too, with null, so each run updates all three faces.
            faces[place]->show(id.empty() ? nullptr : players.getUserByID(id));
        }
    };
    keep(getController<MobileController>()->on(Mobile::MOBILE_AUTHORIZED, showPlayers));
    keep(players.on(PlayerController::ALL_FRIENDS_FIRST_LOAD_COMPLETE, showPlayers));
    showPlayers();

    // Sharing is the way on here, whether or not the player is logged in.
    part("BtnNextStep").setVisible(false);
    attach<ZButton>("ButtonTellSocial").click([this, &players] {
        // Index 1 is the second place, whose owner is named in the posting as the beaten friend.
        const std::string second = userID(1);
        const PlayerModel* user = second.empty() ? nullptr : players.getUserByID(second);
        // The name is copied now rather than the pointer kept, because the callback may run after
        // the player's model has changed. The dialog closes only once it has run.
        Sharing::whenReachable([this, name = user ? user->firstName() : ""] {
            Sharing::post(
                "beat_record",
                {{"recipient", ""}, {"friendName", name}, {"level", std::to_string(arguments().level)}});
            hide();
        });
    });
}

void BeatFriendRecordDialog::fillFriends(TopFriendsList& list) {
    // Without a ranking the list isn't touched.
    if (arguments().levelTop)
        list.updateList(arguments().levelTop);
}

void BeatFriendRecordDialog::updateTexts() {
    translate("tfTitle", "bit_record_text");
    text("tfLevel").setText(levelTitle(arguments().level));
    translate("ButtonTellSocial.txt", "share_btn");
}
