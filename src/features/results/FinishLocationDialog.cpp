/*
 * Celebrates a finished location with its name and a picture from a pack that is loaded for it.
 * Guests see a login button and a plain way on; players in a social network see a share box and a
 * button that may post before closing. A login while the dialog is open swaps the two sets.
 */
#include "features/results/FinishLocationDialog.h"

#include "hud/friends/ShareBox.h"
#include "hud/friends/Sharing.h"
#include "map/LocationModel.h"
#include "platform/display/Image.h"
#include "resource/ResourceManager.h"
#include "services/CurrentMobile.h"

#include <nlohmann/json.hpp>

void FinishLocationDialog::assignView() {
    _share = &attach<ShareBox>("CheckTell");
    attach<ZButton>("ButtonTellSocial").click([] { mobile().socialLogIn("fb"); });
    attach<ZButton>("BtnNextStep").click([this] { shareAndClose(); });
    attach<ZButton>("BtnGoOn").click([this] { hide(); });
    // The listener covers a login that is completed later, the direct call below the state at
    // opening.
    keep(mobile().on(SocialManager::INITIALIZED, [this] { showLoginState(); }));
    showLoginState();
    showPicture();
}

void FinishLocationDialog::showPicture() {
    const int location = arguments().location;
    // Held in a member so that the pack stays at hand while the view is up; unassignView() lets go
    // of it.
    _pictures = resourceManager()->getAssetManagerByPackName(LocationModel::finishedLocationPack(location));
    _pictures->load(forView([this, location] {
        const auto texture = _pictures->getTexture("LocationImage_" + std::to_string(location));
        // Without a texture the frame simply stays empty.
        if (!texture)
            return;
        Container& frame = container("ContainerLocationImage");
        const Rect room = frame.ownBounds();
        const auto picture = std::make_shared<Image>(texture);
        // The frame's own bounds needn't begin at zero, so their corner is used. The scale goes by
        // width alone: room for 300 and a picture 600 wide give 0.5.
        picture->setPosition({room.x, room.y});
        picture->setScale(room.width / picture->width());
        frame.add(picture);
    }));
}

void FinishLocationDialog::showLoginState() {
    // One flag drives all four parts, so exactly one of the two pairs is visible.
    const bool isGuest = !mobile().isInSocialNetwork();
    part("ButtonTellSocial").setVisible(isGuest);
    part("BtnGoOn").setVisible(isGuest);
    part("CheckTell").setVisible(!isGuest);
    part("BtnNextStep").setVisible(!isGuest);
}

std::string FinishLocationDialog::locationName() const {
    return languageManager()->get("location_" + std::to_string(arguments().location) + "_name");
}

void FinishLocationDialog::updateTexts() {
    translate("tfTitle", "loc_finish_text1", {locationName()});
    translate("txt", "loc_finish_text2");
    translate("CheckTell.tfCheckBox", "share_btn");
    translate("BtnNextStep.txt", "next_btn");
    translate("ButtonTellSocial.txt", "connect_btn");
}

void FinishLocationDialog::shareAndClose() {
    // The closing is inside the callback as well, so the dialog stays open until the callback
    // runs.
    Sharing::whenReachable([this] {
        std::string name = locationName();
        // Works on a copy made for the posting: "Green Mill" is sent as "Green_Mill", while the
        // title keeps its blank.
        if (const size_t blank = name.find(' '); blank != std::string::npos)
            name[blank] = '_';
        // Read only now, so the box counts as it stands when the posting can be made.
        if (_share->checked())
            Sharing::post("finish_location",
                          {{"location", std::to_string(arguments().location)}, {"name", name}});
        hide();
    });
}
