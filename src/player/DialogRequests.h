// What the screens and dialogs of the game are shown with. Whoever opens one needs nothing else of it:
//
//     dialogManager->show(EnterLevel{12});
//
// The classes that answer stand in the rooms of their features, whose Register.cpp binds the two. Requests
// that only one room makes are declared in that room.
#pragma once

#include "framework/dialogs/ShowRequest.h"
#include "platform/basics/Json.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

struct StuffItemVO;

// ---- Screens between levels

struct Start {};         // the first screen
struct Lobby {};         // the map of all levels
struct Home {};          // where the heroes live
struct EventLocation {}; // the map of a timed event

// ---- Levels

struct PlayLevel { // the screen on which it is played
    int level = 1;
    std::shared_ptr<const Json> levelTop; // scores of friends
};
struct EnterLevel { // its goals, the hero who goes along, the friends' scores
    int level = 0;

    Needs needs() const { return {.place = Needs::MAP, .level = level}; }
};
struct EnterBossLevel {
    int level = 0;

    Needs needs() const { return {.place = Needs::MAP, .level = level}; }
};
struct LeaveLevel { // asks whether to give up the running level
    Needs needs() const { return {.place = Needs::LEVEL}; }
};
struct OverCombinations {}; // no move is left: the level can be played again
struct OutOfMoves {         // more can be had
    int level = 0;
    const char* offer = ""; // an item of the shop

    Needs needs() const { return {.place = Needs::LEVEL}; }
};
struct Defeat {
    int level = 0;
    bool isBoss = false;
    bool isOverCombination = false; // no move was possible any more

    Needs needs() const { return {.place = Needs::LEVEL}; }
};
struct Victory {
    int level = 0;
    int points = 0;
    int stars = 0;
    bool isBoss = false;
};
struct OvertakeFriend { // the player has come further than a friend
    std::string friendID;
    int level = 0; // where the friend stands
};
struct BeatFriendRecord { // the player is the best of all friends now
    int level = 0;
    std::shared_ptr<const Json> levelTop; // [{user_id, score}], the best first
};
struct FinishLocation { // its last level was won
    int location = 0;
};

// ---- Heroes and boosters

struct HeroLevelUp { // a hero has opened or has reached its next level
    int heroID = 0;
    int heroLevel = 1;
    bool showSkillsDialog = false; // that of the skills comes back afterwards

    Needs needs() const { return {.heroID = heroID}; }
};
struct HeroSkills { // of one hero; of the cat where none is named
    int heroID = 0;

    // Where the player lacks this hero, the next one is shown.
    Needs needs() const { return {.heroID = Needs::ANY_HERO}; }
};
struct ChargeHeroSkill { // sells a full charge of the active hero's skill
    bool isUsefulSkill = false;
};
struct BoosterDiscovered { // the player has come far enough for it
    std::shared_ptr<const StuffItemVO> item;
    std::vector<std::shared_ptr<const StuffItemVO>> others = {}; // that are announced after it
    int level = 0;                                               // that has brought them

    Needs needs() const { return {.level = level}; }
};
struct BuyBooster {}; // for a player who has not moved for long

// ---- Shop

struct CashShop {}; // sells coins for money
struct BuyLife {    // with a level it opens that level once there is a life
    int level = 0;
    int levelType = -1;
    bool isReplay = false; // the level goes on on the same screen

    Needs needs() const { return isReplay ? Needs{.place = Needs::LEVEL} : Needs{.level = level}; }
};
struct BuyGoods { // one item of the shop, for coins
    std::shared_ptr<const StuffItemVO> item;
};
struct BuyVip { // without an item it is the one that suits the player
    std::shared_ptr<const StuffItemVO> item;
};
struct FirstPurchase {}; // a better price for the first one
struct StarterPack {};   // coins and boosters, sold once
struct SeasonalSale {};  // the same in a season's dress
struct PromotionPack {}; // after several lost levels
struct ShopSale {};      // goods of the shop, one after the other

// ---- Friends

struct Mail {};      // the player's letters, those of one kind together
struct EventMail {}; // the same one by one, on the map of an event
struct AskLives {    // the friend with this id stands first, where there is one
    std::string friendID;
};
struct InviteFriends {
    std::string friendID;
    ShowRequest next; // opens afterwards, where it is anything
};
struct AskResources {
    std::string friendID;
    ShowRequest next;
};
struct FbConnect {}; // offers a login with Facebook

// ---- Presents, news and events

struct EventInvitation {
    Needs needs() const { return {.place = Needs::MAP_OR_HOME}; }
};
struct EventInformation {};
struct EventAward { // of a level that was won
    int level = 0;

    Needs needs() const { return {.place = Needs::EVENT_MAP}; }
};
struct WheelOfFortune {};
struct DailyReward {
    bool isDue = false; // it comes only if a present is still due when its turn has come
};
struct News {};
struct RateGame {};
struct LocationPromo {};   // at the end of the map: other games
struct BannerPromo {};     // one picture of another game
struct OffersPromo {};     // presents for playing another game
struct SisterGameStrip {}; // hangs at the upper edge while the game goes on
