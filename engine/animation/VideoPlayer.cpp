/*
 * Moves a clock through a film and paints what that moment shows onto a render texture. Play calls
 * Prepare, which sets up target, figure and sound once; OnFrame then adds Time::dt to time, and
 * OnBeforeDraw paints from time alone, also while paused. A time written from outside thus shows
 * in the next picture, while the sound follows at the next Play.
 */
#include "engine/animation/VideoPlayer.hpp"

#include <algorithm>
#include <cmath>

#include "engine/assets/Assets.hpp"
#include "engine/time/Time.hpp"

namespace engine {

FIELDS(VideoClip, width, height, length, pictures, figure, animation, sound)
FIELDS(VideoPlayer, clip, target, loop, playOnActivation, Play, Pause)

namespace {
const bool filmsAreLetGo = Assets::LetGo<VideoClip>();
}  // namespace

void VideoClip::OnValidate() {
  // Without an animation of that name the written length stays.
  if (figure)
    for (auto& drawn : figure->animations)
      if (drawn.name == animation) length = drawn.length;
  if (width <= 0 || height <= 0 || !(length > 0)) LogOf("Video").Error("a film needs a width, a height and a length");
}

void VideoPlayer::Prepare() {
  if (!clip || preparedIn >= 0) return;
  preparedIn = Time::frame;
  if (!target) target = New<RenderTexture>(static_cast<float>(clip->width), static_cast<float>(clip->height));
  if (clip->figure) {
    auto stage = NewObject("Film", object);
    stage->SetActive(false);
    actor = stage->Add<Skeleton>();
    actor->data = clip->figure;
    actor->SetAnimation(0, clip->animation, false);
  }
  if (clip->sound) {
    voice = object->Add<SoundSource>();
    voice->clip = clip->sound, voice->volume = volume;
  }
}

// Prepared in frame 10, it is true from frame 11 on.
bool VideoPlayer::IsPrepared() const { return preparedIn >= 0 && Time::frame > preparedIn; }

void VideoPlayer::Play() {
  if (!clip || isPlaying) return;
  Prepare();
  isPlaying = true;
  if (time >= clip->length) time = 0;
  if (!voice) return;
  voice->Play();
  voice->SetTime(static_cast<float>(time));
}

void VideoPlayer::Pause() {
  isPlaying = false;
  if (voice) voice->Stop();
}

void VideoPlayer::SetTrackVolume(int track, float to) {
  if (track != 0) return;
  volume = to;
  if (voice) voice->volume = volume;
}

void VideoPlayer::OnEnabled() {
  if (playOnActivation) Play();
}

void VideoPlayer::OnFrame() {
  if (!isPlaying) return;
  time += Time::dt;
  if (time < clip->length) return;
  // Stops the sound and clears isPlaying, without which the Play below would return at once.
  Pause();
  if (!loop) {
    time = clip->length;
    return;
  }
  // The overshoot is kept: 1.53 in a film of 1.5 seconds goes on at 0.03.
  time = clip->length > 0 ? std::fmod(time, clip->length) : 0;
  Play();
}

void VideoPlayer::OnBeforeDraw(DrawState&) {
  if (!target || !clip || preparedIn < 0) return;
  Painter::Begin(target, Color{0, 0, 0, 0});
  actor ? DrawFigure() : DrawPicture();
  Painter::End();
}

void VideoPlayer::DrawPicture() const {
  if (clip->pictures.empty()) return;
  int count = clip->pictures.Count();
  // With 2 pictures in 1.5 seconds, 0.9 gives 1.2 and so picture 1; the end itself gives 2, which
  // the clamp takes back to 1.
  auto& shown = clip->pictures[std::clamp(static_cast<int>(time / clip->length * count), 0, count - 1)];
  if (!shown) return;
  Painter::Quad(shown->texture, {}, {static_cast<float>(target->Width()), 0}, {0, static_cast<float>(target->Height())},
                shown->TexturePart(), {});
}

// As large as it fits.
void VideoPlayer::DrawFigure() const {
  if (auto entry = actor->Entry(0)) entry->time = static_cast<float>(time);
  Vector2 room{static_cast<float>(target->Width()), static_cast<float>(target->Height())};
  Rect bounds = actor->Bounds();
  // The smaller ratio wins: bounds of 200 by 100 in a room of 600 by 400 give min(3, 4) = 3.
  float scale = std::min(room.x / bounds.width, room.y / bounds.height);
  actor->DrawParts(Matrix::Place(room / 2 - bounds.Centre() * scale, {}, {scale, scale, 1}), {});
}

}  // namespace engine
