/*
 * Scans template code word by word, skipping strings and comments, and collects the names that
 * follow "self". Names that the code assigns or defines as functions are settled; the others wait
 * until check() gets a controller to compare them with. A name that was warned of is settled too,
 * so it is not reported again.
 */
#include "engine/html/controller_names.h"

#include "engine/base/log.h"
#include "engine/html/expression.h"

namespace qn {

void ControllerNames::noteIn(std::string_view code, const std::string& source) {
  std::string_view before;  // the last word
  for (std::size_t at = 0; at < code.size();) {
    const std::string_view word = leadingName(code.substr(at));
    if (const char quote = code[at]; quote == '"' || quote == '\'') {
      for (++at; at < code.size() && code[at] != quote; ++at) at += code[at] == '\\';
    } else if (code.substr(at).starts_with("--")) {
      at = std::min(code.find('\n', at), code.size());
    }
    at += std::max<std::size_t>(word.size(), 1);
    if (word.empty()) continue;
    const bool isDefined = std::exchange(before, word) == "function";
    if (word != "self" || at >= code.size() || (code[at] != '.' && code[at] != ':')) continue;
    const std::string name(leadingName(code.substr(at + 1)));
    const std::string_view rest = trim(code.substr(at + 1 + name.size()));
    // "self.x = 1" settles x, while "self.x == 1" only reads it.
    if (isDefined || (rest.starts_with('=') && !rest.starts_with("==")))
      settled_.insert(name);
    else if (!name.empty())
      read_.try_emplace(name, source);
  }
}

void ControllerNames::check(const Object* controller) {
  // A bare object describes nothing, and gets its fields at any time.
  if (!controller || &controller->classOf() == &Object::type()) return;
  // Takes the list away, so the next call looks only at names noted after this one.
  for (const auto& [name, source] : std::exchange(read_, {})) {
    const bool isKnown = controller->classOf().find(Name(name)) || !controller->get(Name(name)).isNone();
    if (!isKnown && settled_.insert(name).second) warning("{}: the controller has no \"{}\".", source, name);
  }
}

}  // namespace qn
