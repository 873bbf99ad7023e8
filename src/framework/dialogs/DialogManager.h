// Opens and closes every dialog of the game:
//
//     dialogManager->show(EnterLevel{7});
//
// A dialog opens at once where it lies above all that are open; any other waits until all have closed. When
// its turn has come, it opens only if it is still right for whoever plays then, and for the place.
#pragma once

#include "core/BaseManager.h"
#include "core/Lock.h"
#include "framework/dialogs/ConnectionError.h"
#include "framework/dialogs/DialogContainer.h"

#include <deque>
#include <set>

class DialogManager : public BaseManager, public SlideSettings {
public:
    static constexpr const char* LOG = "framework.dialog.manager";
    static constexpr Event<> DIALOG_QUEUE_IS_EMPTY{"dialog_queue_is_empty"};
    static constexpr Event<> CURRENT_CHANGED{"current_changed"}; // also before the next one can be seen

    // In app/: bind<VictoryDialog>().
    template <class Class> void bind() { _container.bind<Class>(); }
    // Whoever offers a dialog may ask whether there is one.
    template <class Arguments> bool isBound() const { return _container.isBound(TypeKey::of<Arguments>()); }

    void initialize(SystemManager& systemManager) override;
    void dispose() override;

    // None where it waits or was refused: a dialog is open once, and waits once.
    Dialog* show(ShowRequest request);
    Dialog* continueShowing(ShowRequest request); // also while a social network is asked
    void hide(Dialog& dialog, bool force = false) { _container.hide(dialog, force); }
    template <class Arguments> void hide(bool force = false) { hide(TypeKey::of<Arguments>(), force); }
    void hide(TypeKey type, bool force = false);
    void hideCurrDialogAndRemoveQueue();
    void removeFromQueue(const std::vector<TypeKey>& types); // and what still loads; what can be seen stays
    void playerChanged(); // closes those that are not right for whoever plays now
    // For a player who has to go: all close at once, and nothing that waits or would follow them opens.
    void closeAll();

    // Waits for the next time that no dialog is open.
    void enqueueAsLast(ShowRequest request);
    void stackAsFirst(ShowRequest request);

    template <class Arguments> bool checkInQueue() const { return checkInQueue(TypeKey::of<Arguments>()); }
    template <class Arguments> bool checkShowing() const { return checkShowing(TypeKey::of<Arguments>()); }
    bool checkInQueue(TypeKey type) const;
    bool checkShowing(TypeKey type) const; // open, or in the queue
    bool isHeldBack(TypeKey type) const;   // it will open, or wait in the queue, when a network has answered

    Dialog* currentDialog() const { return _currentDialog; } // the topmost one that is no notice, or none
    bool isRight(const Needs& needs) const;                  // here and now
    const std::vector<TypeKey>& showedDialogTypeArray() const { return _showedTypes; }
    int displayingDialogsCount() const { return static_cast<int>(_displaying.size()); } // those in sight

    // Calls back once no dialog is open, no spinner turns and no social network is asked. It waits a moment
    // in any case, because what follows a win or a login is queued only after it.
    void whenNothingIsOpen(std::function<void()> function);

    void showConnectionErrorDialog(std::string error, int title = 0) {
        show(ConnectionError{std::move(error), title});
    }
    void showConnectionErrorDialogServer() { showConnectionErrorDialog(ConnectionError::SERVER); }
    void showConnectionErrorDialogServerPurchse() { showConnectionErrorDialog(ConnectionError::SERVER, 1); }
    void showConnectionErrorDialogFacebook() { showConnectionErrorDialog(ConnectionError::FACEBOOK); }
    void showConnectionErrorDialogClinetPurchase() { showConnectionErrorDialog(ConnectionError::PURCHASE); }

    // Dialogs wait while somebody holds them back, so that none opens over a social network's window.
    [[nodiscard]] Hold holdBack(std::string who) { return _showLock.hold(std::move(who)); }

private:
    void countDialogs();
    void openHeldBack(double waited);
    void updateCurrentDialog();
    Dialog* showNext();
    bool isQueueOver();
    void hidden(Dialog* dialog);

    Lock _showLock;
    DialogContainer _container;
    std::multimap<int, Dialog*> _shownByLevel;
    std::vector<TypeKey> _showedTypes;
    std::deque<ShowRequest> _queue;
    std::vector<ShowRequest> _heldBack; // while a social network is asked
    Hold _heldBackSpinner;              // where that takes long
    std::set<const Dialog*> _displaying;
    std::map<const Dialog*, Hold> _loading; // the screen does not turn while a dialog loads its packs
    Dialog* _currentDialog = nullptr;
    bool _isClosingAll = false;
    std::vector<Listener> _listeners;
    Alive _alive;
};
