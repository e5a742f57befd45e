#include "engine/system/effect_channel.h"

namespace qn {

void EffectChannel::apply() {
  if (!isHeard()) stop(0);
  for (auto& [number, voice] : voices_) voice->played.volume = mixerVolume(gain() * voice->gain);
}

std::vector<SoundChannel::Playing> EffectChannel::playing() const {
  std::vector<Playing> all;
  for (const auto& [number, voice] : voices_) all.push_back({voice->path, voice->gain, false});
  return all;
}

void EffectChannel::play(const std::string& file, double fade, double gain) {
  for (auto& [number, voice] : voices_)
    if (Mix_FadingChannel(number) == MIX_FADING_OUT) Mix_HaltChannel(number);
  if (isHeard()) start(findSound(file), fade, gain);
}

void EffectChannel::queue(const std::string& file, double fade) {
  const std::string path = findSound(file);
  if (isHeard() && !path.empty()) queue_.push_back({path, fade});
  device_.open();
  proceed();
}

void EffectChannel::stop(double fade) {
  ++stops_;
  queue_.clear();
  for (auto& [number, voice] : voices_) {
    if (fade > 0)
      Mix_FadeOutChannel(number, mixerMillis(fade));
    else
      Mix_HaltChannel(number);
  }
}

void EffectChannel::start(const std::string& path, double fade, double gain) {
  if (path.empty()) return;
  ++decoding_;
  device_.decode(path, [this, path, fade, gain, stops = stops_](const SoundDevice::Chunk& sound) {
    --decoding_;
    if (sound && device_.isOpen() && stops == stops_) {
      auto voice = std::make_unique<Voice>(Voice{sound, *sound, path, gain});
      voice->played.allocated = 0;
      voice->played.volume = mixerVolume(this->gain() * gain);
      const int number = Mix_FadeInChannel(-1, &voice->played, 0, mixerMillis(fade));
      if (number >= 0) voices_[number] = std::move(voice);  // else too many play already
    }
    proceed();
  });
}

void EffectChannel::proceed() {
  if (!device_.isOpen()) {
    for (auto& [number, voice] : voices_) Mix_HaltChannel(number);
    voices_.clear();
    return;
  }
  std::erase_if(voices_, [](const auto& entry) {
    return Mix_GetChunk(entry.first) != &entry.second->played || !Mix_Playing(entry.first);
  });
  if (!voices_.empty() || decoding_ > 0 || queue_.empty()) return;
  const Queued next = std::move(queue_.front());
  queue_.pop_front();
  start(next.path, next.fade, 1);
}

}  // namespace qn
