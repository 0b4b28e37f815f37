/*
 * Runs the attempts of a level: it ties the ropes, cuts them under the finger, and judges who
 * lands. Landings fill two lists, from which either Lose or, after a short wait, DelayedGameWin
 * ends the attempt and raises OnGameFinished. Restart stops what is still running, clears the
 * attempt and ties new ropes after a pause. Two flags guard all this: isTied lets landings count
 * only while ropes are in place, and _isGameEnded lets an attempt end once and blocks cuts
 * afterwards.
 */
#include "game/minigames/ropes/RopeChallangeDrawWorld.hpp"

#include <cmath>
#include <numbers>

#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/time/Time.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "game/minigames/worlds/Feel.hpp"

using Feel::UIVibrationType;

FIELDS(RopeChallangeDrawWorld, ropeRoot, anchors, characters, (_ropeAuthor, Needed()), (islandCleaner, Needed()),
       ropeLayer, _fightCloudSkeleton, _scissors, _trail, colliderThickness, tapCutRadius, hintColor, hintFlashTime,
       hintBetweenDelay, hintWidthBoost)

namespace {

bool IsTiedUp(const BaseCharacter& person) { return !person.object->Get<CharacterNode>()->edges.empty(); }
// Speeds up to 0.5 count as rest, so slight swaying or trembling is not taken for a fall.
bool IsMoving(const BaseCharacter& person) {
  constexpr float AtRest = 0.5f;
  return person.object->Get<Body2D>()->velocity.Length() > AtRest;
}

}  // namespace

void RopeChallangeDrawWorld::OnCreated() {
  for (auto& anchor : anchors) anchor->Initialize();
  for (auto& character : characters) {
    character->Initialize();
    if (auto female = character->object->Get<FemaleCharacterBehaviour>()) {
      female->Initialize();
      _femaleChars.push_back(female);
      female->OnFemaleTouchedGround.Add(this, &RopeChallangeDrawWorld::FemaleOnOnGroundTouched);
    }
    if (auto male = character->object->Get<MaleCharacterBehaviour>()) {
      male->Initialize();
      _maleChars.push_back(male);
      male->OnMaleTouchedGround.Add(this, &RopeChallangeDrawWorld::MaleOnOnGroundTouched);
      male->OnMaleStartedFighting.Add(this, &RopeChallangeDrawWorld::StartFightCloudAnimation);
    }
  }
  // Must follow the loops above, because tying a rope measures between bodies that the nodes get
  // in Initialize.
  TieRopes();
  Routines::Start(CreateBorderColliders(), object, Bind::Life);
}

// Routines do not go on while the level is hidden, so it begins anew.
void RopeChallangeDrawWorld::OnEnabled() {
  // The first showing only sets the flag, since OnCreated ties the first ropes.
  if (std::exchange(wasShown, true)) StartRestart();
}

void RopeChallangeDrawWorld::TieRopes() {
  auto edges = _ropeAuthor->BuildAndReturnEdges();
  islandCleaner->Initialize(anchors);
  for (auto& edge : edges) islandCleaner->RegisterEdge(edge);
  // From here on landings and sitting ladies count.
  isTied = true;
}

// Just outside what is seen: whoever falls stays on the screen.
Routine RopeChallangeDrawWorld::CreateBorderColliders() {
  co_await EndOfFrame{};
  auto camera = object->Get<Camera>();
  if (!camera) co_return;
  float height = camera->orthographicSize, width = height * camera->Aspect();
  Vector3 middle = camera->object->WorldPosition();
  for (float side : {-1.0f, 1.0f}) {
    auto border = NewObject(side < 0 ? "LeftBorder" : "RightBorder", object);
    // With size 5, aspect 0.5 and thickness 0.5, half the view is 2.5 wide and the right border is
    // centred at 2.75, so its inner face lies exactly on the edge of the view.
    border->SetWorldPosition({middle.x + side * (width + colliderThickness / 2), middle.y, 0});
    border->Add<BoxCollider>()->size = {colliderThickness, 2 * height};
  }
}

void RopeChallangeDrawWorld::OnFingerDown(Vector2 fingerPosition) {
  FlatWorldController::OnFingerDown(fingerPosition);
  slicing = true;
  // Without this the first drag would cut along a line from where the previous stroke ended.
  lastScreenPos = TranslatedTouchPosition;
  TryCutAtPoint(lastScreenPos);
}

void RopeChallangeDrawWorld::OnFingerDrag(Vector2 fingerPosition) {
  FlatWorldController::OnFingerDrag(fingerPosition);
  if (!slicing) return;
  // Each stroke starts where the last one ended, so a fast finger leaves no gaps between them.
  Vector2 from = std::exchange(lastScreenPos, TranslatedTouchPosition);
  TryCutRopes(from, lastScreenPos);
  if (_trail) _trail->points.push_back(lastScreenPos);
}

void RopeChallangeDrawWorld::OnFrame() {
  constexpr int LongestTrail = 8;
  // At most one point goes per frame: while the finger is down only those beyond 8, afterwards all
  // of them, so the trail shrinks away behind it.
  if (_trail && !_trail->points.empty() && (!slicing || _trail->points.Count() > LongestTrail))
    _trail->points.RemoveAt(0);

  constexpr float Comfortable = 0.8f;
  // A single frame in which no lady sits sets the time back to 0. Once it is over the limit Lose
  // is called in every frame, which does nothing after the first time.
  sittingTime = IsAnyLadySitting() ? sittingTime + Time::dt : 0;
  if (sittingTime > Comfortable) Lose();
}

void RopeChallangeDrawWorld::OnFingerUp() {
  FlatWorldController::OnFingerUp();
  slicing = false;
}

void RopeChallangeDrawWorld::TryCutAtPoint(Vector2 worldPoint) {
  if (!object->Get<Camera>() || _isGameEnded) return;
  auto found = PhysicsSpace2D::Of(object)->OverlapCircle(worldPoint, tapCutRadius, ropeLayer);
  // Cut expects one place for each collider, so the tapped point is repeated.
  Cut(found, List<Vector2>(found.size(), worldPoint));
}

void RopeChallangeDrawWorld::TryCutRopes(Vector2 from, Vector2 to) {
  if (!object->Get<Camera>()) return LogOf(object).Warn("Camera not found!");
  if (_isGameEnded) return;
  List<Ref<Collider>> found;
  List<Vector2> places;
  for (auto& hit : PhysicsSpace2D::Of(object)->LineCast(from, to, ropeLayer))
    found.push_back(hit.collider), places.push_back(hit.point);
  Cut(found, places);
}

// Both lists run in parallel: places[i] is where found[i] was hit. Ropes already leaving are
// passed over and bring no scissors. Sound and vibration come once per call, however many ropes
// were cut, and not at all if none was.
void RopeChallangeDrawWorld::Cut(const List<Ref<Collider>>& found, const List<Vector2>& places) {
  constexpr float SceneOfScissors = 0.35f;
  bool hasCut = false;
  for (int i = 0; i < found.Count(); ++i) {
    auto edge = found[i] ? found[i]->object->GetUp<RopeEdge2D>() : nullptr;
    if (!edge || edge->IsLeaving()) continue;
    edge->CutAt(places[i]);
    hasCut = true;
    if (!_scissors) continue;
    auto scissors = CopyAt(_scissors, object, places[i]);
    scissors->SetActive(true);
    Tweens::PunchRotation(scissors, {0, 0, 30}, SceneOfScissors, 2, 0);
    Destroy(scissors, SceneOfScissors);
  }
  if (!hasCut) return;
  Feel::Sound("Cut");
  Feel::Vibrate(UIVibrationType::Light);
}

// Who bounces lands once. Whoever is put back between two attempts has not landed.
void RopeChallangeDrawWorld::FemaleOnOnGroundTouched(Ref<FemaleCharacterBehaviour> female) {
  if (!isTied || _currentFemalesOnGround.Contains(female)) return;
  _currentFemalesOnGround.push_back(female);
  Feel::Sound("Happy");
  // A gentleman already down decides at once. Otherwise the win waits for the last lady; as each
  // is listed once, equal counts mean that all have landed.
  if (!_currentMalesOnGround.empty()) Lose();
  else if (_currentFemalesOnGround.Count() == _femaleChars.Count() && !_isGameEnded) winning = Start(DelayedGameWin());
}

void RopeChallangeDrawWorld::MaleOnOnGroundTouched(Ref<MaleCharacterBehaviour> male) {
  if (!isTied || _currentMalesOnGround.Contains(male)) return;
  _currentMalesOnGround.push_back(male);
  Feel::Sound("Drop");
  // Alone on the ground he ends nothing yet, but the next lady to land will lose the attempt.
  if (!_currentFemalesOnGround.empty()) Lose();
}

// One who is untied but at rest, on a seat for instance, does not hold up the win.
bool RopeChallangeDrawWorld::IsAnyGentlemanFalling() const {
  return std::any_of(_maleChars.begin(), _maleChars.end(),
                     [](auto& male) { return !IsTiedUp(*male) && IsMoving(*male); });
}

// On a sofa, for instance. Nothing would ever bring her down from there.
bool RopeChallangeDrawWorld::IsAnyLadySitting() const {
  // A lady just cut loose may also be slow for a moment; that is why OnFrame waits before it gives
  // up on her.
  return isTied && std::any_of(_femaleChars.begin(), _femaleChars.end(), [this](auto& female) {
           return !IsTiedUp(*female) && !IsMoving(*female) && !_currentFemalesOnGround.Contains(female);
         });
}

// A gentleman may still be on his way down.
Routine RopeChallangeDrawWorld::DelayedGameWin() {
  constexpr float LastMoment = 0.5f;
  co_await Seconds{LastMoment};
  while (IsAnyGentlemanFalling()) co_await NextFrame{};
  // Things may have changed during the wait: a gentleman who landed meanwhile has already called
  // Lose.
  if (_isGameEnded || !_currentMalesOnGround.empty() || _currentFemalesOnGround.empty()) co_return;
  LogOf(*this).Info("Game win");
  // Set before the event, so that a late landing can't turn the win into a loss.
  _isGameEnded = true;
  OnGameFinished.Raise(true);
}

void RopeChallangeDrawWorld::Lose() {
  if (std::exchange(_isGameEnded, true)) return;
  LogOf(*this).Info("Game lost");
  // Pairs are made in landing order, one lady to each gentleman. With two gentlemen and one lady
  // the first runs to her and the second stays where he is. If a sitting lady caused the loss and
  // no gentleman is down, nobody runs and only the event follows.
  for (auto& male : _currentMalesOnGround) {
    if (male->IsEngagedInFight) continue;
    auto free = std::find_if(_currentFemalesOnGround.begin(), _currentFemalesOnGround.end(),
                             [](auto& female) { return !female->IsSelected; });
    if (free == _currentFemalesOnGround.end()) break;
    (*free)->IsSelected = true;
    male->IsEngagedInFight = true;
    male->RunTowardsBrideAndFight(*free);
  }
  OnGameFinished.Raise(false);
}

void RopeChallangeDrawWorld::StartFightCloudAnimation(Ref<SceneObject> fightPos) {
  constexpr float Depth = 2;
  if (!_fightCloudSkeleton) return;
  // The copy gets the same parent as the fighter, so his local position fits it too.
  auto cloud = Copy(_fightCloudSkeleton, fightPos->Parent());
  Vector3 place = fightPos->LocalPosition();
  cloud->object->SetLocalPosition({place.x, place.y, Depth});
  cloud->object->SetActive(true);
  cloud->Initialize();
  cloud->SetAnimation(0, "animation", false);
  _spawnedFightClouds.push_back(cloud);
  Feel::Sound("Boing");
  Feel::Vibrate(UIVibrationType::Heavy);
}

void RopeChallangeDrawWorld::Restart(bool showsHint) {
  // An old reset would tie a second set of ropes, and an old win could end the new attempt.
  for (auto& handle : {resetting, hinting, winning}) handle.Stop();
  EndAttempt();
  resetting = Start(ResetGame(showsHint));
}

void RopeChallangeDrawWorld::EndAttempt() {
  // Comes first: with isTied off, people who touch the ground while being put back are not
  // counted.
  slicing = _isGameEnded = isTied = false;
  ClearRopesUnderRoot();
  for (auto& cloud : _spawnedFightClouds) Destroy(cloud->object);
  _spawnedFightClouds.clear();
  _currentFemalesOnGround.clear(), _currentMalesOnGround.clear();
  for (auto& character : characters) {
    character->Body->velocity = {};
    character->Body->angularVelocity = 0;
    character->Body->Sleep(), character->Body->WakeUp();
    // Joints left from the old ropes would go on holding the person beside the new ones.
    for (auto& joint : character->object->GetAll<DistanceJoint2D>()) Destroy(joint);
  }
  for (auto& female : _femaleChars) female->IsSelected = false, female->RestartCharacter();
  for (auto& male : _maleChars) male->IsEngagedInFight = false, male->RestartCharacter();
}

// Reaches only ropes below ropeRoot, so the author has to tie them somewhere under it.
void RopeChallangeDrawWorld::ClearRopesUnderRoot() {
  if (!ropeRoot) return;
  for (auto& edge : ropeRoot->GetAllDown<RopeEdge2D>(WithInactive)) edge->DetachAndDestroy();
}

Routine RopeChallangeDrawWorld::ResetGame(bool showsHint) {
  constexpr float Pause = 0.1f;
  co_await Seconds{Pause};
  TieRopes();
  co_await EndOfFrame{};
  if (showsHint) hinting = Start(CR_ShowHintSequence());
}

Routine RopeChallangeDrawWorld::CR_ShowHintSequence() {
  co_await NextFrame{};
  auto& connections = _ropeAuthor->connections;
  // A rope whose index fits no connection gets 0 and is thereby left out of the hint.
  auto orderOf = [&](const Ref<RopeEdge2D>& edge) {
    int index = edge->connectionIndex;
    return index >= 0 && index < connections.Count() ? connections[index].hintOrder : 0;
  };
  auto edges = ropeRoot ? ropeRoot->GetAllDown<RopeEdge2D>() : FindAll<RopeEdge2D>();
  std::erase_if(edges, [&](auto& edge) { return orderOf(edge) <= 0; });
  std::sort(edges.begin(), edges.end(), [&](auto& a, auto& b) {
    // Equal orders are settled by the place in the list: orders 2, 1, 1 flash connections 1, 2, 0.
    return std::pair(orderOf(a), a->connectionIndex) < std::pair(orderOf(b), b->connectionIndex);
  });
  for (auto& edge : edges) {
    // The player may cut a rope while the hint runs, so it can be gone before its turn.
    if (edge) co_await FlashEdge(edge->Line(), hintFlashTime, hintColor, hintWidthBoost);
    if (hintBetweenDelay > 0) co_await Seconds{hintBetweenDelay};
  }
}

Routine RopeChallangeDrawWorld::FlashEdge(Ref<LineRenderer> line, float dur, Color flash, float widthMul) {
  if (!line) co_return;
  Color start = line->startColor, end = line->endColor;
  float width = line->widthMultiplier;
  auto twist = std::exchange(line->pattern, nullptr);  // its brown would swallow the light
  for (float t = 0; t < dur; t += Time::dt) {
    // Half a sine wave: 0 at the start, 1 in the middle, back to 0 at the end. With 0.45 seconds
    // and a boost of 2.4 the line is 2.4 times as wide at 0.225.
    float k = Clamp(std::sin(t / dur * std::numbers::pi_v<float>), 0, 1);
    line->startColor = Lerp(start, flash, k), line->endColor = Lerp(end, flash, k);
    line->widthMultiplier = width * Lerp(1, widthMul, k);
    co_await NextFrame{};
    // The rope can vanish between two frames.
    if (!line) co_return;
  }
  // The last step seldom lands exactly on 0, so the old look is put back outright.
  line->startColor = start, line->endColor = end;
  line->widthMultiplier = width;
  line->pattern = twist;
}
