#include "features/presents/NewsDialog.h"

#include "core/AppConfig.h"
#include "framework/widgets/ImageLoader.h"
#include "framework/widgets/ZButton.h"
#include "platform/machine/Machine.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

static constexpr const char* NEWS = "news";

static void track(const char* action, const char* type) {
    Statistics::track(StatisticsEvents::UI_INTERACTION, {{"UIAction", action},
                                                         {"UIType", type},
                                                         {"UIName", "news_window"},
                                                         {"UILocation", "news_window_popup"}});
}

bool NewsDialog::isThereAny() {
    return !AppConfig::isFirstRun() && AppConfig::has(NEWS);
}

void NewsDialog::assignView() {
    part("BtnClose").setVisible(AppConfig::flag({NEWS, "enable_close_btn"}));
    attach<ZButton>("BtnNextStep").click([this] { goOn(); });
    auto& picture = attach<ImageLoader>("ContainerLocationImage");
    picture.clipToSquare = false;
    picture.setFit(true);
    picture.setUrl(AppConfig::text({NEWS, "image_url"}));
    track("show_popup", "show");
}

void NewsDialog::updateTexts() {
    translate("tfTitle", AppConfig::text({NEWS, "title_tag"}));
    translate("txt", AppConfig::text({NEWS, "text_tag"}));
    translate("BtnNextStep.txt", AppConfig::text({NEWS, "main_btn"}));
}

void NewsDialog::goOn() {
    if (AppConfig::text({NEWS, "main_btn"}) == "go_to_group_btn") {
        Machine::current().phone.openAddress(AppConfig::text({"group_link"}));
        track("click", "go_to_group");
    }
    hide();
}
