/*
 * Tests sound sources, clips and mixers by reading the rendered samples themselves. Two clocks run
 * apart here: Engine::Step moves the game's count of what has been played, while Listen draws one
 * frame from the device side. Tests of duration therefore only step, tests of loudness listen, and
 * some let one clock run ahead of the other on purpose. Most clips come from Flat, whose constant
 * level makes volume, pan and fades readable as plain numbers.
 */
#include <cmath>
#include <fstream>

#include "engine/app/App.hpp"
#include "engine/sound/GeneratedSounds.hpp"
#include "engine/sound/SoundSource.hpp"
#include "tests/support/Test.hpp"

namespace {

// Left and right values alternate, hence twice the rate, for one of 60 frames a second.
constexpr size_t SamplesPerFrame = 2 * SoundClip::Rate / 60;

// A straight line, so that every level can be read off each sample.
Ref<SoundClip> Flat(float seconds, float level = 0.5f) {
  auto clip = New<SoundClip>();
  clip->samples.assign(static_cast<size_t>(std::lround(seconds * SoundClip::Rate)), level);
  clip->OnValidate();
  return clip;
}

// Plays what is shown after it, and hides it at once.
class Hasty : public Component {
 public:
  Ref<SoundSource> source;
  void OnEnabled() override { source->Play(), source->object->SetActive(false); }
  COMPONENT(Hasty, Component)
};
FIELDS(Hasty)

struct SoundTest : testing::Test {
  Ref<SoundSource> source = NewObject("speaker", nullptr)->Add<SoundSource>();
  std::vector<float> heard = std::vector<float>(SamplesPerFrame);

  void SetUp() override { Assets::AddRoot("tests/assets"), Assets::AddRoot(TemporaryFolder()); }
  // What comes out of the loudspeakers at the end of one frame.
  Vector2 Listen() {
    Sounds::Render(heard);
    // The last pair is taken because a change of level may still be gliding at the start of the
    // frame.
    return {heard[heard.size() - 2], heard.back()};
  }
};

TEST_F(SoundTest, VolumesMultiply) {
  auto mixer = New<Mixer>();
  mixer->groups = {{"Music", 0}};
  struct Case {
    float volume, pan, decibels;
    bool mute;
    Vector2 level;
  };
  source->clip = Flat(9);
  source->mixer = mixer, source->group = "Music", source->loop = true;
  source->Play();
  // The clip's level 0.5 is multiplied by each setting. Pan 0.5 halves the left side and leaves
  // the right; -20 decibels are a tenth, giving 0.05; 20 decibels are tenfold and make up for
  // volume 0.1; -80 counts as silence.
  for (auto& c :
       {Case{1, 0, 0, false, {0.5f, 0.5f}}, Case{0.5f, -1, 0, false, {0.25f, 0}},
        Case{1, 0.5f, 0, false, {0.25f, 0.5f}}, Case{1, 0, -20, false, {0.05f, 0.05f}}, Case{1, 0, -80, false, {0, 0}},
        Case{0.1f, 0, 20, false, {0.5f, 0.5f}}, Case{1, 0, 0, true, {0, 0}}}) {
    source->volume = c.volume, source->pan = c.pan, source->mute = c.mute, mixer->groups[0].volume = c.decibels;
    Engine::Step();
    auto level = Listen();
    EXPECT_NEAR(level.x, c.level.x, 1e-4) << c.volume << " " << c.pan << " " << c.decibels;
    EXPECT_NEAR(level.y, c.level.y, 1e-4) << c.volume << " " << c.pan << " " << c.decibels;
  }
}

TEST_F(SoundTest, NothingIsCutOffOrCrackles) {
  float last = 0, peak = 0, largestStep = 0;
  auto listen = [&] {
    Listen();
    // Only the left channel is followed. The variable last lives on between calls, so a jump at
    // the seam of two frames is measured too.
    for (size_t i = 0; i < heard.size(); i += 2) {
      largestStep = std::max(largestStep, std::fabs(heard[i] - last));
      last = heard[i], peak = std::max(peak, std::fabs(last));
    }
  };
  auto loud = Flat(1, 0.9f);
  // Eight times 0.45 would add up to 3.6, so the sum has to be held down to 1 without a jump.
  for (int i = 0; i < 8; ++i) source->PlayOneShot(loud, 0.5f);
  listen();
  EXPECT_GT(peak, 0.9f);
  EXPECT_LE(peak, 1);
  source->Stop();
  // Stopping must fade within this one frame: the steps stay small, yet the last value is exactly
  // 0.
  listen();
  EXPECT_EQ(last, 0);
  EXPECT_LT(largestStep, 0.05f);
}

TEST_F(SoundTest, EndsWithItsFrames) {
  source->clip = Flat(0.5f);
  auto framesToEnd = [&] {
    int frames = 0;
    // The limit of 99 keeps a sound that never ends from hanging the test.
    for (; source->IsPlaying() && frames < 99; ++frames) Engine::Step();
    return frames;
  };
  EXPECT_FALSE(source->IsPlaying());
  source->Play();
  Time::scale = 0;
  // Half a second is 30 frames even with the time scale at 0, so sounds do not follow the game's
  // slowed time.
  EXPECT_EQ(framesToEnd(), 30);
  Time::scale = 1;
  source->pitch = 2;
  source->Play();
  EXPECT_EQ(framesToEnd(), 15);
  source->pitch = 1;
  source->Play();
  source->SetTime(0.4f);
  // From 0.4 of 0.5 seconds a tenth is left, which is 6 frames.
  EXPECT_EQ(framesToEnd(), 6);
  EXPECT_EQ(source->Time(), 0);

  source->loop = true;
  source->Play();
  Engine::Step(40);
  // 40 frames are one round of 30 and 10 more. With the loop switched off, the current round still
  // plays its last 20.
  EXPECT_NEAR(source->Time(), 10 / 60.0f, 1e-3);
  source->loop = false;
  EXPECT_EQ(framesToEnd(), 20);

  source->PlayOneShot(Flat(0.1f));
  Engine::Step(3);
  source->PlayOneShot(Flat(0.1f));
  // Both shots overlap here. The bounds 0.6 to 1 tell them from a single one at 0.5 and leave room
  // for the limiter.
  EXPECT_NEAR(Listen().x, 0.8f, 0.2f);
  EXPECT_EQ(framesToEnd(), 6);
}

TEST_F(SoundTest, IsSilentDuringAPause) {
  source->clip = Flat(1);
  source->Play();
  Engine::Step();
  App::SetPaused(true);
  // Longer than the whole clip, so a source that counted on during the pause would have ended.
  Engine::Step(90);
  EXPECT_EQ(Listen(), Vector2());
  App::SetPaused(false);
  EXPECT_NEAR(source->Time(), 1 / 60.0f, 1e-4);
  EXPECT_NEAR(Listen().x, 0.5f, 1e-4);
}

TEST_F(SoundTest, StopsWithItsObject) {
  source->clip = Flat(5);
  source->playOnActivation = true;
  // Destroying has to stand last, as the loop goes on using the same source. The other two ways
  // are undone at the start of each turn.
  std::vector<std::pair<const char*, std::function<void()>>> ways{
      {"hidden", [&] { source->object->SetActive(false); }},
      {"disabled", [&] { source->SetEnabled(false); }},
      {"destroyed", [&] { Destroy(source->object); }},
  };
  for (auto& [name, leave] : ways) {
    source->object->SetActive(false), source->SetEnabled(true), source->object->SetActive(true);
    EXPECT_TRUE(source->IsPlaying()) << name;
    source->PlayOneShot(source->clip);
    EXPECT_GT(Listen().x, 0.4f) << name;
    leave();
    Engine::Step();
    // This frame may still hold the fade; the one after it must be silent.
    Listen();
    EXPECT_EQ(Listen(), Vector2()) << name;
  }
}

TEST_F(SoundTest, ADestroyedClipIsHeardToItsEnd) {
  source->clip = Flat(0.5f);
  source->Play();
  Destroy(source->clip);
  Engine::Step();
  EXPECT_GT(Listen().x, 0.4f);
  // Moving about must work although the clip is destroyed: 6 frames remain, so it plays after 5
  // and has ended after the sixth.
  source->SetTime(0.4f);
  Engine::Step(5);
  EXPECT_TRUE(source->IsPlaying());
  Engine::Step();
  EXPECT_FALSE(source->IsPlaying());
}

// After a long frame the device has played more than the game has counted.
TEST_F(SoundTest, ASoundThatRanOutIsHeardAgain) {
  source->clip = Flat(0.05f);
  source->Play();
  Engine::Step();
  auto runOut = [&] {
    // The clip lasts 3 frames and the game has counted one. Six frames drawn without a step
    // exhaust the device side while the source still counts as playing.
    for (int i = 0; i < 6; ++i) Listen();
    EXPECT_EQ(Listen(), Vector2());
  };
  runOut();
  source->SetTime(0);
  EXPECT_GT(Listen().x, 0.4f);
  runOut();
  source->loop = true;
  Engine::Step();
  EXPECT_GT(Listen().x, 0.4f);
}

TEST_F(SoundTest, NothingIsPlayedWhereNothingCanBe) {
  source->Play();
  source->PlayOneShot(Assets::Load<SoundClip>("Sounds/NoSuchSound"));
  EXPECT_FALSE(source->IsPlaying());
  source->object->SetActive(false);
  source->clip = Flat(1);
  source->Play();
  EXPECT_FALSE(source->IsPlaying());
  source->object->SetActive(true);
  EXPECT_FALSE(source->IsPlaying());
  // Asked for and hidden before its turn, it is not heard when it is shown another time.
  auto parent = NewObject("parent", nullptr);
  parent->SetActive(false);
  parent->Add<Hasty>()->source = source;
  // The source goes below the hidden parent, so that showing the parent sets off Hasty and the
  // source in one go.
  source->object->SetParent(parent);
  parent->SetActive(true);
  Engine::Step();
  source->object->SetActive(true);
  EXPECT_FALSE(source->IsPlaying());
}

// 16 bits, two channels, 22,050 values a second.
void WriteWave(const std::string& file, int values, int16_t left, int16_t right) {
  std::ofstream out(file, std::ios::binary);
  auto number = [&](auto value) { out.write(reinterpret_cast<const char*>(&value), sizeof value); };
  // The size leaves out its own 8 bytes of header: 4 for WAVE, 24 for the format chunk and 8 for
  // the data header make 36, and each value takes 2 channels of 2 bytes. Numbers are written in
  // the machine's byte order, which must be little-endian for this format.
  out << "RIFF", number(uint32_t(36 + 4 * values)), out << "WAVEfmt ", number(uint32_t(16));
  number(uint16_t(1)), number(uint16_t(2)), number(uint32_t(22050)), number(uint32_t(4 * 22050)), number(uint16_t(4)),
      number(uint16_t(16));
  out << "data", number(uint32_t(4 * values));
  for (int i = 0; i < values; ++i) number(left), number(right);
}

TEST_F(SoundTest, ClipsComeFromFiles) {
  WriteWave(TemporaryFolder() + "/Recorded.wav", 22050, 16384, 8192);
  auto recorded = Assets::Load<SoundClip>("Recorded");
  ASSERT_TRUE(recorded);
  EXPECT_NEAR(recorded->length, 1, 1e-3);
  // Half a second in, at the clip's own rate. The channels 0.5 and 0.25 are averaged into one,
  // giving 0.375.
  EXPECT_NEAR(recorded->samples[SoundClip::Rate / 2], 0.375f, 0.01f);

  auto chime = Assets::Load<SoundClip>("Sounds/Chime");
  ASSERT_TRUE(chime);
  GeneratedSounds::Finish(*chime);
  EXPECT_EQ(chime->name, "Chime");
  EXPECT_NEAR(chime->length, 0.35f, 1e-4);
  float peak = 0;
  for (float sample : chime->samples) peak = std::max(peak, std::fabs(sample));
  EXPECT_GT(peak, 0.3f);
  EXPECT_LT(peak, 1);
  EXPECT_NEAR(chime->samples.back(), 0, 0.01f);

  // The unnamed streams close at the end of their statements, so the files are complete before
  // they are loaded.
  std::ofstream(TemporaryFolder() + "/Torn.wav") << "RIFF and no more";
  std::ofstream(TemporaryFolder() + "/Odd.sound") << R"({"notes": [{"volume": 3}], "loudness": 2})";
  ExpectLog("Torn.wav\" is no sound");
  ExpectLog("Odd.sound: SoundClip has no field \"loudness\"");
  ExpectLog("Odd is too loud");
  EXPECT_FALSE(Assets::Load<SoundClip>("Torn"));
  // An unknown field is logged but does not keep the clip from loading, unlike the torn file.
  auto odd = Assets::Load<SoundClip>("Odd");
  ASSERT_TRUE(odd);
  GeneratedSounds::Finish(*odd);
}

TEST_F(SoundTest, AMixerExposesItsVolumes) {
  std::ofstream(TemporaryFolder() + "/Main.json") << R"({
    "$type": "Mixer", "name": "Main", "groups": [{"name": "Music", "volume": -6}, {"name": "Effects"}],
    "snapshots": [{"name": "Quiet", "volumes": {"Music": -30}}],
    "parameters": {"MusicVolume": "Music", "VoiceVolume": "Voices"}})";
  ExpectLog("mixer Main has no group \"Voices\" for the parameter VoiceVolume");
  auto mixer = Assets::Load<Mixer>("Main");
  ASSERT_TRUE(mixer);
  float decibels = 1;
  EXPECT_TRUE(mixer->GetFloat("MusicVolume", decibels));
  EXPECT_EQ(decibels, -6);
  EXPECT_TRUE(mixer->SetFloat("MusicVolume", 35));
  // The wanted 35 is held down to 20.
  EXPECT_EQ(mixer->FindGroup("Music")->volume, 20);
  // A parameter whose group does not exist is refused, and so is a group's own name, since only
  // parameter names are accepted.
  for (auto name : {"VoiceVolume", "Music", ""}) {
    EXPECT_FALSE(mixer->SetFloat(name, 0)) << name;
    EXPECT_FALSE(mixer->GetFloat(name, decibels)) << name;
  }
  EXPECT_TRUE(mixer->Show("Quiet"));
  EXPECT_EQ(mixer->FindGroup("Music")->volume, -30);
  EXPECT_EQ(mixer->FindGroup("Effects")->volume, 0);
  EXPECT_FALSE(mixer->Show("Loud"));
}

}  // namespace
