#include "modules/modulelib/boxes.h"

#include <algorithm>
#include <ranges>

namespace qn {

namespace {

BoxAction giving(const Answer& answer) {
  return [action = answer.action](MessageBox& box) {
    if (box.isDestroyed()) return;
    box.destroy();
    if (action) action();
  };
}

}  // namespace

MessageBox& Boxes::tell(const std::string& title, const std::string& text, std::function<void()> then) {
  return open(title + '\n' + text, title, text, {{tr("Ok"), std::move(then)}});
}

MessageBox& Boxes::ask(const std::string& title, const std::string& text, const std::vector<Answer>& answers) {
  if (answers.empty()) throw std::logic_error("a question without answers");
  return open(title, title, text, answers);
}

MessageBox& Boxes::open(std::string key, const std::string& title, const std::string& text,
                        const std::vector<Answer>& answers) {
  std::erase_if(open_, [](const Open& open) { return !open.box; });
  if (const auto same = std::ranges::find(open_, key, &Open::key); same != open_.end()) same->box->destroy();

  std::vector<BoxButton> buttons;
  for (const Answer& answer : answers | std::views::reverse) buttons.push_back({answer.text, giving(answer)});
  const auto marked = std::ranges::find_if(answers, &Answer::isDefault);
  const BoxAction enter = giving(marked != answers.end() ? *marked : answers.front()), escape = giving(answers.back());
  const Ref<MessageBox> box = displayGeneralBox(title, text, buttons, enter, escape);
  // Scripts answer with ok and cancel.
  connect(box.get(), box->confirmed, enter);
  connect(box.get(), box->cancelled, escape);
  open_.push_back({std::move(key), box});
  return *box;
}

void Boxes::closeAll() {
  for (const Open& open : std::exchange(open_, {}))
    if (open.box) open.box->destroy();
}

}  // namespace qn
