#include <re2/re2.h>

#include <memory>
#include <unordered_map>

#include "engine/base/foreign_time.h"
#include "engine/base/log.h"
#include "engine/system/data.h"

namespace qn {

namespace {

/// A few frames of work, for all matches of one text. Not by the clock: on a busy machine a good search would fail.
constexpr std::int64_t kLongestMicros = 50'000;
constexpr std::size_t kKept = 200;

/// Scripts use the same few expressions again and again, so each is compiled, and a bad one reported, once.
const RE2& compiled(std::string_view expression) {
  static std::unordered_map<std::string, std::unique_ptr<RE2>> kept;
  const std::string text(expression);
  if (auto found = kept.find(text); found != kept.end()) return *found->second;
  if (kept.size() >= kKept) kept.clear();
  RE2::Options options;
  options.set_encoding(RE2::Options::EncodingLatin1);
  options.set_log_errors(false);
  auto& made = kept[text] = std::make_unique<RE2>(text, options);
  if (!made->ok()) warning("The search expression \"{}\" is not valid: {}", text, made->error());
  return *made;
}

}  // namespace

std::vector<std::vector<std::string>> regexSearch(std::string_view text, std::string_view expression) {
  const RE2& search = compiled(expression);
  if (!search.ok()) return {};
  std::vector<std::vector<std::string>> matches;
  std::vector<re2::StringPiece> groups(static_cast<std::size_t>(search.NumberOfCapturingGroups()) + 1);
  const re2::StringPiece all(text.data(), text.size());
  const std::int64_t end = ForeignTime::ownMicros() + kLongestMicros;
  // One match takes time in proportion to the text; very many of them are cut off.
  for (std::size_t at = 0; at <= text.size();) {
    if (!search.Match(all, at, text.size(), RE2::UNANCHORED, groups.data(), static_cast<int>(groups.size()))) break;
    if (ForeignTime::ownMicros() > end) {
      warning("The search expression \"{}\" takes too long", expression);
      return {};
    }
    matches.emplace_back(groups.begin(), groups.end());
    at = static_cast<std::size_t>(groups[0].data() - text.data()) + groups[0].size();
    if (groups[0].empty()) ++at;
  }
  return matches;
}

}  // namespace qn
