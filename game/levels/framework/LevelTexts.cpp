/*
 * Looks up the hint and the praise for the question in play among the localized texts, under keys
 * made of a prefix and the question's id without its leading zeros. The hint type decides which
 * hint is asked for, and a failed lookup switches that type to None, which listeners hear through
 * OnHintTypeChange. A missing praise is replaced by a general one, drawn at random.
 */
#include "game/levels/framework/LevelTexts.hpp"

#include "engine/data/Random.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/ui/LocalizationManager.hpp"

namespace Core::Managers {

namespace {

constexpr const char *GameDataHintQuestion = "Hint", *GameDataCongratulateQuestion = "Congratulate",
                     *ReverseBlockHint = "QuestionReverseBlockHint", *NoHint = "Hint not found. Good luck.";
constexpr const char* GeneralCongratulations[] = {"Congratulate1004", "Congratulate1011", "Congratulate1012",
                                                  "Congratulate1022", "Congratulate1023", "Congratulate1037",
                                                  "Congratulate1040", "Congratulate1069", "Congratulate1110",
                                                  "Congratulate339",  "Congratulate357",  "Congratulate354"};

// "007" is "7" in the keys of texts.
std::string WithoutZeros(std::string question) { return question.erase(0, question.find_first_not_of('0')); }

}  // namespace

void LevelTexts::SetCurrentHintType(HintType type) {
  // Raises on a real change alone, so setting the same type twice is heard once.
  if (std::exchange(currentHintType, type) != type) OnHintTypeChange.Raise(type);
}

std::string LevelTexts::GetHint() {
  bool isReverseBlock = currentHintType == HintType::ReverseBlock;
  // All others bring a hint of their own.
  if (currentHintType != HintType::Default && !isReverseBlock) return NoHint;
  std::string text;
  // An empty text for the reverse block lets the question's own hint take its place, while NoHint
  // is not empty and goes straight to the check below.
  if (isReverseBlock) text = LocalizationManager::Get(ReverseBlockHint, NoHint);
  if (text.empty())
    text = LocalizationManager::Get(GameDataHintQuestion + WithoutZeros(LevelManager::CurrentQuestionId), NoHint);
  if (text == NoHint) {
    LogOf("LevelManager").Error(GameDataHintQuestion + LevelManager::CurrentQuestionId + " has no hint!");
    // With None in place, later calls return NoHint at the top without searching or logging again.
    SetCurrentHintType(HintType::None);
  }
  return text;
}

std::string LevelTexts::GetCongratulation() {
  using PellucorGames::GameUtilities::Models::LevelRemoteConfig;
  auto question = WithoutZeros(LevelManager::CurrentQuestionId);
  auto text = LocalizationManager::Get(GameDataCongratulateQuestion + question, "");
  bool isOnlyInEnglish = LevelRemoteConfig::DrawSarnixLevels().Contains(question);
  // A question on the remote list has its own praise in English play; in other languages it gets a
  // general one, even where a text was found.
  if (!text.empty() && (LocalizationManager::IsEnglish() || !isOnlyInEnglish)) return text;
  LogOf("LevelManager").Warn(GameDataCongratulateQuestion + question + " has no congratulation!");
  return GetFallbackCongratulation();
}

std::string LevelTexts::GetFallbackCongratulation() {
  auto fallback = LocalizationManager::Get("CongratulateFallback", "");
  return LocalizationManager::Get(GeneralCongratulations[Random::Below(std::size(GeneralCongratulations))], fallback);
}

}  // namespace Core::Managers
