/*
 * Fills widgets with the store's pictures: downloads below a base address, the client's own files
 * while there is none, or live item and creature views. Widgets that want the same address share
 * one download; they queue under it and are served together when the answer arrives. Each widget
 * also records the address it waits for, so a late answer cannot replace a newer request.
 */
#include "modules/game_store/image_source.h"

#include "engine/base/log.h"
#include "engine/system/files.h"
#include "engine/system/http.h"
#include "engine/view/creature_view.h"
#include "engine/view/item_view.h"

namespace qn::game_store {
namespace {

constexpr const char* kOwnPictures = "/game_store/images";
constexpr const char* kErrorPicture = "/game_store/images/dynamic-image-error";
constexpr const char* kAwaited = "awaitedPicture";  // a field of the element: the address that it waits for
constexpr int kStepMilliseconds = 1000;

// The order counts: createProductImage() takes everything up to ItemType as an item and everything
// from there to MaleOutfitId as a creature.
enum PictureKind { ItemId, ItemType, OutfitId, MountId, SexId, MaleOutfitId, Icon };

bool staysBelow(std::string_view path) {
  // The length of 8 is given because the list ends in a null character, which would otherwise be
  // taken for its end.
  return path.find("..") == path.npos && path.find_first_of(std::string_view("\\:%?#\r\n\0", 8)) == path.npos;
}

void display(Widget& element, const Ref<Image>& picture, bool isIcon) {
  element.change(isIcon ? &ComputedStyle::icon : &ComputedStyle::image, picture);
}

void displayFile(Widget& element, const std::string& file, bool isIcon) {
  const Ref<Image> picture = file.empty() ? nullptr : Image::load(file);
  if (!picture && !isIcon) element.change(&ComputedStyle::imageFixedRatio, false);
  display(element, picture ? picture : Image::load(kErrorPicture), isIcon);
}

}  // namespace

void ImageSource::setBaseAddress(const std::string& address) {
  // The first address that is not empty stays; later ones are ignored.
  if (base_.empty()) base_ = address;
}

void ImageSource::setImagenHttp(Widget& element, const std::string& path, bool isIcon) {
  // Forgets the earlier request and its picture first, so an answer still under way for this
  // element is dropped, even if the new path is empty.
  element.setField(kAwaited, {});
  display(element, nullptr, isIcon);
  if (path.empty()) return;
  if (!staysBelow(path)) return displayFile(element, "", isIcon);
  const std::string below = path.starts_with('/') ? path : "/" + path;
  if (base_.empty()) return displayFile(element, Files::the().resolve(kOwnPictures + below, ".png"), false);

  // Joins with a single slash: if the base ends in one, the path's own is left out.
  const std::string address = base_ + below.substr(base_.ends_with('/') ? 1 : 0);
  element.setField(kAwaited, address);
  std::vector<Waiting>& waiting = underWay_[address];
  waiting.push_back({&element, isIcon});
  // A download for this address is already running, and its answer will serve this element too.
  if (waiting.size() > 1) return;
  const auto answer = [self = Weak<ImageSource>(this), address](const std::string& file, const HttpError& failure) {
    // The answer can come after this object is gone.
    if (!self) return;
    if (failure) warning("HTTP error: {} - {}", *failure, address);
    self->arrived(address, failure ? "" : file);
  };
  Http::the().downloadImage(address, answer);
}

void ImageSource::arrived(const std::string& address, const std::string& file) {
  // Takes the queue out before showing anything, so a new request for the address starts a new
  // download and does not join a queue that is being walked.
  const auto waiting = underWay_.extract(address);
  if (!waiting) return;
  for (const auto& [element, isIcon] : waiting.mapped())
    if (element && element->field(kAwaited) == Value(address)) displayFile(*element.get(), file, isIcon);
}

void ImageSource::createProductImage(Widget& holder, const event::ProductPicture& picture) {
  holder.destroyChildren();
  if (picture.kind == Icon) {
    // The kind decides which optional is read: the icon here, the value in the other branches. The
    // event must have filled it.
    setImagenHttp(*Widget::createNeeded("StorePicture", &holder), "/64/" + *picture.icon);
  } else if (picture.kind <= ItemType) {
    const auto item = Widget::create<ItemView>("StoreItem", &holder);
    item->setId(std::to_string(*picture.value));
    item->setItemId(*picture.value);
  } else if (picture.kind <= MaleOutfitId) {
    const auto creature = Widget::create<CreatureView>("StoreCreature", &holder);
    creature->setOutfit({.type = *picture.value, .head = 78, .body = 69, .legs = 58, .feet = 76});
    creature->walkInPlace(kStepMilliseconds);
  }
}

}  // namespace qn::game_store
