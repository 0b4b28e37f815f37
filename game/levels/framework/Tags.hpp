/*
 * Holds the names of a layer and of the tags as text constants, so that code can share one
 * spelling. The values have to match the names given to the objects, so changing one here alone
 * would break the search for it.
 */
#pragma once

// By which levels find their objects.
namespace Core {

namespace Layer {
constexpr const char* Questions = "Questions";
}  // namespace Layer

namespace Tag {
// The values equal their constants' names but for the last: an identifier cannot begin with a
// digit, so it carries Tag in front.
constexpr const char *Target = "Target", *Player = "Player", *VornImage = "VornImage",
                     *DCLevelContainer = "DCLevelContainer", *DCCanvas = "DCCanvas", *SSCamera = "SSCamera",
                     *SSLevelContainer = "SSLevelContainer", *Shield = "Shield", *Translate = "Translate",
                     *SettingsButton = "SettingsButton", *LevelNumberButton = "LevelNumberButton", *SubHint = "SubHint",
                     *SubSkip = "SubSkip", *SSCanvas = "SSCanvas", *GiftIcoRewarded = "GiftIcoRewarded",
                     *GiftIcoInsta = "GiftIcoInsta", *RingBlock = "RingBlock", *Water = "Water", *Poison = "Poison",
                     *ShopButton = "ShopButton", *WatchAds = "WatchAds", *AdPanel = "AdPanel",
                     *MainWatchAds = "MainWatchAds", *Tag94ImageTypeAnswerPanel = "94ImageTypeAnswerPanel";
}

}  // namespace Core
