/*
 * Stretches the shield over its whole parent one frame after the start, with anchors in the
 * corners and no offset.
 */
#include "game/levels/framework/toolkit/AnswerBox94Controls.hpp"

#include "engine/core/Needed.hpp"

FIELDS(AnswerBox94Controls, (ratioText, Needed()), (answerText, Needed()), transtion, (shield, Needed()))

// The panel is laid out by then.
Routine AnswerBox94Controls::StretchShield() {
  co_await NextFrame{};
  shield->anchorMin = {0, 0}, shield->anchorMax = {1, 1};
  shield->sizeOffset = {};
}
