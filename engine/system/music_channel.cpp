/*
 * Plays long pieces one after another from a queue. Both play and queue add a piece and call
 * proceed, which has the device read the next one, or the same again if it repeats; begin then
 * starts it. While a piece plays or is being read, proceed leaves it alone.
 */
#include "engine/system/music_channel.h"

namespace qn {

void MusicChannel::apply() {
  if (!music_) return;
  if (piece_) Mix_VolumeMusic(mixerVolume(gain() * piece_->gain));
  isHeard() ? Mix_ResumeMusic() : Mix_PauseMusic();
}

std::vector<SoundChannel::Playing> MusicChannel::playing() const {
  if (!music_ || !piece_) return {};
  return {{piece_->path, piece_->gain, piece_->repeats}};
}

void MusicChannel::play(const std::string& file, double fade, double gain) {
  stop(0);
  queue_.push_back({findSound(file), fade, gain, false});
  device_.open();
  proceed();
}

void MusicChannel::queue(const std::string& file, double fade) {
  queue_.push_back({findSound(file), fade, 1, true});
  device_.open();
  proceed();
}

void MusicChannel::stop(double fade) {
  queue_.clear();
  piece_.reset();
  // A reading still under way now carries an old number, and its callback does nothing.
  ++readings_;
  isReading_ = false;
  if (music_ && fade > 0 && isHeard())
    Mix_FadeOutMusic(mixerMillis(fade));
  else
    halt();
}

void MusicChannel::proceed() {
  if (!device_.isOpen()) return halt();
  if (isReading_ || (music_ && Mix_PlayingMusic())) return;
  if (!queue_.empty()) {
    piece_ = std::move(queue_.front());
    queue_.pop_front();
  } else if (!piece_ || !piece_->repeats) {
    piece_.reset();
    return halt();
  }
  isReading_ = true;
  device_.stream(piece_->path, [this, reading = ++readings_](const SoundDevice::Music& music) {
    if (reading == readings_) begin(music);
  });
}

void MusicChannel::begin(const SoundDevice::Music& music) {
  isReading_ = false;
  music_ = music;
  if (!music_ || !device_.isOpen()) {
    piece_.reset();  // missing or broken
    return proceed();
  }
  // The fade is taken out of the piece, so a repetition starts without it. The mixer plays it
  // once; repeating is left to proceed.
  Mix_FadeInMusic(music_.get(), 1, mixerMillis(std::exchange(piece_->fade, 0)));
  apply();
}

void MusicChannel::halt() {
  if (!music_) return;
  Mix_HaltMusic();  // which freeing would wait for while it fades out
  music_ = nullptr;
}

}  // namespace qn
