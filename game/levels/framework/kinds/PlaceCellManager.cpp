/*
 * Lets dragged pieces settle in places with the same sign. A piece can be put in two ways: OnFrame
 * does it as soon as a held piece or place comes within reach, and OnLetGo does it when the finger
 * leaves. Both end in Put, which locks the piece, counts it and begins the transitions that are
 * due. Takes judges only whether piece and place fit, so both callers also compare taken with room
 * before they call Put.
 */
#include "game/levels/framework/kinds/PlaceCellManager.hpp"

#include <limits>

#include "engine/animation/Tween.hpp"
#include "engine/touch/Drag.hpp"
#include "game/levels/framework/toolkit/DragAnswers.hpp"

RECORD(LoosePiece, piece, sign, after, shyOf, isCentred, isFree, transition)
RECORD(PiecePlace, place, sign, reach, room, whenLetGo, transition, refusal)
FIELDS(PlaceCellManager, pieces, places, halfway, halfwayTransitions, finalTransitions)

void PlaceCellManager::OnStarted() {
  BaseCellManager::OnStarted();
  taken.assign(places.size(), 0);
  for (int i = 0; i < pieces.Count(); ++i) {
    auto thing = pieces[i].piece;
    ways.push_back({thing->anchoredPosition});
    auto drag = thing->Get<Drag>();
    drag->begin.Add(this, [thing] { Tweens::KillAll(thing); });
    drag->end.Add(this, [this, i] { OnLetGo(i); });
  }
}

void PlaceCellManager::OnFrame() {
  auto isHeld = [](const Ref<SceneObject>& thing) {
    auto drag = thing->GetUp<Drag>();
    return drag && drag->isDragging;
  };
  // Two that are a place for each other are both put when one is brought, whichever it is.
  List<std::pair<int, int>> met;
  for (int i = 0; i < pieces.Count(); ++i)
    for (int k = 0; k < places.Count(); ++k)
      if (((isHeld(pieces[i].piece) && !places[k].whenLetGo) || isHeld(places[k].place)) &&
          WayTo(places[k], pieces[i]) <= 0)
        met.Add({i, k});
  // An earlier Put in this loop may have placed this piece or filled this place, so both are asked
  // only now.
  for (auto [i, k] : met)
    if (!ways[i].isPlaced && Takes(places[k], i) && taken[k] < places[k].room) Put(i, k);
}

bool PlaceCellManager::IsComplete() const {
  for (int i = 0; i < pieces.Count(); ++i) {
    // A piece whose sign no place has can't be placed, so it must not hold up the ending.
    bool isNeeded =
        std::any_of(places.begin(), places.end(), [&](auto& place) { return place.sign == pieces[i].sign; });
    if (isNeeded && !ways[i].isPlaced) return false;
  }
  return true;
}

Vector3 PlaceCellManager::MiddleOf(const SceneObject& thing) const {
  return thing.ToWorld(thing.LocalCorner() + thing.Size() / 2);
}

float PlaceCellManager::WayTo(const PiecePlace& place, const LoosePiece& piece) const {
  if (!place.place->IsActiveInHierarchy()) return std::numeric_limits<float>::max();
  // With no reach set, a place 120 high reaches 60 from its middle: a piece 50 away gives -10, one
  // 75 away gives 15.
  float reach = place.reach > 0 ? place.reach : place.place->Size().y / 2;
  Vector2 way = object->ToLocal(MiddleOf(*piece.piece)) - object->ToLocal(MiddleOf(*place.place));
  return way.Length() - reach;
}

bool PlaceCellManager::IsAway(const SceneObject& thing, Vector2 shyOne) const {
  constexpr float Far = 250;
  auto isFar = [&](Vector2 place) { return (thing.anchoredPosition - place).Length() > Far; };
  // A piece counts as away once it is placed, or while it is more than 250 from its own home and
  // from that of the shy one.
  for (int i = 0; i < pieces.Count(); ++i)
    if (pieces[i].piece.Get() == &thing) return ways[i].isPlaced || (isFar(ways[i].home) && isFar(shyOne));
  return true;
}

bool PlaceCellManager::Takes(const PiecePlace& place, int piece) const {
  auto& [thing, sign, after, shyOf, isCentred, isFree, transition] = pieces[piece];
  return place.sign == sign && placed >= after && (!shyOf || IsAway(*shyOf, ways[piece].home));
}

void PlaceCellManager::Put(int piece, int place) {
  constexpr float SettlingTime = 0.2f;
  auto& [thing, sign, after, shyOf, isCentred, isFree, transition] = pieces[piece];
  // Marked before EndDrag, so that OnLetGo, should it be called by that, returns at once and
  // doesn't put the piece twice.
  ways[piece].isPlaced = true;
  ++taken[place], ++placed;
  auto drag = thing->Get<Drag>();
  drag->EndDrag();
  drag->SetEnabled(false);
  if (isCentred)
    Tweens::Move(thing, thing->WorldPosition() + MiddleOf(*places[place].place) - MiddleOf(*thing), SettlingTime);
  List<Ref<SceneObject>> stagings = {transition, places[place].transition};
  // Each Put adds one to placed, so this is met at most once, and never with halfway at 0.
  if (placed == halfway) stagings.push_back(halfwayTransitions);
  if (IsComplete()) stagings.push_back(finalTransitions);
  BeginWithSound(stagings, "PlaceRight");
}

void PlaceCellManager::OnLetGo(int piece) {
  if (ways[piece].isPlaced) return;
  auto thing = pieces[piece].piece;
  // To take the piece, a place must be nearer than its home, than what InnerHalf gives and than
  // any place that doesn't fit. With a home 300 away, an InnerHalf of 40 and a wrong place at 25,
  // the right one must be below 25.
  float nearest = std::min(InnerHalf(*thing), (thing->anchoredPosition - ways[piece].home).Length());
  for (auto& place : places) {
    if (Takes(place, piece)) continue;
    float way = WayTo(place, pieces[piece]);
    nearest = std::min(nearest, way);
    if (way <= 0 && place.refusal && !pieces[piece].isFree) BeginWithSound({place.refusal}, "PlaceWrong");
  }
  int taker = -1;
  for (int i = 0; i < places.Count(); ++i)
    if (float way = WayTo(places[i], pieces[piece]);
        way < nearest && Takes(places[i], piece) && taken[i] < places[i].room)
      nearest = way, taker = i;
  if (taker >= 0) return Put(piece, taker);
  if (!pieces[piece].isFree) FlyHome(thing, ways[piece].home);
}
