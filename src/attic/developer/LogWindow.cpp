/*
 * Draws the log in a draggable window and filters it by channel. A new log line, a call of show()
 * and a change of channels all lead to refresh(), which rebuilds labels and visible lines from
 * scratch. The set of disabled channels is the one state behind both. The stage and the log are
 * held by reference and must outlive the window.
 */
#include "attic/developer/LogWindow.h"

#include "attic/developer/CP.h"
#include "core/utils/DateUtil.h"
#include "developer/widgets/Dragging.h"
#include "developer/widgets/LogView.h"
#include "platform/display/Image.h"
#include "platform/display/Stage.h"
#include "platform/phone/SaveDialog.h"

#include <ctime>

static constexpr float BAR_HEIGHT = 16;

LogWindow::LogWindow(Stage& stage, ScreenLog& log)
    : _stage(stage),
      _log(log),
      _window(std::make_shared<Container>()),
      _channelPanel(std::make_shared<Container>()),
      _ground(std::make_shared<Quad>(1, 1, 0x000000)),
      _channelGround(std::make_shared<Quad>(0, 0, 0xaaaa00)),
      _view(std::make_shared<LogView>()),
      _close(CP::buttonFactory("X", 0x880000, [this] { hide(); })),
      _newLines(log.on(ScreenLog::LINE_ADDED, [this] { refresh(); })),
      _drag(dragBy(*_ground, *_window)) {
    const auto saveButton = CP::buttonFactory("S", 0x008800, [this] { save(); });
    const auto channelsButton =
        CP::buttonFactory("CH", 0xaaaa00, [this] { _channelPanel->setVisible(!_channelPanel->visible()); });
    channelsButton->setX(saveButton->width() + 4);
    _ground->setAlpha(0.9F);
    _view->setY(BAR_HEIGHT);
    _channelPanel->setY(BAR_HEIGHT);
    _channelPanel->setVisible(false);
    _channelPanel->add(_channelGround);

    _window->setName("LogWindow");
    // The channel panel goes in last, so that it lies over the view, which starts at the same
    // height.
    for (const auto& part : std::initializer_list<std::shared_ptr<DisplayObject>>{
             _ground, _view, _close, saveButton, channelsButton, _channelPanel})
        _window->add(part);
    setSize();
}

void LogWindow::show() {
    _stage.add(_window);
    refresh();
}

// The view gets what the bar leaves: 184 of the default height of 200.
void LogWindow::setSize(float width, float height) {
    constexpr float SCROLL_BAR = 6;
    _ground->resize(width, height);
    _view->layOut(width, height - BAR_HEIGHT, ButtonLook().fontSize, SCROLL_BAR);
    _close->setX(width - _close->width());
}

void LogWindow::setAutoScroll(bool isOn) {
    _view->autoScroll = isOn;
}

void LogWindow::addChannelToggler(const std::string& channel) {
    constexpr float INSET = 2;
    const auto flip = [this, channel] {
        _log.info(channel);
        // The present disabled state is passed as the new visibility, which turns the channel
        // over.
        setChannelVisibility(channel, isChannelDisabled(channel));
    };
    const auto& toggler = _togglers.emplace_back(CP::buttonFactory("[+]" + channel, 0x777700, flip, INSET));
    toggler->setName(channel);
    // The ground's height doubles as the place for the next toggler. With togglers 20 high the
    // first lands at 0, the ground grows to 20, and the second lands there.
    toggler->setY(_channelGround->height());
    _channelPanel->add(toggler);
    _channelGround->resize(std::max(_channelGround->width(), toggler->width()),
                           toggler->y() + toggler->height());
    refresh();
}

void LogWindow::setChannelVisibility(const std::string& channel, bool isVisible) {
    if (isVisible)
        _disabledChannels.erase(channel);
    else
        _disabledChannels.insert(channel);
    refresh();
}

void LogWindow::refresh() {
    // A hidden window skips the work, which is why show() adds the window before it refreshes.
    if (!_window->parent())
        return;
    for (const auto& toggler : _togglers)
        toggler->setLabel((isChannelDisabled(toggler->name()) ? "[-]" : "[+]") + toggler->name());

    std::vector<ScreenLog::Line> shown;
    for (ScreenLog::Line line : _log.lines()) {
        std::ranges::replace(line.text, '\t', ' '); // a channel's name mostly follows the tab behind the time
        const auto isNamed = [&](const std::string& channel) {
            // The blanks keep a channel "net" from hiding lines about "network". A name at the
            // very start or end of a line doesn't count.
            return line.text.find(" " + channel + " ") != std::string::npos;
        };
        if (std::ranges::none_of(_disabledChannels, isNamed))
            shown.push_back(std::move(line));
    }
    _view->setLines(std::move(shown));
}

// The month in the file's name counts from 0.
void LogWindow::save() const {
    const std::time_t now = DateUtil::unixTime();
    std::tm local{};
    localtime_r(&now, &local);
    std::string name = "log";
    // Parts aren't padded: 5 March 2024, 09:07 gives "log_2024_2_5_9_7.txt".
    for (const int part : {1900 + local.tm_year, local.tm_mon, local.tm_mday, local.tm_hour, local.tm_min})
        name += "_" + std::to_string(part);
    // The text comes from the log itself, so lines of disabled channels are saved too.
    offerToSave(name + ".txt", _log.markedUpText());
}
