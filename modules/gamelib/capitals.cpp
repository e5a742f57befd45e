/*
 * Raises first letters in three ways: of the text, of each word, or of each run of letters and
 * digits.
 */
#include "modules/gamelib/capitals.h"

#include "engine/base/text.h"

namespace qn {

namespace {

bool isLetterOrDigit(char c) {
  const std::string letter(1, c);
  // A letter is what differs between lower and upper case.
  return (c >= '0' && c <= '9') || toLower(letter) != toUpper(letter);
}

}  // namespace

std::string capitalizeFirst(std::string_view text) {
  return std::string(text).replace(0, 1, toUpper(text.substr(0, 1)));
}

std::string capitalizeWords(std::string_view text) {
  std::vector<std::string> capitalized;
  for (const std::string_view word : words(text)) capitalized.push_back(capitalizeFirst(word));
  return join(capitalized, " ");
}

std::string capitalizeRuns(std::string text) {
  // In "half-orc" the "o" follows a hyphen and is raised; in "2nd" the "n" follows a digit and is
  // not.
  for (std::size_t i = 0; i < text.size(); ++i)
    if (i == 0 || !isLetterOrDigit(text[i - 1])) text[i] = toUpper(text.substr(i, 1))[0];
  return text;
}

}  // namespace qn
