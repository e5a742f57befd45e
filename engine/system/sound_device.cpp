/*
 * One audio output is opened through SDL_mixer, and files are decoded for it, on a single worker
 * thread that hands its results back to the event loop. The state, the names and the kept sounds
 * are changed on the loop alone, so they need no lock. Callbacks from SDL and its mixer only set
 * atomics or post to the loop. An opening goes from Opening to Open or Absent, with changed()
 * called at its start and its end.
 */
#include "engine/system/sound_device.h"

#include <SDL.h>

#include <atomic>
#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>
#include <cstring>

#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/system/files.h"

namespace qn {

namespace asio = boost::asio;

namespace {

// One format for every device, so that decoded sounds outlast a change of it.
constexpr int kRate = 44100, kSpeakers = 2, kSamples = 1024;
constexpr int kVoices = 32;

/// Set and read by the loop alone.
SoundDevice* current = nullptr;

/// Written by the sound system's own thread.
std::atomic<int> loudest = 0, loudestOfVoice[kVoices];

int peakOf(const Uint8* bytes, int length) {
  int peak = 0;
  for (int i = 0; i + 1 < length; i += 2) {
    Sint16 sample;
    std::memcpy(&sample, bytes + i, 2);
    peak = std::max(peak, std::abs(int{sample}));
  }
  return peak;
}

void measure(void*, Uint8* bytes, int length) { loudest = peakOf(bytes, length); }

void measureVoice(int number, void* bytes, int length, void*) {
  loudestOfVoice[number] = peakOf(static_cast<const Uint8*>(bytes), length);
}

struct Opened {
  std::string error;
  std::vector<std::string> names;
};

// The mixer calls this from within its own work, where its functions must not be called, so the
// news is posted. The device may be gone when the post runs, hence the check of current.
void tellOfEnd() {
  asio::post(EventLoop::the().sockets(), [] {
    if (current) current->changed();
  });
}

Opened openDevice(const std::string& name) {
  Opened opened;
  Mix_CloseAudio();
  if (SDL_WasInit(SDL_INIT_AUDIO)) SDL_QuitSubSystem(SDL_INIT_AUDIO);  // it would go on listing what was unplugged
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return {SDL_GetError(), {}};
  std::string wanted;
  for (int i = 0; i < SDL_GetNumAudioDevices(0); ++i) {
    const char* known = SDL_GetAudioDeviceName(i, 0);
    if (!known) continue;
    opened.names.push_back(fromUtf8(known));
    if (opened.names.back() == name) wanted = known;
  }
  // One that was unplugged since it was chosen is replaced by the system's choice.
  if (wanted.empty() || Mix_OpenAudioDevice(kRate, AUDIO_S16SYS, kSpeakers, kSamples, wanted.c_str(), 0) != 0)
    if (Mix_OpenAudioDevice(kRate, AUDIO_S16SYS, kSpeakers, kSamples, nullptr, 0) != 0) opened.error = SDL_GetError();
  if (!opened.error.empty()) return opened;
  Mix_AllocateChannels(kVoices);
  Mix_SetPostMix(measure, nullptr);
  Mix_HookMusicFinished(tellOfEnd);
  Mix_ChannelFinished([](int) { tellOfEnd(); });
  return opened;
}

// SDL calls this on whichever thread adds the event, so the fields are copied and handled on the
// loop.
int hearOfDevices(void*, SDL_Event* event) {
  const bool isGone = event->type == SDL_AUDIODEVICEREMOVED;
  if ((!isGone && event->type != SDL_AUDIODEVICEADDED) || event->adevice.iscapture) return 0;
  asio::post(EventLoop::the().sockets(), [isGone, number = event->adevice.which] {
    if (current) current->onDeviceChange(isGone, number);
  });
  return 0;
}

}  // namespace

std::string findSound(const std::string& name) {
  // The bare name comes first, so a name with its extension is taken as it is; with both a.ogg and
  // a.wav there, "a" gives a.ogg.
  for (const char* extension : {"", ".ogg", ".opus", ".mp3", ".flac", ".wav", ".mid", ".xm"})
    if (std::string path = Files::the().resolve(name + extension); !path.empty()) return path;
  return "";
}

SoundDevice::SoundDevice(std::function<void()> changed)
    : changed_(std::move(changed)), self_(std::make_shared<SoundDevice*>(this)) {
  current = this;
}

// Clearing self_ and current first makes results and events that are still queued do nothing. The
// join then lets running work finish, since openDevice must not overlap with the closing below.
SoundDevice::~SoundDevice() {
  *self_ = nullptr;
  current = nullptr;
  asio::post(thread_, SDL_TLSCleanup);
  thread_.join();
  // Closed means that reopen never ran, so there is nothing to undo.
  if (state_ == State::Closed) return;
  SDL_DelEventWatch(hearOfDevices, nullptr);
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
  SDL_QuitSubSystem(SDL_INIT_EVENTS);
}

// Goes from the loop to the worker and back, checking self_ at both steps on the loop. The one
// worker takes jobs in order, so a file asked for after open() is decoded once the opening is
// over. The work must not touch this object, as it runs beside the loop.
template <class Work, class Then>
void SoundDevice::beside(Work work, Then then) {
  // Posted to the loop, so that nothing starts before the program has started and its window exists.
  asio::post(EventLoop::the().sockets(), [self = self_, work = std::move(work), then = std::move(then)]() mutable {
    SoundDevice* device = *self;
    if (!device) return;
    asio::post(device->thread_, [self = std::move(self), work = std::move(work), then = std::move(then)]() mutable {
      auto result = work();
      asio::post(EventLoop::the().sockets(),
                 [self = std::move(self), then = std::move(then), result = std::move(result)] {
                   if (*self) then(result);
                 });
    });
  });
}

// The last peak stays in loudest after a closing, so 0 is returned unless the device is open. A
// peak of 32768 would give just over 1, hence the limit.
double SoundDevice::level() const { return isOpen() ? std::min(loudest / 32767.0, 1.0) : 0; }

void SoundDevice::watchVoice(int number) {
  // Otherwise the peak of the voice's previous sound would show until the new one is mixed.
  loudestOfVoice[number] = 0;
  Mix_UnregisterEffect(number, measureVoice);
  Mix_RegisterEffect(number, measureVoice, nullptr, nullptr);
}

double SoundDevice::voiceLevel(int number) { return std::min(loudestOfVoice[number] / 32767.0, 1.0); }

void SoundDevice::open() {
  constexpr int kMillisUntilNextTry = 30'000;  // somebody may have plugged one in
  // A failed opening that began at 10'000 ms is tried again from 40'001 ms on.
  const bool isTimeToTry = state_ == State::Absent && freshMillis() - lastTry_ > kMillisUntilNextTry;
  if (state_ == State::Closed || isTimeToTry) reopen();
}

void SoundDevice::use(std::string name) {
  if (name == name_) return;
  name_ = std::move(name);
  if (state_ != State::Closed) reopen();
}

void SoundDevice::onDeviceChange(bool isGone, std::uint32_t number) {
  constexpr int kMillisToList = 1000;  // after each opening, all outputs are reported as added
  // Opening restarts SDL's audio, and the reports that this causes must not start yet another
  // opening.
  if (state_ == State::Opening) return;
  if (isGone && number > 0) return reopen();
  const char* added = isGone ? nullptr : SDL_GetAudioDeviceName(static_cast<int>(number), 0);
  if (added && fromUtf8(added) == name_ && freshMillis() - lastTry_ > kMillisToList) reopen();
}

void SoundDevice::reopen() {
  // The window uses SDL too, so initialise it on this thread.
  if (state_ == State::Closed) {
    SDL_InitSubSystem(SDL_INIT_EVENTS);
    SDL_AddEventWatch(hearOfDevices, nullptr);
  }
  state_ = State::Opening;
  lastTry_ = freshMillis();
  changed();  // channels release the device now
  beside([name = name_] { return openDevice(name); },
         [this, name = name_](const Opened& opened) {
           names_ = opened.names;
           // After use("A") and use("B") in a row, the result for A stops here, and the state
           // stays Opening until B's arrives.
           if (name != name_) return;  // another one is being opened
           state_ = opened.error.empty() ? State::Open : State::Absent;
           // Logged only when the error differs from the last one, so repeated tries do not fill
           // the log.
           if (std::exchange(error_, opened.error) != opened.error && !error_.empty()) info("No sound: {}", error_);
           changed();
         });
}

// The function may run before this returns, for a kept sound or an absent device, and otherwise
// later from the loop; callers must cope with both.
void SoundDevice::decode(const std::string& path, std::function<void(const Chunk&)> then) {
  open();
  if (state_ == State::Absent) return then(nullptr);
  if (const auto known = known_.find(path); known != known_.end()) return then(known->second);
  beside(
      [path] {
        const std::string file = Files::the().read(path).value_or("");
        Mix_Chunk* chunk = Mix_LoadWAV_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1);
        return chunk ? Chunk(chunk, Mix_FreeChunk) : Chunk();
      },
      [this, path, then = std::move(then)](const Chunk& sound) {
        if (sound) keep(path, sound);
        then(sound);
      });
}

void SoundDevice::keep(const std::string& path, const Chunk& sound) {
  // Decoded samples take 176'400 bytes a second, so this is about 190 seconds of sound. Beyond it
  // everything is dropped, the newest sound too.
  constexpr std::size_t kMostBytes = 32 * 1024 * 1024;
  known_[path] = sound;
  std::size_t bytes = 0;
  for (const auto& [name, known] : known_) bytes += known->alen;
  if (bytes > kMostBytes) known_.clear();  // playing sounds hold their own references
}

void SoundDevice::stream(const std::string& path, std::function<void(const Music&)> then) {
  open();
  beside(
      [path] {
        // The mixer reads these bytes while it plays, so the deleter of the music holds them until
        // it is freed.
        const auto file = std::make_shared<std::string>(Files::the().read(path).value_or(""));
        Mix_Music* music = Mix_LoadMUS_RW(SDL_RWFromConstMem(file->data(), static_cast<int>(file->size())), 1);
        return music ? Music(music, [file](Mix_Music* played) { Mix_FreeMusic(played); }) : Music();
      },
      std::move(then));
}

}  // namespace qn
