// Shows that the game waits, for a pack or for the network:
//
//     spinnerManager->showInternetLoading();
//     ...
//     spinnerManager->hide();
#pragma once

#include "core/BaseManager.h"
#include "core/TypeKey.h"
#include "framework/Shade.h"
#include "framework/Spinner.h"

class SpinnerManager : public BaseManager {
public:
    static constexpr const char* LOG = "framework.dialog.spinner";

    // In app/: which one turns while packs load, and which while the network is waited for.
    template <class Class> void setSpinnerType() { _loading = kindOf<Class>(); }
    template <class Class> void setInternetSpinnerType() { _internet = kindOf<Class>(); }

    void initialize(SystemManager& systemManager) override;
    void dispose() override;

    // None where one turns already, and before the first screen.
    Spinner* show();
    Spinner* showInternetLoading();
    void hide(); // however often it was asked for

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
    Spinner* show(const Kind& kind);

    Kind _loading, _internet;
    std::unordered_map<TypeKey, std::shared_ptr<Spinner>> _spinners;
    std::shared_ptr<Container> _layer;
    std::shared_ptr<Shade> _shade;
    Spinner* _current = nullptr;
    bool _isShowing = false;
};
