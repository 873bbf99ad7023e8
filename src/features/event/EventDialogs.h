// What a timed event says to the player: come, this is how it goes, and this is yours.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "framework/motion/SimpleAnimationComponentExt.h"
#include "framework/widgets/ZButton.h"
#include "player/DialogRequests.h"

class EventDialog : public DialogFor<EventInvitation> {
private:
    std::string viewClassName() const override;
    std::vector<std::string> additionalPackNames() override {
        return {"CommonElements", "CommonElementsBox"};
    }
    void assignView() override;
    void updateTexts() override;
    void onHideComplete() override;
};

class InfoDialog : public DialogFor<EventInformation> {
public:
    int displayLevel() const override { return 4; }

private:
    std::string viewClassName() const override;
    std::vector<std::string> additionalPackNames() override {
        return {"CommonElements", "CommonElementsBox"};
    }
    void assignView() override;
    void updateTexts() override;
};

class AwardDialog : public DialogFor<EventAward> {
private:
    std::string viewClassName() const override;
    std::vector<std::string> additionalPackNames() override;
    void assignView() override;
    void unassignView() override { _prize.reset(); }
    void updateTexts() override { translate("BtnTake.txt", "take_btn_1"); }
    void onShowComplete() override;
    void take();

    ZButton* _btnTake = nullptr;
    std::unique_ptr<SimpleAnimationComponentExt> _prize;
};
