/*
 * Fills the container with the rows of one level, from JSON or CSV in the app's read-only folder.
 * JSON picks the level by its position in the list, CSV by the number in each line's first column.
 * Both loaders clear the old rows first and turn box numbers that count from 1 into indices from
 * 0. A faulty CSV line is logged and left out, while the others still load.
 */
#include "game/minigames/wordorder/WordOrderLevelData.hpp"

#include "engine/app/AppInfo.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Format.hpp"
#include "engine/data/Json.hpp"

namespace {

constexpr const char* LogTag = "WordOrderLevelData";

struct MultiLevelWrapper {
  List<LevelDatasContainer> Levels;
};

}  // namespace

// CSV files give a colour by its position here, from 0 for Red to 10 for Pink, so a new one
// inserted in between would change the colours of existing levels.
ENUMERATION(WordOrderColors, Red, Orange, Yellow, Green, Blue, Purple, Brown, Black, White, Gray, Pink)
RECORD(RowDatas, ClueDefault, AnswerDefault, ClueLocalizeTag, AnswerLocalizeTag, AnswerCorrectBoxId, Color)
RECORD(LevelDatasContainer, RowDatasList)
RECORD(MultiLevelWrapper, Levels)
FIELDS(WordOrderColorData, Colors)
FIELDS(WordOrderLevelData, _wordOrderColorData, _levelDatasContainer)

namespace {

// Empty, with the message in the log, if there is no such file.
std::string PathOf(const std::string& fileName, const std::string& message) {
  auto path = AppInfo::facts.readOnlyFolder + "/" + fileName;
  // A name that StaysBelow refuses is reported just like a missing file.
  if (Files::StaysBelow(fileName) && Files::Exists(path)) return path;
  LogOf(LogTag).Error(message + path);
  return {};
}

}  // namespace

void WordOrderLevelData::LoadDataWithJson(int levelId, const std::string& fileName) {
  // Cleared before anything can fail, so that no early return leaves the rows of a former load.
  _levelDatasContainer = {};
  auto path = PathOf(fileName, "File not found: ");
  std::shared_ptr<MultiLevelWrapper> all;
  if (path.empty() || !Guarded(path, [&] { all = FromJson<MultiLevelWrapper>(Files::Read(path)); }) || !all) return;
  if (levelId < 1 || levelId > all->Levels.Count()) return;
  _levelDatasContainer = all->Levels[levelId - 1];
  // The rows were parsed anew in this call, so loading twice doesn't subtract twice.
  for (auto& row : _levelDatasContainer.RowDatasList) --row.AnswerCorrectBoxId;
}

List<std::string> WordOrderLevelData::ParseCsvLine(const std::string& line) {
  // Starts with one empty column, so back() is valid at once and an empty line gives one column.
  // The line a,"b, ""c""", gives three: a, then b, "c", then an empty one. Lines come in singly,
  // so a quoted column cannot run over a line break.
  List<std::string> columns{""};
  bool isQuoted = false;
  for (size_t i = 0; i < line.size(); ++i) {
    bool isQuote = line[i] == '"';
    if (isQuote && isQuoted && i + 1 < line.size() && line[i + 1] == '"') columns.back() += line[++i];
    else if (isQuote) isQuoted = !isQuoted;
    else if (line[i] == ',' && !isQuoted) columns.Add("");
    else columns.back() += line[i];
  }
  return columns;
}

void WordOrderLevelData::LoadDataWithCsv(int levelId, const std::string& fileName) {
  _levelDatasContainer = {};
  auto path = PathOf(fileName, "CSV file not found: ");
  if (path.empty()) return;
  auto lines = Files::ReadLines(path);
  if (lines.Count() < 2) return LogOf(LogTag).Error("CSV file is empty or missing headers.");
  for (int i = 1; i < lines.Count(); ++i)
    if (!Trim(lines[i]).empty()) AddRow(i, lines[i], levelId);
  LogOf(LogTag).InfoFormat("Level {0} loaded from CSV. Row count: {1}", levelId,
                           _levelDatasContainer.RowDatasList.Count());
}

void WordOrderLevelData::AddRow(int lineNumber, const std::string& line, int levelId) {
  constexpr int Columns = 7;
  auto warn = [&](const std::string& what) { LogOf(LogTag).Warn(Format("Line {0}: ", lineNumber) + what); };
  auto columns = ParseCsvLine(line);
  if (columns.Count() < Columns) return warn(Format("Not enough columns ({0}) -> ", columns.Count()) + line);
  for (auto& column : columns) column = Trim(column);
  int32_t level = 0, box = 0, color = 0;
  if (!ParseInt(columns[0], level)) return warn("Invalid LevelId -> " + columns[0]);
  // Lines of other levels leave quietly here, so their box and colour are not checked. Too few
  // columns or an unreadable level are reported whichever level is loaded.
  if (level != levelId) return;
  if (!ParseInt(columns[5], box)) return warn("Invalid AnswerCorrectBoxId -> " + columns[5]);
  if (!ParseInt(columns[6], color)) color = 0;
  // An unreadable colour becomes 0 without a word, one out of range with a warning: for 42 the
  // exchange puts 42 into the message and leaves 0 for the row.
  if (!IsDefined(static_cast<WordOrderColors>(color)))
    warn("Invalid Color index -> " + std::to_string(std::exchange(color, 0)));
  _levelDatasContainer.RowDatasList.Add(
      {columns[1], columns[2], columns[3], columns[4], box - 1, static_cast<WordOrderColors>(color)});
}
