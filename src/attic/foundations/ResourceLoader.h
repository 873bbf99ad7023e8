// Loads one picture or compiled module at a time, for the preloader of a browser build. The game on a phone
// does not use it.
#pragma once

#include "platform/display/Bitmap.h"
#include "platform/machine/Http.h"

class ResourceLoader {
public:
    static constexpr const char* LOG = "framework.net.loader";

    // A module is handed out as the bytes of the answer and never run.
    struct Content {
        HttpAnswer answer;
        std::optional<Bitmap> picture;
    };
    using Done = std::function<void(const Content& content)>;

    // Ignored while another load is under way. The progress is 1 before every end.
    void load(const std::string& url, Done done, std::function<void(double ratio)> progress = nullptr);
    void dispose();

    const std::string& url() const { return _url; }
    bool isLoading() const { return !_url.empty(); }
    uint64_t bytesLoaded() const { return _bytes.loaded; }
    uint64_t bytesTotal() const { return _bytes.total; }
    double loadingRatio() const;

private:
    void complete(const HttpAnswer& answer);

    std::string _url;
    Done _done;
    std::function<void(double)> _progress;
    HttpProgress _bytes;
    HttpTransfer _transfer;
};
