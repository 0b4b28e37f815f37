/*
 * Measures the sound files themselves and then the layer that plays them. The first test reads the
 * samples of the clips in assets/Sounds, so it has to run from the folder that holds assets. The
 * DreskelTest cases follow a volume from the preset to the mixer and the store, and a source from
 * its loan to a parent object until it is given back, reused or destroyed.
 */
#include <cmath>
#include <filesystem>
#include <thread>

#include "engine/sound/GeneratedSounds.hpp"
#include "engine/time/Tasks.hpp"
#include "game/foundation/dreskel/Dreskel.hpp"
#include "tests/support/Test.hpp"

using namespace PellucorGames::DreskelModule;

namespace {

TEST(Sounds, NoneClipsAndNoneIsSilent) {
  int count = 0;
  for (auto& file : std::filesystem::directory_iterator("assets/Sounds")) {
    if (file.path().extension() != ".sound") continue;
    auto clip = Assets::Load<SoundClip>("Sounds/" + file.path().stem().string());
    // Music has no samples until it is generated. The wait drains the main thread's queue as it
    // goes, since no frame runs here that would do it.
    if (clip->IsMusic()) GeneratedSounds::Make(clip);
    while (!GeneratedSounds::AreReady()) std::this_thread::yield(), MainThread::Drain();
    float loudest = 0;
    double energy = 0;
    for (float sample : clip->samples) loudest = std::max(loudest, std::abs(sample)), energy += sample * sample;
    // This is the root of the mean square. A clip with one loud peak and near silence around it
    // passes the check of the peak but not this one.
    double mean = std::sqrt(energy / static_cast<double>(clip->samples.size()));
    EXPECT_LT(loudest, 0.95f) << file.path();
    EXPECT_GT(loudest, 0.08f) << file.path();
    EXPECT_GT(mean, 0.005) << file.path();
    // A loop is exempt, as its end runs on into its start.
    if (!clip->loops) EXPECT_LT(std::abs(clip->samples.back()), 0.02f) << file.path() << " ends with a click";
    ++count;
  }
  // With no clips in the folder the loop would check nothing and still pass.
  EXPECT_GE(count, 11);
}

struct DreskelTest : testing::Test {
  void SetUp() override {
    AllowLog("No save file found");
    Dreskel::Instance().Initialize();
  }
};

TEST_F(DreskelTest, VolumesStayWithinTheirRange) {
  auto music = Dreskel::FindAudioMixerGroupVolumePreset("Music");
  EXPECT_EQ(music->InitialVolume(), -0.05f);
  struct Case {
    float set, applied;
    bool isLinear = false;
  };
  float value = 0;
  // The results fit decibels, shifted by the initial -0.05 and held between -80 and 20. A linear 1
  // is 0 decibels and ends at -0.05, a linear 100 would be 40 and is cut to 20, and a linear 0
  // falls to the bottom.
  for (auto& one : {Case{0, -0.05f}, Case{-100, -80}, Case{35, 20}, Case{0, -80, true}, Case{1, -0.05f, true},
                    Case{100, 20, true}}) {
    if (one.isLinear) music->SetVolumeLinear(one.set, true);
    else music->SetVolume(one.set, true);
    EXPECT_TRUE(music->MixerGroup.mixer->GetFloat("MusicVolume", value));
    EXPECT_NEAR(value, one.applied, 1e-4f);
  }
  // The store holds the volume as applied, 20 from the last row, and not the 100 that was asked
  // for.
  EXPECT_NEAR(Dreskel::Store().Get<float>("MusicVolume"), 20, 1e-4f);
  Dreskel::FindAudioMixerGroupVolumePreset("Music")->Initialize();
  EXPECT_NEAR(music->CurrentVolume, 20, 1e-4f);
}

TEST_F(DreskelTest, SourcesComeBackWhenTheSoundHasEnded) {
  auto parent = NewObject("Level", nullptr);
  auto source = Dreskel::PlaySingleAudio("Success", parent);
  EXPECT_TRUE(source->IsPlaying());
  EXPECT_EQ(source->object->Parent(), parent);
  Engine::Run(source->clip->length + 0.1f);
  // A finished source leaves the parent and is switched off, so it doesn't pile up in the level.
  EXPECT_NE(source->object->Parent(), parent);
  EXPECT_FALSE(source->object->IsActive());
  std::function<void()> stop;
  source = Dreskel::PlayLoopedAudio("Bg1", parent, stop);
  Engine::Run(9);
  EXPECT_TRUE(source->IsPlaying());
  stop();
  EXPECT_FALSE(source->IsPlaying());
  ExpectLog("No AudioSourcePreset found with name: Nothing");
  EXPECT_FALSE(Dreskel::PlaySingleAudio("Nothing", parent));
  // Whoever gets the source of a sound that was released early keeps it.
  auto early = Dreskel::PlaySingleAudio("Success", parent);
  Dreskel::ReleaseAudioSource(early);
  source = Dreskel::PlayLoopedAudio("Bg1", parent, stop);
  // The loop got the very source that was released, so the end of the first sound, still pending,
  // must not take it away.
  EXPECT_EQ(source, early);
  Engine::Run(early->clip->length + 9);
  EXPECT_TRUE(source->IsPlaying());
  stop();
  // A level may end while a sound still plays in it.
  source = Dreskel::PlaySingleAudio("Success", parent);
  // Read before the parent goes, because the source is its child and is destroyed with it.
  float length = source->clip->length;
  Destroy(parent);
  Engine::Run(length + 0.1f);
  EXPECT_TRUE(source.WasDestroyed());
}

}  // namespace
