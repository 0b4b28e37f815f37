#include "game/config/LevelOrder.hpp"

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
    if (blank != std::string::npos && ParseInt(text.substr(0, blank), place))
      places.push_back({place, Trim(text.substr(blank))});
    else Log::Error("LevelOrder", "this is no place and question: " + text);
  }
  std::sort(places.begin(), places.end());
  List<std::string> questions;
  for (auto& [place, question] : places) questions.push_back(question);
  return questions;
}

// Riddle and hint in all languages; praise may be one of several.
void AddMissingTexts(const std::string& question, List<std::string>& mistakes) {
  constexpr int Cells = 7;  // the key and six languages
  auto path = "Levels/" + question + "/Texts", file = Assets::Find(path, {".txt"});
  std::set<std::string> keys;
  for (auto& line : SplitEntries(file.empty() ? "" : Files::Read(file), "\n")) {
    auto cells = Split(line, "\t");
    keys.insert(cells[0]);
    if (cells.Count() != Cells || cells.Contains(""))
      mistakes.push_back(path + ".txt: " + cells[0] + " lacks a language");
  }
  bool isQuiz = keys.contains("Question" + question + "P1");  // its answers; many ask the same
  for (auto key : {"Question", "Hint"})
    if (!file.empty() && !isQuiz && !keys.contains(key + question))
      mistakes.push_back(path + ".txt: there is no " + key + question);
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
    if (!placed.insert(question).second) mistakes.push_back("the level " + question + " has two places in the order");
    if (Assets::Find("Levels/" + question + "/Level", {".json"}).empty())
      mistakes.push_back("the order has a place for the level " + question + ", which there is not");
  }
  for (auto& question : Assets::FoldersIn("Levels")) {
    if (!placed.contains(question) && !LevelRemoteConfig::IsBonusQuestion(question))
      mistakes.push_back("the level " + question + " has no place in Levels/Order.txt");
    for (auto [part, ending] : {std::pair("Level", ".json"), {"Texts", ".txt"}, {"Solution", ".txt"}})
      if (Assets::Find("Levels/" + question + "/" + part, {ending}).empty())
        mistakes.push_back("the level " + question + " lacks its " + part + ending);
    AddMissingTexts(question, mistakes);
  }
  return mistakes;
}
