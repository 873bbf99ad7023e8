// A piece of news with a present, as the game server keeps it for the player.
#pragma once

#include "server/ServerConnection.h"

#include <optional>
#include <string>

class SystemManager;

struct NewsItemVO {
    int id = 0;
    std::string description, banner, status;
    std::shared_ptr<const Json> gift;
};

class NewsModel : public EventDispatcher {
public:
    static constexpr const char* LOG = "NewsModel";
    static constexpr Event<> UPDATE_NEWS_DATA{"updateNewsData"};

    // The server's connection must be registered before.
    explicit NewsModel(SystemManager& systemManager);

    void getNewsList(std::function<void(int count)> done = nullptr);
    void setStatusViewed(int id);
    void acceptGift(int id); // what it brings comes with the answer
    int getNewsCount() const { return _news ? 1 : 0; }
    const NewsItemVO* getNewsByIndex(int index) const { return _news && index == 0 ? &*_news : nullptr; }

private:
    void read(const ServerAnswer& answer);

    ServerConnection& _server;
    std::optional<NewsItemVO> _news;
    Alive _alive;
};
