// Facebook's prices for paying with the phone bill, country by country.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"

#include <optional>
#include <string>
#include <vector>

class Social;
class SystemManager;

struct PricepointVO {
    std::string country, currency, id;
    double payerAmount = 0;
    std::string payoutBaseAmount;
    int buingCoins = 0;
    double USDExchangeInverse = 0;

    std::string toString() const; // for the log
    bool operator==(const PricepointVO&) const = default;
};

struct PricepointVOCombiner {
    std::string country;
    std::vector<PricepointVO> pricepointVOVec;
};

// What Facebook says about the ways in which the player can pay.
class FBMobilePricepointModel : public EventDispatcher {
public:
    static constexpr const char* LOG = "FBMobilePricepointModel";
    static constexpr Event<> LOAD_USER_CURRENCY{"loadUserCurrency"}, CHANGE_PRICEPOINT{"changePricepoint"};

    struct PaymentInfo {
        std::string currencyType;       // the player's own
        double USDExchangeInverse = -1; // how much of it a dollar is
        std::vector<PricepointVOCombiner> pricepointVOCombinerVec;
        std::string predictedMobileCountryName;
        double currencyOffset = -1, USDExchange = -1;
    };

    explicit FBMobilePricepointModel(double oneCoinPrice) : _oneCoinPrice(oneCoinPrice) {}

    void loadUserPricepointData(Social& social); // a wrong answer changes nothing
    const PaymentInfo& info() const { return _info; }

private:
    void parsePaymentData(const Json& answer);
    PaymentInfo read(const JsonReader& answer) const;

    double _oneCoinPrice;
    PaymentInfo _info;
    Alive _alive;
};

class MobilePricepointController : public EventDispatcher {
public:
    static constexpr const char* LOG = "MobilePricepointController";
    static constexpr Event<> LOAD_USER_CURRENCY{"loadUserCurrency"},
        CHANGE_PRICEPOINT_STATUS{"changePricepointStatus"}, CHANGE_COUNTRY{"changeCountryName"};

    // The price of one coin is in dollars. The player must be registered before.
    MobilePricepointController(SystemManager& systemManager, double oneCoinPrice, bool isSwitchedOn);

    void loadUserPricepointData(); // asks Facebook; when switched on, the first login there does so

    std::string currencyType() const { return _model ? _model->info().currencyType : ""; }
    double USDExchangeInverse() const { return _model ? _model->info().USDExchangeInverse : 1; }
    bool isAvailableMobilePricepoint() const { return _isAvailable; }
    bool isOffered() const; // they are available, and the player is one of Facebook

    const std::string& currentMobileCountryName() const { return _country; }
    void nextCounty();
    const PricepointVOCombiner* getCurrentPricepointVOCombiner() const;
    // Where the country has more than that, its first two and its last ones.
    std::optional<PricepointVOCombiner> getTruncatedCurrentPricepointVOCombiner(int slots) const;

private:
    void pricepointsChanged();

    SystemManager& _systemManager;
    double _oneCoinPrice;
    std::optional<FBMobilePricepointModel> _model;
    std::string _country;
    bool _isAvailable = false;
    Listener _loginListener, _currencyListener, _pricepointsListener;
};
