/*
 * Checks what settings, blocks and places do to the sound that is really playing. The tests
 * initialize AudioManager, and those about sound Dreskel after it. They then look at the
 * SoundSource objects of the scene or at the values sent by BgFxEvent. Time passes through
 * Engine::Run, so a fade can be caught halfway.
 */
#include "engine/data/Preferences.hpp"
#include "game/foundation/AppConstants.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/foundation/dreskel/Dreskel.hpp"
#include "game/foundation/vibrator/Vibrator.hpp"
#include "tests/support/Test.hpp"

using namespace Core::Managers;
using namespace PellucorGames;

namespace {

TEST(Audio, VibrationThatIsOffStaysOffForEveryone) {
  AllowLog("No save file found");
  // This has to be stored before Initialize, which passes the setting on to the vibrator.
  Preferences::SetInt(Core::AppConstants::PlayerPrefKeyVibrate, 0);
  AudioManager::Instance()->Initialize(nullptr);
  EXPECT_FALSE(VibratorModule::Vibrator::Enabled());
}

TEST(Audio, SwitchesBlocksAndEffects) {
  AllowLog("No save file found");
  using PellucorGames::DreskelModule::Dreskel;
  auto audio = AudioManager::Instance();
  std::string music;
  AudioManager::BgFxEvent.Add(NoOwner, [&](bool on) { music += on ? "1" : "0"; });
  audio->SetIsBgMusicOn(true);  // nothing to play on yet
  audio->Initialize(nullptr);
  Dreskel::Instance().Initialize();
  // The exchange empties the record, so the next check sees just the reports that follow.
  EXPECT_EQ(std::exchange(music, ""), "11");
  audio->SetMusicBlock("Ad");
  audio->SetMusicBlock("Ad");
  // Blocks of the same name add up: after two of them one removal leaves the music off, and the
  // second brings it back.
  audio->RemoveMusicBlock("Ad");
  EXPECT_EQ(std::exchange(music, ""), "00");
  audio->RemoveMusicBlock("Ad");
  EXPECT_EQ(std::exchange(music, ""), "1");
  audio->SetIsBgMusicOn(false);
  audio->SetMusicBlock("Ad");
  EXPECT_EQ(music, "0");
  auto playing = [] {
    int count = 0;
    for (auto& source : FindAll<SoundSource>()) count += source->IsPlaying();
    return count;
  };
  EXPECT_EQ(playing(), 0);
  for (auto name : {"Click", "Success", "Success"}) audio->PlaySfx(name);
  // Three calls but two sources: the repeated Success doesn't take another one.
  EXPECT_EQ(playing(), 2);
  audio->SetIsSfxOn(false);
  audio->PlaySfx("Success");
  EXPECT_EQ(playing(), 1);
  // The fallback is 1, so a switch that was not stored would show.
  EXPECT_EQ(Preferences::GetInt("PlayerPrefKeySound", 1), 0);
}

TEST(Audio, EachPlaceHasItsMusicAndOneFadesIntoTheOther) {
  AllowLog("No save file found");
  auto audio = AudioManager::Instance();
  audio->Initialize(nullptr);
  PellucorGames::DreskelModule::Dreskel::Instance().Initialize();
  auto heard = [] {
    std::string names;
    // A source in the middle of a fade is left out, which is why nothing is heard 0.4 seconds
    // after a change of place.
    for (auto& source : FindAll<SoundSource>())
      if (source->IsPlaying() && source->volume > 0.99f) names += source->clip->name;
    return names;
  };
  Engine::Run(1);
  EXPECT_TRUE(heard().starts_with("Bg")) << heard();
  audio->SetPlaceMusic("MusicLevel");
  Engine::Run(0.4f);
  EXPECT_EQ(heard(), "");
  Engine::Run(2);
  EXPECT_EQ(heard(), "MusicLevel");
  // Whoever comes and goes while an advertisement silences it finds the right music afterwards.
  audio->SetPlaceMusic("");
  audio->SetMusicBlock("Ad");
  Engine::Run(2);
  EXPECT_EQ(heard(), "");
  audio->SetPlaceMusic("MusicMiniGame");
  audio->RemoveMusicBlock("Ad");
  Engine::Run(1);
  EXPECT_EQ(heard(), "MusicMiniGame");
  // Each tune goes on where it was left.
  audio->SetPlaceMusic("MusicLevel");
  // MusicLevel had 2.4 seconds before it gave way. Begun anew it would stand near 2 now, below the
  // 2.5 asked for.
  Engine::Run(2);
  for (auto& source : FindAll<SoundSource>())
    if (source->IsPlaying()) EXPECT_GT(source->Time(), 2.5f);
}

}  // namespace
