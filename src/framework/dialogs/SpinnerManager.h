// Shows that the game waits, for a pack or for the network. The spinner turns until nobody holds it any more:
//
//     _spinner = spinnerManager->showInternetLoading("login");
//     ...
//     _spinner.reset();
#pragma once

#include "core/BaseManager.h"
#include "core/Lock.h"
#include "core/TypeKey.h"
#include "framework/dialogs/Shade.h"
#include "framework/dialogs/Spinner.h"

class SpinnerManager : public BaseManager, public SlideSettings {
public:
    static constexpr const char* LOG = "framework.dialog.spinner";

    // In app/: which one turns while packs load, and which while the network is waited for.
    template <class Class> void setSpinnerType() { _loading = kindOf<Class>(); }
    template <class Class> void setInternetSpinnerType() { _internet = kindOf<Class>(); }

    void initialize(SystemManager& systemManager) override;
    void dispose() override;

    // Where one turns already, that one is held. Before the first screen there is nothing to hold.
    [[nodiscard]] Hold show(std::string who);
    [[nodiscard]] Hold showInternetLoading(std::string who);
    // The same for what nothing may interrupt: it goes on turning above a dialog that opens.
    [[nodiscard]] Hold showUntilLetGo(std::string who);
    // Takes it from all others who hold it, so that it can't cover a dialog that opens.
    void hide() { _lock.releaseAll(); }
    std::string holders() const;

    bool isShowing() const { return _isShowing; }
    bool checkShowing() const { return _current != nullptr; } // the last attempt succeeded
    Spinner* currentSpinnerInstance() const { return _current; }

private:
    struct Kind {
        TypeKey type;
        std::function<std::shared_ptr<Spinner>()> make;
    };
    template <class Class> static Kind kindOf() {
        return {TypeKey::of<Class>(), [] { return std::shared_ptr<Spinner>(std::make_shared<Class>()); }};
    }
    Hold show(const Kind& kind, std::string who, Lock& lock);
    Spinner* start(const Kind& kind);
    void released();
    bool isHeld() const { return _lock.isHeld() || _firmLock.isHeld(); }

    Kind _loading, _internet;
    std::unordered_map<TypeKey, std::shared_ptr<Spinner>> _spinners;
    std::shared_ptr<Container> _layer;
    std::shared_ptr<Shade> _shade;
    Spinner* _current = nullptr;
    bool _isShowing = false;
    Hold _touchHold;
    const std::function<void(bool)> _lockChanged = [this](bool) {
        if (!isHeld())
            released();
    };
    Lock _lock{_lockChanged}, _firmLock{_lockChanged};
};
