/*
 * Writes a list of key and value pairs as text and reads it back. The writer picks one of three
 * forms for each pair: a plain line, a block between "[[" and "]]", or an escaped line. The reader
 * goes line by line, keeps at most one block open and drops what it cannot read. fitsPlainForm()
 * must stay in step with the reader, since whatever it lets through is written without escapes and
 * has to come back unchanged.
 */
#include "modules/corelib/string_pairs.h"

#include <algorithm>
#include <optional>

#include "engine/base/text.h"

namespace qn::corelib {

namespace {

// No plain line can start like this, because a plain key is never empty and so never puts a colon
// first.
constexpr std::string_view kEscaped = ":\\";
constexpr std::size_t kLongestKeyWithoutColon = 20;

bool contains(std::string_view text, std::string_view part) { return text.find(part) != std::string_view::npos; }

bool fitsPlainForm(const StringPair& pair) {
  const auto& [key, value] = pair;
  if (key.empty() || key.find_first_of(":\n") != std::string::npos) return false;
  // A block would end early at a "]]" inside the value, and a one-line value such as "[[1,2],[3]]"
  // would be read as the start of a block.
  return contains(value, "\n") ? !contains(value, "]]") : !value.starts_with("[[");
}

// A colon becomes "\c" and not "\:", so the first real colon in an escaped line is the one between
// key and value, and a simple search finds it.
std::string escape(std::string_view text) {
  std::string out;
  for (char c : text) {
    if (c == '\\')
      out += "\\\\";
    else if (c == ':')
      out += "\\c";
    else if (c == '\n')
      out += "\\n";
    else
      out += c;
  }
  return out;
}

std::string unescape(std::string_view text) {
  std::string out;
  for (std::size_t i = 0; i < text.size(); ++i) {
    // A backslash at the very end has nothing to escape and stands for itself.
    if (text[i] != '\\' || i + 1 == text.size()) {
      out += text[i];
      continue;
    }
    const char c = text[++i];
    // Any other character stands for itself, which also turns a doubled backslash into one.
    out += c == 'c' ? ':' : c == 'n' ? '\n' : c;
  }
  return out;
}

std::optional<StringPair> readLine(std::string_view line) {
  const bool escaped = line.starts_with(kEscaped);
  if (escaped) line.remove_prefix(kEscaped.size());
  const std::size_t colon = line.find(':');
  if (escaped) {
    if (colon == std::string_view::npos) return {};
    return StringPair{unescape(line.substr(0, colon)), unescape(line.substr(colon + 1))};
  }
  // Only the first colon divides, so the value may hold more of them.
  if (colon != std::string_view::npos) {
    if (colon == 0) return {};
    return StringPair{std::string(line.substr(0, colon)), std::string(line.substr(colon + 1))};
  }
  // Without a colon the key ends at the first '^' or after 20 characters, whichever comes first,
  // and the '^' stays in the value: 25 letters give a key of 20 and a value of 5. A line with
  // nothing left for the value is skipped.
  const std::size_t end = std::min(line.find('^'), kLongestKeyWithoutColon);
  if (end == 0 || end >= line.size()) return {};
  return StringPair{std::string(line.substr(0, end)), std::string(line.substr(end))};
}

}  // namespace

std::string encodeStringPairs(const std::vector<StringPair>& pairs) {
  std::string out;
  for (const StringPair& pair : pairs) {
    const auto& [key, value] = pair;
    if (!fitsPlainForm(pair))
      out.append(kEscaped).append(escape(key)).append(":").append(escape(value)).append("\n");
    else if (contains(value, "\n"))
      out.append(key).append(":[[\n").append(value).append("\n]]\n");
    else
      out.append(key).append(":").append(value).append("\n");
  }
  return out;
}

std::vector<StringPair> decodeStringPairs(std::string_view text) {
  std::vector<StringPair> pairs;
  std::optional<StringPair> open;  // a value of several lines
  bool hasLine = false;
  auto addLine = [&](std::string_view line) {
    // The break goes in front of each line but the first. An empty text cannot tell "no line yet"
    // from "one blank line", hence the flag: two blank lines in a block give "\n".
    if (std::exchange(hasLine, true)) (*open)[1] += '\n';
    (*open)[1] += line;
  };
  for (std::string_view line : split(text, '\n')) {
    if (open) {
      const std::size_t end = line.find("]]");
      // A "]]" at the start of a line only closes the block; text ahead of it, as in "two]]", is
      // still a line of the value.
      if (end != 0) addLine(line.substr(0, end));
      if (end == std::string_view::npos) continue;
      pairs.push_back(std::move(*open));
      open.reset();
    } else if (auto pair = readLine(line)) {
      // An escaped line is complete in itself, even if its value starts with "[[".
      if (line.starts_with(kEscaped) || !(*pair)[1].starts_with("[[")) {
        pairs.push_back(std::move(*pair));
        continue;
      }
      open = StringPair{(*pair)[0], ""};
      hasLine = false;
      // Text right after "[[" is the first line of the value.
      if ((*pair)[1].size() > 2) addLine(std::string_view((*pair)[1]).substr(2));
    }
  }
  // A block that was never closed is still in open and is left out.
  return pairs;
}

}  // namespace qn::corelib
