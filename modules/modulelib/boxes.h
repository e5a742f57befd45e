#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/toolkit/library/message_box.h"

namespace qn {

/// A button of a question. The box has closed when the action runs.
struct Answer {
  std::string text;
  std::function<void()> action = {};
  bool isDefault = false;  // Enter gives this answer in place of the first
};

/// The message boxes of one owner. Every Controller has its own, and offers these operations itself.
class Boxes {
 public:
  /// The same notice is open only once.
  MessageBox& tell(const std::string& title, const std::string& text, std::function<void()> then = {});
  /// Answers from left to right: Enter gives the first, Escape the last. It takes the place of an open question of the
  /// same title, which stays unanswered.
  MessageBox& ask(const std::string& title, const std::string& text, const std::vector<Answer>& answers);
  /// Without an answer.
  void closeAll();

 private:
  MessageBox& open(std::string key, const std::string& title, const std::string& text,
                   const std::vector<Answer>& answers);

  struct Open {
    std::string key;
    Weak<MessageBox> box;
  };
  std::vector<Open> open_;
};

}  // namespace qn
