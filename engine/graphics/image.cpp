#include "engine/graphics/image.h"

#include <future>
#include <unordered_set>

#include "engine/base/census.h"
#include "engine/base/event_loop.h"
#include "engine/base/log.h"
#include "engine/graphics/atlas.h"
#include "engine/graphics/idle_images.h"
#include "engine/graphics/png.h"
#include "engine/graphics/scale.h"
#include "engine/graphics/source_line_scope.h"
#include "engine/graphics/window.h"
#include "engine/system/file_head.h"
#include "engine/system/files.h"

namespace qn {

namespace {

constexpr int kSmall = 256;        // units: the side up to which a picture stays loaded
constexpr std::size_t kHead = 24;  // bytes of a PNG file that tell its size
constexpr int kLooksAgainMs = 5;
constexpr int kMostDownloadedPixels = 1920 * 1080;  // servers name such pictures, and a small file may hold a huge one

bool isVeryLarge(Size size) { return size.width * size.height > kSmall * kSmall; }

/// Whether unpacking it takes longer than a frame has.
bool isSlow(Size size) {
  constexpr int kMostPixels = 500'000;
  return size.width * size.height * (screenScale() > 1 ? 4 : 1) > kMostPixels;
}

/// What a picture's file gave, in the sharper form where the screen asks for it.
struct Unpacked {
  std::optional<Picture> picture;
  int density = 1;
  std::string why;  // there is no picture
};

struct Cache {
  std::unordered_map<std::string, Image*> byPath;
  std::unordered_set<Image*> all;
  std::vector<Ref<Image>> kept;
  // Large pictures are unpacked beside the program, which has better things to do until they are first drawn.
  std::unordered_map<const Image*, std::future<Unpacked>> unpacking;
  std::unordered_set<const Image*> large;     // of files, with a texture or its pixels
  std::unordered_set<const Image*> suspects;  // those of them that were not drawn lately
  std::unordered_set<std::string> missing;    // reported already
  // When those files were last changed that scripts and players change.
  std::unordered_map<std::string, std::int64_t> changeTimes;
};

Cache& cache() {
  static auto* cache = new Cache;
  return *cache;
}

void reportOnce(std::string_view path, std::string_view why) {
  if (cache().missing.emplace(path).second) warning("{}no picture {}: {}", SourceLineScope::place(), path, why);
}

std::string sharperPath(const std::string& path) {
  return path.substr(0, path.size() - std::string_view(".png").size()) + "@2x.png";
}

/// On any thread.
Unpacked unpack(const std::string& path, Size size, double scale) {
  Unpacked result;
  std::optional<std::string> content;
  if (scale > 1 && path.ends_with(".png")) content = Files::the().read(sharperPath(path));
  if (content && pngSize(*content) == Size{size.width * 2, size.height * 2})
    result.density = 2;
  else
    content = Files::the().read(path);
  result.why = "the file cannot be read";
  if (content) result.picture = readPng(*content, &result.why);
  return result;
}

std::optional<Size> sizeInFile(const std::string& path) {
  const auto content = readHead(path, kHead);
  return content ? pngSize(*content) : std::nullopt;
}

/// The picture that was read from this file, if that is still the same.
Image* known(const std::string& file) {
  const auto image = cache().byPath.find(file);
  if (image == cache().byPath.end()) return nullptr;
  const auto changed = cache().changeTimes.find(file);
  if (changed == cache().changeTimes.end() || changed->second == Files::the().modificationTime(file))
    return image->second;
  std::erase(cache().kept, image->second);
  return nullptr;
}

std::future<Unpacked> unpackBeside(const std::string& path, Size size) {
  return std::async(std::launch::async, unpack, path, size, screenScale());
}

bool isReady(const std::future<Unpacked>& result) {
  return result.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

/// As soon as all pictures are there that a frame has left out.
void repaintWhenReady() {
  static bool isWaiting = false;
  if (std::exchange(isWaiting, true)) return;
  const CodeOwnerScope nobody(nullptr);
  scheduleEvent(
      nullptr,
      [] {
        isWaiting = false;
        for (const auto& [image, result] : cache().unpacking)
          if (!isReady(result)) return repaintWhenReady();
        Window::the().repaintNeeded();
        Window::the().wantFrame();
      },
      kLooksAgainMs);
}

}  // namespace

Ref<Image> Image::load(std::string_view path) {
  if (path.empty()) return nullptr;
  // Slots and bars ask for their pictures at every change: one that is there costs no look at the disk.
  if (path.starts_with('/'))
    if (Image* image = known(std::string(path) + ".png")) return image;
  const std::string file = Files::the().resolve(path, ".png");
  if (file.empty()) {
    reportOnce(path, "there is no such file");
    return nullptr;
  }
  if (Image* image = known(file)) return image;

  const auto size = sizeInFile(file);
  if (!size) {
    reportOnce(file, "it is no readable PNG picture");
    return nullptr;
  }
  const bool isDownload = file.starts_with("/downloads/"), isOwn = Files::the().written().exists(file);
  if (isDownload && size->width * size->height > kMostDownloadedPixels) {
    reportOnce(file, "it is too large for one from the web");
    return nullptr;
  }
  Ref<Image> image = new Image(file, *size);
  image->fromFile_ = true;
  cache().byPath[file] = image.get();
  if (isVeryLarge(*size)) cache().large.insert(image.get());
  if (isDownload || isOwn) cache().changeTimes[file] = Files::the().modificationTime(file);
  if (size->width > kSmall || size->height > kSmall)
    cache().unpacking[image.get()] = unpackBeside(file, *size);
  else if (!isOwn)
    cache().kept.push_back(image);
  return image;
}

Ref<Image> Image::fromPixels(Size size, const std::uint8_t* rgba, const std::string& name) {
  Ref<Image> image = new Image(name, size);
  image->region_ = Atlas::shared().add(size, rgba);
  image->loaded_ = true;
  return image;
}

Image::Image(std::string path, Size size) : path_(std::move(path)), size_(size) {
  cache().all.insert(this);
  Census::note(this);
}

Image::~Image() {
  cache().all.erase(this);
  cache().unpacking.erase(this);
  cache().large.erase(this);
  cache().suspects.erase(this);
  Atlas::shared().remove(region_);
  if (const auto known = cache().byPath.find(path_); known != cache().byPath.end() && known->second == this)
    cache().byPath.erase(known);
}

const Region& Image::region() const {
  if (!cache().suspects.empty()) cache().suspects.erase(this);
  if (loaded_) return region_;
  auto unpacking = cache().unpacking.find(this);
  if (slowImagesComeLater && isSlow(size_)) {
    if (unpacking == cache().unpacking.end())
      unpacking = cache().unpacking.emplace(this, unpackBeside(path_, size_)).first;
    if (!isReady(unpacking->second)) {
      repaintWhenReady();
      return region_;
    }
  }
  loaded_ = true;
  if (fromFile_ && isVeryLarge(size_)) cache().large.insert(this);
  Census::note(this);
  const Unpacked result =
      unpacking == cache().unpacking.end() ? unpack(path_, size_, screenScale()) : unpacking->second.get();
  cache().unpacking.erase(this);
  density_ = result.density;
  if (result.picture)
    region_ = Atlas::shared().add(result.picture->size, result.picture->rgba.data());
  else
    reportOnce(path_, result.why);
  return region_;
}

void Image::reloadAll() {
  cache().unpacking.clear();
  for (auto& [path, image] : cache().byPath) {
    image->size_ = sizeInFile(path).value_or(image->size_);
    Atlas::shared().remove(image->region_);
    image->region_ = {};
    image->loaded_ = false;
  }
  cache().missing.clear();
}

void Image::loseTextures() {
  Atlas::clearAll();
  for (Image* image : cache().all) {
    image->region_ = {};
    image->loaded_ = !image->fromFile_;
  }
}

void Image::reportMissingAgain() { cache().missing.clear(); }

bool suspectLargeImages() {
  cache().suspects = cache().large;
  return !cache().suspects.empty();
}

void Image::dropUnused() {
  for (const Image* image : std::exchange(cache().suspects, {})) {
    Atlas::shared().remove(std::exchange(image->region_, {}));
    image->loaded_ = false;
    cache().large.erase(image);
    cache().unpacking.erase(image);
    Census::forget(image);
  }
}

}  // namespace qn
