/*
 * Makes a dialog when its type is first asked for, keeps it for later showings, and stacks views
 * on sublayers ordered by level. A dialog reports back through opened() and closed(), and both fit
 * the shade and the lock on what lies beneath to the dialogs still open. initialize() must come
 * before a dialog is made, since sublayers go into the layer given there.
 */
#include "framework/dialogs/DialogContainer.h"

#include "core/Log.h"
#include "core/SystemManager.h"

namespace {

constexpr double SHOW_MODAL_SECONDS = 0.3, HIDE_MODAL_SECONDS = 0.25;

}

void DialogContainer::initialize(Container* layer, Lock* beneath) {
    _layer = layer;
    _beneath = beneath;
    _shade = std::make_shared<Shade>();
}

void DialogContainer::dispose() {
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
        Log::error(LOG, this, "(show) nothing is bound to", type);
        return nullptr;
    }
    std::shared_ptr<Dialog> dialog;
    try {
        dialog = found->second();
    } catch (const std::exception& error) {
        Log::fatal(LOG, this, "Error while showing dialog!", type, error.what());
        return nullptr;
    }
    dialog->_owner = this;
    dialog->setViewContainer(sublayer(std::max(dialog->displayLevel(), 0)));
    return (_dialogs[type] = std::move(dialog)).get();
}

Dialog* DialogContainer::show(const ShowRequest& request) {
    Dialog* dialog = find(request.type());
    if (!dialog)
        return nullptr;
    // This must come before the dialog is listed: it runs closed(), which would otherwise take the
    // new entry off _open.
    dialog->finishHiding(); // with the arguments that it was shown with
    if (std::ranges::count(_open, dialog) == 0)
        _open.push_back(dialog);
    try {
        dialog->open(request);
        return dialog;
    } catch (const std::exception& error) {
        Log::fatal(LOG, this, "Error while showing dialog!", request.type(), error.what());
        // abandon() does not tell HIDE_COMPLETE, so closed() will not take this entry off.
        std::erase(_open, dialog);
        dialog->_loadingSpinner.reset();
        dialog->abandon();
        return nullptr;
    }
}

std::shared_ptr<Container> DialogContainer::sublayer(int level) {
    // Fills the gaps too, so that children lie in the order of their levels: asked first for level
    // 2, it adds 0, 1 and 2.
    while (static_cast<int>(_sublayers.size()) <= level) {
        _sublayers.push_back(std::make_shared<Container>());
        _layer->add(_sublayers.back());
    }
    return _sublayers[level];
}

void DialogContainer::opened(Dialog& dialog) {
    updateShade();
    dispatch(DialogConstants::SHOW_START, &dialog);
}

// The shade comes last: the next dialog may stand there already, and then it stays dark.
void DialogContainer::closed(Dialog& dialog) {
    std::erase(_open, &dialog);
    dispatch(DialogConstants::HIDE_COMPLETE, &dialog);
    updateShade();
}

// It lies beneath the highest dialog that keeps touches from the game.
void DialogContainer::updateShade() {
    const Dialog* highest = nullptr;
    for (const Dialog* dialog : _open)
        if (dialog->isModal() && (!highest || dialog->displayLevel() > highest->displayLevel()))
            highest = dialog;
    if (highest && highest->viewContainer()->count() > 0) {
        // Taken out first, so that the index is counted without it: with the shade, level 0 and
        // level 1 as children, level 1 is then at 1, and the shade lands right beneath it.
        _shade->removeFromParent();
        _layer->insert(_shade, _layer->indexOf(highest->viewContainer().get()));
    }
    if (_beneath)
        _modalHold = highest ? _beneath->hold("dialog") : nullptr;
    // _open.back() is read only where a modal dialog was found, so the list is not empty there.
    bool isSlow = !highest || _open.back()->isShowBeginAnimationModal();
    _shade->fade(highest, !highest ? HIDE_MODAL_SECONDS : isSlow ? SHOW_MODAL_SECONDS : 0);
}
