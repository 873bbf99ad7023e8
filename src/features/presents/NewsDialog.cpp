/*
 * Shows one piece of news whose texts, picture and buttons all come from the "news" part of the
 * configuration. hasNews() tells beforehand whether there is anything to show. Showing the dialog
 * and pressing its group or like button are reported to the statistics.
 */
#include "features/presents/NewsDialog.h"

#include "core/config/AppConfig.h"
#include "framework/widgets/ImageLoader.h"
#include "framework/widgets/ZButton.h"
#include "platform/machine/Machine.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

static constexpr const char* NEWS = "news";

static void track(const char* action, const char* type) {
    Statistics::trackUIInteraction(action, type, "news_window", "news_window_popup");
}

bool NewsDialog::hasNews() {
    return !AppConfig::isFirstRun() && AppConfig::has(NEWS);
}

void NewsDialog::assignView() {
    part("BtnClose").setVisible(AppConfig::flag({NEWS, "enable_close_btn"}));
    part("CheckTell").setVisible(false); // News is not shared at present.
    attach<ZButton>("BtnNextStep").click([this] { pressMainButton(); });
    auto& picture = attach<ImageLoader>("ContainerLocationImage");
    // How the picture is to fit is settled before it gets its address.
    picture.clipToSquare = false;
    picture.setFit(true);
    picture.setUrl(AppConfig::text({NEWS, "image_url"}));
    track("show_popup", "show");
}

void NewsDialog::updateTexts() {
    // The configuration holds keys for translate(), not the finished words.
    translate("tfTitle", AppConfig::text({NEWS, "title_tag"}));
    translate("txt", AppConfig::text({NEWS, "text_tag"}));
    translate("BtnNextStep.txt", AppConfig::text({NEWS, "main_btn"}));
}

void NewsDialog::placeParts() {
    DialogFor::placeParts();
    // The like block is placed against a part of the view, so it waits until the dialog is shown.
    if (isShown())
        showLikeBlock();
}

void NewsDialog::showLikeBlock() {
    if (AppConfig::get({NEWS, "enable_like_btn"}) == true && AppConfig::socialNetwork() == "fb")
        _like.show(part("ContainerImage"), true, [] { track("click", "sign_up"); });
}

void NewsDialog::pressMainButton() {
    // The key of the button's text also decides what it does. With any other key the press just
    // closes the dialog.
    if (AppConfig::text({NEWS, "main_btn"}) == "go_to_group_btn") {
        Machine::current().phone.openAddress(AppConfig::text({"group_link"}));
        track("click", "go_to_group");
    }
    hide();
}
