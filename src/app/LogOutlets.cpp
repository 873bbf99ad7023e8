/*
 * Fills the log's shared places for a reporter and a file writer, and empties them at the end. The
 * stage's listeners hold the writer too, and switch it to direct writing while the game is in the
 * background.
 */
#include "app/LogOutlets.h"

#include "core/Log.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"
#include "support/BugReporter.h"
#include "support/MobileLogWriter.h"

LogOutlets::LogOutlets(Stage& stage) : _bugReporter(std::make_shared<BugReporter>()) {
    Log::bugReporter = _bugReporter;
    const auto writer = std::make_shared<MobileLogWriter>(Machine::current().storage);
    Log::mobileLogWriter = writer;
    _deactivated = stage.on(Stage::DEACTIVATED, [writer] {
        writer->forceWriteToFile = true;
        writer->writeBufferToFile();
    });
    _activated = stage.on(Stage::ACTIVATED, [writer] { writer->forceWriteToFile = false; });
}

LogOutlets::~LogOutlets() {
    // Must come before the writer is let go, or the lines still in its buffer would not reach the
    // file.
    Log::writeBufferToFile();
    Log::mobileLogWriter.reset();
    Log::bugReporter.reset();
}
