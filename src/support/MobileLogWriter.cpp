#include "support/MobileLogWriter.h"

#include "core/utils/DateUtil.h"
#include "platform/machine/Files.h"

#include <ctime>
#include <utility>

namespace {

// Sat Mar 7 09:05:03 GMT+0100 2015
std::string dateText() {
    const std::time_t now = DateUtil::unixTime();
    std::tm local{};
    localtime_r(&now, &local);
    char text[64];
    return {text, std::strftime(text, sizeof text, "%a %b %-d %H:%M:%S GMT%z %Y", &local)};
}

int characterCount(std::string_view text) {
    return static_cast<int>(std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; }));
}

}

MobileLogWriter::MobileLogWriter(Folder& storage) : _storage(storage) {
    if (_storage.exists(FILE_NAME))
        _storage.move(FILE_NAME, OLD_FILE_NAME); // else this run goes on in the same file
    _storage.append(FILE_NAME, {});
    write(dateText());
}

void MobileLogWriter::write(const std::string& line) {
    _buffer.append(line).append("\n");
    _characters += characterCount(line) + 1;
    if (_characters > MAX_CHARACTERS || forceWriteToFile)
        writeOut();
}

void MobileLogWriter::writeBufferToFile() {
    constexpr int WORTH_WRITING = 10;
    if (_characters > WORTH_WRITING || forceWriteToFile)
        writeOut();
}

// Lines that a full disk refuses are dropped, so that the memory doesn't fill as well. The failure is logged
// while this runs, and that line stays in the buffer for the next write.
void MobileLogWriter::writeOut() {
    if (_isWriting)
        return;
    constexpr uint64_t ROOM_FOR_THE_SAVE = 1'000'000; // which matters more
    _isWriting = true;
    _characters = 0;
    const std::string lines = std::exchange(_buffer, {});
    if (_storage.freeSpace() > ROOM_FOR_THE_SAVE)
        _storage.append(FILE_NAME, lines);
    _isWriting = false;
}

std::optional<Log::Texts> MobileLogWriter::getLogsData() {
    return Log::Texts{_storage.readText(FILE_NAME), _storage.readText(OLD_FILE_NAME)};
}
