// The three adverts that stand on the little stage: the banner, the offers and the greeting.
#pragma once

#include "features/promo/BasePopupCrossPromo.h"
#include "features/promo/offers/OfferRecords.h"
#include "player/DialogRequests.h"

// The picture that the banner server chose.
class PopupCrossPromo2 : public DialogFor<BannerPromo, BasePopupCrossPromo> {
public:
    PopupCrossPromo2();

private:
    void assignView() override;
    void gotoUrl() override;
};

// What there is to do in another game, and the present for each step of it.
class PopupCrossPromo3 : public DialogFor<OffersPromo, BasePopupCrossPromo> {
public:
    PopupCrossPromo3();

private:
    void assignView() override;
    void updateTexts() override;
    void gotoUrl() override;
    void mobileSwipeLeft() override { turn(1); }
    void mobileSwipeRight() override { turn(-1); }

    void turn(int pages);

    std::vector<StepsVO> _steps;
    int _page = 0; // it opens where the player has left it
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
