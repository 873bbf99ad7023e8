// Adverts for other games. In each a picture stands on the stage, and a button or a tap on it leads there.
#pragma once

#include "features/promo/OfferRecords.h"
#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

class ImageLoader;
struct Touch;

class BasePopupCrossPromo : public Dialog {
public:
    BasePopupCrossPromo() { setViewClassName("PopupsPack_1.PopupCrossPromo2"); }

protected:
    // Those who override these call them.
    void assignView() override;
    void updateTexts() override;
    virtual void gotoUrl(); // closes
    virtual void swiped(bool /*toTheLeft*/) {}

    void showPicture(const std::string& address); // "": the cat holds the stage
    void showText(const std::string& texts);      // in all languages

    std::string windowName, popupName; // for the statistics, where they are to hear of it

private:
    std::vector<std::string> additionalPackNames() override {
        return {"CommonElements", "CommonElementsBox"};
    }
    void baseCloseButton_onClick() override;
    void onTouch(const Touch& touch);
    void track(const char* action, const char* type) const;

    ImageLoader* _picture = nullptr;
    std::optional<float> _swipeStart;
};

// The picture that the banner server chose.
class PopupCrossPromo2 : public DialogFor<BannerPromo, BasePopupCrossPromo> {
public:
    PopupCrossPromo2();

private:
    void assignView() override;
    void onHideComplete() override;
    void gotoUrl() override;
};

// What there is to do in another game, and the present for each step of it.
class PopupCrossPromo3 : public DialogFor<OffersPromo, BasePopupCrossPromo> {
public:
    PopupCrossPromo3();

private:
    void assignView() override;
    void updateTexts() override;
    void onHideComplete() override;
    void gotoUrl() override;
    void swiped(bool toTheLeft) override { turn(toTheLeft ? 1 : -1); }

    void turn(int pages);

    std::vector<StepsVO> _steps;
    size_t _page = 0; // it opens where the player has left it
};

// The player has done here what another game asked for.
struct OffersGreeting {
    std::vector<StepsVO> steps; // each has its own dialog, the last one first
};

class PopupCrossPromoGreeting : public DialogFor<OffersGreeting, BasePopupCrossPromo> {
public:
    PopupCrossPromoGreeting();

private:
    void assignView() override;
    void updateTexts() override;
    void gotoUrl() override;
    void onHideComplete() override;
    StepsVO step() const;
};

// For whoever has come to the end of the map.
class LocationPromoDialog : public DialogFor<LocationPromo, BasePopupCrossPromo> {
private:
    void assignView() override;
    void updateTexts() override;
    void gotoUrl() override;
};
