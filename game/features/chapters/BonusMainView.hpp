#pragma once
#include "engine/ui/ScrollView.hpp"
#include "game/features/chapters/ChapterEntranceController.hpp"
#include "game/ui/framework/View.hpp"

namespace Core::UI {

using namespace PellucorGames::WexmoorCore;

// The list of chapters. As on the map the way leads upwards: the last row is chapter 1.
class BonusMainView : public EmptyView {
 public:
  List<Ref<ChapterEntranceController>> ChapterEntrances;
  Event<> OnExitButtonClick;

  void MakeRows(int count);
  // Numbers the rows that are shown. Gives the newest chapter that is open, else the first one, or None.
  BonusCategory UpdateLayout(int chapterCount);
  // Runs there in sight of the player when it is new.
  void FocusOnChapter(BonusCategory category, bool phaseFocus);
  void FocusOnRandomChapter();

  void OnDestroyed() override;

 protected:
  void AddHandlers() override;
  void RemoveHandlers() override;

 private:
  Routine Focus(BonusCategory category, bool phaseFocus);
  float& Place() { return scrollRect->content->anchoredPosition.y; }

  Ref<ChapterEntranceController> rowTemplate;
  float chapterHeight = 1132, bannerAreaHeight = 602.77f, viewPortAreaHeight = 100;
  float maxScrollValue = 0, minScrollValue = 0;
  Ref<ScrollView> scrollRect;
  Ref<Button> exitButton;
  Handle focusHandle;

  COMPONENT(BonusMainView, EmptyView)
};

}  // namespace Core::UI
