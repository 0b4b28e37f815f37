/*
 * Tries the small helpers of the foundation one by one: preferences, texts, device shape, files,
 * geometry, pooling, network time, pause events and the advertising id. Most are plain calls with
 * a known answer. The last ones and the pool need Engine::Step between a call and its check,
 * because their work is finished in a later frame.
 */
#include "engine/app/App.hpp"
#include "engine/app/AppInfo.hpp"
#include "engine/app/Screen.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/touch/Touch.hpp"
#include "game/foundation/DateTimeUtility.hpp"
#include "game/foundation/FileUtilities.hpp"
#include "game/foundation/GlobalEventsManager.hpp"
#include "game/foundation/Pools.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/foundation/StringExtensions.hpp"
#include "game/foundation/TransformUtil.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "services/android/AdvertisingId.hpp"
#include "tests/support/Test.hpp"

using namespace Core::Utility;
using namespace PellucorGames::Jorbitt;
using Utilities::DateTimeUtility::ReadReply;

namespace {

TEST(PrefsExt, KeepsTruthAndDates) {
  EXPECT_TRUE(PrefsExt::GetBool("b", true));
  Preferences::SetInt("b", 2);
  // A stored 2 is not true, and since something is stored the fallback doesn't count either.
  EXPECT_FALSE(PrefsExt::GetBool("b", true));
  auto date = Date::Of(2026, 2, 3, 4, 5, 6, DateKind::Utc), fallback = Date::Of(2000, 1, 1);
  PrefsExt::SetDate("d", date);
  EXPECT_EQ(PrefsExt::GetDate("d", fallback), date);
  Preferences::SetText("d", "soon");
  // A text that is no date gives the fallback instead of an error.
  EXPECT_EQ(PrefsExt::GetDate("d", fallback), fallback);
  Date read;
  EXPECT_TRUE(DateTimeExt::TryParseDateTime(DateTimeExt::Convert(date), read));
  EXPECT_EQ(read, date);
  EXPECT_FALSE(DateTimeExt::TryParseDateTime("", read));
  // Hours run on past a day, and a negative span shows as zero.
  EXPECT_EQ(DateTimeExt::ToTimeString(TimeSpan::FromHours(100)), "100:00:00");
  EXPECT_EQ(DateTimeExt::ToTimeString(TimeSpan::FromSeconds(-1)), "00:00:00");
}

TEST(StringExtensions, PlainTexts) {
  // Unicode doesn't split Đ into a D and an accent, so taking accents off is not enough for this
  // letter.
  EXPECT_EQ(StringExtensions::StripVietnameseAccent("Đường"), "Duong");
  EXPECT_EQ(StringExtensions::StripWhiteSpace("a b\tc"), "ab\tc");
  // 3725 seconds are 1 hour, 2 minutes and 5 seconds; the hour is not shown.
  EXPECT_EQ(StringExtensions::ConvertToReadableTimeFormat(3725), "02:05");
  EXPECT_EQ(StringExtensions::CalculateMD5Hash("abc"), "900150983CD24FB0D6963F7D28E17F72");
  for (auto& [a, b, distance] :
       {std::tuple("book", "back", 2), std::tuple("flaw", "lawn", 2), std::tuple("ab", "ba", 2)}) {
    EXPECT_EQ(LevenshteinDistance::Compute(a, b), distance);
    EXPECT_EQ(LevenshteinDistance::GetDamerauLevenshteinDistance(a, b), distance);
  }
}

TEST(DeviceUtil, ShapeAndSizeDecide) {
  // The diagonals are about 6.6 and 7.8 inches, with sides of 2.2 and 1.7 to one. Without a dpi
  // the size can't be worked out, and the same shape counts as a phone.
  for (auto& [width, height, dpi, type] :
       {std::tuple(1080, 2400, 400, DeviceType::Phone), std::tuple(1200, 2000, 300, DeviceType::Tablet),
        std::tuple(1200, 2000, 0, DeviceType::Phone)}) {
    Screen::width = width, Screen::height = height, Screen::dpi = static_cast<float>(dpi);
    EXPECT_EQ(DeviceUtil::GetDeviceType(), type) << width;
  }
}

TEST(FileUtilities, FilesStayInTheirFolder) {
  using namespace FileUtilities;
  EXPECT_FALSE(DeserializeObjectFromFile("none.dat"));
  SerializeObjectToFile("text äö", "one.dat");
  EXPECT_EQ(DeserializeObjectFromFile("one.dat"), "text äö");
  EXPECT_EQ(SanitizeFileName("a/b."), "a_b_");
  EXPECT_EQ(FormatJson(R"({"a":[1,2]})"), "{\n  \"a\": [\n    1,\n    2\n  ]\n}");
  // The brace and the escaped quote belong to the text: neither may open a level or end the
  // string.
  EXPECT_EQ(FormatJson(R"({"a":"x:{\"y"})"), "{\n  \"a\": \"x:{\\\"y\"\n}");
  EXPECT_EQ(Md5("none"), "");
  SaveFile("abc", "abc.txt");
  EXPECT_EQ(Md5("abc.txt"), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(CreateMD5("abc"), "900150983CD24FB0D6963F7D28E17F72");
  DeleteFile("abc.txt");
  // Deleting a file that is already gone is no error.
  DeleteFile("abc.txt");
  EXPECT_FALSE(IsFileExist("abc.txt"));
  // A path that leads out of the data folder is refused before anything is written.
  EXPECT_THROW(SaveFile("x", "../outside.txt"), InvalidArgument);
  EXPECT_FALSE(Files::Exists(AppInfo::facts.dataFolder + "/../outside.txt"));
}

TEST(TransformUtil, LinesThatMeet) {
  using namespace TransformUtil;
  // Touching at an end counts as meeting, while two pieces that overlap on one line do not.
  EXPECT_TRUE(LineSegmentsIntersection({0, 0}, {2, 0}, {2, 0}, {2, 5}));
  EXPECT_FALSE(LineSegmentsIntersection({0, 0}, {2, 0}, {1, 0}, {3, 0}));
  EXPECT_FALSE(LineSegmentsIntersection({0, 0}, {2, 0}, {3, -1}, {3, 1}));
  Vector2 from = {-0.2f, -1.7f}, to = {1.7f, 0.4f};  // a straight stroke doesn't cross itself
  auto at = [&](int fifths) { return Lerp(from, to, static_cast<float>(fifths) / 5); };
  // It starts at 2 because the piece from 1 to 2 shares a point with the first one and would count
  // as meeting. Rounding leaves the others not quite parallel, which must not pass for a crossing.
  for (int i = 2; i < 5; ++i) EXPECT_FALSE(LineSegmentsIntersection(at(i), at(i + 1), at(0), at(1))) << i;
  Vector2 point;
  bool isInside = true;
  // Here the lines go on beyond their ends: they meet at x = 3, outside the first piece, which
  // isInside tells.
  EXPECT_TRUE(TryGetIntersection({0, 0}, {2, 0}, {3, -1}, {3, 1}, point, isInside));
  EXPECT_EQ(point, (Vector2{3, 0}));
  EXPECT_FALSE(isInside);
  auto rect = NewObject("Rect", nullptr);
  rect->SetSize({100, 50});
  auto corner = rect->ToWorld(rect->LocalCorner());
  SetPivot(rect, {0, 1});
  // The local corner changes with the pivot, so the object must have been moved to keep it in
  // place in the world.
  EXPECT_EQ(rect->ToWorld(rect->LocalCorner()), corner);
}

TEST(SceneObjectPool, KeepsNoMoreThanItsLimit) {
  SceneObjectPool pool;
  auto original = NewObject("Ball", nullptr), box = NewObject("Pool", nullptr);
  pool.Initialize(original, nullptr, box, nullptr, nullptr, nullptr, true, 3, 3);
  EXPECT_EQ(pool.CountInactive(), 3);
  List<Ref<SceneObject>> taken;
  // Three are there from the start and the fourth is made on demand. When all come back, the
  // fourth exceeds the limit and is destroyed.
  for (int i = 0; i < 4; ++i) taken.push_back(pool.Get());
  for (auto& ball : taken) pool.Release(ball);
  ExpectLog("released twice");
  pool.Release(taken[0]);
  Engine::Step();
  EXPECT_EQ(pool.CountInactive(), 3);
  // This counts the objects made since the start or the last Clear, including the destroyed one.
  EXPECT_EQ(pool.CountAll(), 4);
  EXPECT_TRUE(taken[3].WasDestroyed());
  pool.Clear();
  pool.Get();
  EXPECT_EQ(pool.CountAll(), 1);
}

std::string TimeReply(uint32_t seconds, uint32_t fraction) {
  // An NTP reply has 48 bytes, and the time it was sent stands in the last eight: seconds from
  // byte 40, the fraction from byte 44, highest byte first. So 10 becomes 0, 0, 0, 10.
  std::string reply(48, '\0');
  for (int i = 0; i < 4; ++i) {
    reply[static_cast<size_t>(40 + i)] = static_cast<char>(seconds >> (24 - 8 * i));
    reply[static_cast<size_t>(44 + i)] = static_cast<char>(fraction >> (24 - 8 * i));
  }
  return reply;
}

TEST(NetworkTime, OnlyWholeRepliesCount) {
  // NTP counts from 1900, and 3913056000 seconds lead to the start of 2024. The fraction is in
  // parts of 2 to the 32nd, so 1 << 31 is half a second.
  auto time = ReadReply(TimeReply(3913056000u, 1u << 31));
  ASSERT_TRUE(time);
  EXPECT_EQ(*time, Date::Of(2024, 1, 1) + TimeSpan::FromSeconds(0.5));
  // The 32-bit counter runs over in 2036, so small numbers belong to the time after that. Zero
  // seconds mean that no time was given.
  EXPECT_EQ(ReadReply(TimeReply(10, 0))->Parts().year, 2036);
  EXPECT_FALSE(ReadReply(TimeReply(0, 5)));
  EXPECT_FALSE(ReadReply(TimeReply(3913056000u, 0).substr(0, 47)));
}

TEST(PauseState, SavesOnEachChange) {
  GlobalEventsManager::Inject();
  PauseStateManager::Inject();
  std::string told, back;
  GlobalEventsManager::Save.Subscribe(NoOwner, [&] { told += "s"; });
  PauseStateManager::Paused.Subscribe(NoOwner, [&](bool, bool paused) { told += paused ? "1" : "0"; });
  App::SetFocus(false);
  App::SetPaused(true);
  App::SetPaused(false);
  App::SetFocus(true);
  // Losing the focus and being paused overlap, so four calls make two saves and not four.
  EXPECT_EQ(std::count(told.begin(), told.end(), 's'), 2);
  GlobalEventsManager::OnSystemBackButtonClickedOnAndroid.Add(
      NoOwner, [&](const std::string& name) { back += "[" + name + "]"; });
  Touch::Back();
  Engine::Step();
  GlobalEventsManager::SetActiveUI("Shop");
  Touch::Back();
  Engine::Step();
  // The back key passes on the name of the active UI, which is empty until one is set.
  EXPECT_EQ(back, "[][Shop]");
  App::Quit();
  EXPECT_EQ(std::count(told.begin(), told.end(), 's'), 4) << "the lost focus, then the end";
}

TEST(AdvertisingId, IsReadOnce) {
  std::string first, second;
  AdIdUtility::FetchAndDo([&](const std::string& id) { first = id; });
  EXPECT_EQ(first, "");
  // The first answer comes with a later frame; after that the id is known, and the second call
  // answers before it returns.
  Engine::Step();
  AdIdUtility::FetchAndDo([&](const std::string& id) { second = id; });
  EXPECT_EQ(second, first);
  EXPECT_FALSE(first.empty());
}

}  // namespace
