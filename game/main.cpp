/*
 * Starts the program from its command line and carries it to an exit code. Read turns the
 * arguments into Options; help and asset checks are answered at once, while a game first claims
 * its data folder, opens its logs and sets up phone, services and area before Engine::Start. Then
 * Engine::Play runs it in a window, or PlayOffscreen steps it, taps and saves pictures. The log's
 * sink shares hasLoggedErrors with main, which makes an offscreen run with errors fail. Exceptions
 * thrown on the way are printed and end in code 1.
 */
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <string>

#include "engine/app/AppInfo.hpp"
#include "engine/app/Engine.hpp"
#include "engine/app/Screen.hpp"
#include "engine/app/Window.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Format.hpp"
#include "engine/data/Random.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/sound/SoundSource.hpp"
#include "engine/touch/Touch.hpp"
#include "engine/ui/Hit.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/config/LevelOrder.hpp"
#include "game/consent/PlayerArea.hpp"
#include "game/debug/DebugPanel.hpp"
#include "game/foundation/DateTimeUtility.hpp"
#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/startup/StartUpTable.hpp"
#include "services/EventSdk.hpp"
#include "services/haptics/AndroidVibrator.hpp"
#include "services/http/Http.hpp"
#include "services/links/LinkOpener.hpp"
#include "services/notifications/NotificationCenter.hpp"

namespace {

// Printed for --help and after the complaint about an unknown option. Read compares the names by
// itself, so a new option has to be entered in both places.
constexpr auto Usage =
    R"(./play [FILE]              the game, or one level, screen or part: assets/Levels/CatNap/Level.json
  --data FOLDER            where this player's data lies
  --area AREA              EuropeEconomicArea or California: the consent platform asks
  --services MODES         such as "Firestore=Slow,Admost=Silent"; also Normal, Failing, Offline and Throwing
  --notification NUMBER    opens the game by the reminder of this number, as if it had been tapped on the phone
  --link ADDRESS           by which the game was called, as from an advertisement
  --offscreen              plays by itself without a window
    --frames NUMBER        so long, 60 a second
    --pictures FOLDER      and leaves a picture there each second
  --check                  only looks for mistakes in the assets
  --log                    the terminal shows all of the log, not only what went wrong; log.txt beside the data has it

In the window the mouse is a finger, and keys stand for the rest of a phone:
  Escape                   back
  F1                       menu: opens the debug panel where there is one
  Left, Right, Up held     the phone is rolled to the left, to the right, upside down
  Home, End held           it lies with its face up, face down
  Space                    shakes it
  Shift + click            a second finger, which stays there until Shift is released
  Control + drag           two fingers side by side
  Wheel                    two fingers part or close
  Q, E held                two fingers turn around each other
)";

struct Options {
  bool isOffscreen = false, checks = false, asksForHelp = false, showsLog = false;
  // 600 frames at 60 a second are ten seconds of play, and a picture every 60 frames makes ten of
  // them.
  int frames = 600, framesPerPicture = 60, notification = 0;
  std::string pictures = "pictures", data;
  Core::Area area = Core::Area::Safe;
  std::string services;  // how the stand-ins behave: "Firebase=Slow,Adjust=Silent"
  std::string link;
  std::string alone;  // a file below assets/ to show in place of the game: "Levels/CatNap/Level"
};

// Also takes a file's full name, as the shell completes it: "assets/Levels/CatNap/Level.json".
std::string PathBelowAssets(std::string path) {
  constexpr std::string_view Folder = "assets/";
  if (path.ends_with(".json")) path.resize(path.size() - 5);
  auto folder = path.find(Folder);
  if (folder == std::string::npos) return path;
  // The root is everything up to "assets" without its slash.
  // "mods/assets/Levels/CatNap/Level.json" adds the root "mods/assets" and returns
  // "Levels/CatNap/Level".
  Assets::AddRoot(path.substr(0, folder + Folder.size() - 1));
  return path.substr(folder + Folder.size());
}

Options Read(int count, char** arguments) {
  Options options;
  for (int i = 1; i < count; ++i) {
    std::string name = arguments[i];
    // Steps i on to the argument it returns, so the loop does not take a value for an option. It
    // may be called only once for each option, and throws if the option stands last.
    auto value = [&]() -> std::string {
      if (i + 1 == count) throw InvalidArgument(name + " needs a value");
      return arguments[++i];
    };
    auto number = [&] {
      int result = 0;
      // The message can name arguments[i] because value() has already moved i to the text that
      // failed to parse.
      if (!ParseInt(value(), result)) throw InvalidArgument(name + ": this is no number: " + arguments[i]);
      return result;
    };
    if (name == "--offscreen") options.isOffscreen = true;
    else if (name == "--check") options.checks = true;
    else if (name == "--log") options.showsLog = true;
    else if (name == "--help") options.asksForHelp = true;
    else if (name == "--frames") options.frames = number();
    else if (name == "--notification") options.notification = number();
    else if (name == "--pictures") options.pictures = value();
    else if (name == "--data") options.data = value();
    else if (name == "--services") options.services = value();
    else if (name == "--link") options.link = value();
    else if (name == "--area") {
      // Here, too, value() has run before the message is put together, so arguments[i] is the area
      // that was asked for.
      if (!ParseEnum(value(), options.area))
        throw InvalidArgument("--area: there is no area " + std::string(arguments[i]));
    } else if (name.starts_with("--")) throw InvalidArgument("there is no option " + name + "\n\n" + Usage);
    else options.alone = PathBelowAssets(name);
  }
  return options;
}

// What a phone of today has.
void BeAPhone() {
  auto& vibrator = AndroidVibrator::Instance();
  vibrator.apiLevel = 33;
  vibrator.hasVibrator = vibrator.hasAmplitudeControl = true;
  NotificationCenter::Instance().permission = PermissionStatus::NotRequested;
}

int CheckAssets() {
  auto languages = PellucorGames::GlimmetModule::TableLocalizeService::CheckLanguages();
  auto mistakes = Assets::Check("assets");  // each stands in the log
  // The asset check has logged its own mistakes; those of the level order and the languages are
  // logged here as they join the list, so that the count covers all three.
  for (auto& mistake : LevelOrder::Mistakes()) mistakes.push_back(mistake), LogOf("LevelOrder").Error(mistake);
  for (auto& mistake : languages) mistakes.push_back(mistake), LogOf("Languages").Error(mistake);
  // The text without mistakes has no place for the number, and printf ignores arguments left over.
  std::printf(mistakes.empty() ? "All assets are sound.\n" : "%zu mistakes.\n", mistakes.size());
  return mistakes.empty() ? 0 : 1;
}

StartUp TableForPlay() {
  auto table = StartUpTable();
#ifdef TESTERS
  table.afterScene.push_back({"Debug panel", DebugPanel::Inject});
#endif
  return table;
}

// Only the file's own mistakes are printed, not what the start tells of other things.
StartUp TableForPreview() {
  auto table = StartUpTable();
  // Gives back a step that changes the threshold when the start reaches it, not while the table is
  // being built.
  auto print = [](Severity severity) { return [severity] { Log::printed = severity; }; };
  table.earliest.insert(table.earliest.begin(), {"Hush", print(Severity::Error)});
  table.beforeScene.push_back({"Listen to the file", print(Severity::Warning)});
  // At the front of its list, while the listening step before it stands at the end of beforeScene.
  // So warnings are let through only between the two, and again once all the steps after the scene
  // are done.
  table.afterScene.insert(table.afterScene.begin(), {"Hush", print(Severity::Error)});
  table.afterScene.push_back({"Listen to the file", print(Severity::Warning)});
  return table;
}

// Atomic, since a log line may come from a worker while the main thread goes on.
std::atomic<bool> hasLoggedErrors = false;

// What the analytics services learn of the player, an event a line.
void KeepSentEvents() {
  // Static, so that the listener can use the file without capturing it and it stays open until the
  // process ends. Mode "w" drops what the last run wrote.
  static FILE* file = std::fopen((AppInfo::facts.dataFolder + "/sent.log").c_str(), "w");
  if (!file) return;
  // Line by line, so that the events sent before a crash are in the file.
  std::setvbuf(file, nullptr, _IOLBF, BUFSIZ);
  EventSdk::sent.Add(NoOwner, [](const SentEvent& event) { std::fprintf(file, "%s\n", event.ToText().c_str()); });
}

// All of it lies beside the player's data, one run at a time.
void KeepLog() {
  static FILE* file = std::fopen((AppInfo::facts.dataFolder + "/log.txt").c_str(), "w");
  if (file) std::setvbuf(file, nullptr, _IOLBF, BUFSIZ);
  // Set even if the file could not be opened, because the errors must still be noted for the exit
  // code.
  Log::SetSink([](const Log::Line& line) {
    if (line.severity == Severity::Error) hasLoggedErrors = true;
    if (file) std::fprintf(file, "%s\n", Log::TextOf(line).c_str());
  });
}

// Taps any button that can be reached, as a curious player would.
void TapSomething() {
  List<Vector2> places;
  for (auto& button : FindAll<Button>()) {
    auto& rect = *button->object;
    // The middle of the button, whatever its pivot: its local corner plus half its size, brought
    // into world space.
    Vector2 place = rect.ToWorld(rect.LocalCorner() + rect.Size() / 2);
    auto hits = HitTest(place);
    // The first thing hit must be the button's own or lie below it in the scene, which leaves out
    // buttons covered by something else.
    if (button->interactable && !hits.empty() && hits[0]->object->IsBelow(rect)) places.push_back(place);
  }
  // Nothing to tap is no mistake, and Random::Below needs at least one place to choose from.
  if (places.empty()) return;
  auto place = places[Random::Below(places.Count())];
  Touch::Down(Touch::FirstTouchId, place);
  // The game must see the finger down before it is lifted. These steps come on top of the frames
  // counted by PlayOffscreen.
  Engine::Step(3);
  Touch::Up(Touch::FirstTouchId);
}

// Plays at a fixed step without a window and keeps a picture now and then. What is shown alone is left as it is.
void PlayOffscreen(const Options& options) {
  // At 60 frames a second this is a tap every 1.5 seconds; the usual 600 frames hold six, from
  // frame 90 to frame 540.
  constexpr int FramesBetweenTaps = 90;
  Files::MakeFolder(options.pictures);
  Random::Seed(1);  // the same taps each time, so that what goes wrong can be seen again
  for (int frame = 1; frame <= options.frames; ++frame) {
    if (options.alone.empty() && frame % FramesBetweenTaps == 0) TapSomething();
    bool isPicture = frame % options.framesPerPicture == 0;
    // Drawing is switched on only for frames that are saved, so the others cost no rendering.
    Engine::draws = isPicture;
    Engine::Step();
    char name[32];
    // Frame 60 becomes "/00060.png"; the leading zeros keep the pictures in order when sorted by
    // name.
    std::snprintf(name, sizeof name, "/%05d.png", frame);
    if (isPicture && !Screen::Save(options.pictures + name))
      throw Fault("no picture can be written to " + options.pictures);
  }
}

}  // namespace

int main(int count, char** arguments) {
  int result = 0;
  try {
    auto options = Read(count, arguments);
    // Answered before the data folder is taken, so both work while the game is open. Help wins if
    // both are asked for.
    if (options.checks || options.asksForHelp) {
      if (options.asksForHelp) std::fputs(Usage, stdout);
      else result = CheckAssets();
      // _Exit does not write out buffered output, so it has to be done first, here as at the end
      // of main.
      std::fflush(nullptr);
      std::_Exit(result);
    }
    // Who looks at one level alone is making it, and wants its warnings, too.
    if (!options.showsLog) Log::printed = options.alone.empty() ? Severity::Error : Severity::Warning;
    // Must come before the logs are opened: they start empty, and a second run in the same folder
    // would wipe those of the first.
    if (!AppInfo::TakeFolder(options.data)) throw Fault("The game is open already. --data FOLDER is another player.");
    AppInfo::Read(options.data);
    KeepLog();
    AppInfo::facts.openedWith = options.link;
    BeAPhone();
    KeepSentEvents();
    // Offscreen the window is never tried. A missing display has an exit code of its own, 3, to
    // tell it from errors in the game, which give 1.
    if (!options.isOffscreen && !Window::Open(AppInfo::facts.product.c_str())) {
      std::fprintf(stderr, "There is no display. Use --offscreen to play without one.\n");
      std::_Exit(3);
    }
    if (!options.isOffscreen) {
      Sounds::Open();
      // Only a game in a window answers from workers, opens pages and uses the network; an
      // offscreen run leaves these switches as they are.
      StandIn::answersOnWorker = LinkOpener::Instance().opensPages = true;
      PellucorGames::Jorbitt::Utilities::DateTimeUtility::usesNetwork = Http::Instance().usesNetwork = true;
    }
    // The modes have to be set before Engine::Start, so that they hold for the start as well.
    if (!StandIn::SetModes(options.services)) throw InvalidArgument("--services: no such mode in " + options.services);
    if (options.notification && !NotificationCenter::Instance().OpenGameBy(options.notification))
      throw InvalidArgument("--notification: no such reminder waits");
    if (options.area != Core::Area::Safe) LetPlayerBeIn(options.area);
    if (!options.alone.empty()) {
      // Tried before the engine starts, so that a mistyped path ends with a clear message.
      if (!Assets::LoadTemplate(options.alone)) throw InvalidArgument("there is nothing to show at " + options.alone);
    }
    Engine::Start(options.alone.empty() ? TableForPlay() : TableForPreview(), options.alone);
    if (options.isOffscreen) PlayOffscreen(options);
    else Engine::Play();
    Engine::Quit();
    // Asked after Quit, so that errors logged while closing count, too. In a window they do not
    // change the exit code.
    if (options.isOffscreen && hasLoggedErrors) {
      std::fprintf(stderr, "The game logged errors.\n");
      result = 1;
    }
  } catch (const std::exception& fault) {
    std::fprintf(stderr, "%s\n", fault.what());
    result = 1;
  }
  std::fflush(nullptr);
  // Workers may still be under way; nothing is taken from under them.
  std::_Exit(result);
}
