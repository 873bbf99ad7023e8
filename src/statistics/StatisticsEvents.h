// Everything that the statistics are told, and which facts belong to it.
#pragma once

struct StatisticsEvent {
    const char* name;
    const char* fields; // with blanks between
};

namespace StatisticsEvents {

// From the program's start to the first screen
inline constexpr StatisticsEvent LOAD_STARTED{
    "EVENT_LOAD_STARTED", "referrer acquisitionChannel ipAddress loadStep loadTime loadType cohort "
                          "browserName browserVersion operatingSystem operatingSystemVersion"};
inline constexpr StatisticsEvent GAME_STARTED{
    "EVENT_GAME_STARTED",
    "userLevel loadTime loadType userXP loginReferrer cohort socID androidID gcID idfa idfv odin"};
inline constexpr StatisticsEvent DEVICE{
    "EVENT_DEVICE", "manufacturer deviceName deviceType operatingSystem operatingSystemVersion browserName "
                    "browserVersion userLanguage mobileCarrier fpVersion fps"};

// Levels
inline constexpr StatisticsEvent MISSION_STARTED{
    "EVENT_MISSION_STARTED",
    "userLevel missionName missionNumber isTutorial movesRemaining maximumMoves userXP goldBalance "
    "livesBalance movesBonus missionType missionLoadTime replay"};
inline constexpr StatisticsEvent MISSION_COMPLETED{
    "EVENT_MISSION_COMPLETED",
    "userLevel missionName missionNumber isTutorial movesRemaining maximumMoves userXP goldBalance "
    "livesBalance movesBonus missionType replay"};
inline constexpr StatisticsEvent MISSION_FAILED{
    "EVENT_MISSION_FAILED",
    "userLevel missionName missionNumber isTutorial movesRemaining maximumMoves userXP goldBalance "
    "livesBalance movesBonus missionType incompleteTasks replay"};
inline constexpr StatisticsEvent MISSION_ABANDONED{
    "EVENT_MISSION_ABANDONED",
    "userLevel missionName missionNumber isTutorial movesRemaining maximumMoves userXP goldBalance "
    "livesBalance movesBonus missionType incompleteTasks missionLoadTime replay"};
inline constexpr StatisticsEvent LEVEL_UP{"EVENT_LEVEL_UP", "userLevel userXP levelUpName"};
inline constexpr StatisticsEvent BOOSTER_USED{
    "EVENT_BOOSTER_USED",
    "userLevel userXP itemType itemName goldBalance livesBalance missionName missionNumber movesRemaining "
    "maximumMoves missionType incompleteTasks replay"};

// Lessons
inline constexpr StatisticsEvent TUTORIAL_STARTED{
    "EVENT_TUTORIAL_STARTED", "userLevel tutorialType tutorialName tutorialNumber missionName missionNumber"};
inline constexpr StatisticsEvent TUTORIAL_STEP{"EVENT_TUTORIAL_STEP",
                                               "userLevel tutorialType tutorialName tutorialNumber "
                                               "tutorialStepName tutorialStepNumber missionName "
                                               "missionNumber"};
inline constexpr StatisticsEvent TUTORIAL_COMPLETED{
    "EVENT_TUTORIAL_COMPLETED",
    "userLevel tutorialType tutorialName tutorialNumber missionName missionNumber"};

// Heroes, boosters and other features
inline constexpr StatisticsEvent FEATURE_UNLOCKED{
    "EVENT_FEATURE_UNLOCKED", "userLevel userXP featureType featureID featureName unlockReason"};
inline constexpr StatisticsEvent FEATURE_USED{
    "EVENT_FEATURE_USED",
    "userLevel userXP featureType featureID featureName featureUseType goldBalance livesBalance missionName "
    "missionNumber movesRemaining maximumMoves missionType incompleteTasks replay"};

// Friends
inline constexpr StatisticsEvent INVITE_SENT{
    "EVENT_INVITE_SENT",
    "recipients uniqueTracking inviteType userLevel userXP goldBalance livesBalance refParam"};
inline constexpr StatisticsEvent MESSAGE_SENT{
    "messageSent",
    "recipients userLevel userXP goldBalance livesBalance eventObject eventAction uniqueTracking"};
inline constexpr StatisticsEvent MESSAGE_RECEIVED{
    "EVENT_MESSAGE_RECEIVED",
    "senderID userLevel userXP goldBalance livesBalance eventObject eventAction refParam uniqueTracking"};
inline constexpr StatisticsEvent GIFT_SENT{"EVENT_GIFT_SENT",
                                           "recipientID userLevel userXP goldBalance livesBalance gift"};
inline constexpr StatisticsEvent GIFT_RECEIVED{
    "EVENT_GIFT_RECEIVED", "senderID userLevel userXP goldBalance livesBalance gift giftAccepted"};
inline constexpr StatisticsEvent POST_SENT{
    "postSent", "userLevel userXP goldBalance livesBalance eventObject eventAction refParam uniqueTracking"};

// The shop, and the rest
inline constexpr StatisticsEvent TRANSACTION{"EVENT_TRANSACTION", "price currency amount type name"};
inline constexpr StatisticsEvent SHOP_ENTERED{
    "EVENT_SHOP_ENTERED",
    "userLevel userXP goldBalance livesBalance isLastMissionFailed shopType shopID shopName"};
inline constexpr StatisticsEvent DAILY_BONUS_COLLECTED{"dailyBonusCollected",
                                                       "userLevel userXP itemAmount itemType itemName"};
inline constexpr StatisticsEvent UI_INTERACTION{"uiInteraction", "UIAction UIType UIName UILocation"};

}
