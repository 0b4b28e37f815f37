/*
 * Shows a long list by moving its content and giving rows to the ranks near the view alone. Focus
 * clears the rows and then jumps or slides; both ways lead through MoveTo, which works out the
 * ranks in sight, returns the rows that left to the pool and takes rows from it for those that
 * came. A row keeps what its former rank left in it, so listeners of the display event have to
 * fill it afresh.
 */
#include "game/features/leaderboard/BoardViewController.hpp"

#include <cmath>

#include "engine/core/Needed.hpp"
#include "engine/data/Format.hpp"
#include "engine/time/Time.hpp"

namespace PellucorGames::UlvastModule {

FIELDS(BoardViewController, preload, limitWithPreloaded, boardLength, displayedItemCount, (boardItemTemplate, Needed()),
       (viewArea, Needed()), (contentArea, Needed()), (cacheParent, Needed()))

void BoardViewController::OnCreated() {
  float height = viewArea->Size().y;
  unitItemHeight = height / static_cast<float>(displayedItemCount);
  // How far a row's middle is from the view's when the row has just left sight: 300 for a height
  // of 500 with 5 rows.
  viewAreaConstant = (height + unitItemHeight) / 2;
  // While it slides, one row more than fits is in sight, and one is about to be.
  for (int count = std::max(preload, displayedItemCount + 2); pool.Count() < count;) CreateItem();
}

void BoardViewController::Focus(int rank, bool isFinalRank, float duration) {
  sliding.Stop();
  contentArea->SetSize({viewArea->Size().x, unitItemHeight * static_cast<float>(boardLength)});
  // Row places depend on boardLength, so rows are handed out afresh and listeners can fill them
  // with new data.
  ReleaseAll();
  float target = GetTargetLocalPosition(KeepInside(rank));
  if (duration > 0) {
    sliding = Start(Slide(target, isFinalRank, duration));
    return;
  }
  MoveTo(target);
  Finish(isFinalRank);
}

Routine BoardViewController::Slide(float target, bool isFinalRank, float duration) {
  float start = contentArea->LocalPosition().y;
  for (float t = 0; t < duration;) {
    co_await EndOfFrame{};
    t += Time::dt;
    // The min ends the slide exactly at the target, however long the last frame was.
    MoveTo(start + (target - start) * std::min(t / duration, 1.0f));
  }
  Finish(isFinalRank);
}

void BoardViewController::Finish(bool isFinalRank) {
  if (isFinalRank) OnSlidingComplete.Raise();
}

int BoardViewController::KeepInside(int rank) const {
  // With 5 of 200 ranks shown, centre is 3: ranks 1 and 2 are focused as 3, and 198 to 200 as 198,
  // so no gap opens beyond the ends.
  int half = displayedItemCount / 2, centre = displayedItemCount - half;
  if (rank <= half) return centre;
  return rank >= boardLength - half ? boardLength + 1 - centre : rank;
}

// Of the content. A row lies as far below its middle.
float BoardViewController::GetTargetLocalPosition(int rank) const {
  return unitItemHeight * (static_cast<float>(rank) - static_cast<float>(boardLength + 1) / 2);
}

void BoardViewController::MoveTo(float height) {
  auto place = contentArea->LocalPosition();
  contentArea->SetLocalPosition({place.x, height, place.z});
  CheckBorders();
}

void BoardViewController::GetOverlappedIndexes() {
  float top = contentArea->Size().y / 2, y = contentArea->anchoredPosition.y;
  auto rankAt = [&](float limit) { return static_cast<int>(std::ceil((top - limit) / unitItemHeight)); };
  minIndexOverlapped = std::max(rankAt(viewAreaConstant - y), 1);
  maxIndexOverlapped = std::min(rankAt(-y - viewAreaConstant), boardLength);
}

void BoardViewController::CheckBorders() {
  GetOverlappedIndexes();
  // Gathered first, as ReleaseItem erases from the map that is being walked.
  List<int> outside;
  for (auto& [rank, row] : allocatedItems)
    if (rank < minIndexOverlapped || rank > maxIndexOverlapped) outside.push_back(rank);
  // Must come before new rows are taken: with a limited pool, the ranks coming in need the rows
  // let go here.
  for (int rank : outside) ReleaseItem(rank);
  for (int rank = minIndexOverlapped; rank <= maxIndexOverlapped; ++rank)
    if (!allocatedItems.contains(rank)) GetItem(rank);
}

// Rows.

void BoardViewController::GetItem(int rank) {
  // The rank stays without a row until a later CheckBorders finds one free.
  if (pool.empty() && limitWithPreloaded) return;
  if (pool.empty()) CreateItem();
  auto row = pool.back();
  pool.pop_back();
  row->SetParent(contentArea, Keep::Local);
  row->SetLocalPosition({0, -GetTargetLocalPosition(rank), 0});
  row->localScale = {1, 1, 1};
  row->SetActive(true);
  allocatedItems[rank] = row;
  OnItemDisplayedInSlider.Raise(row, rank, true);
}

void BoardViewController::ReleaseItem(int rank) {
  auto row = allocatedItems[rank];
  allocatedItems.erase(rank);
  pool.push_back(row);
  row->SetActive(false);
  row->SetParent(cacheParent, Keep::Local);
  OnItemDisplayedInSlider.Raise(row, rank, false);
}

void BoardViewController::ReleaseAll() {
  while (!allocatedItems.empty()) ReleaseItem(allocatedItems.begin()->first);
}

void BoardViewController::CreateItem() {
  auto row = CopyInactive(boardItemTemplate, cacheParent);
  row->name = Format("New Board Item {0}", pool.Count() + 1);
  row->localScale = {1, 1, 1};
  row->SetLocalPosition({});
  pool.push_back(row);
}

}  // namespace PellucorGames::UlvastModule
