// What a level can end with, until the real dialogs are there.
#pragma once

#include "framework/Dialog.h"
#include "player/DialogRequests.h"

// Common ground of the dialogs that end a level: a derived class passes the name of its view to
// the constructor and then fills in the view hooks it needs. The packs and the flag are the same
// for each of them, because none of the three overrides the list.
template <class Shown> class PlainDialog : public DialogFor<Shown> {
protected:
    // The call needs "this->", because the base class depends on Shown and an unqualified name
    // would not be looked up in it.
    explicit PlainDialog(const char* view) { this->setViewClassName(view); }
    std::vector<std::string> additionalPackNames() override {
        return {"CommonElements", "CommonElementsBox"};
    }

    bool _isAccepted = false; // the dialog's green button was pressed
};

class PlainVictory : public PlainDialog<Victory> {
public:
    PlainVictory() : PlainDialog("PopupsPack_1.PopupVictory") {}

private:
    void assignView() override;
    void updateTexts() override;
    void onShowComplete() override;
    void onHideComplete() override;
    std::shared_ptr<DisplayObject> star(int number);
};

class PlainDefeat : public PlainDialog<Defeat> {
public:
    PlainDefeat() : PlainDialog("PopupsPack_1.PopupLevelLose") {}

private:
    void assignView() override;
    void updateTexts() override;
    void onHideComplete() override;
};

class PlainOutOfMoves : public PlainDialog<OutOfMoves> {
public:
    PlainOutOfMoves() : PlainDialog("PopupsPack_1.PopupPrefailH") {}

private:
    void assignView() override;
    void updateTexts() override;
    void callShowStart() override;
    void centerDialog() override;
    void onHideComplete() override;
};
