#pragma once
#include "engine/sound/SoundSource.hpp"
#include "game/foundation/Singletons.hpp"
#include "game/foundation/vibrator/UIVibrationType.hpp"

namespace Core::Managers {

// The game's sounds, music and vibrations, and the player's switches for them.
class AudioManager : public SingletonWrapper<AudioManager> {
 public:
  static inline Event<bool> SoundFxEvent, BgFxEvent;

  void Initialize(IBaseManagerService* managerService) override;

  bool IsBgMusicOn() { return LoadSwitches(), isBgMusicOn; }
  void SetIsBgMusicOn(bool on);
  bool IsSfxOn() { return LoadSwitches(), isSfxOn; }
  void SetIsSfxOn(bool on);
  bool IsVibrationOn() { return LoadSwitches(), isVibrationOn; }
  void SetIsVibrationOn(bool on);

  // A name that still sounds is cut off.
  void PlaySfx(const std::string& clipName);
  void StopSfxs();
  void Vibrate(PellucorGames::VibratorModule::UIVibrationType type);
  // What is heard where the player is: a file in Sounds/, or empty for the map's own. One fades over into the other.
  void SetPlaceMusic(const std::string& clipName);
  // Also for a level that brings its own.
  static void PlaySoftly(Ref<SoundSource> music);
  // The music is silent while any block stands. A name may stand more than once.
  void SetMusicBlock(const std::string& name);
  void RemoveMusicBlock(const std::string& name);

 protected:
  void AwaitResult(ResultCallback callback) override { callback(InitializationResult::Initialized); }

 private:
  void LoadSwitches();
  void ApplySfx();
  void StartMusic();
  void PlayMusic();
  void RememberTime();
  void SetBgMusic(bool on);

  bool isBgMusicOn = true, isSfxOn = true, isVibrationOn = true, isSettingsReady = false;
  List<std::string> bgMusicTemporaryBlock;
  Ref<SoundSource> mainMusic;
  OrderedMap<std::string, Ref<SoundSource>> sfxSources;
  List<std::string> bgList{"Bg1"};
  std::string placeMusic;
  OrderedMap<std::string, float> heardUpTo;  // by tune, in seconds

  COMPONENT(AudioManager, SingletonWrapper<AudioManager>)
};

}  // namespace Core::Managers
