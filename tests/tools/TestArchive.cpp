/*
 * Writes the entries with libzip into a temporary folder and returns the bytes of the archive.
 */
#include "tools/TestArchive.h"

#include "tools/TestMachine.h"

#include <zip.h>

Bytes zipOf(const std::vector<ZipEntry>& entries) {
    TemporaryFolder folder;
    std::string path = (folder.path / "a.zip").string();
    zip_t* zip = zip_open(path.c_str(), ZIP_CREATE, nullptr);
    for (const ZipEntry& entry : entries) {
        // The 0 leaves the content with the caller. It isn't copied, so `entries` must last until
        // zip_close() reads it.
        auto* source = zip_source_buffer(zip, entry.content.data(), entry.content.size(), 0);
        auto index = zip_file_add(zip, entry.name.c_str(), source, ZIP_FL_ENC_UTF_8);
        // With a fixed date, the same content makes the same archive.
        zip_file_set_mtime(zip, static_cast<zip_uint64_t>(index), 1, 0);
        // Unix keeps the file mode in the upper 16 bits.
        zip_file_set_external_attributes(zip, index, 0, ZIP_OPSYS_UNIX, entry.mode << 16);
    }
    zip_close(zip);
    Clock clock;
    return Folder(folder.path, clock).read("a.zip").value();
}
