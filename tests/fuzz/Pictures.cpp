// A friend's face, or the picture of an advert.
#include "fuzz/Fuzz.h"

#include "tools/TestGif.h"
#include "tools/TestMachine.h"

std::vector<Bytes> filesToDamage() {
    std::vector<Bytes> files;
    for (const char* face : {"gretel", "merlin", "yaga"}) {
        const std::string file = contentOf("build/content/server/backstage/" + std::string(face) + ".jpg");
        const Bitmap small = Bitmap::decode(ByteView(file)).value().scaled(24, 24);
        // The faces are shrunk to 24 by 24 first, so that each file stays small. Three faces in
        // four encodings give twelve files.
        for (const Bytes& kind : {small.toJpeg(), small.toPng(), toGif(small), toGif(small, true)})
            files.push_back(kind);
    }
    return files;
}

void decode(ByteView file) {
    // The bitmap is dropped: what counts is that decoding comes to an end.
    Bitmap::decode(file, nullptr, Bitmap::MAX_WEB_SIDE);
}
