/*
 * Turns JSON text into a Value and a Value into JSON text. For reading, nlohmann's parser calls
 * Reader for each piece it meets, and Reader keeps a stack of the lists and records still open,
 * handing each finished one to its parent. For writing, Writer walks the value recursively and
 * appends to one string. Texts change between UTF-8 and the engine's own encoding on the way, and
 * failures in both directions are thrown as exceptions.
 */
#include <cmath>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <unordered_map>

#include "engine/base/record_keys.h"
#include "engine/base/text.h"
#include "engine/system/data.h"

namespace qn {

namespace {

constexpr std::size_t kDeepest = 100;  // as deep as scripts may nest their tables

/// Builds a value while the text is read.
class Reader {
 public:
  using Json = nlohmann::json;

  bool null() { return add(Null{}); }
  bool boolean(bool flag) { return add(flag); }
  bool number_integer(Json::number_integer_t number) { return add(number); }
  // Whole numbers without a minus sign arrive here. Those above INT64_MAX, such as
  // 9223372036854775808, become floating point and may lose their last digits.
  bool number_unsigned(Json::number_unsigned_t number) {
    return number <= INT64_MAX ? add(static_cast<std::int64_t>(number)) : add(static_cast<double>(number));
  }
  bool number_float(Json::number_float_t number, const std::string&) { return add(number); }
  bool string(std::string& text) { return add(fromUtf8(text)); }
  bool binary(Json::binary_t&) { return false; }

  bool start_object(std::size_t) { return open(Record()); }
  bool start_array(std::size_t) { return open(List()); }
  // The name waits in the open record until its value is complete. A nested record has its own
  // entry on the stack and so its own name.
  bool key(std::string& name) {
    open_.back().name = fromUtf8(name);
    return true;
  }
  // Duplicates are removed once here, because add appends without looking for them.
  bool end_object() {
    keepLastOfEachName(open_.back().value.changeRecord());
    return end_array();
  }
  bool end_array() {
    // Taken out before the pop destroys it; after the pop, add finds the parent on top, or an
    // empty stack for the outermost value.
    Value value = std::move(open_.back().value);
    open_.pop_back();
    return add(std::move(value));
  }
  // Throws instead of returning false, so jsonDecode need not look at the parser's result. The
  // library's tag up to "] " is cut off, as the message is shown with errors.
  bool parse_error(std::size_t, const std::string&, const Json::exception& failure) {
    // "[json.exception...] parse error at line 1, column 2: ..."
    const std::string_view text = failure.what();
    const std::size_t start = text.find("] ");
    throw std::runtime_error(fromUtf8(text.substr(start == text.npos ? 0 : start + 2)));
  }

  Value result;

 private:
  struct Open {
    Value value;
    std::string name;  // of the entry that comes next
  };

  bool open(Value value) {
    // A hundred may be open at once; the next one is refused before it is pushed.
    if (open_.size() >= kDeepest) throw std::runtime_error("JSON is nested too deeply");
    open_.push_back({std::move(value), {}});
    return true;
  }
  // Puts a finished value where it belongs: into the innermost open record or list, or into the
  // result when nothing is open. True tells the parser to go on.
  bool add(Value value) {
    if (open_.empty())
      result = std::move(value);
    else if (Open& open = open_.back(); open.value.isRecord())
      open.value.changeRecord().append(std::move(open.name), std::move(value));
    else
      open.value.changeList().push_back(std::move(value));
    return true;
  }
  // Keeps the last value of a repeated name at the place of its first: a=1, b=2, a=3 becomes a=3,
  // b=2. The map finds the last value of each name, and the second pass takes it at the first
  // meeting and leaves null, so that later ones are skipped. Map and pointers refer into the
  // record, which is therefore replaced only at the end.
  static void keepLastOfEachName(Record& record) {
    // Most records are small: searching them for duplicate keys is faster than building a hash table.
    const auto isFirst = [&](const Record::Entry& entry) { return &record.get(entry.first) == &entry.second; };
    if (record.size() <= 8 && std::ranges::all_of(record, isFirst)) return;
    std::unordered_map<std::string_view, const Value*> last;
    for (const auto& [name, value] : record) last[name] = &value;
    if (last.size() == record.size()) return;
    Record once;  // filled without looking for names, which would take minutes for a million of them
    for (const auto& [name, value] : record)
      if (const Value* kept = std::exchange(last[name], nullptr)) once.append(name, *kept);
    record = std::move(once);
  }

  std::vector<Open> open_;
};

class Writer {
 public:
  // A negative indent counts as 0, which puts everything on one line.
  explicit Writer(int indent) : indent_(static_cast<std::size_t>(std::clamp(indent, 0, 16))) {}

  // Depth is 0 for the outermost value and grows by one with each list or record. The limit also
  // ends the recursion for a value too deep for the stack. A missing entry is written as null in a
  // list, where leaving it out would shift the others, but is left out of a record.
  void write(const Value& given, std::size_t depth = 0) {
    if (depth > kDeepest) throw std::runtime_error("a value is nested too deeply for JSON");
    const Value value = given.plain();
    if (value.isNull())
      out += "null";
    else if (value.isFlag())
      out += value.flag() ? "true" : "false";
    else if (value.isNumber())
      out += exactText(value);
    else if (value.isText())
      writeText(value.text());
    else if (value.isList())
      writeAll(value.list(), "[]", depth,
               [&](const Value& entry) { write(entry.isNone() ? Null{} : entry, depth + 1); });
    else if (value.isRecord())
      writeAll(value.record(), "{}", depth, [&](const Record::Entry& entry) {
        // Only a key that is text is written from the key itself; for others the stored name
        // serves, as JSON names must be texts.
        const Value key = keyOf(value.record(), entry.first);
        writeText(key.isText() ? key.text() : entry.first);
        out += indent_ ? ": " : ":";
        write(entry.second, depth + 1);
      });
    else
      throw std::runtime_error(std::string("JSON cannot carry ") + value.kindName());
  }

  std::string out;

 private:
  static bool isMissing(const Value&) { return false; }  // it holds its place in a list
  static bool isMissing(const Record::Entry& entry) { return entry.second.isNone(); }

  template <class Entries, class F>
  void writeAll(const Entries& entries, const char* brackets, std::size_t depth, F writeEntry) {
    out += brackets[0];
    bool any = false;
    for (const auto& entry : entries) {
      if (isMissing(entry)) continue;
      // Set by entries that are written, not by those skipped, so a missing first entry leaves no
      // stray comma.
      if (std::exchange(any, true)) out += ',';
      newLine(depth + 1);
      writeEntry(entry);
    }
    // Without entries the brackets stay together, even with an indent.
    if (any) newLine(depth);
    out += brackets[1];
  }
  void newLine(std::size_t depth) {
    if (indent_) (out += '\n').append(indent_ * depth, ' ');
  }
  void writeText(std::string_view text) {
    out += '"';
    // Plain ASCII is the same in both encodings, so it is copied in one go. Any other byte fails
    // one of the two bounds, whether char is signed or not.
    if (std::ranges::all_of(text, [](char c) { return c >= ' ' && c <= '~' && c != '"' && c != '\\'; })) {
      out.append(text) += '"';
      return;
    }
    for (char c : toUtf8(text)) {
      if (c == '"' || c == '\\')
        (out += '\\') += c;
      else if (c == '\n')
        out += "\\n";
      else if (static_cast<unsigned char>(c) < 0x20)
        out += fmt::format("\\u{:04x}", c);
      else
        out += c;
    }
    out += '"';
  }

  std::size_t indent_;
};

}  // namespace

// Writes a floating point number without a fraction as a whole one, so 5.0 gives "5". The bound of
// 9e18 lies below the largest int64, which keeps the cast defined. Others get the shortest digits
// that read back the same, such as "0.1". JSON has no form for infinity or NaN, so these throw.
std::string exactText(const Value& number) {
  if (number.isWhole()) return std::to_string(number.whole());
  const double value = number.number();
  if (!std::isfinite(value)) throw std::runtime_error("a number is not finite");
  if (value == std::trunc(value) && std::abs(value) < 9e18) return std::to_string(static_cast<std::int64_t>(value));
  return fmt::format("{}", value);
}

std::string jsonEncode(const Value& value, int indent) {
  Writer writer(indent);
  writer.write(value);
  return std::move(writer.out);
}

// The converted text is a temporary that lives until the parser returns. Throws on malformed text,
// on an empty one and on anything behind the value.
Value jsonDecode(std::string_view text) {
  Reader reader;
  nlohmann::json::sax_parse(mixedToUtf8(text), &reader);  // old files hold Windows-1252
  return std::move(reader.result);
}

}  // namespace qn
