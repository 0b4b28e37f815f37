#pragma once
#include <string>

#include "engine/core/Vectors.hpp"

namespace engine {

class RenderTexture;

// The simulated phone, not the desktop window: all limits written in pixels hold in every window.
namespace Screen {

inline int width = 1080, height = 1920;
inline float dpi = 420;  // 0: unknown
// The part free of notches and corners; without a width it is the whole screen.
inline Rect safeArea;

Rect Area();
Rect SafeArea();
// Writes what was last drawn as a PNG file.
bool Save(const std::string& path);
bool SavePicture(RenderTexture& texture, const std::string& path);

}  // namespace Screen

}  // namespace engine
