/*
 * Slides a strip in at the top, where it stays until the player closes it, its time runs out or
 * its link has been opened. The constructor sets how it moves, and the placing of parts keeps it
 * at the edge afterwards.
 */
#include "features/promo/sister/FakeIOSAdvertisementDialog.h"

#include "core/config/AppConfig.h"
#include "features/promo/Promotion.h"
#include "framework/widgets/ZButton.h"
#include "platform/motion/Tween.h"
#include "services/Online.h"

FakeIOSAdvertisementDialog::FakeIOSAdvertisementDialog() {
    setViewClassName("CommonElements.FakeBanner");
    animateHideByTweenFun = Slide{{0, -1}}.out();
    // From just above the edge: from further away it would swing far below its place.
    animateShowByTweenFun = [](const std::shared_ptr<DisplayObject>& view, std::function<void()> done) {
        const Slide usual;
        // A strip 120 high starts at -120 and ends at 0, so it travels just its own height.
        view->setY(-view->height());
        tween(clock(), view, usual.seconds, usual.ease).to(Y, 0).onComplete(std::move(done));
    };
}

void FakeIOSAdvertisementDialog::beginShowing() {
    constexpr double SECONDS = 25;
    clock().call(SECONDS, forShowing([this] { hide(); }));
}

void FakeIOSAdvertisementDialog::assignView() {
    attach<ZButton>("ImageFakeBanner").click([this] { follow(); });
    attach<ZButton>("BtnExitFake").click([this] { hide(); });
}

void FakeIOSAdvertisementDialog::updateTexts() {
    translate("ImageFakeBanner.txt", "win_redirect_other_games");
}

void FakeIOSAdvertisementDialog::placeParts() {
    DialogFor::placeParts();
    // The placing of the base class comes first, and the strip is then put back to the edge. There
    // may be no view to move yet.
    if (viewObject())
        viewObject()->setY(0);
}

void FakeIOSAdvertisementDialog::follow() {
    // Hiding belongs to the callback: until whenOnline() runs it, the strip stays and can be
    // pressed again.
    whenOnline([this] {
        Promotion::open(AppConfig::text({"fakeADVGameLink", "zf"}));
        hide();
    });
}
