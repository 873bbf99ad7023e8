// Something that turns while the player waits. It covers everything else.
#pragma once

#include "framework/dialogs/Popup.h"

class Spinner : public Popup {
public:
    static constexpr Event<Spinner*> SHOW_START{"showStart"}, SHOW_COMPLETE{"showComplete"},
        HIDE_COMPLETE{"hideComplete"};

    void hide(); // as the spinner manager does

protected:
    Spinner() { useAsyncDialogMode = isShowDelayed = false; }

    // A desktop may show something light first, and the rest once it is there.
    bool isStartWithLowQuality = false;
    std::string webAssetPackNameLow; // instead of the pack with its view
    std::vector<std::string> webAdditionalPackNamesCommon, webAdditionalPackNamesLow,
        webAdditionalPackNamesHigh, postLoadPackNamesCommon;
    bool isStartingLowQuality() const { return isStartWithLowQuality && !_wasBuilt; }

    std::string assetPackName() const override;
    std::vector<std::string> additionalPackNames() override;
    std::vector<std::string> postLoadPackNames() override;
    void onPostLoadComplete() override;

private:
    friend class SpinnerManager;
    void beginView() override;
    void tell(Moment moment) override;
    const SlideSettings& slides() const override;

    bool _wasBuilt = false;
};
