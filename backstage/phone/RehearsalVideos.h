// In place of a video, a placard stands for three seconds. "BtnRehearsalClose" ends it early.
#pragma once

#include "backstage/phone/Service.h"
#include "backstage/phone/Sheet.h"
#include "platform/motion/Clock.h"
#include "platform/phone/PhoneServices.h"

namespace backstage {

class RehearsalVideos : public RewardedVideos, Service {
public:
    RehearsalVideos(Traffic& traffic, const Folder& content, std::string provider);
    ~RehearsalVideos() override;

    bool supported() const override { return true; }
    void initialize() override { _isLoaded = true; }
    bool available() const override;
    void show(std::function<void()> opened, std::function<void(VideoOutcome)> closed) override;
    // Drops only an answer that is still under way; a placard that already stands is not touched.
    void cancel() override { _opening.reset(); }

private:
    void showPlacard();
    void end(VideoOutcome outcome);

    const Folder& _content;
    std::string _provider;
    bool _isLoaded = false;
    // Guards the answer that show() waits for. It is separate from the guard in Service, so that
    // cancel() can end this wait alone.
    Alive _opening;
    std::unique_ptr<Sheet> _placard;
    // Set when a video opens and emptied by end(), so one opening reports one outcome.
    std::function<void(VideoOutcome)> _closed;
    // Zero while no countdown runs.
    CallId _countdown = 0;
};

}
