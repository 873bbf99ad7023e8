// The dialogs of a timed event: its invitation, its rules, and the reward at the end of a phase.
#pragma once

#include "features/event/EventLocationController.h"
#include "framework/dialogs/Dialog.h"
#include "framework/motion/SimpleAnimationComponentExt.h"
#include "framework/widgets/CheckBox.h"
#include "player/DialogRequests.h"

// It stays with the event that it was opened for, also when another one is announced meanwhile or its player
// goes.
template <class Shown> class DialogOfEvent : public DialogFor<Shown> {
protected:
    void beginShowing() override {
        _eventId = std::to_string(this->template getModel<EventLocationModel>()->eventId());
        _phase = this->template getController<EventLocationController>()->getLocationUniqueKeyId();
    }
    const std::string& eventId() const { return _eventId; }
    // Each event, and each of its phases, has words of its own.
    std::string ofPhase(const std::string& key) const { return key + _phase; }

private:
    std::string _eventId, _phase;
};

class EventDialog : public DialogOfEvent<EventInvitation> {
private:
    std::string viewClassName() const override;
    void assignView() override;
    void updateTexts() override;
    void hideStart() override;
};

class InfoDialog : public DialogOfEvent<EventInformation> {
public:
    int displayLevel() const override { return 4; }

private:
    std::string viewClassName() const override;
    void assignView() override;
    void updateTexts() override;
};

class AwardDialog : public DialogOfEvent<EventAward> {
private:
    std::string viewClassName() const override;
    std::vector<std::string> additionalPackNames() override;
    void callShowStart() override;
    void assignView() override;
    void unassignView() override;
    void endShowing() override { _spinner = _backHold = nullptr; }
    void updateTexts() override;
    void onShowComplete() override;
    void take();
    void answered(const ServerAnswer& answer, bool isShared);

    ZButton* _btnTake = nullptr;
    CheckBox* _share = nullptr; // where the drawing has one
    Hold _spinner, _backHold;   // until the server has answered
    std::unique_ptr<SimpleAnimationComponentExt> _prize;
};
