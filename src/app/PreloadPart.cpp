/*
 * Keeps one table of named loading shares and adds them up into a total percentage. A share has to
 * be entered with its weight before progress can be set on it, because progress for an unknown
 * name is logged and dropped. The total is not stored but summed from the table at each request.
 */
#include "app/PreloadPart.h"

#include "core/Log.h"
#include "platform/machine/PerRun.h"

#include <algorithm>
#include <cmath>
#include <map>

static constexpr const char* LOG = "PreloadPart";
static PerRun<std::map<std::string, PreloadPart, std::less<>>> parts;

void PreloadPart::createOrUpdatePreloadPart(const std::string& name, int maxPercent, std::string text) {
    if (std::find(std::begin(ALLOWED_NAME_ARRAY), std::end(ALLOWED_NAME_ARRAY), name) ==
        std::end(ALLOWED_NAME_ARRAY))
        Log::error(LOG, TypeKey::of<PreloadPart>(), "(constructor) Wrong preloadPart name:", name,
                   "allowed:", std::vector(std::begin(ALLOWED_NAME_ARRAY), std::end(ALLOWED_NAME_ARRAY)));
    PreloadPart& part = (*parts)[name];
    // Only the weight and the text are written, so raising the weight from 10 to 20 at a ratio of
    // 0.5 lifts the part from 5 to 10 percent.
    part._maxPercent = maxPercent;
    part._text = std::move(text);
}

void PreloadPart::setPreloadPartProgress(std::string_view name, double loadingRatio, std::string text) {
    auto part = parts->find(name);
    if (part == parts->end())
        return Log::error(LOG, TypeKey::of<PreloadPart>(),
                          "(setPreloadPartProgress) There is no preloaderItem with such name! name:", name,
                          "ratio:", loadingRatio);
    // One NaN ratio would turn the whole sum in totalPercent into NaN, so the former ratio and
    // text stay.
    if (std::isnan(loadingRatio))
        return Log::errorReport("framework.preloadersetLoadPartProgress::Section [" + std::string(name) +
                                "] - set NaN percent");
    part->second._ratio = loadingRatio;
    part->second._text = std::move(text);
}

double PreloadPart::totalPercent() {
    double sum = 0;
    for (auto& [name, part] : *parts)
        sum += part.currentLoadingPercentPart();
    return sum;
}

const PreloadPart* PreloadPart::find(std::string_view name) {
    auto part = parts->find(name);
    return part == parts->end() ? nullptr : &part->second;
}
