/*
 * Breaks a text into lines and translates between byte positions and points. The constructor walks
 * the text once with a TextReader, which supplies each character's advance in the font of its run,
 * and closes a line at a line break or where the width runs out. Widths are summed in 1/64 of a
 * unit and rounded only for the finished line, so errors do not add up. Aligning and setting the
 * line height change the stored lines afterwards; both lookups read those lines, so they follow
 * such changes.
 */
#include "engine/graphics/text_layout.h"

#include <algorithm>
#include <utility>

namespace qn {

namespace {

// Rounds up, so that a line is not narrower than its text: 64 gives 1 and 65 gives 2.
int units(std::int64_t width64) { return static_cast<int>((width64 + 63) / 64); }

}  // namespace

TextReader::TextReader(const TextLayout& layout, std::size_t position) : layout_(layout), position_(position) {
  const auto& runs = layout.runs_;
  // The first run that ends behind the position; the binary search needs the runs in the order of
  // the text.
  nextRun_ = static_cast<std::size_t>(
      std::ranges::partition_point(runs, [&](const auto& run) { return run.first + run.length <= position; }) -
      runs.begin());
  enter();
}

// Finds the run at the position, and where the next change comes.
void TextReader::enter() {
  const auto& runs = layout_.runs_;
  while (nextRun_ < runs.size() && runs[nextRun_].first + runs[nextRun_].length <= position_) ++nextRun_;
  const TextLayout::Run* next = nextRun_ < runs.size() ? &runs[nextRun_] : nullptr;
  run_ = next && next->first <= position_ ? next : nullptr;
  // The end of this run, the start of the next, or the end of the text. For a run of 6 bytes at 6
  // in a text of 18, the changes come at 6, 12 and 18.
  change_ = run_ ? run_->first + run_->length : next ? next->first : layout_.text_.size();
  font_ = run_ && run_->font ? run_->font.get() : layout_.font_.get();
}

void TextReader::next() {
  position_ += lengthOf(character());
  if (position_ >= change_) enter();
}

TextLayout::TextLayout(std::string text, Ref<Font> font, int wrapWidth, std::vector<Run> runs)
    : text_(std::move(text)), font_(font ? std::move(font) : Font::standard()), runs_(std::move(runs)) {
  const std::int64_t limit = wrapWidth > 0 ? std::int64_t{wrapWidth} * 64 : INT64_MAX;
  const bool oneFont = std::ranges::none_of(runs_, [](const Run& run) { return bool(run.font); });

  int top = 0;
  // A line is as high as the highest font that touches it, and at least as high as the text's own,
  // even when it is empty.
  const auto addLine = [&](std::size_t first, std::size_t end, std::int64_t width) {
    Line line{first, end - first, units(width), top};
    line.height = font_->lineHeight();
    line.ascent = font_->ascent();
    if (!oneFont)
      for (const Run& run : runs_)
        if (run.font && run.first < end && run.first + run.length > first) {
          line.height = std::max(line.height, run.font->lineHeight());
          line.ascent = std::max(line.ascent, run.font->ascent());
        }
    top += line.height;
    size_.width = std::max(size_.width, line.width);
    lines_.push_back(line);
  };

  std::size_t first = 0;                    // where the line begins
  std::size_t wordStart = 0;                // where it could be broken
  std::int64_t width = 0, textWidth = 0;    // with and without the blanks at the end
  std::int64_t beforeWord = 0, atWord = 0;  // the same at wordStart
  // Blanks may stand beyond the edge: nobody sees them there.
  const auto shownWidth = [&] { return width <= limit ? width : textWidth; };
  TextReader reader(*this);
  while (!reader.isAtEnd()) {
    const std::size_t here = reader.position();
    const int character = reader.character();
    if (character == '\n') {
      addLine(first, here, shownWidth());
      reader.next();
      first = wordStart = reader.position();
      width = textWidth = beforeWord = atWord = 0;
      continue;
    }
    const int advance = reader.advance();
    const bool blank = character == ' ' || character == '\t';
    // With a limit of 2560 and 640 for each character, "ab cde" overflows at "d": "ab " is closed
    // with 1280, and the 640 of "c" moves down. It loops because the word moved down may itself be
    // too wide, and is then broken before this character. `here > first` leaves at least one
    // character on a line.
    while (!blank && width + advance > limit && here > first) {
      if (wordStart > first) {
        addLine(first, wordStart, beforeWord);
        first = wordStart;
        width -= atWord;
      } else {
        addLine(first, here, textWidth);
        first = wordStart = here;
        width = 0;
      }
      beforeWord = atWord = 0;
    }
    width += advance;
    reader.next();
    if (blank) {
      // Each blank moves the possible break behind itself, so a row of blanks stays on the upper
      // line.
      wordStart = reader.position();
      beforeWord = textWidth;
      atWord = width;
    } else {
      textWidth = width;
    }
  }
  // Runs even with nothing left, so an empty text has one line and a final line break is followed
  // by an empty one.
  addLine(first, text_.size(), shownWidth());
  size_.height = top;
}

void TextLayout::setLineHeight(int height) {
  constexpr int kHighest = 10'000;
  height = std::min(height, kHighest);
  int top = 0;
  for (Line& line : lines_) {
    // Half of the difference goes above the text: from 14 to 20, the baseline moves down by 3. A
    // smaller height moves it up.
    line.ascent += (height - line.height) / 2;
    line.height = height;
    line.top = std::exchange(top, top + height);
  }
  size_.height = top;
}

void TextLayout::alignLines(double share) {
  // Set from the widest line, not added, so it can be called again: widths of 100 and 60 at 0.5
  // give 20.
  for (Line& line : lines_) line.left = static_cast<int>((size_.width - line.width) * share);
}

std::size_t TextLayout::positionAt(Point point) const {
  if (lines_.empty()) return 0;
  // Points above the text get the first line, points below it the last.
  auto line = std::ranges::partition_point(lines_, [&](const Line& l) { return l.top + l.height <= point.y; });
  if (line == lines_.end()) --line;
  const std::int64_t wanted = std::int64_t{point.x - line->left} * 64;
  const std::size_t end = line->first + line->length;
  std::int64_t x = 0;
  TextReader reader(*this, line->first);
  std::size_t last = line->first;
  while (reader.position() < end) {
    const int advance = reader.advance();
    // Beyond a character's middle the next one is nearer. Left of the line, `wanted` is negative
    // and the first character is taken.
    if (x + advance / 2 > wanted) return reader.position();
    x += advance;
    last = reader.position();
    reader.next();
  }
  // Behind the last blank of a wrapped line the next line begins already.
  const bool wrapped = end < text_.size() && text_[end] != '\n';
  return wrapped && last > line->first ? last : end;
}

Point TextLayout::pointOf(std::size_t position) const {
  if (lines_.empty()) return {};
  // The last line that begins at or before the position, so the place of a wrap belongs to the
  // lower line.
  auto line = std::ranges::partition_point(lines_, [&](const Line& l) { return l.first <= position; });
  if (line != lines_.begin()) --line;
  std::int64_t x = 0;
  for (TextReader reader(*this, line->first); reader.position() < position && !reader.isAtEnd(); reader.next())
    x += reader.advance();
  return {line->left + static_cast<int>(x / 64), line->top};
}

}  // namespace qn
