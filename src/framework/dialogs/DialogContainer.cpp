#include "framework/dialogs/DialogContainer.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/layouts/ResizeManager.h"

namespace {

constexpr double SHOW_MODAL_SECONDS = 0.3, HIDE_MODAL_SECONDS = 0.25;

SystemManager& systemManager() {
    return *SystemManager::getInstance();
}

}

void DialogContainer::initialize(Container* layer, Lock* beneath) {
    _layer = layer;
    _beneath = beneath;
    _shade = std::make_shared<Shade>();
    auto resize = [this] {
        const ResizeManager& screen = *systemManager().resizeManager();
        _shade->resize(static_cast<float>(screen.stageWidth()), static_cast<float>(screen.stageHeight()));
    };
    _resizeListener = systemManager().resizeManager()->on(ResizeManager::RESIZE, resize);
    resize();
}

void DialogContainer::dispose() {
    _resizeListener.stop();
    _open.clear();
    _modalHold.reset();
    for (auto& [type, dialog] : std::exchange(_dialogs, {})) {
        dialog->_owner = nullptr;
        dialog->dispose();
    }
    if (_shade)
        _shade->removeFromParent(true);
}

Dialog* DialogContainer::find(TypeKey type) {
    if (auto found = _dialogs.find(type); found != _dialogs.end())
        return found->second.get();
    auto found = _classes.find(type);
    if (found == _classes.end()) {
        Log::error(LOG, "(show) nothing is bound to", type);
        return nullptr;
    }
    auto dialog = found->second();
    dialog->_owner = this;
    dialog->setViewContainer(sublayer(std::max(dialog->displayLevel(), 0)));
    return (_dialogs[type] = std::move(dialog)).get();
}

Dialog* DialogContainer::show(const ShowRequest& request) {
    Dialog* dialog = find(request.type());
    if (!dialog)
        return nullptr;
    if (std::ranges::count(_open, dialog) == 0)
        _open.push_back(dialog);
    dialog->open(request);
    return dialog;
}

std::shared_ptr<Container> DialogContainer::sublayer(int level) {
    while (static_cast<int>(_sublayers.size()) <= level) {
        _sublayers.push_back(std::make_shared<Container>());
        _layer->add(_sublayers.back());
    }
    return _sublayers[level];
}

void DialogContainer::told(Event<Dialog*> event, Dialog& dialog) {
    const std::string_view name = event.name;
    const bool isHidden = name == DialogConstants::HIDE_COMPLETE.name;
    if (isHidden)
        std::erase(_open, &dialog);
    if (name == DialogConstants::SHOW_START.name)
        updateShade();
    dispatch(event, &dialog);
    if (isHidden) // the next one may stand there already, and it stays dark
        updateShade();
}

// It lies beneath the highest dialog that keeps touches from the game.
void DialogContainer::updateShade() {
    const Dialog* highest = nullptr;
    for (const Dialog* dialog : _open)
        if (dialog->isModal() && (!highest || dialog->displayLevel() > highest->displayLevel()))
            highest = dialog;
    if (highest && highest->viewContainer()->count() > 0) {
        _shade->removeFromParent();
        _layer->insert(_shade, _layer->indexOf(highest->viewContainer().get()));
    }
    if (_beneath)
        _modalHold = highest ? _beneath->hold("dialog") : nullptr;
    bool isSlow = !highest || _open.back()->isShowBeginAnimationModal();
    _shade->fade(highest, !highest ? HIDE_MODAL_SECONDS : isSlow ? SHOW_MODAL_SECONDS : 0);
}
