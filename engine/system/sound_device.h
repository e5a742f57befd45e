#pragma once

#include <SDL_mixer.h>

#include <algorithm>
#include <boost/asio/thread_pool.hpp>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace qn {

/// Where the sound of this name is, beside the module whose code runs or anywhere else; empty for a missing one. Names
/// come with or without their extension.
std::string findSound(const std::string& name);

// As the mixer takes them.
inline std::uint8_t mixerVolume(double gain) {
  return static_cast<std::uint8_t>(MIX_MAX_VOLUME * std::clamp(gain, 0.0, 1.0));
}
inline int mixerMillis(double seconds) { return static_cast<int>(std::clamp(seconds, 0.0, 60.0) * 1000); }

/// The device that sounds are played on. Opening it and decoding files take their time, so both happen on a thread of
/// its own, one after the other; everything else belongs to the event loop.
class SoundDevice {
 public:
  /// The function is called when the device is opened or about to be closed, and when something has ended on it.
  explicit SoundDevice(std::function<void()> changed);
  ~SoundDevice();

  /// Begins to open it, unless that is done or has just failed.
  void open();
  bool isOpen() const { return state_ == State::Open; }
  /// An empty name leaves the choice to the system. What plays ends.
  void use(std::string name);
  const std::vector<std::string>& names() const { return names_; }
  void changed() { changed_(); }
  /// SDL reports an output that was added, by its place in the list, or removed, by its id: 0 if it was not in use.
  /// The device is opened anew when the one in use is gone, and when the chosen one is back.
  void onDeviceChange(bool isGone, std::uint32_t number);
  /// The loudest sample of the latest piece, 0 to 1.
  double level() const;

  /// Measures what is played next on one of the mixer's voices, before its volume.
  static void watchVoice(int number);
  static double voiceLevel(int number);

  using Chunk = std::shared_ptr<Mix_Chunk>;
  using Music = std::shared_ptr<Mix_Music>;
  /// Opens the device, too, and keeps short sounds for the next time. None for what is no sound, and without a device.
  void decode(const std::string& path, std::function<void(const Chunk&)> then);
  /// The same for a long file, which is decoded while it plays.
  void stream(const std::string& path, std::function<void(const Music&)> then);

 private:
  enum class State { Closed, Opening, Open, Absent };
  /// Runs the work on the sound thread and hands its result to the loop, unless the device is gone by then.
  template <class Work, class Then>
  void beside(Work work, Then then);
  void reopen();
  void keep(const std::string& path, const Chunk& sound);

  State state_ = State::Closed;
  std::int64_t lastTry_ = 0;
  std::string name_, error_;
  std::vector<std::string> names_;
  std::function<void()> changed_;
  std::map<std::string, Chunk> known_;
  std::shared_ptr<SoundDevice*> self_;  // lets late results check that the device still exists
  boost::asio::thread_pool thread_{1};
};

}  // namespace qn
