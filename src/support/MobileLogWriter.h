// Keeps what is logged in a file, for when the player writes to support: that of this run and that of the
// one before. Lines wait in memory until there are enough of them to be worth a write.
#pragma once

#include "core/Log.h"

class Folder;

class MobileLogWriter : public Log::Writer {
public:
    static constexpr int MAX_CHARACTERS = 10240;
    static constexpr const char *FILE_NAME = "data/log/log.txt", *OLD_FILE_NAME = "data/log/log.old.txt";

    explicit MobileLogWriter(Folder& storage);

    // Each line reaches the file at once: out of sight, the phone may end the game without a word.
    bool forceWriteToFile = false;

    void write(const std::string& line) override;
    void writeBufferToFile() override;
    std::optional<Log::Texts> getLogsData() override; // without the lines that still wait

private:
    void writeOut();

    Folder& _storage;
    std::string _buffer;
    int _characters = 0; // in the buffer
    bool _isWriting = false;
};
