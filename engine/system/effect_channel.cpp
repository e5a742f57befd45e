/*
 * Plays short sounds on the mixer's numbered channels, along with loops that are set as a whole
 * and a queue for sounds that wait their turn. A sound is decoded first; the callback then looks
 * for a free number, starts a voice and calls proceed, which drops ended voices and begins loops
 * and queued sounds. A stop counter lets callbacks from before a stop find out that they are no
 * longer wanted.
 */
#include "engine/system/effect_channel.h"

#include "engine/base/log.h"
#include "engine/base/signal.h"

namespace qn {

namespace {

constexpr double kLoopFade = 0.4;  // seconds

/// The near side keeps its volume.
void setPan(int number, double pan) {
  // A pan of 0.5 gives the left side 255 * 0.5, cut to 127, and the right side the full 255; at -1
  // the right side is silent.
  const auto side = [](double away) { return static_cast<Uint8>(255 * (1 - std::clamp(away, 0.0, 1.0))); };
  Mix_SetPanning(number, side(pan), side(-pan));
}

}  // namespace

void EffectChannel::apply() {
  // The loops themselves stay in loops_, so they begin again once the channel is heard.
  if (!isHeard()) cut(0);
  for (auto& [number, voice] : voices_) voice->played.volume = mixerVolume(gain() * voice->cue.gain);
  startLoops();
}

double EffectChannel::level() const {
  double sum = 0;
  for (const auto& [number, voice] : voices_) sum += SoundDevice::voiceLevel(number) * gain() * voice->cue.gain;
  return std::min(sum, 1.0);
}

void EffectChannel::setLoops(std::map<std::string, SoundCue> loops) {
  loops_ = std::move(loops);
  // Ended voices go first, since the mixer may have given their numbers to other sounds.
  proceed();
  for (auto& [number, voice] : voices_) {
    if (!voice->repeats) continue;
    if (const auto loop = loops_.find(voice->path); loop != loops_.end()) {
      voice->cue = loop->second;
      setPan(number, voice->cue.pan);
    } else {
      // A voice that fades out no longer counts as a loop, so the same path set again gets a new
      // voice.
      voice->repeats = false;
      Mix_FadeOutChannel(number, mixerMillis(kLoopFade));
      begunLoops_.erase(voice->path);
    }
  }
  apply();
}

void EffectChannel::startLoops() {
  if (!isHeard() || loops_.empty()) return;
  device_.open();
  if (!device_.isOpen() || Mix_GroupAvailable(-1) < 0) return;  // they begin when there is room
  // A path is marked before its sound is decoded, so that a second call in the meantime does not
  // start it twice.
  for (const auto& [path, cue] : loops_)
    if (begunLoops_.insert(path).second) start(path, kLoopFade, cue, true);
}

std::vector<SoundChannel::Playing> EffectChannel::playing() const {
  std::vector<Playing> all;
  for (const auto& [number, voice] : voices_)
    all.push_back({voice->path, voice->cue.gain, voice->repeats, voice->cue.pan, voice->cue.role});
  return all;
}

void EffectChannel::play(const std::string& file, double fade, SoundCue cue) {
  // Only voices that are already fading out are halted, which frees their numbers; the others play
  // on.
  for (auto& [number, voice] : voices_)
    if (Mix_FadingChannel(number) == MIX_FADING_OUT) Mix_HaltChannel(number);
  if (!isHeard()) return;
  const std::string path = findSound(file);
  if (path.empty() && !file.empty()) warning("There is no sound {}", file);
  start(path, fade, cue);
}

void EffectChannel::queue(const std::string& file, double fade) {
  const std::string path = findSound(file);
  if (isHeard() && !path.empty()) queue_.push_back({path, fade});
  device_.open();
  proceed();
}

void EffectChannel::stop(double fade) {
  loops_.clear();
  cut(fade);
}

void EffectChannel::cut(double fade) {
  ++stops_;
  queue_.clear();
  begunLoops_.clear();
  for (auto& [number, voice] : voices_) {
    voice->repeats = false;
    if (fade > 0)
      Mix_FadeOutChannel(number, mixerMillis(fade));
    else
      Mix_HaltChannel(number);
  }
}

void EffectChannel::start(const std::string& path, double fade, SoundCue cue, bool repeats) {
  if (path.empty()) return;
  ++decoding_;
  // A warning may come long after the call, so the code that asked is remembered for it.
  const Weak<Object> asking(CodeOwnerScope::code());
  device_.decode(path, [this, path, fade, cue, repeats, asking, stops = stops_](const SoundDevice::Chunk& sound) {
    --decoding_;
    const bool isWanted = stops == stops_ && (!repeats || loops_.contains(path));
    // There is no voice when too many play already.
    const int number = sound && device_.isOpen() && isWanted ? Mix_GroupAvailable(-1) : -1;
    const bool isBroken = !sound && device_.isOpen();
    if (isBroken) {
      const CodeOwnerScope code(asking.get());
      warning("{} is no sound that can be played", path);
    }
    // A loop that found no free number is unmarked to be tried again, while a broken one stays
    // marked and is not decoded over and over. After a stop the mark may belong to a newer start
    // and is left alone.
    if (repeats && number < 0 && !isBroken && stops == stops_) begunLoops_.erase(path);
    if (number >= 0) {
      // The copied chunk points to the shared samples, which the voice keeps alive through
      // "sound". Allocated on its own, it keeps the address that the mixer holds while the map
      // changes.
      auto voice = std::make_unique<Voice>(Voice{sound, *sound, path, repeats ? loops_[path] : cue, repeats});
      voice->played.allocated = 0;
      voice->played.volume = mixerVolume(gain() * voice->cue.gain);
      SoundDevice::watchVoice(number);
      setPan(number, voice->cue.pan);
      if (Mix_FadeInChannel(number, &voice->played, repeats ? -1 : 0, mixerMillis(fade)) >= 0)
        voices_[number] = std::move(voice);
    }
    proceed();
  });
}

void EffectChannel::proceed() {
  if (!device_.isOpen()) {
    for (auto& [number, voice] : voices_) {
      Mix_HaltChannel(number);
      begunLoops_.erase(voice->path);
    }
    voices_.clear();
    return;
  }
  // A voice is over when its number is silent or plays another chunk.
  std::erase_if(voices_, [](const auto& entry) {
    return Mix_GetChunk(entry.first) != &entry.second->played || !Mix_Playing(entry.first);
  });
  startLoops();  // on another device
  // Loops are voices too, so the queue waits while one plays.
  if (!voices_.empty() || decoding_ > 0 || queue_.empty()) return;
  const Queued next = std::move(queue_.front());
  queue_.pop_front();
  start(next.path, next.fade, {});
}

}  // namespace qn
