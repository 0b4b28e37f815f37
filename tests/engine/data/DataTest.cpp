/*
 * Checks that values survive their way into text or files and back: formatted numbers and dates,
 * JSON records, preferences, plus the rules for file names, seeded random numbers and tasks. The
 * preference tests share one static store that Preferences::Open points at a file. They set
 * values, save or let the engine advance, then open the same file again, so what they read must
 * have come from disk. Damage is made by writing to the file directly, past the store, which
 * leaves the earlier copy beside it untouched. Engine::Step and Engine::Run drive whatever needs
 * time to pass.
 */
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/app/App.hpp"
#include "engine/app/AppInfo.hpp"
#include "engine/app/Engine.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Format.hpp"
#include "engine/data/Json.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/data/Random.hpp"
#include "engine/time/Date.hpp"
#include "engine/time/Tasks.hpp"
#include "tests/support/Test.hpp"

namespace {

// The gap between 1 and 5 lets the tests tell a value's number from its position, and leaves 9 as
// a value without a name.
enum class Produce { Apple = 1, Pear = 5 };
ENUMERATION(Produce, Apple, Pear)

TEST(Formats, TextsOfValues) {
  struct Case {
    std::string expected, format;
    Value value;
  };
  Date date = Date::Of(2026, 12, 3, 14, 5, 6, DateKind::Utc);
  // Several rows guard a particular trap. 0.35f is slightly below 0.35 when widened to double, yet
  // must give 0.4. 9.96 carries into a new digit, -0.4 loses its sign along with its digits, and
  // 9007199254740993 is 2^53 + 1, which a detour through double would change. In D2 the minus does
  // not count towards the two digits.
  for (auto& [expected, format, value] :
       std::vector<Case>{{"7 of 3", "{0} of 3", 7},
                         {"{7}", "{{{0}}}", 7},
                         {"007", "{0:000}", 7},
                         {"-05", "{0:D2}", -5},
                         {"1234", "{0:00}", 1234},
                         {"2.5", "{0:0.0}", 2.46f},
                         {"0.4", "{0:0.0}", 0.35f},
                         {"10.0", "{0:0.0}", 9.96},
                         {"0", "{0:0}", -0.4},
                         {"9,007,199,254,740,993", "{0:N0}", int64_t{9007199254740993}},
                         {"-1,000.50", "{0:N2}", -1000.5},
                         {"2.46", "{0:0.###}", 2.46},
                         {"3", "{0:0.###}", 3.0},
                         {"1,234,567", "{0:N0}", 1234567},
                         {"0.1", "{0}", 0.1f},
                         {"0.1", "{0}", 0.1},
                         {"1E+20", "{0}", 1e20},
                         {"1E-07", "{0}", 1e-7},
                         {"100000", "{0}", 1e5f},
                         {"True", "{0}", true},
                         {"Pear", "{0}", Produce::Pear},
                         {"9", "{0}", static_cast<Produce>(9)},
                         {"", "{0}", Value()},
                         {"2026-12-03T14:05:06.0000000Z", "{0:O}", date},
                         {"12/03/2026 14:05:06", "{0:G}", date},
                         {"00:02:10.5000000", "{0}", TimeSpan::FromSeconds(130.5)},
                         {"02:10", "{0:mm:ss}", TimeSpan::FromSeconds(130.5)}})
    EXPECT_EQ(Format(format, value), expected) << format;
  // An index without an argument and a lone brace are errors, while a surplus argument is ignored.
  EXPECT_THROW(Format("{1}", 1), BadFormat);
  EXPECT_THROW(Format("a } b", 1), BadFormat);
  EXPECT_EQ(Format("only {0}", 1, 2), "only 1");
  EXPECT_EQ(FormatValues("{0:N0} {0:0.0}", {12345}, {.group = ".", .point = ","}), "12.345 12345.0");
}

TEST(Formats, ReadingNumbersAndVersions) {
  int32_t number = 0;
  // Spaces around the number, a plus and leading zeros are accepted, up to the largest 32-bit
  // value.
  for (auto [text, expected] : {std::pair{" +0042 ", 42}, {"-7", -7}, {"2147483647", INT32_MAX}}) {
    EXPECT_TRUE(ParseInt(text, number)) << text;
    EXPECT_EQ(number, expected);
  }
  // One more than INT32_MAX must fail rather than wrap to a negative number.
  for (auto text : {"", "-", "+-3", "4 2", "2147483648", "1.0", "0x1"}) EXPECT_FALSE(ParseInt(text, number)) << text;
  Version a, b;
  EXPECT_TRUE(Version::TryParse("1.2", a) && Version::TryParse("1.2.0", b));
  // A part that was left out sorts below a zero that was written, so 1.2 comes before 1.2.0.
  EXPECT_LT(a, b);
  EXPECT_TRUE(Version::TryParse("1.10", b));
  // Parts compare as numbers, since as text 1.10 would come before 1.2.
  EXPECT_LT(a, b);
  // Two to four parts make a version, so one part and five parts are both refused.
  EXPECT_FALSE(Version::TryParse("1", a) || Version::TryParse("1.2.3.4.5", a) || Version::TryParse("1.x", a));
  // Lengths and positions count characters, not UTF-8 bytes, in which ö and ß take two each and 字
  // takes three.
  EXPECT_EQ(TextLength("Größe 字"), 7);
  EXPECT_EQ(Cut("Größe", 2, 2), "öß");
  EXPECT_EQ(Round(2.5), 2);
  EXPECT_TRUE(Near(0.1f + 0.2f, 0.3f));
}

TEST(Dates, KeepTheirKind) {
  setenv("TZ", "Europe/Berlin", 1);
  // The C library takes over a changed TZ when tzset is called.
  tzset();
  Date utc = Date::Of(2026, 7, 1, 22, 30, 0, DateKind::Utc);
  // Berlin is two hours ahead in July, so 22:30 becomes 00:30 of the next day.
  EXPECT_EQ(Format("{0:O}", utc.ToLocal()), "2026-07-02T00:30:00.0000000+02:00");
  EXPECT_EQ(utc.ToLocal().ToUtc(), utc);
  // Covers the first and the last tick as well as all the kinds made here, through both the binary
  // and the text form.
  for (Date date : {Date(), utc, utc.ToLocal(), Date{Date::LastTick}}) {
    auto back = Date::FromBinary(date.ToBinary());
    EXPECT_EQ(back, date);
    EXPECT_EQ(back.kind, date.kind);
    EXPECT_EQ(Date::Parse(Format("{0:O}", date)), date);
  }
  // A local date is marked in the highest bit of its binary form, which makes the number negative.
  EXPECT_LT(utc.ToLocal().ToBinary(), 0);
  // Subtracting from the earliest date stops there instead of running below it.
  EXPECT_EQ(Date() - TimeSpan::FromDays(3), Date());
  EXPECT_EQ(Date::Of(2026, 12, 22).DayOfWeek(), 2);
  Date parsed;
  // Each text breaks one rule: nothing at all, month 13, hour 25, trailing characters, a day that
  // February lacks, and an impossible offset.
  for (auto text : {"", "2026-13-01", "2026-12-22T25:00:00Z", "2026-12-22x", "2026-02-30", "2026-12-22T10:00:00+99:99"})
    EXPECT_FALSE(Date::TryParse(text, parsed)) << text;
  EXPECT_THROW(Date::FromBinary(0x3FFFFFFFFFFFFFFF), BadFormat);
  // 257 is 256 + 1, so a day cut to one byte before the check would pass as the first.
  EXPECT_THROW(Date::Of(2026, 1, 257), OutOfRange);
  EXPECT_EQ(Date::FromUnixSeconds(INT64_MAX).Parts().year, 9999);
  // A span too long to hold becomes the longest one, and sums stay at that end, or at its
  // negative, instead of overflowing.
  auto longest = TimeSpan::FromDays(1e30);
  EXPECT_EQ(Date() + longest, Date{Date::LastTick});
  EXPECT_EQ(longest + longest, longest);
  EXPECT_EQ(-longest - longest, -longest);
}

TEST(Dates, OldFirstAndLastOnesSurviveEveryZone) {
  for (auto zone : {"Europe/Berlin", "America/New_York"}) {
    setenv("TZ", zone, 1);
    tzset();
    // In 1850 these zones still had local mean time, whose offset includes seconds that the +hh:mm
    // of the text cannot hold.
    auto old = Date::Of(1850, 2, 28, 12, 0, 0, DateKind::Utc).ToLocal();
    // The ends are local on purpose. Berlin is ahead of UTC, so its first tick would fall before
    // the earliest UTC date, and New York is behind, so its last tick would fall after the latest
    // one.
    for (Date date : {old, Date{0, DateKind::Local}, Date{Date::LastTick, DateKind::Local}}) {
      EXPECT_EQ(Date::FromBinary(date.ToBinary()), date) << zone;
      EXPECT_EQ(Date::Parse(Format("{0:O}", date)), date) << zone;
    }
  }
}

TEST(Dates, GoWithScriptedRuns) {
  Date::SetUtcNow(Date::Of(2026, 12, 31, 23, 59, 0, DateKind::Utc));
  // The clock that was set moves with engine time: 60 seconds after 23:59:00 it is exactly
  // midnight of the new year.
  Engine::Run(60);
  EXPECT_EQ(Date::UtcNow(), Date::Of(2027, 1, 1));
}

// The defaults differ from empty and zero, so a test can see whether a field kept its default or
// was overwritten.
struct Profile {
  std::string name = "new";
  int coins = 50;
  List<Produce> basket;
  OrderedMap<std::string, float> scores;
  Date last;
};
RECORD(Profile, name, coins, basket, scores, last)

TEST(Records, AreReadWithDefaults) {
  // Pear must be written as its number 5, and the scores must stay in the order they were set, z
  // before a.
  Profile profile{.name = "A\"b", .coins = 3, .basket = {Produce::Pear}, .last = Date::Of(2026, 1, 2)};
  profile.scores.Set("z", 0.1f), profile.scores.Set("a", 2);
  auto text = ToJsonText(profile);
  EXPECT_EQ(
      text,
      R"({"name":"A\"b","coins":3,"basket":[5],"scores":{"z":0.1,"a":2.0},"last":"2026-01-02T00:00:00.0000000"})");
  auto back = FromJson<Profile>(text);
  // Comparing the texts covers all the fields without needing an equality operator on Profile.
  EXPECT_EQ(ToJsonText(*back), text);
  // Unknown keys are skipped. A null empties the string but leaves the number at its default of
  // 50, and an enum may be given by name as well as by number.
  auto partial =
      FromJson<Profile>(R"({"unknown": [1], "name": null, "coins": null, "scores": null, "basket": ["Apple"]})");
  EXPECT_EQ(partial->name, "");
  EXPECT_EQ(partial->coins, 50);
  EXPECT_EQ(partial->basket, (List<Produce>{Produce::Apple}));
  // An empty text and a plain null give no record at all, which differs from the exception for
  // malformed text.
  EXPECT_FALSE(FromJson<Profile>(""));
  EXPECT_FALSE(FromJson<Profile>("null"));
  // Besides broken syntax this covers values of the wrong sort: a number beyond int, a fraction
  // for an int, a text where a list belongs, and a text that is no date.
  for (auto bad :
       {"{", "[]", R"({"coins": 99999999999})", R"({"coins": 1.5})", R"({"basket": "Apple"})", R"({"last": "x"})"})
    EXPECT_THROW(FromJson<Profile>(bad), BadFormat) << bad;
  // Far more levels than any call stack holds.
  EXPECT_THROW(FromJson<Profile>(std::string(1000000, '[')), BadFormat);
  // Brackets inside a string are plain characters and must not count as levels, even after an
  // escaped quote.
  EXPECT_EQ(FromJson<Profile>(R"({"name": "[[[\"{{{"})")->name, "[[[\"{{{");
  // A number that got lost must not cost the whole record.
  profile.scores.Set("z", NAN);
  EXPECT_EQ(FromJson<Profile>(ToJsonText(profile))->scores["z"], 0);
  EXPECT_EQ(*FromJson<Vector2>(ToJsonText(Vector2{NAN, 2})), (Vector2{0, 2}));
  // 1e39 is valid JSON but beyond the largest float, about 3.4e38.
  EXPECT_THROW(FromJson<Vector2>("[1e39, 0]"), BadFormat);
  // This is 2^64 - 1, which would turn into -1 if it were forced into a signed number.
  EXPECT_THROW(FromJson<Profile>(R"({"basket": [18446744073709551615]})"), BadFormat);
}

struct Outline : Shared {
  COMPONENT(Outline, Shared)
};
FIELDS(Outline)
class RoundOutline : public Outline {
 public:
  float radius = 1;
  COMPONENT(RoundOutline, Outline)
};
FIELDS(RoundOutline, radius)
struct Drawing {
  // The declared type is the base, so the actual class has to be written as $type for the radius
  // to come back.
  Ref<Outline> shape;
};
RECORD(Drawing, shape)

TEST(Records, MayNameTheirClass) {
  Drawing drawing{New<RoundOutline>()};
  EXPECT_EQ(ToJsonText(drawing), R"({"shape":{"$type":"RoundOutline","radius":1.0}})");
  EXPECT_EQ(FromJson<Drawing>(R"({"shape": {"$type": "RoundOutline", "radius": 2}})")->shape.As<RoundOutline>()->radius,
            2);
  // What a text names may be anything that is listed.
  for (auto name : {"\"SceneObject\"", "\"Button\"", "\"SoundSource\"", "\"Produce\"", "\"?\"", "7"})
    EXPECT_THROW(FromJson<Drawing>("{\"shape\": {\"$type\": " + std::string(name) + "}}"), BadFormat) << name;
}

TEST(Preferences, KeepValuesAndTypes) {
  auto file = TemporaryFolder() + "/p.json";
  Preferences::Open(file);
  Preferences::SetInt("i", -3), Preferences::SetFloat("f", 0.1f), Preferences::SetText("t", "ö\n\"");
  // Nothing calls Save here, so the values must reach the file through this step or the next Open.
  Engine::Step();
  Preferences::Open(file);
  EXPECT_EQ(Preferences::GetInt("i"), -3);
  EXPECT_EQ(Preferences::GetFloat("f"), 0.1f);
  EXPECT_EQ(Preferences::GetText("t"), "ö\n\"");
  // The key exists but holds a float, so asking for an int gives the fallback.
  EXPECT_EQ(Preferences::GetInt("f", 9), 9);
  Preferences::Delete("i");
  EXPECT_FALSE(Preferences::Has("i"));
  EXPECT_TRUE(Preferences::Save());
  // Written past the store, so the copy from the last save stays sound and can supply the lost
  // values.
  std::ofstream(file) << "{\"i\": 1";
  ExpectLog("is damaged and will be kept as");
  Preferences::Open(file);
  EXPECT_EQ(Preferences::GetText("t"), "ö\n\"");  // from the copy before it
  EXPECT_TRUE(Preferences::Save());
  EXPECT_EQ(Files::Read(file + ".damaged"), "{\"i\": 1");
  // What does not fit is damage too, not another number.
  std::ofstream(file) << "{\"i\": 4294967301}";
  Preferences::Open(file);
  // 4294967301 is 2^32 + 5, which would read as 5 if it were cut to 32 bits.
  EXPECT_NE(Preferences::GetInt("i"), 5);
  EXPECT_TRUE(Preferences::Save());
  // The second damaged file gets its own number, so the first one is not lost.
  EXPECT_TRUE(Files::Exists(file + ".damaged2"));
}

// One bad entry, a cut file or one from a later version must not cost the player all the rest.
TEST(Preferences, KeepWhatIsSound) {
  auto file = TemporaryFolder() + "/partly.json";
  ExpectLog("is damaged and will be kept as");
  // The letters in sound are the keys that must survive from text. The other keys must read as
  // their defaults.
  struct Case {
    std::string text, sound;
  };
  // A float is stored as the integer of its bits, and 1065353216 is 0x3F800000, the pattern of 1.
  // A number that runs into the cut end is dropped, since more digits may have followed: 12 could
  // have been 123. The nested "a":7 must not be taken for the outer a.
  for (auto& [text, sound] :
       std::vector<Case>{{R"({"a":1,"x":4294967301,"b":"two","c":{"float":1065353216}})", "abc"},
                         {R"({"a":1,"x":true,"y":[{"a":7}],"z":null,"w":{"a":7},"b":"two"})", "ab"},
                         {R"({"a":1,"c":{"float":-1},"x":2.5,"b":"two"})", "ab"},
                         {R"({"a":1,"b":"two","c":{"float":10653)", "ab"},
                         {R"({"a":1,"b":"two","x":12)", "ab"},
                         {R"({"a":1,"b":"tw)", "a"},
                         {"[1,2]", ""},
                         {std::string(60, '\0'), ""},
                         {R"({"x":{"float":)" + std::string(1000000, '['), ""},
                         {"", ""}}) {
    Files::Write(file, text);
    Preferences::Open(file);
    EXPECT_EQ(Preferences::GetInt("a"), sound.find('a') == std::string::npos ? 0 : 1) << text.substr(0, 80);
    EXPECT_EQ(Preferences::GetText("b"), sound.find('b') == std::string::npos ? "" : "two") << text.substr(0, 80);
    EXPECT_EQ(Preferences::GetFloat("c"), sound.find('c') == std::string::npos ? 0 : 1) << text.substr(0, 80);
    for (auto key : {"x", "y", "z", "w"}) EXPECT_FALSE(Preferences::Has(key)) << text.substr(0, 80);
    // Until it is written anew the old one is still there, and then it is sound.
    EXPECT_EQ(Files::Read(file), text);
    EXPECT_TRUE(Preferences::Save());
    // After the save the file must open without any new line in the log.
    auto lines = Log::Lines().size();
    Preferences::Open(file);
    EXPECT_EQ(Log::Lines().size(), lines);
  }
  // The log goes further than what it tells of.
  Files::Write(file, R"({"a":"{\"UserId\":\"0b3013ac-9217-4025)");
  Preferences::Open(file);
  // The damage may be reported, but the player's data in the file must not be quoted.
  EXPECT_EQ(Log::Lines().back().text.find("9217"), std::string::npos) << Log::Lines().back().text;
}

// A turned bit in one entry must cost no other, and even that one comes back from the copy before.
TEST(Preferences, ATurnedBitCostsNothing) {
  auto file = TemporaryFolder() + "/bits.json";
  AllowLog("is damaged and will be kept as");
  Preferences::Open(file);
  // Quotes, commas and brackets inside the texts look like the borders of entries, which makes it
  // harder to find the next sound one after damage.
  const std::string profile = R"({"Coin":500,"Name":"a,\"b\""})";
  Preferences::SetText("a", "{\"remote\":[1,2]},"), Preferences::SetText("m", profile);
  Preferences::SetFloat("n", 0.5f), Preferences::SetInt("z", 7);
  Preferences::Save();
  // The earlier copy now holds z as 7 and the file holds 8, so z tells which of the two was read.
  Preferences::SetInt("z", 8);
  Preferences::Save();
  auto text = Files::Read(file);
  // Damage before this point must not touch z, so z has to come from the file as 8. Later damage
  // may hit z itself and bring back the 7.
  auto last = text.find(",\"n\"");
  for (size_t place = 0; place < text.size(); ++place)
    for (int bit = 0; bit < 8; ++bit) {
      auto damaged = text;
      // The shift binds before the exclusive or, so exactly one bit changes. The result can still
      // be valid JSON, 500 becoming 501, so parsing alone would not notice.
      damaged[place] = static_cast<char>(damaged[place] ^ 1 << bit);
      std::ofstream(file) << damaged;
      Preferences::Open(file);
      EXPECT_EQ(Preferences::GetText("m"), profile) << damaged;
      if (place < last) EXPECT_EQ(Preferences::GetInt("z"), 8) << damaged;
    }
}

// What another thread writes is in the file before anybody reads that or is told so.
TEST(Preferences, AreWrittenAsideInTheirOrder) {
  auto file = TemporaryFolder() + "/aside.json";
  Preferences::mayWriteAside = true;
  Preferences::Open(file);
  // The step count runs through 1, 2 and 0, so some saves follow each other with no step between
  // them.
  for (int i = 1; i <= 50; ++i) Preferences::SetInt("a", i), Preferences::SaveAside(), Engine::Step(i % 3);
  // Save has to come after the writes still under way, or an older one could replace the 50.
  EXPECT_TRUE(Preferences::Save());
  EXPECT_NE(Files::Read(file).find("\"a\":50"), std::string::npos);
  Preferences::SetInt("a", 51), Preferences::SaveAside();
  // Opening must wait for the write of 51 that was just handed over.
  Preferences::Open(file);
  EXPECT_EQ(Preferences::GetInt("a"), 51);
}

// It may be sound, and only locked today.
TEST(Preferences, AFileThatCannotBeReadIsNotWrittenOver) {
  auto file = TemporaryFolder() + "/locked.json";
  Preferences::Open(file);
  Preferences::SetInt("a", 1), Preferences::Save();
  // The second save moves the 1 into the earlier copy, where it can be found once the file is
  // unreadable.
  Preferences::SetInt("a", 2), Preferences::Save();
  std::filesystem::remove(file);
  // This opens like a file, but reading from its start fails because nothing is mapped at address
  // zero.
  std::filesystem::create_symlink("/proc/self/mem", file);
  ExpectLog("nothing will be saved in this run");
  Preferences::Open(file);
  EXPECT_EQ(Preferences::GetInt("a"), 1);
  Preferences::SetInt("a", 3);
  EXPECT_FALSE(Preferences::Save());
  EXPECT_TRUE(std::filesystem::is_symlink(file));
}

TEST(Files, AreForTheirOwnerAlone) {
  auto folder = TemporaryFolder() + "/own";
  Files::Write(folder + "/a.json", "{}");
  // The permissions are compared as a whole, so a single bit for the group or for others fails the
  // test.
  EXPECT_EQ(std::filesystem::status(folder).permissions(), std::filesystem::perms::owner_all);
  EXPECT_EQ(std::filesystem::status(folder + "/a.json").permissions(),
            std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
}

// A player who answers what covers the paused game may never come back to it.
TEST(Preferences, AreWrittenDuringAPause) {
  auto file = TemporaryFolder() + "/paused.json";
  Preferences::Open(file);
  App::SetPaused(true);
  Preferences::SetInt("a", 7);
  // The pause has no explicit Save, so the running engine has to write by itself.
  Engine::Run(1);
  Preferences::Open(file);
  EXPECT_EQ(Preferences::GetInt("a"), 7);
}

// At any moment of a save the file has the old or the new content.
TEST(Preferences, SurviveAnAbruptEnd) {
  auto file = TemporaryFolder() + "/killed.json";
  for (int round = 0; round < 30; ++round) {
    // The child saves in an endless loop and never returns into the test. It ends when the parent
    // kills it.
    pid_t child = fork();
    if (child == 0) {
      Preferences::Open(file);
      for (int i = 0;; ++i) {
        // Both entries carry the same i, so a mix of two saves shows as a mismatch. The long text
        // stretches each write.
        Preferences::SetInt("a", i), Preferences::SetText("b", std::string(20000, 'x') + std::to_string(i));
        Preferences::Save();
      }
    }
    // The wait grows from 2 ms to 22.3 ms over the rounds, so the kill lands at different moments
    // of a save.
    usleep(2000 + 700 * static_cast<useconds_t>(round));
    kill(child, SIGKILL);
    // The child must be gone before the parent opens the file, or both could write to it.
    waitpid(child, nullptr, 0);
    Preferences::Open(file);
    // An early kill may come before the first save has finished.
    if (!Files::Exists(file)) continue;
    EXPECT_EQ(Preferences::GetText("b"), std::string(20000, 'x') + std::to_string(Preferences::GetInt("a")));
  }
}

// The end came between the two steps of a write, and now the disk is full.
TEST(Preferences, TheOnlyCopyGivesNoRoom) {
  auto file = TemporaryFolder() + "/full.json";
  Preferences::Open(file);
  Preferences::SetInt("a", 1), Preferences::Save();
  // Recreates the state in which the old file has been moved aside and no new one has taken its
  // place.
  std::filesystem::rename(file, file + ".previous");
  ExpectLog("cannot write");
  Preferences::Open(file);
  // Without this the signal for exceeding the limit would end the process. Ignored, it lets the
  // write fail with an error.
  signal(SIGXFSZ, SIG_IGN);
  rlimit limit{};
  getrlimit(RLIMIT_FSIZE, &limit);
  // The hard limit stays as it was, so the soft one can be raised again below.
  rlimit full{0, limit.rlim_max};
  setrlimit(RLIMIT_FSIZE, &full);
  EXPECT_FALSE(Preferences::Save());
  setrlimit(RLIMIT_FSIZE, &limit);
  Preferences::Open(file);
  EXPECT_EQ(Preferences::GetInt("a"), 1);
}

TEST(Files, NamesStayInTheirFolder) {
  // The percent sign has to be escaped too, or a%2fb and a/b would end up with the same name.
  EXPECT_EQ(Files::SafeName("../a/b"), "%2e.%2fa%2fb");
  EXPECT_NE(Files::SafeName("a%2fb"), Files::SafeName("a/b"));
  // The second path climbs one level more than it descends, while dots within a name are harmless.
  EXPECT_FALSE(Files::StaysBelow("../x") || Files::StaysBelow("a/../../x") || Files::StaysBelow("/x") ||
               Files::StaysBelow(""));
  EXPECT_TRUE(Files::StaysBelow("a/b..c"));
  EXPECT_THROW(Files::Read(TemporaryFolder() + "/nothing"), MissingFile);
  EXPECT_THROW(Files::Read("/proc/self/mem"), Fault);  // a file that cannot be read is not an empty one
}

TEST(Random, OneSeedDecidesAll) {
  auto draw = [] {
    return std::tuple(Random::Below(1000), Random::Between(-5, 5), Random::Fraction(), Random::Real(1, 2));
  };
  Random::Seed(5);
  auto first = draw();
  Random::Seed(5);
  EXPECT_EQ(draw(), first);
  EXPECT_THROW(Random::Below(0), OutOfRange);
  // Both ends belong to the range, so equal ends leave one possible value.
  EXPECT_EQ(Random::Between(3, 3), 3);
  EXPECT_NE(Random::Guid(), Random::Guid());
}

// The routine writes through the pointer after the caller has moved on, so the target must outlive
// it.
Routine Await(Task<int> task, int* result) { *result = co_await task; }
Routine AwaitShortly(Task<int> task, std::string* result) {
  try {
    co_await WithTimeout(task, 0.02);
  } catch (const TimedOut&) {
    *result = "late";
  }
}

TEST(Tasks, EndOnTheMainThread) {
  int result = 0;
  std::string late;
  Routines::Start(Await(Worker::Run([] { return 6 * 7; }), &result));
  // Nobody ever completes this task, so the timeout is its one way to end.
  Routines::Start(AwaitShortly(Task<int>(), &late));
  auto posted = MainThread::PostTask([] { throw Fault("broken"); });
  // Sleeping gives the worker time, and stepping lets the routines go on. The 200 rounds bound the
  // wait if a result never comes.
  for (int i = 0; i < 200 && (result == 0 || late.empty()); ++i) usleep(1000), Engine::Step();
  EXPECT_EQ(result, 42);
  EXPECT_EQ(late, "late");
  EXPECT_EQ(posted.State(), TaskState::Failed);
  // The exception from the posted work is kept in the task and thrown again when the result is
  // asked for.
  EXPECT_THROW(posted.Result(), Fault);
}

}  // namespace
