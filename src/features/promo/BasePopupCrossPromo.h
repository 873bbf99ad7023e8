// An advert for another game: a picture stands on a little stage, and a button or a tap on it leads there.
#pragma once

#include "features/promo/PromoDialogMobileSwipeController.h"
#include "framework/dialogs/Dialog.h"

class ImageLoader;

class BasePopupCrossPromo : public Dialog {
public:
    static constexpr const char* LOG = "BasePopupCrossPromo";

    BasePopupCrossPromo() { setViewClassName("PopupsPack_1.PopupCrossPromo2"); }

protected:
    // An override of one of these three has to call it.
    void assignView() override;
    void updateTexts() override;
    virtual void gotoUrl(); // counts the click and closes the dialog

    virtual void mobileSwipeLeft();
    virtual void mobileSwipeRight();

    void showPicture(const std::string& address); // without an address the cat stands there
    void showText(const std::string& texts);      // picks the player's language from all of them

    // A row of dots, one for each page, in the middle of the drawn ones. No advert has them yet.
    void initPagingDots(const std::string& path);
    void pagingDotsSelect(int index);
    int pagingDotsCount = 0;

    // For the statistics.
    const char* windowName = "crosspromo_window";
    const char* popupName = "crosspromo_window_popup";

private:
    void unassignView() override { _swiper.reset(); }
    void baseCloseButton_onClick() override;
    void onGesture(int gesture);
    void track(const char* action, const char* type) const;
    std::string dot(int index) const { return _dotsPath + ".IconPage" + std::to_string(index + 1); }

    ImageLoader* _picture = nullptr; // none where the drawing has no place for one
    std::optional<PromoDialogMobileSwipeController> _swiper;
    std::string _dotsPath;
};
