/*
 * Turns the lines of a solution into finger and device input and checks what the level reports.
 * PlaySolution reads the file; PlaySteps strips the comments and hands line after line to one
 * Player, which splits it into words and picks a method by the first. The level's success and
 * failure events set two flags in the Player while a step runs the engine, and Expect compares
 * these flags with what the line claims. After a line the hooks afterWinningMove and betweenSteps
 * get their turn.
 */
#include "tests/support/Solution.hpp"

#include <gtest/gtest.h>

#include "engine/app/Engine.hpp"
#include "engine/app/Screen.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Format.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/text/Text.hpp"
#include "engine/time/Date.hpp"
#include "engine/touch/Device.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/InputField.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "tests/support/Finger.hpp"

using Core::Managers::LevelManager;

namespace {

// One Player serves a whole solution, because the flags, the second finger and the count of
// pictures have to last from line to line. The event callbacks hold its address, so the destructor
// removes them, and it must stay where it was made.
struct Player {
  explicit Player(std::string level) : level(std::move(level)) {
    tokens[0] = LevelManager::OnLevelSuccessStart.Add(NoOwner, [this] { isSolved = true; });
    tokens[1] = LevelManager::OnLevelFailStart.Add(NoOwner, [this] { hasFailed = true; });
  }
  ~Player() {
    LevelManager::OnLevelSuccessStart.Remove(tokens[0]);
    LevelManager::OnLevelFailStart.Remove(tokens[1]);
  }

  void Play(const std::string& line) {
    words = Split(line, " ");
    std::erase(words, "");
    auto& what = words[0];
    if (what == "tap") finger.Tap(Word(1));
    else if (what == "choose") finger.TapAt(PlaceOfText(Trim(line.substr(what.size()))));
    else if (what == "tapping") KeepTapping();
    else if (what == "hold") finger.Press(ReachOf(Word(1))), Engine::Run(Number(2)), finger.Lift();
    else if (what == "swipe") Swipe();
    else if (what == "draw") Draw();
    else if (what == "drag") finger.Drag(Word(1), Word(2), words.Count() > 3 ? Number(3) : 0.3f);
    else if (what == "pinch") Pinch(Word(1), Number(2));
    else if (what == "twist") Twist(Word(1), Number(2));
    else if (what == "dodge") Dodge(Word(1), Word(2), Number(3));
    else if (what == "bring") Bring();
    else if (what == "watch") Watch();
    else if (what == "throw") Throw(words.Count() > 3);
    else if (what == "press") second.Press(ReachOf(Word(1)));
    else if (what == "move") second.MoveTo(MiddleOf(Word(1)));
    else if (what == "lift") second.Lift();
    else if (what == "type") Type(Word(1));
    else if (what == "clock") SetClock(static_cast<int>(Number(1)), static_cast<int>(Number(2)));
    else if (what == "wait") Engine::Run(Number(1));
    else if (what == "shake") Device::Shake(), Engine::Run(0.3f);
    else if (what == "turn") Turn(Word(1));
    else if (what == "expect") Expect(Word(1));
    else if (what == "look") LookAt(level + "-" + std::to_string(++pictures));
    else ADD_FAILURE() << "nobody knows how to \"" << what << "\"";
  }

  // What is watched for must not pass.
  bool IsIdle() const { return !isSolved && words[0] != "press" && words[0] != "move" && words[0] != "watch"; }

 private:
  std::string Word(int i) { return i < words.Count() ? words[i] : throw InvalidArgument("a word is missing"); }
  float Number(int i) {
    double number = 0;
    return ParseDouble(Word(i), number) ? static_cast<float>(number)
                                        : throw InvalidArgument("\"" + Word(i) + "\" is no number");
  }
  static Vector2 PlaceOfText(const std::string& text) {
    for (auto& shown : FindAll<TextGraphic>())
      if (shown->text == text) return shown->object->WorldPosition();
    throw InvalidArgument("nowhere stands \"" + text + "\"");
  }
  void KeepTapping() {
    constexpr int Patience = 250;
    for (int i = 0; i < Patience && !isSolved; ++i) {
      // The names start at word 2: "tapping 0.1 A B" has four words, so i % 2 picks A, B, A and so
      // on.
      finger.Tap(Word(2 + i % (words.Count() - 2)));
      Engine::Run(Number(1));
    }
  }
  // A place beside the thing's middle, in units of the canvas.
  Vector2 Beside(int from) {
    auto object = Find(Word(1));
    // Offsets are written in canvas units, while fingers work in screen pixels; the scale factor
    // keeps a solution valid for other screen sizes.
    return MiddleOf(Word(1)) + Vector2{Number(from), Number(from + 1)} * Canvas::Of(object)->ScaleFactor();
  }
  void Swipe() { finger.DragTo(MiddleOf(Word(1)), Beside(2), words.Count() > 4 ? Number(4) : 0.15f); }
  void Draw() {
    List<Vector2> way;
    // Takes numbers in pairs: "draw A 0 0 50 0 50 80" gives three points beside A's middle. A
    // single number left at the end is ignored.
    for (int i = 2; i + 1 < words.Count(); i += 2) way.push_back(Beside(i));
    finger.Press(way[0]);
    for (int i = 1; i + 1 < way.Count(); ++i) finger.MoveTo(way[i], 0.15f);
    finger.LiftAt(way.back(), 0.15f);
  }
  static constexpr float ThickFinger = 180;  // pixels between two that touch each other
  static float WidthOf(const std::string& name) {
    auto thing = Find(name);
    return std::min(thing->Size().x, thing->Size().y) * std::fabs(thing->WorldScale().x);
  }
  static float RoomAround(Vector2 place) {
    return std::min(
        {place.x, place.y, static_cast<float>(Screen::width) - place.x, static_cast<float>(Screen::height) - place.y});
  }
  // Thumb and forefinger on both sides of the middle.
  void Grip(Vector2 middle, const std::function<Vector2(float)>& side) {
    constexpr int Frames = 15;
    ScriptedFinger thumb;
    thumb.Press(middle - side(0));
    finger.Press(middle + side(0));
    for (int i = 1; i <= Frames; ++i) {
      Vector2 way = side(static_cast<float>(i) / Frames);
      thumb.Slide(middle - way), finger.Slide(middle + way);
      if (i < Frames) Engine::Step();
    }
    thumb.Release();
    finger.Lift();
    Engine::Run(0.2f);
  }
  // In as many grips as a hand needs.
  void Pinch(const std::string& name, float ratio) {
    constexpr float Widest = 500, Nothing = 0.001f;
    while (std::fabs(ratio - 1) > Nothing && IsInSight(name)) {
      auto middle = MiddleOf(name);
      // The span of the fingers is bounded by the room to the screen's edge and, when making a
      // thing smaller, by the thing itself, so that both fingers start on it.
      float width = std::min({Widest, 1.4f * RoomAround(middle), ratio < 1 ? 0.9f * WidthOf(name) : Widest});
      // One grip can do no more than its span allows. With a width of 500, most is 500 / 180 =
      // 2.78, so a ratio of 3 takes one grip of 2.78 and a second of 1.08.
      float most = std::max(1.5f, width / ThickFinger), part = Clamp(ratio, 1 / most, most);
      // The narrow end of the grip is 63 pixels on each axis from the middle, which keeps the
      // fingers about one thickness apart. For a part of 0.5 they start at 126 and close to 63;
      // for 2 they open from 63 to 126.
      Vector2 from = Vector2{0.35f, 0.35f} * ThickFinger / std::min(part, 1.0f);
      Grip(middle, [&](float share) { return from * Lerp(1, part, share); });
      ratio /= part;
    }
  }
  void Twist(const std::string& name, float degrees) {
    constexpr float Most = 90;
    float reach = std::max(ThickFinger, 0.8f * WidthOf(name)) / 2;
    while (degrees != 0 && IsInSight(name)) {
      // A hand turns by at most 90 degrees in one grip: 200 becomes 90, 90 and 20. The sign is
      // kept, so a negative angle turns the other way.
      float part = Clamp(degrees, -Most, Most);
      Grip(MiddleOf(name), [&](float share) {
        float angle = (45 + part * share) * DegreesToRadians;
        return Vector2{std::cos(angle), std::sin(angle)} * reach;
      });
      degrees -= part;
    }
  }
  // Whatever lies on top is lifted first: it goes to one side and then to the other.
  void Bring() {
    constexpr int Patience = 30;
    constexpr float Lifted = 1;
    for (int i = 0; i < Patience; ++i) {
      auto thing = Find(Word(1));
      Vector3 before = thing->WorldPosition();
      finger.Press(MiddleOf(Word(1)));
      // If the thing moved under the finger, nothing covers it and it can go to its target.
      // Otherwise the finger holds what lies on top, which is carried off and dropped before the
      // next try.
      if ((thing->WorldPosition() - before).Length() > Lifted) {
        return finger.LiftAt(MiddleOf(Word(2)));
      }
      float width = static_cast<float>(Screen::width), height = static_cast<float>(Screen::height);
      // Four columns and three rows change together, so twelve tries go to twelve different places
      // before one comes again.
      finger.MoveTo(
          {width * (0.2f + 0.2f * static_cast<float>(i % 4)), height * (0.6f + 0.06f * static_cast<float>(i % 3))});
      finger.Lift();
      Engine::Run(0.7f);
    }
    ADD_FAILURE() << Word(1) << " can't be lifted";
  }
  // From below. What sticks in the target already is below it.
  void Throw(bool isOnto) {
    constexpr int Patience = 600;
    constexpr float Room = 14, Middle = 4;  // degrees
    auto target = Find(Word(2));
    // Tells how many degrees the nearest child with the thrown thing's name will be from the
    // lowest point after so many seconds. Without such a child it stays 360, which counts as free.
    auto distanceAfter = [&](float seconds) {
      float nearest = 360;
      for (auto thing : target->Children()) {
        if (thing->name != Word(1)) continue;
        Vector2 out = thing->WorldPosition() - target->WorldPosition();
        // Zero is straight down and angles grow counterclockwise, as the body's angular velocity
        // does, so the two can be added.
        float angle = std::atan2(out.x, -out.y) / DegreesToRadians + target->Get<Body2D>()->angularVelocity * seconds;
        // The remainder folds full turns away: 350 degrees becomes -10, a distance of 10.
        nearest = std::min(nearest, std::fabs(std::remainder(angle, 360.0f)));
      }
      return nearest;
    };
    auto isTime = [&] {
      if (isOnto) return distanceAfter(0.08f) < Middle;
      // A free place has to be free for a while, as the moment of impact is not known exactly;
      // three times from 0.02 to 0.12 seconds are checked.
      return std::min({distanceAfter(0.02f), distanceAfter(0.07f), distanceAfter(0.12f)}) > Room;
    };
    for (int frame = 0; frame < Patience && !isTime(); ++frame) Engine::Step();
    finger.Tap(Word(1));
  }
  void Watch() {
    constexpr int Patience = 600;
    auto thing = Find(Word(1));
    auto isThere = [&] { return thing->anchoredPosition.y >= Number(2) && thing->anchoredPosition.y <= Number(3); };
    // After 600 frames the wait ends without a failure of its own, and the next line is played.
    for (int frame = 0; frame < Patience && !isThere(); ++frame) Engine::Step();
  }
  static void Type(const std::string& text) {
    auto field = InputField::Active();
    ASSERT_TRUE(field) << "no field has the keyboard";
    field->Type(text);
    Engine::Step();
  }
  static void SetClock(int hour, int minute) {
    // Given as local time and then converted, so the device's clock shows this hour in whatever
    // time zone the test runs.
    Date::SetUtcNow(Date::Of(2026, 5, 4, hour, minute, 0, DateKind::Local).ToUtc());
  }
  // Keeps something out of the way of what flies at it.
  void Dodge(const std::string& name, const std::string& thrown, float seconds) {
    constexpr float Room = 330;
    float scale = Canvas::Of(Find(name))->ScaleFactor();
    auto place = MiddleOf(name), before = MiddleOf(thrown);
    constexpr int Patience = 300;
    // The flight is judged by the change from frame to frame, so the first movement is awaited
    // before the finger goes down.
    for (int frame = 0; frame < Patience && MiddleOf(thrown) == before; ++frame) Engine::Step();
    finger.Press(place);
    for (int frame = 0; frame < seconds * 60 && !isSolved; ++frame) {
      auto now = MiddleOf(thrown), way = now - before;
      before = now;
      // Extends the last movement in a straight line up to the height of the kept thing. From
      // (100, 200), moving by (10, 20), it crosses height 600 at 100 + 10 * 400 / 20 = 300. What
      // does not rise gives no crossing, and the present place stands for it.
      float crossing = way.y > 0 ? now.x + way.x * (place.y - now.y) / way.y : place.x;
      // Evades towards the wider half: a crossing right of the screen's middle sends the thing to
      // the left of it, and the reverse.
      float side = crossing > static_cast<float>(Screen::width) / 2 ? -1.0f : 1.0f,
            aim = crossing + side * Room * scale;
      // Moves by at most 25 canvas units a frame, and only while the thrown thing is still below.
      if (now.y < place.y) place.x += Clamp(aim - place.x, -25 * scale, 25 * scale);
      finger.MoveTo(place, 0);
    }
    finger.Lift();
  }
  void Turn(const std::string& as) {
    auto orientation = Orientation::Unknown;
    if (!ParseEnum(as, orientation)) throw InvalidArgument("nobody can hold a phone " + as);
    Device::Hold(orientation);
    Engine::Run(0.5f);
  }
  void Expect(const std::string& state) {
    // Drops and balls take their time, and not always the same.
    constexpr int Patience = 900;
    // Only "solved" is waited for; "open" and "failed" are judged by what has been reported up to
    // now.
    for (int frame = 0; state == "solved" && !isSolved && frame < Patience; ++frame) Engine::Step();
    EXPECT_EQ(isSolved, state == "solved");
    // Reading the failure also clears it, so one wrong try answers for one "expect failed". The
    // success flag stays set.
    EXPECT_EQ(std::exchange(hasFailed, false), state == "failed");
    // In the game a sign tells of the failure first.
    constexpr float TimeOfSign = 2.5f;
    if (state != "failed" || !playground) return;
    Engine::Run(TimeOfSign);
    // Failures reported again while the sign was up belong to the same try and must not count for
    // the next one.
    hasFailed = false;
  }

  std::string level;
  List<std::string> words;
  ScriptedFinger second;
  int tokens[2], pictures = 0;
  bool isSolved = false, hasFailed = false;
};

bool IsMove(const std::string& line) {
  return !line.empty() && !line.starts_with("wait") && !line.starts_with("look") && !line.starts_with("expect");
}

}  // namespace

void PlaySolution(const std::string& level) {
  auto file = Assets::Find("Levels/" + level + "/Solution", {".txt"});
  ASSERT_FALSE(file.empty()) << "the level " << level << " has no solution";
  PlaySteps(level, Files::Read(file));
}

void PlaySteps(const std::string& level, const std::string& steps) {
  // An earlier solution in this process may have left the device turned, so a known position comes
  // first.
  Device::Hold(Orientation::Portrait);
  Player player(level);
  auto lines = Split(steps, "\n");
  for (auto& line : lines) line = Trim(line.substr(0, line.find('#')));
  // Gives the number of the last move, counted from 1: for tap, wait, tap, expect it is 3. Without
  // a move it is 0, which no line has.
  auto lastMove = std::distance(std::find_if(lines.rbegin(), lines.rend(), IsMove), lines.rend());
  int number = 0;
  for (auto& line : lines) {
    // Counts empty and comment lines too, so the trace names the line as it stands in the text.
    ++number;
    if (line.empty() || testing::Test::HasFatalFailure()) continue;
    SCOPED_TRACE(level + ":" + std::to_string(number) + ": " + line);
    player.Play(line);
    if (afterWinningMove && number == lastMove) afterWinningMove();
    if (betweenSteps && player.IsIdle()) betweenSteps();
  }
}

std::vector<std::string> SolvedLevels() { return Assets::FoldersIn("Levels"); }

std::vector<std::string> FirstGames() {
  auto levels = SolvedLevels();
  std::erase_if(levels, [](const std::string& level) {
    // Keeps names that end in a single 1 after a letter: "Abc1" stays, while "Abc2", "Abc11" and
    // "1" go. The size is checked before the character in front is read.
    return level.back() != '1' || level.size() < 2 || !std::isalpha(level[level.size() - 2]);
  });
  return levels;
}
