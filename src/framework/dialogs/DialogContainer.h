// Holds the dialogs that are open, each level above the one below it, and darkens what lies beneath them. It
// tells whatever its dialogs tell.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "framework/dialogs/Shade.h"

class DialogContainer : public EventDispatcher {
public:
    static constexpr const char* LOG = "framework.dialog.container";

    // The class that is shown for its arguments; a newer one replaces an older one.
    template <class Class> void bind() {
        _classes[TypeKey::of<typename Class::Arguments>()] = [] {
            return std::shared_ptr<Dialog>(std::make_shared<Class>());
        };
    }

    bool isBound(TypeKey type) const { return _classes.contains(type); }

    // `layer` is where dialogs stand, `beneath` what can't be touched while a modal one is open.
    void initialize(Container* layer, Lock* beneath = nullptr);
    void dispose();

    // None where no class is bound to the arguments or the class fails, with a line in the log.
    Dialog* find(TypeKey type);
    Dialog* show(const ShowRequest& request);
    void hide(Dialog& dialog, bool force = false) { dialog.doHide(force); }
    void release(Dialog& dialog) { dialog.doHidden(); }

private:
    friend class Dialog;

    void opened(Dialog& dialog);
    void closed(Dialog& dialog);
    std::shared_ptr<Container> sublayer(int level);
    void updateShade();

    std::unordered_map<TypeKey, std::function<std::shared_ptr<Dialog>()>> _classes;
    std::unordered_map<TypeKey, std::shared_ptr<Dialog>> _dialogs;
    std::vector<Dialog*> _open; // in the order in which they were shown
    Container* _layer = nullptr;
    Lock* _beneath = nullptr;
    Hold _modalHold;
    std::vector<std::shared_ptr<Container>> _sublayers; // one for each level
    std::shared_ptr<Shade> _shade;
};
