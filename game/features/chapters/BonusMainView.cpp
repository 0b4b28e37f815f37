/*
 * Stacks the chapter rows in a scroll list, numbers them and brings a chosen one into view. The
 * calls build on each other: MakeRows creates the rows, the caller initializes them, UpdateLayout
 * sets height, numbers and scroll limits, and FocusOnChapter then moves the content using those
 * positions. A new focus stops the one before, so two routines never pull at the list together.
 */
#include "game/features/chapters/BonusMainView.hpp"

#include "engine/data/Random.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Layout.hpp"
#include "game/config/Chapters.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

FIELDS(BonusMainView, rowTemplate, chapterHeight, bannerAreaHeight, viewPortAreaHeight, scrollRect, exitButton)

namespace {

constexpr float FocusSeconds = 0.75f;

}  // namespace

// Adds what is lacking and removes nothing: a smaller count later leaves the surplus rows in
// place.
void BonusMainView::MakeRows(int count) {
  while (ChapterEntrances.Count() < count) ChapterEntrances.push_back(Copy(rowTemplate, scrollRect->content));
}

BonusCategory BonusMainView::UpdateLayout(int chapterCount) {
  float height = chapterHeight * static_cast<float>(chapterCount) + bannerAreaHeight;
  // The limits lie evenly around 0. With the default sizes and 3 chapters the height is 3998.77,
  // which gives limits of about 1949.4 and -1949.4.
  maxScrollValue = (height - viewPortAreaHeight) / 2, minScrollValue = -maxScrollValue;
  scrollRect->content->SetHeight(height);
  // Rebuilt at once, because Focus reads the rows' positions right after this.
  scrollRect->content->Get<LayoutGroup>()->RebuildNow();
  auto first = BonusCategory::None, newest = first;
  int chapterNo = 0;
  // Walks from the last row upwards and skips hidden rows without using up a number. With rows A,
  // B, C, D, B hidden and C and D open, D becomes 1, C 2 and A 3; C is returned as the last open
  // one met.
  for (int i = ChapterEntrances.Count() - 1; i >= 0; --i) {
    auto& row = ChapterEntrances[i];
    if (!row->object->IsActive()) continue;
    row->UpdateChapterNo(++chapterNo);
    if (chapterNo == 1) first = row->Category();
    if (row->IsUnLocked()) newest = row->Category();
  }
  return newest == BonusCategory::None ? first : newest;
}

void BonusMainView::FocusOnChapter(BonusCategory category, bool phaseFocus) {
  focusHandle.Stop();
  focusHandle = Routines::Start(Focus(category, phaseFocus), object, Bind::Life);
}

Routine BonusMainView::Focus(BonusCategory category, bool phaseFocus) {
  auto row = std::find_if(ChapterEntrances.begin(), ChapterEntrances.end(),
                          [&](auto& entrance) { return entrance->Category() == category; });
  bool isFound = row != ChapterEntrances.end();
  float y = isFound ? (*row)->object->LocalPosition().y : -maxScrollValue;
  // Content at -y shows the row at y. An animated focus begins one row height away, within the
  // limits: for y = 500 it starts at 632 and runs to -500.
  float start = isFound && phaseFocus ? std::max(minScrollValue, std::min(chapterHeight - y, maxScrollValue)) : -y;
  Place() = start;  // no other chapter is seen first
  co_await NextFrame{};
  scrollRect->StopMovement();
  // Placed again after the frame, in case the scroll view has moved the content meanwhile. The
  // copy in place lets the loop notice any movement that is not its own.
  float place = Place() = start;
  if (!isFound || !phaseFocus) co_return;
  // Until the player takes the list in hand.
  for (float time = 0; time < FocusSeconds && Place() == place;) {
    time += Time::dt;
    // Halfway through the time, the run from 632 to -500 stands at 66. The cap of 1 makes the last
    // step land exactly on the target.
    Place() = place = start + std::min(time / FocusSeconds, 1.0f) * (-y - start);
    co_await NextFrame{};
  }
}

void BonusMainView::FocusOnRandomChapter() {
  List<int> shown;
  for (int i = 0; i < ChapterEntrances.Count(); ++i)
    if (ChapterEntrances[i]->object->IsActive()) shown.push_back(i);
  // With no row shown there is nothing to draw from, and Random::Below would be given 0.
  if (shown.empty()) return;
  int index = shown[Random::Below(shown.Count())];
  auto category = ChapterEntrances[index]->Category();
  LogOf(*this).InfoFormat("Focusing on {0} at {1}", EnumName(category), index);
  FocusOnChapter(category, true);
}

void BonusMainView::AddHandlers() {
  Relay(exitButton, *this, OnExitButtonClick);
  auto screens = UIManager::Instance();
  // The screen's own exit button appears only if the header did not take over the back button.
  Show(exitButton, !screens->TrySubscribeToHeaderBackButton(TypeName()));
  screens->TrySubscribeToHeaderShopButton(TypeName(), true);
}
void BonusMainView::RemoveHandlers() {
  Release(exitButton, *this);
  auto screens = UIManager::Instance();
  // The manager may already be gone when the view is taken down; the button is released before
  // this check for that reason.
  if (!screens) return;
  screens->TryUnsubscribeToHeaderBackButton(TypeName());
  screens->TryUnsubscribeToHeaderShopButton(TypeName());
}
void BonusMainView::OnDestroyed() {
  focusHandle.Stop();
  SetIsBound(false);
}

}  // namespace Core::UI
