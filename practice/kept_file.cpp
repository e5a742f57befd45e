/*
 * Reads and writes one JSON file and remembers its last known text, so that an unchanged content
 * costs no write and damage on the disk is noticed before it is overwritten.
 */
#include "practice/kept_file.h"

#include "engine/system/data.h"

namespace qn::practice {

bool KeptFile::read(const std::function<void(const Value&)>& take) {
  text_.clear();
  isInTheWay_ = false;
  if (!folder_.exists(path_)) return false;
  try {
    const auto text = folder_.read(path_);
    if (!text) throw std::runtime_error("it cannot be opened");
    take(jsonDecode(*text));
    // Set only after `take` has accepted the content; when it throws, text_ stays empty.
    text_ = *text;
    return true;
  } catch (const std::exception& failure) {
    isInTheWay_ = !folder_.setAside(path_, failure.what());
    return false;
  }
}

bool KeptFile::write(const Value& content) {
  std::string text = jsonEncode(content, 2);
  if (isInTheWay_) return false;
  if (text == text_) return true;
  // It may have been damaged since it was read.
  if (folder_.read(path_) != text_) read([](const Value&) {});
  if (isInTheWay_ || !folder_.write(path_, text)) return false;
  text_ = std::move(text);
  return true;
}

}  // namespace qn::practice
