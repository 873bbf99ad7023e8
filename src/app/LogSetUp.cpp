/*
 * Sets the log's priorities by channel, then gives it a bug reporter and a file writer for as long
 * as the object lives. The priorities belong to Log itself and stay when the object goes; the
 * destructor takes back only the outlets.
 */
#include "app/LogSetUp.h"

#include "core/Log.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"
#include "support/BugReporter.h"
#include "support/MobileLogWriter.h"

static void setUpChannels() {
    Log::isShowChannel = false;
    Log::isVerboseAssetManager = true;
    Log::defaultPriority = Log::LOG_PRIORITY;

    // Channels are matched by their text, so a name here has to be spelled exactly as the code
    // that logs spells it. One that is in none of these lists gets no priority of its own.
    for (const char* channel :
         {"main", "InGameBanner", "CrossPromo_Offers", "[GoViralService]", "FacebookStatService",
          "framework.dialog.manager", "framework.resize.manager", "framework.resource.manager",
          "framework.screen.manager", "framework.system.manager", "framework.resource.assetmanager",
          "framework.dialog.dialog", "framework.dialog.screen", "basegamecommand", "BaseAnimation",
          "FieldActionsModel", "GameScreen"})
        Log::setChannelPriority(channel, Log::INFO_PRIORITY);
    for (const char* channel :
         {"framework.audio.manager", "framework.component.manager", "framework.display.guiconstructor",
          "framework.display.guiview", "framework.component.component", "framework.component.guicomponent",
          "framework.dialog.container", "framework.dialog.screen.container"})
        Log::setChannelPriority(channel, Log::WARN_PRIORITY);

    for (const char* channel : {"framework.resource.version", "imageloader"})
        Log::setBlockChannelPriority(channel, Log::WARN_PRIORITY);
    // "framework.resource.assetmanager" is in the first list as well. That is no repetition: the
    // two setters keep separate settings, so a change to one leaves the other as it was.
    for (const char* channel :
         {"framework.net.requester", "framework.net.updater", "framework.resource.unzip",
          "framework.resource.unzipqueue", "framework.resource.assetmanager", "cashshopservice"})
        Log::setBlockChannelPriority(channel, Log::INFO_PRIORITY);
}

// The log has one place for each outlet. A second object of this kind would replace the outlets of
// the first, and whichever ends first would empty the places for both.
LogSetUp::LogSetUp(Stage& stage) : _bugReporter(std::make_shared<BugReporter>()) {
    setUpChannels();
    Log::bugReporter = _bugReporter;
    const auto writer = std::make_shared<MobileLogWriter>(Machine::current().storage);
    Log::mobileLogWriter = writer;
    // A phone may end a game in the background without notice, so the buffer is written at once
    // and later lines are forced into the file until the game is active again. The flag is set
    // before the buffer is written.
    _deactivated = stage.on(Stage::DEACTIVATED, [writer] {
        writer->forceWriteToFile = true;
        writer->writeBufferToFile();
    });
    _activated = stage.on(Stage::ACTIVATED, [writer] { writer->forceWriteToFile = false; });
}

LogSetUp::~LogSetUp() {
    // The buffer is written while the writer is still in its place. The log's sender is then
    // dropped too, although the constructor doesn't set it, so whatever was put there ends with
    // this object.
    Log::writeBufferToFile();
    Log::mobileLogWriter.reset();
    Log::logSender.reset();
    Log::bugReporter.reset();
}
