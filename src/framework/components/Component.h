// Drives a part of the screen: it is given a view, fills it, listens to it and lets it go again.
//
//     class CoinsPanel : public Component {
//         void assignView() override {
//             attach<ZButton>("BtnAdd").click([this] { dialogManager()->show(CashShop{}); });
//             keep(player().on(MePlayerModel::COINS_UPDATED, [this] { showCoins(); }));
//             showCoins();
//         }
//         void showCoins() { text("tfCount").setText(std::to_string(player().coins())); }
//     };
//
// A component may see many views: a phone is turned, a dialog is shown again. Whatever is attached, kept or
// guarded here ends with the view it was made for, so a class takes down only what it set up elsewhere.
#pragma once

#include "core/SystemManager.h"
#include "framework/components/ComponentManager.h"
#include "framework/texts/LanguageManager.h"
#include "platform/display/Container.h"

class AudioManager;
class Text;

class Component : public EventDispatcher {
public:
    static constexpr const char* LOG = "framework.component.component";

    Component() = default;
    Component(const Component&) = delete;
    ~Component() override;

    TypeKey componentType; // what the component manager was asked for, where it made this one

    const std::shared_ptr<DisplayObject>& viewObject() const { return _view; }
    // Lets go of the old view first. None only lets go.
    void setViewObject(std::shared_ptr<DisplayObject> view);
    std::shared_ptr<Container> displayContainer() const; // none where the view can't hold others

    // Lets go of the view, which belongs to whoever built it.
    virtual void dispose();

protected:
    // What a component does with a view, and before it loses it. Nothing more has to be called.
    virtual void assignView() {}
    virtual void unassignView() {}
    // Shows every word of the view: after it was assigned, and whenever the player chooses another language.
    virtual void updateTexts() {}
    // Puts whatever doesn't stand where it was drawn into its place: after the view was assigned, and after a
    // change of the window's size has put the drawing in order again. It may run at any other time as well.
    virtual void placeParts() {}

    // Parts of the view by the dotted path of their names, such as "Boosters.BtnBow". Where the drawing lacks
    // one, a line in the log says so, and one that nobody sees stands in for it, so that all else works.
    DisplayObject& part(std::string_view path);
    Container& container(std::string_view path);
    Text& text(std::string_view path);
    // None where there is no such part, with a line in the log.
    std::shared_ptr<DisplayObject> getViewChildByPath(std::string_view path) const;
    bool hasPart(std::string_view path) const;
    Point drawnPlace(std::string_view path) const; // where the drawing has this part, wherever it is now

    // Shows the text of this key in the player's language.
    void translate(std::string_view path, std::string_view key, const LanguageManager::Values& values = {});

    // A new component for a part of the view.
    template <class Part> Part& attach(std::string_view path) {
        auto part = componentManager()->createComponent<Part>();
        part->setViewObject(getViewChildByPath(path));
        return static_cast<Part&>(attach(std::move(part)));
    }
    Component& attach(std::shared_ptr<Component> part);
    void keep(Listener listener);
    void keep(Hold hold) { _holds.push_back(std::move(hold)); }
    // Work that comes back later reaches the component only while it has the same view.
    //     clock().call(2, forView([this] { showHint(); }));
    template <class Function> auto forView(Function function) const {
        return _viewAlive.guard(std::move(function));
    }

    static SystemManager* systemManager() { return SystemManager::getInstance(); }
    template <class Type> static Type* getController() { return systemManager()->getController<Type>(); }
    template <class Type> static Type* getModel() { return systemManager()->getModel<Type>(); }
    static Clock& clock() { return systemManager()->clock(); }
    static AudioManager* audioManager() { return systemManager()->audioManager(); }
    static ComponentManager* componentManager() { return systemManager()->componentManager(); }
    static DialogManager* dialogManager() { return systemManager()->dialogManager(); }
    static InternetConnectionManager* internetManager() {
        return systemManager()->internetConnectionManager();
    }
    static LanguageManager* languageManager() { return systemManager()->languageManager(); }
    static ResizeManager* resizeManager() { return systemManager()->resizeManager(); }
    static ResourceManager* resourceManager() { return systemManager()->resourceManager(); }
    static ScreenManager* screenManager() { return systemManager()->screenManager(); }
    static SpinnerManager* spinnerManager() { return systemManager()->spinnerManager(); }

    // What the framework's own classes do with a view, before and after the game's.
    virtual void beginView() {}
    virtual void endView() {}

private:
    void letGo();
    template <class Kind, class Make> Kind& findOrStandIn(std::string_view path, const Make& make);

    std::shared_ptr<DisplayObject> _view;
    std::vector<std::shared_ptr<Component>> _parts;
    std::vector<std::shared_ptr<DisplayObject>> _standIns;
    std::vector<Listener> _listeners;
    std::vector<Hold> _holds;
    Alive _viewAlive;
};
