/*
 * Brings sounds into memory as single-channel floats at one common rate. WAV files are decoded and
 * converted through SDL; records of notes are handed to the synthesizer. OnValidate settles the
 * length, or has the making begun that does so.
 */
#include "engine/sound/SoundClip.hpp"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/assets/Assets.hpp"
#include "engine/core/Log.hpp"
#include "engine/sound/GeneratedSounds.hpp"
#include "engine/sound/Synthesizer.hpp"

namespace engine {

FIELDS(SoundClip, notes, bar, loops, order, instruments, parts)

namespace {

// One channel at the common rate, whatever the file has.
std::vector<float> ReadWave(const std::string& file) {
  SDL_AudioSpec spec{};
  Uint8* bytes = nullptr;
  Uint32 size = 0;
  if (!SDL_LoadWAV(file.c_str(), &spec, &bytes, &size))
    throw BadFormat("\"" + file + "\" is no sound: " + SDL_GetError());
  SDL_AudioCVT change{};
  int built = SDL_BuildAudioCVT(&change, spec.format, spec.channels, spec.freq, AUDIO_F32SYS, 1, SoundClip::Rate);
  // SDL converts in place, so the buffer needs room for the largest stage in between. It stays
  // empty if no conversion could be built, and the error is thrown only after SDL's bytes are
  // freed.
  std::vector<Uint8> buffer(built < 0 ? 0 : size * static_cast<size_t>(change.len_mult));
  if (!buffer.empty()) std::copy_n(bytes, size, buffer.begin());
  SDL_FreeWAV(bytes);
  // The converted length is set beforehand because a file already in the right format skips the
  // conversion that would set it.
  change.buf = buffer.data(), change.len = change.len_cvt = static_cast<int>(size);
  if (buffer.empty() || (change.needed && SDL_ConvertAudio(&change) != 0))
    throw BadFormat("\"" + file + "\" is a kind of sound that cannot be read");
  std::vector<float> samples(static_cast<size_t>(change.len_cvt) / sizeof(float));
  std::memcpy(samples.data(), buffer.data(), samples.size() * sizeof(float));
  return samples;
}

const bool clipsAreLetGo = Assets::LetGo<SoundClip>();
const bool clipsListed =
    Assets::AddKind<SoundClip>({".sound", ".wav"}, [](const std::string& file, const std::string& path) {
      Ref<SoundClip> clip;
      if (file.ends_with(".wav")) {
        clip = New<SoundClip>();
        clip->samples = ReadWave(file);
        clip->OnValidate();
      } else {
        clip = Assets::ReadRecord<SoundClip>(file);
      }
      clip->name = path.substr(path.rfind('/') + 1);
      // Has the notes rendered on the spot, so that their level is checked as well; loops are not.
      if (Assets::isChecking) GeneratedSounds::Finish(*clip);
      return clip;
    });

}  // namespace

void SoundClip::OnValidate() {
  // Music only gets its length here. Its samples stay empty until Sounds::Begin asks for them.
  if (IsMusic()) length = static_cast<float>(Synthesizer::Write(*this).samples) / Rate;
  else if (!notes.empty() || !order.empty()) GeneratedSounds::Make(this);
  else length = static_cast<float>(samples.size()) / Rate;
}

}  // namespace engine
