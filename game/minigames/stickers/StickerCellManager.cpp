#include "engine/core/Needed.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/minigames/stickers/StickerController.hpp"

// The level is solved when all its stickers are off.
class StickerCellManager : public BaseCellManager {
 public:
  void OnStickerPeeled() { DelayedNextStep(1); }

  void OnCreated() override {
    BaseCellManager::OnCreated();
    _stickers = object->GetAllDown<StickerController>(WithInactive);
    questionStepSize = _stickers.Count();
  }
  void OnEnabled() override {
    BaseCellManager::OnEnabled();
    for (auto& sticker : _stickers) sticker->StickerPeeled.Add(this, &StickerCellManager::OnStickerPeeled);
  }
  void OnDisabled() override {
    BaseCellManager::OnDisabled();
    for (auto& sticker : _stickers) sticker->StickerPeeled.Remove(this, &StickerCellManager::OnStickerPeeled);
  }

 private:
  List<Ref<StickerController>> _stickers;

  COMPONENT(StickerCellManager, BaseCellManager)
};
FIELDS(StickerCellManager)

// The part of a sticker that still sticks: its mask ends where the sticker is rolled up.
class StickingPart : public Component {
 public:
  void OnCreated() override { width = object->Size().x; }
  void OnLateFrame() override { object->SetWidth(width * (1 - Clamp(track->TrackPercentage(), 0, 1))); }

 private:
  Ref<SkeletonTrackSpeedController> track;
  float width = 0;

  COMPONENT(StickingPart, Component)
};
FIELDS(StickingPart, (track, Needed()))
