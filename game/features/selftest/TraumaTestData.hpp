#pragma once
#include "engine/core/List.hpp"
#include "game/ui/GuiState.hpp"

namespace Core {

// The themes of the self-assessment, in the order of its five parts.
enum class TraumaType { Emotional, Physical, Sexual, Neglect, Witness };

// The player's answers, and how far each part has come. They are nobody else's business: they stay on the device, and
// nothing logs or sends them.
namespace TraumaTestData {

constexpr int TRAUMA_QUESTION_COUNT = 25, PARTIAL_TRAUMA_TEST_QUESTION_COUNT = 5, PARTIAL_TRAUMA_TEST_COUNT = 5;

// One for each statement, 0 where there is no answer yet; whatever is stored.
List<int> GetRatings();
void SaveRatings(const List<int>& ratings);
int TraumaTestTotalPoint();

int TraumaTestProgress();
void SetTraumaTestProgress(int answered);
int GetPartialTraumaTestProgress(int part);
void SetPartialTraumaTestProgress(int part, int answered);
bool IsPartialTraumaTestCompleted(int part);

// Also remembers in which session it was found complete.
bool IsTestCompleted();
bool TestResultShown();
void SetTestResultShown();
// Whether it was completed so long ago that nobody needs its button any more.
bool IsTestOver();

// Before the first part opens.
bool IsLevelLocked();
// Whether its bar shows the way to the result, on the home screen and after a win.
bool HasBar();
// Where the test goes on, or None when there is no test.
GuiState ScreenToOpen();
// Which of the two sets of statements is asked: a part of its files' and texts' names.
std::string SubjectName();

void ClearProgress();
std::string GetRatingTitleText(TraumaType theme);

}  // namespace TraumaTestData
}  // namespace Core
