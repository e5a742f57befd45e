#include "engine/graphics/image.h"

#include <future>
#include <unordered_set>

#include "engine/base/census.h"
#include "engine/base/log.h"
#include "engine/graphics/atlas.h"
#include "engine/graphics/idle_images.h"
#include "engine/graphics/png.h"
#include "engine/graphics/scale.h"
#include "engine/graphics/source_line_scope.h"
#include "engine/system/file_head.h"
#include "engine/system/files.h"

namespace qn {

namespace {

constexpr int kSmall = 256;                         // units: the side up to which a picture stays loaded
constexpr std::size_t kHead = 24;                   // bytes of a PNG file that tell its size
constexpr int kMostDownloadedPixels = 1920 * 1080;  // servers name such pictures, and a small file may hold a huge one

bool isVeryLarge(Size size) { return size.width * size.height > kSmall * kSmall; }

struct Cache {
  std::unordered_map<std::string, Image*> byPath;
  std::unordered_set<Image*> all;
  std::vector<Ref<Image>> kept;
  // Large pictures are unpacked beside the program, which has better things to do until they are first drawn.
  std::unordered_map<const Image*, std::future<std::optional<Picture>>> unpacking;
  std::unordered_set<const Image*> large;     // of files, with a texture or its pixels
  std::unordered_set<const Image*> suspects;  // those of them that were not drawn lately
  std::unordered_set<std::string> missing;    // reported already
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

}  // namespace

Ref<Image> Image::load(std::string_view path) {
  if (path.empty()) return nullptr;
  // Slots and bars ask for their pictures at every change: one that is there costs no look at the disk.
  if (path.starts_with('/'))
    if (auto known = cache().byPath.find(std::string(path) + ".png"); known != cache().byPath.end())
      return known->second;
  const std::string file = Files::the().resolve(path, ".png");
  if (file.empty()) {
    reportOnce(path, "there is no such file");
    return nullptr;
  }
  if (auto known = cache().byPath.find(file); known != cache().byPath.end()) return known->second;

  const auto content = readHead(file, kHead);
  const auto size = content ? pngSize(*content) : std::nullopt;
  if (!size) {
    reportOnce(file, content ? "it is no PNG picture" : "the file cannot be read");
    return nullptr;
  }
  if (file.starts_with("/downloads/") && size->width * size->height > kMostDownloadedPixels) {
    reportOnce(file, "it is too large for one from the web");
    return nullptr;
  }
  Ref<Image> image = new Image(file, *size);
  image->fromFile_ = true;
  cache().byPath[file] = image.get();
  if (isVeryLarge(*size)) cache().large.insert(image.get());
  if (size->width <= kSmall && size->height <= kSmall)
    cache().kept.push_back(image);
  else
    cache().unpacking[image.get()] =
        std::async(std::launch::async, [file] { return readPng(Files::the().read(file).value_or("")); });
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
  if (fromFile_) cache().byPath.erase(path_);
}

const Region& Image::region() const {
  if (!cache().suspects.empty()) cache().suspects.erase(this);
  if (loaded_) return region_;
  loaded_ = true;
  if (fromFile_ && isVeryLarge(size_)) cache().large.insert(this);
  Census::note(this);
  density_ = 1;
  std::optional<Picture> picture;
  if (auto unpacking = cache().unpacking.extract(this)) picture = unpacking.mapped().get();
  std::optional<std::string> content;
  if (screenScale() > 1 && path_.ends_with(".png")) content = Files::the().read(sharperPath(path_));
  if (content && pngSize(*content) == Size{size_.width * 2, size_.height * 2})
    density_ = 2;
  else
    content = picture ? std::nullopt : Files::the().read(path_);
  std::string why = "the file cannot be read";
  if (content) picture = readPng(*content, &why);
  if (picture)
    region_ = Atlas::shared().add(picture->size, picture->rgba.data());
  else
    reportOnce(path_, why);
  return region_;
}

void Image::reloadAll() {
  cache().unpacking.clear();
  for (auto& [path, image] : cache().byPath) {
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
