// A store on this machine: it sells, refuses, keeps waiting and remembers what was never closed.
#pragma once

#include "platform/phone/PhoneServices.h"

#include <algorithm>

struct TestStore : Purchases {
    // What lies with the store outlives the game.
    struct Account {
        std::vector<StorePurchase> open;
        int sold = 0;
    };

    explicit TestStore(std::shared_ptr<Account> account = std::make_shared<Account>())
        : account(std::move(account)) {}

    bool supported() const override { return true; }

    void loadProducts(const std::vector<std::string>& ids,
                      std::function<void(std::optional<std::vector<StoreProduct>>)> done) override {
        std::vector<StoreProduct> products;
        for (const std::string& id : ids)
            products.push_back({id, id, lowestPrice + 1'000'000 * int64_t(products.size()), "$"});
        done(isDown ? std::nullopt : std::optional(products));
    }

    void buy(const std::string& productId, const std::string& buyer,
             std::function<void(StoreOutcome, const StorePurchase&)> done) override {
        answer = [this, productId, buyer, done](StoreOutcome outcome) {
            if (outcome != StoreOutcome::BOUGHT)
                return done(outcome, {});
            const std::string number = std::to_string(++account->sold);
            account->open.push_back({productId, "order" + number, "receipt" + number, "signed", buyer});
            if (!isKilled)
                done(outcome, StorePurchase(account->open.back()));
        };
        if (!isSilent)
            answer(next);
    }

    void loadOpenPurchases(std::function<void(std::vector<StorePurchase>)> done) override {
        tellOpen = [this, done] { done(account->open); };
        if (!isSlow)
            tellOpen();
    }

    void close(const StorePurchase& purchase) override {
        std::erase_if(account->open, [&](const StorePurchase& open) {
            return open.orderId == purchase.orderId && open.productId == purchase.productId;
        });
    }

    std::shared_ptr<Account> account;
    int64_t lowestPrice = 990'000; // in millionths
    StoreOutcome next = StoreOutcome::BOUGHT;
    std::function<void(StoreOutcome)> answer; // to the last purchase, also long after it
    std::function<void()> tellOpen;           // which purchases are open, to whoever asked last
    bool isSlow = false;                      // doesn't tell that by itself
    bool isDown = false;                      // knows no products
    bool isSilent = false;                    // doesn't answer by itself
    bool isKilled = false;                    // the game ends before it hears of a purchase
};
