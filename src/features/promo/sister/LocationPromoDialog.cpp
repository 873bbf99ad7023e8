/*
 * Fills the dialog from the first promo in the model of XPromoDialogController, which also decides
 * when the dialog is shown. The button and a touch of the stage lead to the same place, the page
 * of that promo. Opening the dialog marks it as seen in the shared model.
 */
#include "features/promo/sister/LocationPromoDialog.h"

#include "core/utils/DisplayTreeUtil.h"
#include "features/promo/Promotion.h"
#include "features/promo/sister/XPromoDialogController.h"
#include "framework/widgets/ImageLoader.h"
#include "framework/widgets/ZButton.h"
#include "platform/display/Touch.h"
#include "services/Online.h"

void LocationPromoDialog::assignView() {
    XPromoDialogModel& sister = getController<XPromoDialogController>()->model();
    // From now on isLocationPromoAvailable() is false, so neither a won last level nor the map
    // brings this dialog again.
    sister.isLocationPromoSeen = true;
    attach<ZButton>("BtnZaffrin").click([this] { follow(); });
    part("BtnPelloma").setVisible(false);

    // Without a picture of the sister game the cat holds the stage.
    const std::string& picture = sister.firstPromo.imageUrl;
    part("Stage.Cat").setVisible(picture.empty());
    if (!picture.empty()) {
        auto& loader = attach<ImageLoader>("ContainerImage_1");
        loader.transparent = true;
        loader.setUrl(picture);
    }
    part("ContainerImage_1").setTouchable(false);
    DisplayTreeUtil::makeAllContainersTouchable(container("Stage"));
    // Only the start of a touch counts. Its later phases would otherwise open the page again for
    // the same press.
    keep(part("Stage").on(DisplayObject::TOUCH, [this](const Touch& touch) {
        if (touch.phase == TouchPhase::BEGAN)
            follow();
    }));
}

void LocationPromoDialog::updateTexts() {
    const std::string& name = getController<XPromoDialogController>()->model().firstPromo.textKey;
    translate("tfTitle", "win_redirect_other_games");
    translate("txt", "win_redirect_other_games_text");
    // The configured name is a key for translate(), not the words themselves. Without one the
    // usual key is used.
    translate("BtnZaffrin.txt", name.empty() ? "game_redirect_zf" : name);
}

// The drawing has room for two games. The one that there is stands in the middle.
void LocationPromoDialog::placeParts() {
    DialogFor::placeParts();
    if (!viewObject())
        return;
    DisplayObject& button = part("BtnZaffrin");
    // The x is that of the left edge, so half the width is taken off: with the middle of the stage
    // at 400 and a button 200 wide, it is 300.
    button.setX(part("Stage").bounds(viewObject().get()).center().x - button.width() / 2);
}

void LocationPromoDialog::follow() {
    whenOnline([this] {
        Promotion::open(getController<XPromoDialogController>()->model().firstPromo.url);
        hide();
    });
}
