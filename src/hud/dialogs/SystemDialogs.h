// Small dialogs about the game itself: no connection, more content, leaving.
#pragma once

#include "framework/dialogs/ConnectionError.h"
#include "framework/dialogs/Dialog.h"
#include "services/BackKey.h"

class ZButton;

class ConnectionErrorDialog : public DialogFor<ConnectionError> {
public:
    ConnectionErrorDialog() { viewOptions.isScale = true; }
    int displayLevel() const override { return 8; }

private:
    std::string viewClassName() const override { return arguments().error; }
    void assignView() override;
    void updateTexts() override;
};

// A notice at the top that goes by itself; the game goes on beneath it.
struct Disconnected {
    bool isConnected = false;
    double hideAfter = 3;
    std::string textKey;
};

class DisconnectDialog : public DialogFor<Disconnected> {
public:
    DisconnectDialog() { setViewClassName("PopupConnectionLost"); }
    int displayLevel() const override { return 5; }
    bool isNotice() const override { return true; }
    bool isSpinnerEnabled() const override { return false; }

private:
    void assignView() override;
    void placeParts() override;
};

// The game is installed with its first locations only. This offers to download the rest.
struct LoadOriginContent {
    bool isCloseHidden = false; // the player can't go on without it
};

class LoadOriginContentDialog : public DialogFor<LoadOriginContent> {
public:
    LoadOriginContentDialog() { setViewClassName("PopupsPack_1.PopupDownloadAdventure"); }
    int displayLevel() const override { return 9; }

private:
    void beginShowing() override;
    void assignView() override;
    void updateTexts() override;
    void onShowComplete() override;
    void baseCloseButton_onClick() override;

    void download();
    void offerAgain();
    void setProgress(int loaded, int total);
    void showState();

    struct State {
        bool isDownloading = false, isOffline = false;
        int loaded = 0, total = 0;
    } _state;
};

struct ExitGame {}; // asks whether to end the program

class ExitGameDialog : public DialogFor<ExitGame> {
public:
    ExitGameDialog() { setViewClassName("PopupsPack_1.PopupExit"); }
    int displayLevel() const override { return 0; }

private:
    void assignView() override;
    void updateTexts() override { translate("tfTitle", "exit_title"); }
};

struct AskPermission {}; // invites the player to log in with Facebook

class PermissionDialog : public DialogFor<AskPermission> {
public:
    PermissionDialog() { setViewClassName("PopupsPack_2.PopupShareProgress"); }
    int displayLevel() const override { return 2; }

private:
    void assignView() override;
    void updateTexts() override;
    void placeParts() override;
};

struct DuplicateGameStarted {}; // the same player has begun elsewhere

class DuplicateGameStartedDialog : public DialogFor<DuplicateGameStarted> {
public:
    DuplicateGameStartedDialog() { setViewClassName("PopupPrefailLoseVictoryRate.PopupErrorTwoTabs"); }
    int displayLevel() const override { return 3; }

private:
    void updateTexts() override;
};
