/*
 * Checks how the game finds its texts: the device's language picks the first table, a later change
 * picks another, and whatever a table lacks comes from English. The fixture sets an asset folder
 * and the device language en, and a test that wants other facts overwrites them before
 * GlimmetTableBridge::Inject() starts the service, which reads them. After that, a change of
 * language reaches listeners, text components and views. Expected log lines are announced with
 * ExpectLog before the call that writes them.
 */
#include "engine/app/AppInfo.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/foundation/glimmet/LanguageTables.hpp"
#include "game/foundation/glimmet/LocalizationUtility.hpp"
#include "game/foundation/glimmet/LocalizedViews.hpp"
#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "tests/support/Finger.hpp"

using namespace PellucorGames::GlimmetModule;
using Core::Managers::LocalizationManager;

namespace {

struct LocalizationTest : testing::Test {
  void SetUp() override {
    Assets::AddRoot("tests/assets");
    // Set anew before each test, because several tests below point the folder elsewhere or change
    // the language.
    AppInfo::facts.readOnlyFolder = "tests/assets";
    AppInfo::facts.language = "en";
  }
};

TEST_F(LocalizationTest, TheDeviceDecidesFirstAndThePlayerThen) {
  // The device's zh-hans is reduced to zh, and the short code is also what gets stored in the
  // preferences.
  AppInfo::facts.language = "zh-hans";
  GlimmetTableBridge::Inject();
  EXPECT_TRUE(Glimmet::Instance().Ready());
  EXPECT_EQ(Glimmet::ActiveLanguageCode, "zh");
  EXPECT_EQ(Preferences::GetText("PrefActiveLanguage"), "zh");
  EXPECT_EQ(Glimmet::Get("Play", "?"), "开始");
  std::string told;
  // Subscribing calls the listener at once with the current code, so told starts with zh before
  // anything changes. The listener reads a text too, which proves that the new table is in place
  // by the time listeners hear of it.
  Glimmet::Subscribe(NoOwner, [&](const std::string& code) { told += code + " " + Glimmet::Get("Play", "?") + ","; });
  EXPECT_TRUE(Glimmet::ChangeLanguage(Language::German));
  EXPECT_EQ(told, "zh 开始,de Spielen,");
  bool changed = true;
  EXPECT_EQ(LocalizationUtility::FetchCurrentLanguage(), "de");
  AppInfo::facts.language = "pl";
  EXPECT_EQ(LocalizationUtility::GetSystemLanguage(changed), "en");
  EXPECT_TRUE(changed);
  ExpectLog("Cannot find a xx in existing locales.");
  EXPECT_FALSE(Glimmet::ChangeLanguageByCode("xx"));
  // The empty piece between the two commas has to be passed over. Discarding de, the language in
  // use, falls back to English, so the checks below read English texts.
  Glimmet::SetDiscardedLanguages("ar,,de");
  EXPECT_EQ(Glimmet::ActiveLanguageCode, "en");
  EXPECT_EQ(Glimmet::Get("Note", ""), "two\nlines");
  // A line of a table is a key, an equals sign and a value, and only the first equals sign divides
  // them: the value here keeps its own.
  EXPECT_EQ(Glimmet::Get("Sum", ""), "a = b");
  EXPECT_EQ(Glimmet::GetFormatted("Level", "7", ""), "Level 7");
  // The last argument replaces a missing key and is itself a pattern, so "No {0}" with 7 gives "No
  // 7".
  EXPECT_EQ(Glimmet::GetFormatted("Nothing", "7", "No {0}"), "No 7");
  ExpectLog("Error occured on GetFormatted"), ExpectLog("no value for");
  // With one argument given, {5} has nothing to take. The pattern comes back unfilled and the
  // trouble goes to the log instead of being thrown at the caller.
  EXPECT_EQ(Glimmet::GetFormatted("Nothing", "7", "No {5}"), "No {5}");
}

TEST_F(LocalizationTest, AMissingFileDoesNotBlockTheNextSwitch) {
  GlimmetTableBridge::Inject();
  // The start went well, and only then does the folder vanish, so the load of tr fails. The switch
  // to ja afterwards shows that a failed load leaves nothing behind that holds up the next one.
  AppInfo::facts.readOnlyFolder = "/nowhere";
  ExpectLog("there is no file");
  Glimmet::ChangeLanguageByCode("tr");
  AppInfo::facts.readOnlyFolder = "tests/assets";
  Glimmet::ChangeLanguageByCode("ja");
  EXPECT_EQ(Glimmet::Get("Play", "?"), "プレイ");
}

TEST_F(LocalizationTest, AStartWithoutTheLanguagesFileIsInEnglish) {
  AppInfo::facts.language = "tr";
  AppInfo::facts.readOnlyFolder = TemporaryFolder();
  // This folder gets an English table and nothing else, neither a list of languages nor a table
  // for tr, so the device's wish cannot be met. It is written before Inject, which reads it.
  Files::Write(TemporaryFolder() + "/Languages/en.txt", "Play = Go");
  ExpectLog("there is no file");
  GlimmetTableBridge::Inject();
  EXPECT_EQ(Glimmet::Get("Play", "?"), "Go");
}

// A full or locked disk must not cost the player every text.
TEST_F(LocalizationTest, TextsNeedNoRoomOnTheDisk) {
  // A plain file takes the name Languages, so no folder of that name can be made there. The texts
  // must then come straight from the assets.
  Files::Write(AppInfo::facts.dataFolder + "/Languages", "in the way");
  Preferences::SetInt("PlayerPrefsFirstLangInitialization", 1);
  ExpectLog("cannot make the folder");
  GlimmetTableBridge::Inject();
  EXPECT_EQ(Glimmet::Get("Play", "?"), "Play");
}

TEST_F(LocalizationTest, AByteOrderMarkIsNoPartOfTheFirstKey) {
  // The three bytes are the UTF-8 byte order mark. If they stayed, they would belong to the first
  // key, and Find("Play") would fail although the table looks right in an editor.
  LanguageTables::Add("xx",
                      "\xEF\xBB\xBF"
                      "Play = Go\nStop = Halt");
  LanguageTables::SetCurrent("xx");
  std::string text;
  EXPECT_TRUE(LanguageTables::Find("Play", text));
  EXPECT_EQ(text, "Go");
}

TEST_F(LocalizationTest, WhatALanguageLacksIsShownInEnglish) {
  GlimmetTableBridge::Inject();
  // The table xx knows Stop but not Play, so Play is listed as a gap and the label shows the
  // English word.
  LanguageTables::Add("xx", "Stop = Halt");
  LanguageTables::SetCurrent("xx");
  EXPECT_TRUE(LanguageTables::Gaps().Contains("the language xx lacks the text Play"));
  auto object = NewObject("label", nullptr);
  auto field = object->Add<PlainText>();
  auto localized = object->Add<LocalizedText>();
  localized->SetKey("Play");
  EXPECT_EQ(field->text, "Play");
  ExpectLog("no language has the text \"Paly\"");
  // A key that no table has, English included, is shown as it stands and named in the log.
  localized->SetKey("Paly");
  EXPECT_EQ(field->text, "Paly");
}

TEST_F(LocalizationTest, AViewFollowsItsList) {
  GlimmetTableBridge::Inject();
  auto object = NewObject("page", nullptr);
  // The page sleeps while its list is filled in, so the view finds the list complete when it is
  // activated.
  object->SetActive(false);
  auto view = object->Add<AutoLocalizedView>();
  auto field = NewObject("a", object)->Add<RichText>(), late = NewObject("b", object)->Add<RichText>();
  view->LocalizedTexts = {{"Play", field}};
  object->SetActive(true);
  EXPECT_EQ(field->text, "Play");
  // The list is exchanged without a word to the view. The switch to de shows that it reads the
  // list afresh: late gets its text though it was not listed before, and field now follows Level
  // instead of Play.
  view->LocalizedTexts = {{"Play", late}, {"Level", field}};
  Glimmet::ChangeLanguageByCode("de");
  EXPECT_EQ(late->text, "Spielen");
  EXPECT_EQ(field->text, Glimmet::Get("Level", "?"));
}

TEST_F(LocalizationTest, ArabicPlacesCanBeFilled) {
  // The places use an Arabic-Indic zero and an extended Arabic-Indic one, the latter with a
  // format. For en nothing changes. For ar both digits become 0 and 1, which the formatter
  // understands, N0 stays, and the doubled braces are left alone because they stand for literal
  // ones.
  std::string text = "{٠} و {۱:N0} {{٢}}";
  LocalizationUtility::FixFormattedNumeralsInRtl("en", text);
  EXPECT_EQ(text, "{٠} و {۱:N0} {{٢}}");
  LocalizationUtility::FixFormattedNumeralsInRtl("ar", text);
  EXPECT_EQ(text, "{0} و {1:N0} {{٢}}");
  GlimmetTableBridge::Inject();
  Glimmet::ChangeLanguageByCode("ar");
  EXPECT_NE(Glimmet::GetFormatted("Level", "X", "").find("X"), std::string::npos);
}

TEST_F(LocalizationTest, APageSpeaksTenLanguages) {
  GlimmetTableBridge::Inject();
  auto canvas = NewObject("canvas", nullptr);
  canvas->Add<Canvas>();
  auto back = NewObject("back", canvas);
  back->anchorMin = {0, 0}, back->anchorMax = {1, 1};
  back->Add<RawImage>()->color = {0.97f, 0.95f, 0.9f, 1};
  auto page = NewObject("page", canvas);
  page->SetActive(false);
  auto view = page->Add<EnhancedLocalizedView>();
  float y = 800;
  for (std::string key : {"Play", "Level", "Task", "Thanks", "Leave", "Settings", "Hint", "Next", "Coins", "Advice"}) {
    auto row = NewObject(key, page);
    // Ten rows, 160 high and 178 apart, run from y = 800 down to 800 - 9 * 178 = -802.
    row->SetSize({950, 160}), row->SetLocalPosition({0, y}), y -= 178;
    row->Add<RawImage>();
    auto field = NewObject("text", row)->Add<RichText>();
    field->object->SetSize({900, 150});
    field->fontSize = 44, field->color = {0.2f, 0.2f, 0.3f, 1};
    view->LocalizedTexts.push_back({key, field});
  }
  page->SetActive(true);
  for (auto& [language, name] : Glimmet::GetActiveLanguages()) {
    Glimmet::ChangeLanguage(language);
    Engine::Step();
    // Index 2 is the row Task, taken as a sample. Its direction has to agree with the language
    // that was just set.
    EXPECT_FALSE(view->LocalizedTexts[2].Value->text.empty());
    EXPECT_EQ(view->LocalizedTexts[2].Value->rightToLeft, LocalizationUtility::IsRtlLanguage());
    LookAt("language-" + LanguageInfo::CodeOf(language));
  }
}

// At any frame rate, and after any change of the language.
TEST_F(LocalizationTest, RightToLeftLinesBreakWhereAReaderWould) {
  // The words stand in the order in which they are seen: alef, which a right-to-left reader reads
  // first, comes last in the string. Once the text is broken into lines, the first line must begin
  // with alef and not with "fourth".
  std::string shown = "fourth third second \u05D0";
  // Any key now yields shown, so assigning shown and raising languageChanged has the effect of a
  // switch of language.
  LocalizedText::lookUp = [&](const std::string&) { return shown; };
  auto object = NewObject("text", nullptr);
  auto field = object->Add<PlainText>();
  object->Add<LocalizedText>()->key = "Any";
  object->SetSize({500, 500});
  // Raises the change, gives the layout 0.2 seconds, and cuts out the part of the field's text
  // that its first line covers.
  auto firstLine = [&] {
    LocalizedText::languageChanged.Raise();
    Engine::Run(0.2f);
    auto& line = field->Lines()[0];
    return Trim(Cut(field->text, line.first, line.count));
  };
  // The text has to be in the field before its preferred width is measured. Sixty percent of that
  // width then forces a break.
  firstLine();
  object->SetWidth(field->PreferredSize().x * 0.6f);
  auto arabic = firstLine();
  EXPECT_TRUE(arabic.starts_with("\u05D0 ")) << arabic;
  EXPECT_TRUE(field->rightToLeft);
  shown = "first second";
  EXPECT_TRUE(firstLine().starts_with("first"));
  EXPECT_FALSE(field->rightToLeft);
  shown = "fourth third second \u05D0";
  // The same text after a left-to-right one must break as it did before, so nothing of the earlier
  // layout or direction may linger.
  EXPECT_EQ(firstLine(), arabic);
}

TEST_F(LocalizationTest, TheManagerCountsPlaces) {
  auto manager = LocalizationManager::Instance();
  manager->Initialize(nullptr);
  EXPECT_TRUE(LocalizationManager::IsReady());
  EXPECT_EQ(manager->LocalizedLevelText("12"), "Level 12");
  EXPECT_EQ(LocalizationManager::Numbered("Title", 2), "Title 2");
  EXPECT_EQ(manager->GetLanguageList().Count(), 10);
  ExpectLog("Can't set language to de, in discard list."), ExpectLog("Can't set language to en, in discard list.");
  // Ten languages less de and en leave eight. The empty piece after the last comma counts for
  // nothing.
  manager->SetDiscardedCodes("de,en,");
  EXPECT_FALSE(manager->TrySetLanguage("de"));
  EXPECT_EQ(manager->GetLanguageList().Count(), 8);
  EXPECT_TRUE(manager->TrySetLanguage("ar"));
  // In Arabic the number goes in front: "2 Title", where English had "Title 2".
  EXPECT_EQ(LocalizationManager::Numbered("Title", 2), "2 Title");
}

TEST(Localization, AMissingConfigurationReadsAsTheDefaults) {
  // With no configuration to find, the list of locales is empty and de cannot be converted. The
  // call returns false but still fills code with the default it was given, so a caller may use
  // code either way.
  Assets::SetRoot("nowhere");
  EXPECT_TRUE(Glimmet::ActiveLocales().empty());
  std::string code;
  EXPECT_FALSE(LocalizationUtility::TryConvertLanguageCode("de", "en", code));
  EXPECT_EQ(code, "en");
  EXPECT_EQ(LanguageInfo::CodeOf(static_cast<Language>(99)), "en");
}

}  // namespace
