/*
 * Shows the test ads: AdCover a card over the paused game, AdStrip a banner or rectangle beside
 * it. Open builds the card, pauses the game and starts Count, which each frame brings the
 * countdown, the cross and the pause up to date. Close and Drop both remove the card and let the
 * game go on, but only Close gives the answer. A card that is set means that the ad is open.
 */
#include "services/applovin/AdCards.hpp"

#include <cmath>

#include "engine/animation/Skeleton.hpp"
#include "engine/app/App.hpp"
#include "engine/app/Engine.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/data/Format.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/text/Text.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Widgets.hpp"

namespace {

constexpr double RewardedSeconds = 5, OtherSeconds = 2;
constexpr float EarlyCross = 0.7f;

double SecondsOf(AdKind kind) { return kind == AdKind::Rewarded ? RewardedSeconds : OtherSeconds; }

// Figures stand still with the game; this one is the network's.
void Animate(const Ref<SceneObject>& card, double seconds) {
  // The time follows the age of the ad, in a loop: 7 seconds into an animation of 3 is second 1.
  // With an end of 0, fmod would give no number.
  for (auto& figure : card->GetAllDown<Skeleton>())
    if (auto entry = figure->Entry(0); entry && entry->animationEnd > 0)
      entry->time = static_cast<float>(std::fmod(seconds, entry->animationEnd));
}

}  // namespace

void AdCover::Open(const AdInfo& ad, std::function<void()> onClicked, std::function<void(bool)> answer) {
  kind = ad.kind, onClosed = std::move(answer), openedAt = Clock::SinceStart();
  card = Copy(Assets::Load<SceneObject>("StandIns/TestAd"), nullptr);
  Scenes::KeepOnOverlay(card);
  auto facts = ad.format + " - " + ad.unit + " - " + ad.placement + " - " + Format("{0:0.0000}", ad.revenue) + " $";
  card->Child("Facts")->Get<RichText>()->SetText(facts);
  for (auto part : {"Paper", "StoreButton"}) card->Child(part)->Get<Button>()->click.Add(card, onClicked);
  card->Child("CloseButton")->Get<Button>()->click.Add(card, [this] { Close(); });
  Engine::frameBegan.Add(card, [this] { Count(); });
  App::SetFocus(false);
  App::SetPaused(true);
  // Called at once, so that countdown and cross are right before the next frame begins.
  Count();
  auto player = AdNetwork::Instance().player;
  if (player == AdNetwork::Player::Fingers) return;
  // Leaves closes after 0 seconds, too early for a reward; Watches waits for the full time.
  double seconds = player == AdNetwork::Player::Watches ? SecondsOf(kind) : 0;
  // Remembers its own card: by then this ad may be gone and another one open, which it must not
  // close.
  AdNetwork::Instance().In(seconds, [this, opened = card] {
    if (opened == card) Close();
  });
}

void AdCover::Count() {
  if (!card) return;
  if (!App::IsPaused()) App::SetPaused(true);  // the player was away and came back to the ad
  double seconds = Clock::SinceStart() - openedAt, left = SecondsOf(kind) - seconds;
  card->Child("Countdown")->SetActive(left > 0);
  // Rounded up: with 4.2 seconds left it shows 5.
  card->Child("Countdown/Seconds")->Get<RichText>()->SetText(std::to_string(static_cast<int>(std::ceil(left))));
  auto cross = card->Child("CloseButton");
  // A rewarded ad can be closed from the start, at the price of the reward, by a cross of 0.7
  // size. Others show theirs only when their 2 seconds are over.
  cross->SetActive(left <= 0 || kind == AdKind::Rewarded);
  float size = left > 0 ? EarlyCross : 1;
  cross->localScale = {size, size, 1};
  Animate(card, seconds);
}

void AdCover::Close() {
  if (!card) return;
  // Adds like In does for its due time. The difference of the two times could round to just under
  // 5 and cost the reward.
  bool isOver = Clock::SinceStart() >= openedAt + SecondsOf(kind);  // as the network counts, to the last digit
  // Taken out before Drop and called last, because it may open the next ad, which sets card and
  // onClosed anew.
  auto answer = std::move(onClosed);
  Drop();
  answer(isOver && kind == AdKind::Rewarded);
}

void AdCover::Drop() {
  if (!card) return;
  Destroy(std::exchange(card, nullptr));
  App::SetPaused(false);
  App::SetFocus(true);
}

void AdStrip::Draw(AdKind kind, Rect area, std::function<void()> onClicked) {
  // Kind and click handler count only when the card is made; later calls just move and resize it
  // until Drop.
  if (!card) {
    card = Copy(Assets::Load<SceneObject>(kind == AdKind::Mrec ? "StandIns/TestRectangle" : "StandIns/TestBanner"),
                nullptr);
    Scenes::KeepOnOverlay(card);
    card->Child("Ad")->Get<Button>()->click.Add(card, std::move(onClicked));
  }
  auto strip = card->Child("Ad");
  float scale = card->Get<Canvas>()->ScaleFactor();
  // From pixels to canvas units: 640 pixels at a scale of 2 are 320.
  strip->SetSize({area.width / scale, area.height / scale});
  strip->anchoredPosition = area.Centre() / scale;
}

void AdStrip::Drop() { Destroy(std::exchange(card, nullptr)); }
