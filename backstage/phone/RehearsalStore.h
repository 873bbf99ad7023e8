// A store that charges nothing. Its sheet has the buttons "BtnRehearsalBuy" and "BtnRehearsalCancel".
#pragma once

#include "backstage/Seal.h"
#include "backstage/phone/Service.h"
#include "backstage/phone/Sheet.h"
#include "platform/phone/PhoneServices.h"

namespace backstage {

class RehearsalStore : public Purchases, Service {
public:
    RehearsalStore(Traffic& traffic, const Seal& seal, Folder& folder, const Folder& content,
                   const std::string& user);

    bool supported() const override { return !_traffic.isGone("store/buy"); }
    void loadProducts(const std::vector<std::string>& ids,
                      std::function<void(std::optional<std::vector<StoreProduct>>)> done) override;
    void buy(const std::string& productId, const std::string& buyer,
             std::function<void(StoreOutcome, const StorePurchase&)> done) override;
    void loadOpenPurchases(std::function<void(std::vector<StorePurchase>)> done) override;
    void acknowledge(const StorePurchase& purchase) override;
    void close(const StorePurchase& purchase) override;

private:
    void showSheet(const std::string& productId, std::function<void(bool isBought)> answered);
    StorePurchase purchase(const std::string& orderId, const Json& sold) const;
    std::optional<StorePurchase> sell(const std::string& productId, const std::string& buyer);

    const Seal& _seal;
    Folder& _folder;
    const Folder& _content;
    // Of the purchases that are paid and not yet closed: {order: {product, buyer}}. A code that was redeemed
    // has no buyer and is just {order: product}.
    std::string _file;
    std::unique_ptr<Sheet> _sheet;
};

}
