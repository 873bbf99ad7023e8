// Small buttons that each switch one setting.
#pragma once

#include "framework/widgets/ZButton.h"

// Shows its off icon while the setting is off.
class ToggleButton : public ZButton {
protected:
    void beginView() override;
    virtual const char* iconName() const = 0;
    virtual bool isOn() const = 0;
    virtual void setOn(bool isOn) = 0;
    void refresh();
};

class ToggleSoundButton : public ToggleButton {
    void beginView() override;
    const char* iconName() const override { return "IconSound_off"; }
    bool isOn() const override;
    void setOn(bool isOn) override;
};

class ToggleMusicButton : public ToggleButton {
    void beginView() override;
    const char* iconName() const override { return "IconMusic_off"; }
    bool isOn() const override;
    void setOn(bool isOn) override;
};

class ToggleNotificationButton : public ToggleButton {
    const char* iconName() const override { return "IconNotify_off"; }
    bool isOn() const override;
    void setOn(bool isOn) override;
};

// Goes through the languages; its label is the code of the current one.
class ToggleLanguageButton : public ZButton {
    void beginView() override;
    void nextLanguage();
    void showCode();
};

// Lets the game fill the whole screen, and leaves that again.
class FullScreenButton : public ZButton {
    void beginView() override;
    void showState();
};

// Sends the log to support.
class ToggleFeedbackButton : public ZButton {
    void beginView() override;
};
