/*
 * Keeps at most one piece of news, replaced by what the server answers. Both the request for news
 * and the mark as viewed go through read() and then announce UPDATE_NEWS_DATA, so listeners find
 * the new state already in place.
 */
#include "attic/presents/NewsModel.h"

#include "core/Log.h"
#include "core/SystemManager.h"

#include <nlohmann/json.hpp>

NewsModel::NewsModel(SystemManager& systemManager)
    : _server(*systemManager.getController<ServerConnection>()) {}

void NewsModel::getNewsList(std::function<void(int count)> done) {
    _server.apiRequest("main/getnews", Json::object(),
                       _alive.guard([this, done = std::move(done)](const ServerAnswer& answer) {
                           read(answer);
                           // The caller hears the count, 0 or 1, before the listeners get the
                           // event.
                           if (done)
                               done(getNewsCount());
                           dispatch(UPDATE_NEWS_DATA);
                       }));
}

void NewsModel::setStatusViewed(int id) {
    _server.apiRequest("main/marknewsviewed", {{"id", id}}, _alive.guard([this](const ServerAnswer& answer) {
        read(answer);
        dispatch(UPDATE_NEWS_DATA);
    }));
}

void NewsModel::acceptGift(int id) {
    // The answer is not read here, so the stored news stays as it was and no event follows.
    _server.apiRequest("main/acceptgift", {{"id", id}});
}

void NewsModel::read(const ServerAnswer& answer) {
    // Cleared first, so that an answer without news, or with a faulty one, leaves none rather than
    // the old one.
    _news.reset();
    const JsonReader reader(answer.data, "news");
    if (!reader.has("news"))
        return;
    const JsonReader news = reader.object("news"), data = news.object("data");
    NewsItemVO item{news.integer("id"), data.text("desc", ""), data.text("banner", ""),
                    news.text("status", ""), std::make_shared<const Json>(data.value("gift").json())};
    // Tested after the last field is read, so an item is taken whole or not at all.
    if (reader.ok())
        _news = std::move(item);
    else
        Log::error(LOG, this, reader.problem());
}
