#include "engine/sound.hpp"

#include <SDL.h>
#include <SDL_mixer.h>
#include <fcntl.h>
#include <unistd.h>

#include "base/log.hpp"
#include "engine/files.hpp"

namespace engine {
constexpr int soundRate = 32000;  // that of our clips
constexpr int musicChannel = 0;

// The system's sound library tells the terminal what it doesn't find; the log hears of it anyway.
class SilentTerminal {
 public:
  SilentTerminal() : kept(dup(STDERR_FILENO)) {
    const int nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC);
    dup2(nowhere, STDERR_FILENO), close(nowhere);
  }
  ~SilentTerminal() { dup2(kept, STDERR_FILENO), close(kept); }

 private:
  int kept;
};

struct Speakers {
  float volume = 1;
  bool open = false;
  struct Chunk {
    std::vector<Uint8> samples;
    Mix_Chunk chunk{};
  };
  std::map<std::pair<std::string, int>, Chunk, std::less<>> chunks;

  Speakers() {
    {
      const SilentTerminal silent;
      open = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Mix_OpenAudio(soundRate, AUDIO_S16SYS, 1, 1024) == 0;
    }
    if (open)
      Mix_AllocateChannels(32), Mix_ReserveChannels(1);
    else
      LogInfo("no sound: {}", SDL_GetError());
  }
  ~Speakers() {
    if (open) Mix_CloseAudio();
  }

  // Read once and stretched once for each pitch, in steps that nobody hears.
  Chunk* Find(std::string_view clip, float pitch) {
    const int step = static_cast<int>(std::lround(std::clamp(pitch, .25f, 4.f) * 50));
    const auto [at, fresh] = chunks.try_emplace({std::string(clip), step});
    Chunk& found = at->second;
    if (fresh) {
      SDL_AudioSpec spec{};
      Uint8* bytes = nullptr;
      Uint32 length = 0;
      if (SDL_LoadWAV(AssetPath(fmt::format("sounds/{}.wav", clip)).c_str(), &spec, &bytes, &length)) {
        Stretch(found.samples, std::span(reinterpret_cast<const Sint16*>(bytes), length / 2), step / 50.0);
        SDL_FreeWAV(bytes);
      }
      found.chunk = {0, found.samples.data(), static_cast<Uint32>(found.samples.size()), MIX_MAX_VOLUME};
    }
    return found.samples.empty() ? nullptr : &found;
  }
  static void Stretch(std::vector<Uint8>& to, std::span<const Sint16> from, double pitch) {
    to.resize(static_cast<size_t>(double(from.size()) / pitch) * 2);
    auto* out = reinterpret_cast<Sint16*>(to.data());
    for (size_t i = 0; i < to.size() / 2; ++i) {
      const double at = double(i) * pitch;
      const size_t low = std::min(size_t(at), from.size() - 1), high = std::min(low + 1, from.size() - 1);
      out[i] = Sint16(from[low] + (from[high] - from[low]) * (at - double(low)));
    }
  }
};
static Speakers& TheSpeakers() {
  static Speakers speakers;
  return speakers;
}
static int Loudness(float volume) { return int(std::lround(std::clamp(volume, 0.f, 1.f) * MIX_MAX_VOLUME)); }

float Sound::Volume() { return TheSpeakers().volume; }
void Sound::SetVolume(float volume) {
  auto& speakers = TheSpeakers();
  speakers.volume = std::clamp(volume, 0.f, 1.f);
  if (speakers.open) Mix_MasterVolume(Loudness(speakers.volume));
}

double Sound::Length(std::string_view clip) {
  const auto* found = TheSpeakers().Find(clip, 1);
  return found ? double(found->samples.size()) / 2 / soundRate : 0;
}

// The channel it plays on, below 0 for none.
static int PlayOn(int channel, std::string_view clip, float volume, float pitch, int loops) {
  auto& speakers = TheSpeakers();
  auto* found = speakers.Find(clip, pitch);
  if (!found || !speakers.open) return -1;
  const int played = Mix_PlayChannel(channel, &found->chunk, loops);
  if (played >= 0) Mix_Volume(played, Loudness(volume));
  return played;
}
void Sound::Play(std::string_view clip, float volume, float pitch) { PlayOn(-1, clip, volume, pitch, 0); }
void Sound::PlayMusic(std::string_view clip, float volume) { PlayOn(musicChannel, clip, volume, 1, -1); }
void Sound::SetMusicVolume(float volume) {
  if (TheSpeakers().open) Mix_Volume(musicChannel, Loudness(volume));
}
void Sound::StopMusic() {
  if (TheSpeakers().open) Mix_HaltChannel(musicChannel);
}

LoopedSound::LoopedSound(std::string_view clip, float volume) : channel(PlayOn(-1, clip, volume, 1, -1)) {}
LoopedSound::~LoopedSound() {
  if (channel >= 0 && TheSpeakers().open) Mix_HaltChannel(channel);
}
void LoopedSound::SetVolume(float volume) {
  if (channel >= 0) Mix_Volume(channel, Loudness(volume));
}
}
