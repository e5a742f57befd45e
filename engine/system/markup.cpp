/*
 * Turns indented text into a tree of MarkupNode and back. Parser walks the lines with one cursor
 * and a stack of open nodes, in which a line finds its parent by indentation; a value that begins
 * with "|" moves the same cursor on over the deeper lines. Writing goes down the tree, two spaces
 * a level, and escapes the tags and values that the parser would trim, split or skip. The escapes
 * written and those read have to change together.
 */
#include "engine/system/markup.h"

#include <algorithm>
#include <utility>

#include "engine/base/text.h"

namespace qn {

namespace {

bool isComment(std::string_view trimmed) { return trimmed.starts_with("//") || trimmed.starts_with('#'); }

// A line without any other character has no first one to find, and the minimum then gives its
// whole length.
int indentOf(std::string_view line) { return static_cast<int>(std::min(line.find_first_not_of(' '), line.size())); }

std::string escaped(std::string_view text) {
  std::string out = "\\\"";
  for (char c : text) {
    if (c == '\n')
      out += "\\n";
    else if (c == '\r')
      out += "\\r";
    else if (c == '\\')
      out += "\\\\";
    else if (c == ':')
      out += "\\x3a";
    else if (c == '\0')
      out += "\\x00";
    else
      out += c;
  }
  return out + '"';
}

std::string unescaped(std::string_view text) {
  // The shortest escaped text has three characters and stands for an empty one. A lone \" has only
  // two and stays as it is.
  if (text.size() < 3 || !text.starts_with("\\\"") || !text.ends_with('"')) return std::string(text);
  text = text.substr(2, text.size() - 3);
  std::string out;
  while (!text.empty()) {
    static constexpr std::pair<std::string_view, char> kEscapes[] = {
        {"\\n", '\n'}, {"\\r", '\r'}, {"\\\\", '\\'}, {"\\x3a", ':'}, {"\\x00", '\0'}};
    // A doubled backslash is taken as one step, so \\n gives a backslash and an n, not a line
    // break. A backslash that begins none of these is kept as a plain character.
    auto found = std::ranges::find_if(kEscapes, [&](const auto& escape) { return text.starts_with(escape.first); });
    const bool plain = found == std::end(kEscapes);
    out += plain ? text.front() : found->second;
    text.remove_prefix(plain ? 1 : found->first.size());
  }
  return out;
}

// Text that itself begins with \" counts too, or reading would strip a quoting that was never
// added.
bool isMisread(std::string_view text) {
  return text != trim(text) || text.find_first_of(std::string_view("\r\n\0", 3)) != text.npos ||
         text.starts_with("\\\"");
}

std::string writtenTag(std::string_view tag) {
  // An empty tag would leave a blank line, which the parser skips, and a colon would split the tag
  // too early.
  return tag.empty() || isMisread(tag) || isComment(tag) || tag.find(':') != tag.npos ? escaped(tag) : std::string(tag);
}

std::string writtenValue(std::string_view value) {
  // Colons and comment signs need no escape here, since a line is split at its first colon and
  // only its beginning makes it a comment.
  return isMisread(value) || value.starts_with('|') ? escaped(value) : std::string(value);
}

void write(const MarkupNode& node, std::size_t indent, std::string& out) {
  for (const MarkupNode& child : node.children) {
    out.append(indent, ' ') += writtenTag(child.tag);
    if (child.isProperty) out += child.value.empty() ? ":" : ": " + writtenValue(child.value);
    out += '\n';
    write(child, indent + 2, out);
  }
}

class Parser {
 public:
  explicit Parser(std::string_view text) : lines_(split(text, '\n')) {
    if (lines_.back().empty()) lines_.pop_back();  // what follows the last line break is no line
    for (std::string_view& line : lines_)
      if (line.ends_with('\r')) line.remove_suffix(1);
  }

  MarkupNode parse() {
    MarkupNode root;
    struct Open {
      MarkupNode* node;
      int indent;
    };
    // The root's -1 is below any indentation, so it is never closed. The pointers stay valid
    // because a node gets another child only after the previous one has left the stack.
    std::vector<Open> open{{&root, -1}};
    const auto closeFrom = [&](int indent) {
      while (open.back().indent >= indent) {
        // Lines only go forward, so the child closed last holds the highest number and can
        // overwrite its parent's.
        const int lastLine = open.back().node->lastLine;
        open.pop_back();
        open.back().node->lastLine = lastLine;
      }
    };
    while (next_ < lines_.size()) {
      const std::string_view line = lines_[next_++], text = trim(line);
      if (text.empty() || isComment(text)) continue;
      const int indent = indentOf(line);
      // After lines indented by 0 and 5, one with 3 closes the second but not the first, and so
      // becomes a sibling of the second.
      closeFrom(indent);
      MarkupNode& node = open.back().node->children.emplace_back();
      open.push_back({&node, indent});

      const std::size_t colon = text.find(':');
      // The cursor has already moved past this line, which makes its index a number counted from
      // 1.
      node.line = static_cast<int>(next_);
      node.lastLine = node.line;
      node.indent = indent;
      node.tag = unescaped(trim(text.substr(0, colon)));
      if (colon == text.npos) continue;
      node.isProperty = true;
      const std::string_view value = trim(text.substr(colon + 1));
      node.isBlock = value.starts_with('|');
      node.value = node.isBlock ? block(value, indent, node.lastLine) : unescaped(value);
    }
    // Closes all but the root, so that the last line number reaches it.
    closeFrom(0);
    return root;
  }

 private:
  /// The lines after a property that are indented deeper than it; blank ones and comments do not end them.
  std::string block(std::string_view opening, int indent, int& lastLine) {
    std::string text;
    std::size_t blankLines = 0;
    int common = -1;  // the first line's indentation, which the others share
    for (; next_ < lines_.size(); ++next_) {
      std::string_view line = lines_[next_];
      const std::string_view content = trim(line);
      if (content.empty()) {
        ++blankLines;
        continue;
      }
      const int deep = indentOf(line);
      // A comment is skipped only out here; deeper than the property it is part of the value. The
      // cursor stays on the line that ends the block, for parse to read next.
      if (deep <= indent) {
        if (isComment(content)) continue;
        break;
      }
      if (common < 0)
        common = deep;
      else
        text += '\n';
      // Blank lines are held back until more content follows, so those at the end are left out.
      // With one between two lines, the break above and this one make two.
      text.append(std::exchange(blankLines, 0), '\n');
      // A line indented less than the first loses only the spaces it has.
      line.remove_prefix(static_cast<std::size_t>(std::min(deep, common)));
      text += line;
      lastLine = static_cast<int>(next_) + 1;
    }
    // With nothing deeper below, "|x|" is an ordinary value and is kept whole.
    if (common < 0) return opening == "|" || opening == "|-" || opening == "|+" ? "" : std::string(opening);
    // One break ends the last line and one stands for each blank line: x and two blank lines give
    // x and three breaks.
    if (opening == "|+") text.append(blankLines + 1, '\n');
    return text;
  }

  std::vector<std::string_view> lines_;
  std::size_t next_ = 0;
};

}  // namespace

const MarkupNode* MarkupNode::property(std::string_view name) const {
  auto found =
      std::ranges::find_if(children, [&](const MarkupNode& child) { return child.isProperty && child.tag == name; });
  return found == children.end() ? nullptr : &*found;
}

MarkupNode parseMarkup(std::string_view text) {
  const std::string_view marked = withoutUtf8Mark(text);
  return marked.size() < text.size() ? Parser(fromUtf8(marked)).parse() : Parser(text).parse();
}

std::string writeMarkup(const MarkupNode& root) {
  std::string out;
  write(root, 0, out);
  return out;
}

}  // namespace qn
