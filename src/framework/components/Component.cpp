#include "framework/components/Component.h"

#include "core/Log.h"
#include "framework/layouts/GUIUtil.h"
#include "framework/layouts/GUIView.h"
#include "platform/text/Text.h"

namespace {

// What a game's class does wrong with its view must not take the whole screen with it.
template <class Hook> void run(const Component& component, const Hook& hook) {
    try {
        hook();
    } catch (const std::exception& error) {
        // Logged and then dropped, so the caller goes on with its next step even when a hook
        // stopped halfway.
        Log::fatal(Component::LOG, &component, "Error while setting viewObject!", error.what());
    }
}

// The drawing that an object is a part of.
GUIView* drawingOf(DisplayObject* object) {
    // The search begins with the object itself, so a view that is a drawing finds itself. Without
    // one it ends at null.
    while (object && !dynamic_cast<GUIView*>(object))
        object = object->parent();
    return static_cast<GUIView*>(object);
}

}

// The derived class is already gone here, so its unassignView() can no longer be reached. That is
// why the view has to be let go in dispose() before deletion.
Component::~Component() {
    if (_view)
        Log::error(LOG, this,
                   "a component ended with its view, so it was not made by makeComponent():", _view->name());
    letGo();
}

void Component::setViewObject(std::shared_ptr<DisplayObject> view) {
    if (view && !systemManager())
        Log::warn(LOG, this, "Component", this, "is not yet initialized, but viewObject is set!", _view.get(),
                  view.get(), Log::getStack());
    // Setting the same view again does nothing; to assign it afresh, set null first.
    if (view == _view)
        return;
    if (_view) {
        // Runs while the view, its parts and its listeners are still there, so the hook can use
        // them.
        run(*this, [this] { unassignView(); });
        endView();
        letGo();
    }
    _view = view;
    if (!view)
        return;
    beginView();
    run(*this, [this] { assignView(); });
    // assignView() may itself set another view. That inner call has then done the remaining steps,
    // and going on would subscribe a second time.
    if (_view != view) // it was changed meanwhile
        return;
    if (systemManager() && languageManager())
        keep(languageManager()->on(LanguageManager::LANGUAGE_UPDATE, [this] { updateTexts(); }));
    run(*this, [this] { updateTexts(); });
    // Parts of the view hear of it before the whole, because they were assigned first.
    if (GUIView* drawing = drawingOf(view.get()))
        keep(drawing->on(GUIView::PLACED, [this] { placeParts(); }));
    run(*this, [this] { placeParts(); });
}

std::shared_ptr<Container> Component::displayContainer() const {
    return std::dynamic_pointer_cast<Container>(_view);
}

void Component::dispose() {
    setViewObject(nullptr);
}

void Component::letGo() {
    // Comes first, so that work guarded by forView() is cut off before the parts are taken down.
    _viewAlive.reset();
    _listeners.clear();
    _holds.clear();
    _standIns.clear();
    // Moved out of the member, so that a part's dispose() can't change the list while it is
    // walked.
    auto parts = std::exchange(_parts, {});
    for (auto& part : parts)
        part->dispose();
    // They are freed a frame later, because this may run inside a click of one of them.
    if (!parts.empty() && systemManager())
        clock().call(0, [parts = std::move(parts)] {});
}

Component& Component::attach(std::shared_ptr<Component> part) {
    _parts.push_back(std::move(part));
    return *_parts.back();
}

void Component::keep(Listener listener) {
    // Only a warning: the listener is stored all the same and stays until the next letGo().
    if (!_view)
        Log::warn(LOG, this, "(keep) there is no view that it could end with: keep the listener in a member");
    _listeners.push_back(std::move(listener));
}

std::shared_ptr<DisplayObject> Component::getViewChildByPath(std::string_view path) const {
    auto found = GUIUtil::getChildByPath(path, _view.get());
    if (!found)
        Log::warn(LOG, this, "Cannot get child by path! viewObject:", _view ? _view->name() : "none",
                  "path:", path, Log::getStack());
    return found;
}

bool Component::hasPart(std::string_view path) const {
    return GUIUtil::getChildByPath(path, _view.get()) != nullptr;
}

Point Component::drawnPlace(std::string_view path) const {
    const auto* drawing = dynamic_cast<GUIView*>(_view.get());
    return drawing ? drawing->drawnPlace(path) : Point{};
}

template <class Kind, class Make> Kind& Component::findOrStandIn(std::string_view path, const Make& make) {
    if (auto found = std::dynamic_pointer_cast<Kind>(GUIUtil::getChildByPath(path, _view.get())))
        return *found;
    // Asking again for the same path and kind returns the same object, so what was set on it stays
    // and the log gets one line, not one per call.
    for (auto& standIn : _standIns)
        if (auto same = std::dynamic_pointer_cast<Kind>(standIn); same && same->name() == path)
            return *same;
    Log::warn(LOG, this, "Cannot get child by path! viewObject:", _view ? _view->name() : "none",
              "path:", path, "expected:", TypeKey::of<Kind>());
    std::shared_ptr<Kind> standIn = make();
    // The whole path becomes the name, such as "Boosters.BtnBow", because the search above
    // compares with that.
    standIn->setName(std::string(path));
    _standIns.push_back(standIn);
    return *standIn;
}

DisplayObject& Component::part(std::string_view path) {
    return findOrStandIn<DisplayObject>(path, [] { return std::make_shared<Container>(); });
}

Container& Component::container(std::string_view path) {
    return findOrStandIn<Container>(path, [] { return std::make_shared<Container>(); });
}

Text& Component::text(std::string_view path) {
    return findOrStandIn<Text>(path, [] { return std::make_shared<Text>(1.0f, 1.0f, "", TextStyle()); });
}

void Component::translate(std::string_view path, std::string_view key,
                          const LanguageManager::Values& values) {
    text(path).setText(languageManager()->get(key, values));
}
