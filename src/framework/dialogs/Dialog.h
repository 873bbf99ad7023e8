// A window over the game: the base of every dialog and, through Screen, of every screen. docs/screens.md
// shows how to write one. One object of each class serves all its showings.
#pragma once

#include "framework/dialogs/DialogConstants.h"
#include "framework/dialogs/Popup.h"
#include "framework/dialogs/ShowRequest.h"

class DialogContainer;

class Dialog : public Popup {
public:
    static constexpr const char* nameCloseButton = "BtnClose";

    // It only tells something and goes by itself: the game and other dialogs go on as if it were not there.
    virtual bool isNotice() const { return false; }
    // Darkens the game and keeps touches from it.
    virtual bool isModal() const { return !isNotice(); }
    // Its close button works, and so does the phone's back key.
    virtual bool isCloseable() const { return true; }
    virtual bool isSpinnerEnabled() const { return true; }           // while it is not there yet
    virtual bool isShowBeginAnimationModal() const { return false; } // the game darkens slowly

    virtual void hide(bool force = false); // forced: without moving out

    // What it was shown with; enough to show it again.
    const ShowRequest& request() const { return _endedRequest ? _endedRequest : _request; }

protected:
    // It has gone, with its view, and its manager has forgotten it: it may be shown again from here. A
    // screen's view stays until the next screen is there.
    virtual void onHideComplete() {}
    virtual void baseCloseButton_onClick() { hide(); }

    // Unless a dialog names others, the two packs with the buttons and panels that all dialogs share.
    std::vector<std::string> additionalPackNames() override;
    void beginView() override;

private:
    friend class DialogContainer;

    void open(ShowRequest request);
    void tell(Moment moment) override;
    const SlideSettings& slides() const override;
    void finish(const ShowRequest& ended);

    ShowRequest _request;
    ShowRequest _endedRequest; // only during onHideComplete()
    Hold _loadingSpinner;
    DialogContainer* _owner = nullptr;
};

// The base of a dialog that is shown with these arguments; their type is also the dialog's key.
//
//     class VictoryDialog : public DialogFor<Victory> {
//         void assignView() override { text("tfLevel").setText(std::to_string(arguments().level)); }
//     };
template <class Shown, class Base = Dialog> class DialogFor : public Base {
public:
    using Arguments = Shown;

protected:
    const Arguments& arguments() const { return this->request().template arguments<Arguments>(); }
};
