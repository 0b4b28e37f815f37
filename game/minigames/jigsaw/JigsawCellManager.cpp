/*
 * Builds a jigsaw from one sprite and decides what happens to each dropped piece. OnCreated makes
 * a slot in the grid and a piece for every cell, then scatters the pieces over the tray. Each drop
 * goes through OnDragEnd, which solves the piece, sends it back or lets it lie. A solved piece
 * leads to OnPieceSolved, and when none is left open the whole picture is faded in over the
 * pieces' cuts and the game is won.
 */
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/data/Random.hpp"
#include "game/levels/framework/kinds/GameCellManager.hpp"
#include "game/minigames/jigsaw/JigsawPiece.hpp"
#include "game/minigames/worlds/Feel.hpp"

// A picture is cut into pieces, which are dragged to where they belong. What is dropped beside the picture or onto
// another piece flies back.
class JigsawCellManager : public GameCellManager {
 public:
  // A finished picture stays whole.
  void ResetGame() override {
    if (!HasWon()) ScatterJigsaw();
  }
  void OnCreated() override;
  void OnValidate() override {
    GameCellManager::OnValidate();
    _hintType = Core::HintType::Jigsaw;
  }

 private:
  void AddPiece(int column, int row);
  void ScatterJigsaw();
  void OnDragEnd(Ref<JigsawPiece> piece);
  bool IsInGrid(const JigsawPiece& piece) const;
  Ref<JigsawPiece> PieceUnder(const Ref<JigsawPiece>& piece) const;
  bool IsOnItsSlot(const JigsawPiece& piece) const;
  void Solve(Ref<JigsawPiece> piece);
  void OnPieceSolved();
  void ShowWhole();

  Ref<Sprite> _picture;
  int _columns = 3, _rows = 3;
  List<std::string> _titles;  // of the pieces, from the upper left: keys of texts
  Ref<JigsawPiece> _pieceTemplate;
  Ref<SceneObject> _grid, _pieceParent, _tray;
  Ref<Image> _gridImage, _hintImage;  // both show the whole picture
  Ref<OpacityGroup> _hintGroup;
  Ref<SceneObject> _confetti;
  Ref<SoundClip> _snapClip, _wholeClip;
  List<Ref<JigsawPiece>> _pieces;

  COMPONENT(JigsawCellManager, GameCellManager)
};
FIELDS(JigsawCellManager, _picture, _columns, _rows, _titles, _pieceTemplate, (_grid, Needed()), _pieceParent,
       (_tray, Needed()), (_gridImage, Needed()), (_hintImage, Needed()), (_hintGroup, Needed()), (_confetti, Needed()),
       _snapClip, _wholeClip)

void JigsawCellManager::OnCreated() {
  GameCellManager::OnCreated();
  _gridImage->sprite = _hintImage->sprite = _picture;
  for (int row = 0; row < _rows; ++row)
    for (int column = 0; column < _columns; ++column) AddPiece(column, row);
  questionStepSize = _pieces.Count();
  // Needs all pieces: it counts them and takes the size from the first one's slot.
  ScatterJigsaw();
}

// From the upper left.
void JigsawCellManager::AddPiece(int column, int row) {
  Vector2 whole = _grid->Size(), size{whole.x / static_cast<float>(_columns), whole.y / static_cast<float>(_rows)};
  // Measured from the grid's middle, with y upwards. In a grid of 900 by 600 with 3 columns and 2
  // rows, cells are 300 wide and high, and the first one's middle is (-300, 150).
  Vector2 middle{(static_cast<float>(column) + 0.5f) * size.x - whole.x / 2,
                 whole.y / 2 - (static_cast<float>(row) + 0.5f) * size.y};
  auto number = std::to_string(_pieces.Count() + 1);
  auto slot = NewObject("Slot" + number, _grid);
  slot->SetSize(size);
  slot->SetLocalPosition(middle);
  auto piece = Copy(_pieceTemplate, _pieceParent);
  piece->object->name = "Piece" + number;
  piece->Slot = slot;
  piece->Cut(_picture, whole);
  // The list may be shorter than the number of pieces; the rest get no title.
  if (_pieces.Count() < _titles.Count()) {
    piece->Title->SetKey(_titles[_pieces.Count()]);
    piece->Title->object->SetActive(true);
  }
  piece->drag->end.Add(this, [this, piece] { OnDragEnd(piece); });
  _pieces.push_back(piece);
}

// In rows on the tray, in any order.
void JigsawCellManager::ScatterJigsaw() {
  constexpr float Filled = 0.9f;
  // Columns are rounded up so that all fit: 9 pieces make 2 rows of up to 5. There must be at
  // least one piece, as the next line reads the first.
  int count = _pieces.Count(), rows = count <= 4 ? 1 : count <= 10 ? 2 : 3, columns = (count + rows - 1) / rows;
  Vector2 size = _tray->Size(), middle = _tray->LocalPosition(), whole = _pieces.front()->Slot->Size();
  Vector2 cell{size.x / static_cast<float>(columns), size.y / static_cast<float>(rows)};
  // The tighter direction decides. A slot of 300 by 300 in a cell of 200 by 150 gives 0.9 * 0.5 =
  // 0.45.
  float scale = Filled * std::min(cell.x / whole.x, cell.y / whole.y);
  // Shuffled as a copy, because the titles and names follow the order of _pieces. Going down from
  // the end, each place swaps with one up to and including itself.
  auto order = _pieces;
  for (int i = count - 1; i > 0; --i) std::swap(order[i], order[Random::Below(i + 1)]);
  for (int i = 0; i < count; ++i) {
    // The last row may be shorter and is centred by its own count: 4 pieces stand at -1.5, -0.5,
    // 0.5 and 1.5 cells.
    int row = i / columns, inRow = std::min(columns, count - row * columns);
    Vector2 place{static_cast<float>(i % columns) - static_cast<float>(inRow - 1) / 2,
                  static_cast<float>(rows - 1) / 2 - static_cast<float>(row)};
    order[i]->SetScatteredPosition(middle + place * cell, scale);
  }
}

void JigsawCellManager::OnDragEnd(Ref<JigsawPiece> piece) {
  Tweens::KillAll(piece->object);
  // Back to full size before the tests, which go by the piece's corners.
  piece->object->localScale = {1, 1, 1};
  if (!IsInGrid(*piece)) return piece->ReturnToScatteredPosition();
  if (IsOnItsSlot(*piece)) return Solve(piece);
  // In the grid, on a wrong but free place, the piece stays where it was dropped.
  if (!PieceUnder(piece)) return;
  Feel::Sound("PlaceWrong");
  Feel::Vibrate(Feel::UIVibrationType::Rigid);
  piece->ReturnToScatteredPosition();
}

bool JigsawCellManager::IsInGrid(const JigsawPiece& piece) const {
  // Pieces at the edge may be dropped a little beside it.
  constexpr float Tolerance = 60;
  // All corners must lie inside: for a grid of 900 by 600 that is up to 510 sideways and 360 up or
  // down from the middle.
  Vector2 half = _grid->Size() / 2 + Vector2{Tolerance, Tolerance};
  for (auto corner : piece.Corners()) {
    Vector2 place = _grid->ToLocal(corner);
    if (std::fabs(place.x) > half.x || std::fabs(place.y) > half.y) return false;
  }
  return true;
}

// No other one is nearer.
bool JigsawCellManager::IsOnItsSlot(const JigsawPiece& piece) const {
  // The piece's middle, seen from its slot, may be off by half the slot's size, so the piece need
  // not be put down exactly.
  Vector2 away = piece.Slot->ToLocal(piece.object->WorldPosition()), near = piece.Slot->Size() / 2;
  return std::fabs(away.x) <= near.x && std::fabs(away.y) <= near.y;
}

// Tests the corners of this piece against the others and gives the first one found, so more may
// lie there.
Ref<JigsawPiece> JigsawCellManager::PieceUnder(const Ref<JigsawPiece>& piece) const {
  for (auto corner : piece->Corners())
    for (auto& other : _pieces)
      if (other != piece && other->Covers(corner)) return other;
  return nullptr;
}

void JigsawCellManager::Solve(Ref<JigsawPiece> piece) {
  Feel::Vibrate(Feel::UIVibrationType::Light);
  piece->MoveToSlot([this, piece] {
    // To the back, so that loose pieces stay visible and within reach above it.
    piece->object->SetSiblingIndex(0);
    Feel::Sparkle(*piece->object);
    // Looked up on arrival, when the piece lies in its slot. A loose piece in the way goes back to
    // the tray, but not one that is solved or in a finger.
    auto other = PieceUnder(piece);
    if (other && !other->IsSolved && !other->drag->isDragging) other->ReturnToScatteredPosition();
  });
  // Does not wait for the piece to arrive in its slot.
  OnPieceSolved();
}

void JigsawCellManager::OnPieceSolved() {
  constexpr float EndingTime = 1.2f;
  bool isDone = std::all_of(_pieces.begin(), _pieces.end(), [](auto& piece) { return piece->IsSolved; });
  // The last piece skips the snap, as ShowWhole plays its own sound. Once the game is won, the
  // ending is not started again.
  if (!isDone || HasWon()) return Transitions::PlaySound(_snapClip);
  // Nothing may be pulled out of the picture while the ending runs.
  for (auto& piece : _pieces) piece->drag->interactable = false;
  ShowWhole();
  WinAtOnce(EndingTime);
}

// The cuts vanish.
void JigsawCellManager::ShowWhole() {
  constexpr float FadeTime = 0.5f;
  Transitions::PlaySound(_wholeClip);
  Tweens::KillAll(_hintGroup->object);  // a hint that would hide it again
  // The hint shows the same picture uncut, so at full opacity it hides the seams.
  Tweens::Field(_hintGroup, &OpacityGroup::opacity, 1, FadeTime);
  _confetti->SetActive(true);
}
