/*
 * Lets a spinner start from light packs and change to its full ones once these have loaded. Until
 * beginView() has run for the first time, the pack methods may name the light packs, and
 * postLoadPackNames() adds the full ones. onPostLoadComplete() then builds the view anew, with
 * _wasBuilt already set by the first.
 */
#include "framework/dialogs/Spinner.h"

#include "core/config/Device.h"
#include "framework/dialogs/SpinnerManager.h"

#include <iterator>

void Spinner::hide() {
    if (!isHiding())
        spinnerManager()->hide();
}

void Spinner::tell(Moment moment) {
    if (moment == Moment::SHOW_START)
        dispatch(SHOW_START, this);
    if (moment == Moment::SHOW_COMPLETE)
        dispatch(SHOW_COMPLETE, this);
    if (moment == Moment::HIDE_COMPLETE)
        dispatch(HIDE_COMPLETE, this);
}

const SlideSettings& Spinner::slides() const {
    return *spinnerManager();
}

void Spinner::beginView() {
    Popup::beginView();
    _wasBuilt = true;
}

std::string Spinner::assetPackName() const {
    bool isLight = !Device::isMobile() && isStartingLowQuality() && !webAssetPackNameLow.empty();
    return isLight ? webAssetPackNameLow : Popup::assetPackName();
}

std::vector<std::string> Spinner::additionalPackNames() {
    std::vector<std::string> names = webAdditionalPackNamesCommon;
    std::ranges::copy(isStartingLowQuality() ? webAdditionalPackNamesLow : webAdditionalPackNamesHigh,
                      std::back_inserter(names));
    return names;
}

std::vector<std::string> Spinner::postLoadPackNames() {
    std::vector<std::string> names = postLoadPackNamesCommon;
    // The full packs are added only where this is asked before the first view is built; later the
    // common names are enough.
    if (!isStartingLowQuality())
        return names;
    // With low {b} and high {c}, the start takes b, and c follows here.
    if (!webAdditionalPackNamesLow.empty())
        std::ranges::copy(webAdditionalPackNamesHigh, std::back_inserter(names));
    if (!webAssetPackNameLow.empty())
        names.push_back(Popup::assetPackName());
    return names;
}

void Spinner::onPostLoadComplete() {
    bool wasLight = !webAssetPackNameLow.empty() ||
                    (!webAdditionalPackNamesLow.empty() && !webAdditionalPackNamesHigh.empty());
    // On a mobile device assetPackName() gave the full pack from the start.
    if (Device::isMobile() || !wasLight)
        return;
    disposeView();
    checkCreateView();
}
