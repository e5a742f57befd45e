/*
 * Calls are routed here to one music channel and eleven effect channels that share one device. A
 * kind of sound picks the channel, and the channel does the playing; a number is first turned into
 * a file path. The device reports back through a single callback, which lets the channels proceed
 * and announces a changed list of outputs. Opening and decoding finish later, so a level or a list
 * of devices asked for right at the start can still be zero or empty.
 */
#include "engine/system/sound.h"

#include "engine/base/text.h"
#include "engine/system/effect_channel.h"
#include "engine/system/files.h"
#include "engine/system/large_file.h"
#include "engine/system/music_channel.h"

namespace qn {

DESCRIBE(SoundChannel::Playing, file, gain, repeats, pan, role)

struct Sound::Private {
  // The device gets this callback before the channels exist, which works because its constructor
  // only stores it. It also runs when the device is about to close, with the old names still in
  // place, so the comparison limits devicesFound to a list that differs.
  explicit Private(Sound& sound)
      : device([this, &sound] {
          for (const auto& effects : effects) effects->proceed();
          music->proceed();
          if (device.names() != names) {
            names = device.names();
            sound.devicesFound(sound);
          }
        }) {
    for (auto& channel : effects) channel = make<EffectChannel>(device);
  }

  /// None for the music.
  EffectChannel* effectsOf(SoundKind kind) const {
    // Ambient is 1 and gets index 0, Secondary is 11 and gets 10. Music is 0, and 0 - 1 wraps to
    // the largest size_t, so the bounds check below turns it into null.
    const std::size_t index = static_cast<std::size_t>(kind) - 1;
    return index < effects.size() ? effects[index].get() : nullptr;
  }

  // Declared before the channels, as they are made with it and must be destroyed before it.
  SoundDevice device;
  std::vector<std::string> names;
  Ref<MusicChannel> music = make<MusicChannel>(device);
  std::array<Ref<EffectChannel>, kSoundKinds - 1> effects;  // every kind but music, which is the first
  // A search takes a hundred looks at the disk, and a fight has many sounds. Until stopAll.
  std::map<std::string, std::string> numberedFiles;
};

Class& SoundChannel::type() {
  // The lambdas fill in what a pointer to a member cannot carry, its default arguments: a call
  // without fade or gain gets 0 and 1.
  static Class c =
      Class::of<SoundChannel>("SoundChannel", Object::type())
          .operation("setGain", &SoundChannel::setGain)
          .operation("setEnabled", &SoundChannel::setEnabled)
          .operation("playing", &SoundChannel::playing)
          .operation("play", [](SoundChannel& channel, const std::string& file, std::optional<double> fade,
                                std::optional<double> gain) { channel.play(file, fade.value_or(0), gain.value_or(1)); })
          .operation("queue", [](SoundChannel& channel, const std::string& file,
                                 std::optional<double> fade) { channel.queue(file, fade.value_or(0)); })
          .operation("stop", [](SoundChannel& channel, std::optional<double> fade) { channel.stop(fade.value_or(0)); });
  return c;
}

Class& Sound::type() {
  static Class c = Class::of<Sound>("Sound", Object::type())
                       .nameSpace()
                       .operation("channel", &Sound::channel)
                       .operation("loadAhead", &Sound::loadAhead)
                       .operation("stopAll", &Sound::stopAll)
                       .operation("setEnabled", &Sound::setEnabled)
                       .operation("playNumbered", [](Sound& sound, int number) { sound.playNumbered(number); })
                       .operation("level", [](Sound& sound) { return sound.level(); })
                       .signal(&Sound::devicesFound);
  return c;
}

void SoundChannel::setGain(double gain) {
  gain_ = std::clamp(gain, 0.0, 1.0);
  apply();
}

void SoundChannel::setEnabled(bool on) {
  enabled_ = on;
  apply();
}

Sound& Sound::the() {
  // The Ref itself is never deleted, so no static destructor tears this instance down at exit.
  static auto* sound = new Ref<Sound>(new Sound);
  return **sound;
}

Sound::Sound() : p_(new Private(*this)) {}
Sound::~Sound() { stopAll(); }

SoundChannel* Sound::channel(SoundKind kind) {
  if (kind == SoundKind::Music) return p_->music.get();
  return p_->effectsOf(kind);
}

std::vector<SoundChannel*> Sound::channels() const {
  std::vector<SoundChannel*> all{p_->music.get()};
  for (const auto& channel : p_->effects) all.push_back(channel.get());
  return all;
}

void Sound::loadAhead(const std::string& file) {
  constexpr std::size_t kShort = 1024 * 1024;
  const std::string path = findSound(file);
  p_->device.open();
  // What is longer is read while it plays.
  if (const auto sound = LargeFile::open(path); sound && sound->size() < kShort)
    p_->device.decode(path, [](const SoundDevice::Chunk&) {});
}

void Sound::stopAll() {
  // Misses are remembered too, so without this a file that is added later would stay silent.
  p_->numberedFiles.clear();
  for (SoundChannel* channel : channels()) channel->stop();
}

void Sound::setEnabled(bool on) {
  enabled_ = on;
  for (SoundChannel* channel : channels()) {
    channel->muted_ = !on;
    channel->apply();
  }
}

double Sound::level() const { return p_->device.level(); }

double Sound::level(SoundKind kind) const {
  if (const EffectChannel* effects = p_->effectsOf(kind)) return effects->level();
  if (p_->music->playing().empty()) return 0;
  // The mixer cannot measure the music alone: it is the total level minus the effects.
  double rest = level();
  // Peaks of separate sounds need not coincide, so the effects together can exceed the total: 0.4
  // minus 0.3 and 0.2 gives -0.1, which is reported as 0.
  for (const auto& effects : p_->effects) rest -= effects->level();
  return std::max(rest, 0.0);
}

const std::vector<std::string>& Sound::devices() {
  p_->device.open();
  return p_->names;
}

void Sound::useDevice(const std::string& name) { p_->device.use(name == "(auto-select)" ? "" : name); }

std::string Sound::numberedFile(int number) const {
  const std::string name = "/" + std::to_string(number);
  // An empty entry goes in first and stays if both searches fail, so a missing number is not
  // searched for again. The folder is part of the key, so paths found under an earlier folder are
  // not reused after loadNumbered.
  const auto [known, isNew] = p_->numberedFiles.try_emplace(numbered_ + name);
  if (isNew && Files::the().isFolder(numbered_)) known->second = findSound(numbered_ + name);
  if (isNew && known->second.empty()) known->second = findSound("/sounds" + name);
  return known->second;
}

void Sound::playNumbered(int number, SoundKind kind, SoundCue cue) {
  if (EffectChannel* effects = p_->effectsOf(kind))
    effects->play(numberedFile(number), 0, cue);
  else
    p_->music->play(numberedFile(number), 0, cue.gain);
}

void Sound::setLoops(SoundKind kind, const std::map<int, SoundCue>& loops) {
  std::map<std::string, SoundCue> byFile;
  for (const auto& [number, cue] : loops)
    if (std::string file = numberedFile(number); !file.empty()) byFile.emplace(std::move(file), cue);
  // Null for Music, for which the call has no effect.
  if (EffectChannel* effects = p_->effectsOf(kind)) effects->setLoops(std::move(byFile));
}

}  // namespace qn
