/*
 * Keeps unsaved text by key, so that a field opened again under that key gets back what was typed.
 * A caller picks a key with unusedKey(), hands the field to keep(), which records each change, and
 * lets settle() decide how a window closes.
 */
#include "modules/client_textedit/drafts.h"

#include "engine/base/translate.h"

namespace qn {

namespace {

constexpr char kFurther = '\1';  // behind the key of a further window; no text ends with it

}  // namespace

void Drafts::keep(TextEdit& field, const std::string& key) {
  fields_[key] = &field;
  // Taken before a waiting draft goes in: typing back to the original text then counts as
  // unchanged and drops the draft.
  const std::string original = field.text();
  if (const auto draft = typed_->find(key); draft != typed_->end()) field.setText(draft->second);
  connect(owner_, field.textChanged, [this, key, original](const std::string& now, const std::string&) {
    if (now == original)
      drop(key);
    else
      typed_.change()[key] = now;
  });
}

std::string Drafts::unusedKey(std::string key, const std::string& sent) const {
  const auto isOpen = [this](const std::string& each) {
    const auto used = fields_.find(each);
    return used != fields_.end() && used->second;
  };
  // With "a" open and a draft waiting under "a\1" without a window, this gives "a\1". Without such
  // a draft, the loop below lengthens the key until no open field uses it.
  for (const auto& [each, draft] : *typed_)
    if (each.starts_with(key) && each.find_first_not_of(kFurther, key.size()) == std::string::npos && each != sent &&
        !isOpen(each))
      return each;
  while (isOpen(key)) key += kFurther;
  return key;
}

void Drafts::drop(const std::string& key) {
  if (has(key)) typed_.change().erase(key);
}

void Drafts::settle(Widget& window, const std::string& key, std::function<void()> save, std::function<void()> close) {
  if (!has(key)) return close();
  const auto discard = [this, key, close = std::move(close)] {
    drop(key);
    close();
  };
  MessageBox& question = boxes_.ask(tr("Save?"), tr("Do you want to save what you have written?"),
                                    {{tr("Yes"), std::move(save)}, {tr("No"), discard}, {tr("Cancel")}});
  // The answers act on the window, so the question must not outlast it.
  connect(&question, window.destroyed, [&question] { question.destroy(); });
}

}  // namespace qn
