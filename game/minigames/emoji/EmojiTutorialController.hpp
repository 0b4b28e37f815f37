#pragma once
#include "game/foundation/PrefsExt.hpp"

// Shows once how emoji levels are played.
namespace EmojiTutorialController {

inline void SetIsTutorialPlayed(bool on) { Core::Utility::PrefsExt::SetBool("PlayerPrefKeyEmojiTutorialPlayed", on); }

}  // namespace EmojiTutorialController
