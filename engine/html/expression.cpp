/*
 * Compiles a piece of template code once and works out whether its value can be had, or known to
 * be unchanged, without running it. The constructor compiles the text, then findPaths() scans it
 * for chains of names. evaluate() reads a lone chain directly and otherwise calls the code, also
 * when the direct read gives up. Memory::mayDiffer() compares the inputs with those of its last
 * call, so a caller can skip evaluate(). Parameters and arguments must keep one order: self,
 * target, then the row's.
 */
#include "engine/html/expression.h"

#include <algorithm>

#include "engine/base/ascii.h"
#include "engine/base/translate.h"
#include "engine/script/script_host.h"

namespace qn {

std::string_view leadingName(std::string_view text) {
  auto isLetter = [](char c) { return isAsciiLetter(c) || c == '_'; };
  std::size_t end = 0;
  while (end < text.size() && (isLetter(text[end]) || (end > 0 && text[end] >= '0' && text[end] <= '9'))) ++end;
  return text.substr(0, end);
}

bool ValuePath::Step::read(Object& object, Value& to) const {
  to = object.own(name);
  if (!to.isNone()) return true;
  const Class& now = object.classOf();
  // The look-up is cached for one class at a time, a failed one too. This writes to a const path,
  // so two threads must not read through it at once.
  if (type != &now) {
    type = &now;
    member = now.find(name);
  }
  if (member && member->isOperation()) return false;
  to = member ? member->read(object) : now.field(name);
  return true;
}

bool ValuePath::read(const ExpressionScope& scope, Value& to) const {
  Object* object = root == kSelf ? scope.self : root == kTarget ? scope.target : nullptr;
  const Value* from = nullptr;
  if (root >= 0) {
    if (!scope.row || static_cast<std::size_t>(root) >= scope.row->values.size()) return false;
    from = &scope.row->values[static_cast<std::size_t>(root)];
    object = from->object();
  } else if (!object) {
    return false;
  }
  if (steps.empty()) {
    to = from ? *from : Value(object);
    return true;
  }
  const auto take = [&](const Step& step, Value& next) {
    if (object) return step.read(*object, next);
    if (!from || !from->isRecord()) return false;
    next = from->record().get(step.name.text());
    return true;
  };
  Value held;  // keeps what the next step reads from
  for (std::size_t i = 0; i + 1 < steps.size(); ++i) {
    // `from` may point to `held`, so the result goes into a separate value first and replaces
    // `held` only after the read.
    Value next;
    if (!take(steps[i], next)) return false;
    held = std::move(next);
    from = &held;
    object = held.object();
  }
  return take(steps.back(), to);
}

Expression::Expression(std::string text, const std::string& source, const std::vector<std::string>& rowNames)
    : text_(std::move(text)) {
  auto compiled = ScriptHost::the().compileExpression(text_, source, templateParameters({"self", "target"}, rowNames));
  if (!compiled.function) throw std::runtime_error(compiled.error);
  code_ = compiled.function;
  findPaths(rowNames);
}

/// Anything that could call or look into a table makes an expression that has to be run each time.
void Expression::findPaths(const std::vector<std::string>& rowNames) {
  constexpr std::string_view keywords[] = {"and", "or", "not", "true", "false", "nil"};
  const std::string_view text = text_;
  dependsOnPaths_ = true;
  std::size_t at = 0;
  bool isAfterValue = false;  // a bracket would be a call
  while (dependsOnPaths_ && at < text.size()) {
    const char c = text[at];
    if (const std::string_view word = leadingName(text.substr(at)); !word.empty()) {
      const std::size_t begin = std::exchange(at, at + word.size());
      isAfterValue = false;
      if (std::ranges::find(keywords, word) != std::end(keywords)) continue;
      if (word == "tr" && text.substr(at).starts_with('(')) continue;  // it depends on its arguments and the language
      ValuePath path{ValuePath::kSelf, {}};
      // Searched from the back, so the last of two equal names wins: with the names a, b, a, the
      // word "a" gives root 2.
      if (auto name = std::ranges::find(rowNames.rbegin(), rowNames.rend(), word); name != rowNames.rend())
        path.root = static_cast<int>(rowNames.rend() - name) - 1;
      else if (word == "target")
        path.root = ValuePath::kTarget;
      else if (word != "self")
        dependsOnPaths_ = false;
      while (at < text.size() && text[at] == '.') {
        const std::string_view step = leadingName(text.substr(at + 1));
        // In "a..b" no name follows the first dot, so the path ends at "a" and the dots are passed
        // over as an operator.
        if (step.empty()) break;
        path.steps.push_back({Name(step)});
        at += 1 + step.size();
      }
      isPath_ = dependsOnPaths_ && trim(text) == text.substr(begin, at - begin);
      paths_.push_back(std::move(path));
      isAfterValue = true;
    } else if (c == '"' || c == '\'') {
      if (isAfterValue) dependsOnPaths_ = false;
      for (++at; at < text.size() && text[at] != c; ++at)
        if (text[at] == '\\') ++at;
      ++at;
      isAfterValue = true;
    } else if (c == '(' ? isAfterValue : std::string_view(":[]{}#").find(c) != std::string_view::npos) {
      dependsOnPaths_ = false;
    } else {
      // Blanks leave the flag as it is, so "self.f (x)" still counts as a call; an operator clears
      // it, so "a + (b)" does not.
      if (c != ' ' && c != '\n' && c != '\t' && c != '\r') isAfterValue = c == ')';
      ++at;
    }
  }
  if (!dependsOnPaths_) paths_.clear();
}

Value Expression::evaluate(const ExpressionScope& scope) const {
  Value value;
  if (isPath_ && paths_[0].read(scope, value)) return value;
  return callTemplateCode(*code_, {Value(scope.self), Value(scope.target)}, scope.row);
}

bool Expression::Memory::mayDiffer(const Expression& expression, const ExpressionScope& scope) {
  // Reading a lone path is all that evaluate() does for it, so comparing first would gain nothing.
  if (expression.isPath_ || !expression.dependsOnPaths_) return true;
  // The first call has to report a difference even without any paths, as in "1 + 2".
  bool differs = std::exchange(isFresh_, false);
  // Holding the old locale keeps its address from being used again, so comparing the pointers is
  // enough.
  if (locale_ != currentLocale()) {
    locale_ = currentLocale();
    differs = true;
  }
  read_.resize(expression.paths_.size());
  // Goes through all paths even after a difference, because each stored value must be brought up
  // to date; otherwise the next call would report the old change again.
  for (std::size_t i = 0; i < read_.size(); ++i) {
    Value now;
    if (!expression.paths_[i].read(scope, now)) {
      differs = true;
    } else if (!(now == read_[i])) {
      read_[i] = std::move(now);
      differs = true;
    }
  }
  return differs;
}

std::vector<std::string> templateParameters(std::initializer_list<const char*> first,
                                            const std::vector<std::string>& rowNames) {
  std::vector<std::string> names(first.begin(), first.end());
  names.insert(names.end(), rowNames.begin(), rowNames.end());
  return names;
}

// The values in `first` must match the names that were given first to templateParameters(), since
// the row's values simply follow them.
Value callTemplateCode(Callable& code, std::initializer_list<Value> first, const RowValues* row) {
  if (!row) return code.call({first.begin(), first.size()});
  std::vector<Value> values(first);
  values.insert(values.end(), row->values.begin(), row->values.end());
  return code.call(values);
}

}  // namespace qn
