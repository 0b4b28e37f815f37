/*
 * Reads level orders from text assets and checks the level content against them. Both orders go
 * through ReadOrder, are parsed on first use and stay in function statics for the rest of the run.
 * Mistakes compares the main order with the level folders in both directions, then hands each
 * folder to AddMistakesInTexts, which looks for the text keys in the JSON beside the level.
 */
#include "game/config/LevelOrder.hpp"

#include <filesystem>
#include <set>

#include "engine/assets/Assets.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Format.hpp"
#include "game/config/RemoteConfigModels.hpp"

namespace {

using PellucorGames::GameUtilities::Models::LevelRemoteConfig;

// Lines are "PLACE QUESTION". Equal places are legal, so that levels can be added side by side.
List<std::string> ReadOrder(const std::string& path) {
  List<std::pair<int, std::string>> places;
  auto file = Assets::Load<TextFile>(path);
  for (auto& line : SplitEntries(file ? file->text : "", "\n")) {
    auto text = Trim(line);
    if (text.empty() || text[0] == '#') continue;
    auto blank = text.find(' ');
    int32_t place = 0;
    // The text is trimmed already, so a blank found here has a question after it. A line that
    // fails is logged and left out; the others still count.
    if (blank != std::string::npos && ParseInt(text.substr(0, blank), place))
      places.push_back({place, Trim(text.substr(blank))});
    else LogOf("LevelOrder").Error("this is no place and question: " + text);
  }
  // Pairs sort by place, then by question as text: the lines "5 9" and "5 12" give 12 before 9,
  // whatever their order in the file.
  std::sort(places.begin(), places.end());
  List<std::string> questions;
  for (auto& [place, question] : places) questions.push_back(question);
  return questions;
}

// What the level's own files say.
std::string DataOf(const std::string& question) {
  std::string data;
  auto file = Assets::Find("Levels/" + question + "/Level", {".json"});
  if (file.empty()) return data;
  // The contents are simply joined, because the result is searched for quoted keys and not parsed.
  // Subfolders are not entered.
  for (auto& entry : std::filesystem::directory_iterator(std::filesystem::path(file).parent_path()))
    if (entry.path().extension() == ".json") data += Files::Read(entry.path().string());
  return data;
}

// Riddle and hint in all languages; praise may be one of several. A text that nobody asks for is a misspelt one.
void AddMistakesInTexts(const std::string& question, bool isOnRoad, List<std::string>& mistakes) {
  constexpr int Cells = 7;  // the key and six languages
  auto path = "Levels/" + question + "/Texts", file = Assets::Find(path, {".txt"}), data = DataOf(question);
  auto add = [&](const std::string& mistake) { mistakes.push_back(path + ".txt: " + mistake); };
  // The quotes make it a match of the whole key: Hint1 is not found in "Hint12".
  auto isNamed = [&](const std::string& key) { return data.find('"' + key + '"') != std::string::npos; };
  std::set<std::string> keys;
  for (auto& line : SplitEntries(file.empty() ? "" : Files::Read(file), "\n")) {
    auto cells = Split(line, "\t");
    auto& key = cells[0];
    keys.insert(key);
    if (cells.Count() != Cells || cells.Contains("")) add(key + " lacks a language");
    // For question 12 the keys Question12, Hint12, Congratulate12 and whatever starts with
    // Question12P need no mention in the level's data.
    bool isKnown = key == "Question" + question || key == "Hint" + question || key == "Congratulate" + question ||
                   key.starts_with("Question" + question + "P");
    if (!isKnown && !isNamed(key)) add("nobody asks for " + key);
  }
  // A P1 key marks a quiz, which may go without the Question and Hint texts of its own.
  bool isQuiz = keys.contains("Question" + question + "P1");  // its answers; many ask the same
  for (auto key : {"Question", "Hint"})
    if (!file.empty() && !isQuiz && !keys.contains(key + question)) add("there is no " + (key + question));
  // Without level data no title is asked for, as a missing level file is reported by Mistakes
  // already.
  if (isOnRoad && !data.empty() && !isNamed("Question" + question))
    mistakes.push_back("the level " + question + " has no title: give one of its texts the key Question" + question);
}

}  // namespace

const List<std::string>& LevelOrder::Questions() {
  static const auto questions = ReadOrder("Levels/Order");
  return questions;
}

const List<std::string>& LevelOrder::OfFirstVersion() {
  static const auto questions = ReadOrder("Levels/FirstOrder");
  return questions;
}

List<std::string> LevelOrder::Mistakes() {
  List<std::string> mistakes;
  std::set<std::string> placed;
  for (auto& question : Questions()) {
    // A refused insert means a repeat. The same set then tells the folder loop below which levels
    // have a place.
    if (!placed.insert(question).second) mistakes.push_back("the level " + question + " has two places in the order");
    if (Assets::Find("Levels/" + question + "/Level", {".json"}).empty())
      mistakes.push_back("the order has a place for the level " + question + ", which there is not");
  }
  for (auto& question : Assets::FoldersIn("Levels")) {
    // Bonus questions are reached through the number ranges of their chapters, so they need no
    // place.
    if (!placed.contains(question) && !LevelRemoteConfig::IsBonusQuestion(question))
      mistakes.push_back("the level " + question + " has no place in Levels/Order.txt");
    for (auto [part, ending] : {std::pair("Level", ".json"), {"Texts", ".txt"}, {"Solution", ".txt"}})
      if (Assets::Find("Levels/" + question + "/" + part, {ending}).empty())
        mistakes.push_back("the level " + question + " lacks its " + part + ending);
    AddMistakesInTexts(question, placed.contains(question), mistakes);
  }
  return mistakes;
}
