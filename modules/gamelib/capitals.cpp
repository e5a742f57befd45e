#include "modules/gamelib/capitals.h"

#include "engine/base/text.h"

namespace qn {

std::string capitalizeWords(std::string_view text) {
  std::vector<std::string> capitalized;
  for (const std::string_view word : words(text))
    capitalized.push_back(toUpper(word.substr(0, 1)).append(word.substr(1)));
  return join(capitalized, " ");
}

std::string capitalizeRuns(std::string text) {
  bool isInRun = false;
  for (char& c : text) {
    const bool isSmall = c >= 'a' && c <= 'z', isLetter = isSmall || (c >= 'A' && c <= 'Z');
    if (isSmall && !isInRun) c = static_cast<char>(c - 'a' + 'A');
    isInRun = isLetter || (isInRun && c >= '0' && c <= '9');
  }
  return text;
}

}  // namespace qn
