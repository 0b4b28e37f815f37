#pragma once
#include "engine/core/Table.hpp"
#include "engine/core/Vectors.hpp"

enum class WordOrderColors { Red, Orange, Yellow, Green, Blue, Purple, Brown, Black, White, Gray, Pink };

// A sentence and the word in it that is to be put in order.
struct RowDatas {
  std::string ClueDefault, AnswerDefault;  // of a row without keys
  std::string ClueLocalizeTag, AnswerLocalizeTag;
  int AnswerCorrectBoxId = 0;  // from 0
  WordOrderColors Color = WordOrderColors::Red;

  bool IsLocalized() const { return !ClueLocalizeTag.empty() && !AnswerLocalizeTag.empty(); }
};

struct LevelDatasContainer {
  List<RowDatas> RowDatasList;  // from the top
};

class WordOrderColorData : public Shared {
 public:
  OrderedMap<WordOrderColors, engine::Color> Colors;

  // Nothing can be seen of one that is missing.
  engine::Color GetColor(WordOrderColors color) const { return Colors.Get(color, {0, 0, 0, 0}); }

  COMPONENT(WordOrderColorData, Shared)
};

// The rows of one level. Authors can take them from a file with the rows of many levels, which count from 1; boxes do
// as well there. A file that cannot be read leaves the level empty.
class WordOrderLevelData : public Shared {
 public:
  Ref<WordOrderColorData> _wordOrderColorData;
  LevelDatasContainer _levelDatasContainer;

  void LoadDataWithJson(int levelId, const std::string& fileName);
  void LoadDataWithCsv(int levelId, const std::string& fileName);
  // Columns may stand in quotes; a doubled quote there is one.
  static List<std::string> ParseCsvLine(const std::string& line);

 private:
  void AddRow(int lineNumber, const std::string& line, int levelId);

  COMPONENT(WordOrderLevelData, Shared)
};
