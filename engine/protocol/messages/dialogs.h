/*
 * Carries questions, editable texts and reports between client and server as plain data, with no
 * behaviour of its own. Requests go out from qn::request, events come in through qn::event, and
 * DESCRIBE after a struct names its fields in declaration order. Several pairs meet through an id:
 * ModalDialog is answered by AnswerModalDialog, GameEditText by SendEditedText, GameEditList by
 * SendEditedList. The id has to come back unchanged, since the answer holds nothing else that says
 * which window it belongs to.
 */
#pragma once

#include "engine/protocol/records.h"

// Questions, texts to read or write, and reports.

namespace qn::request {

struct AnswerModalDialog {
  std::uint32_t id = 0;
  std::uint8_t button = 0;
  // The default 0 is a possible Choice id, not "none", so an answer without a choice has to set
  // 255 itself.
  std::uint8_t choice = 0;  // 255 for none
};
DESCRIBE(AnswerModalDialog, id, button, choice)

struct SendEditedText {
  std::uint32_t id = 0;
  std::string text;
};
DESCRIBE(SendEditedText, id, text)

struct SendEditedList {
  // Both numbers are copied from GameEditList; SendEditedText has no doorId.
  std::uint32_t id = 0, doorId = 0;
  std::string text;
};
DESCRIBE(SendEditedList, id, doorId, text)

struct ReportRuleViolation {
  std::string target;
  std::uint8_t reason = 0, action = 0;
  std::string comment, statement;
  std::uint32_t statementId = 0;
  bool ipBan = false;
};
DESCRIBE(ReportRuleViolation, target, reason, action, comment, statement, statementId, ipBan)

struct ReportBug {
  std::string text;
};
DESCRIBE(ReportBug, text)

struct OpenRuleViolation {
  std::string reporter;
};
DESCRIBE(OpenRuleViolation, reporter)

struct CloseRuleViolation {
  std::string reporter;
};
DESCRIBE(CloseRuleViolation, reporter)

struct CancelRuleViolation {};
DESCRIBE(CancelRuleViolation)

}  // namespace qn::request

namespace qn::event {

struct Choice {
  // AnswerModalDialog returns this id in one byte, where 255 means no choice, so an entry of
  // ModalDialog::choices can only use 0 to 254.
  std::uint8_t id = 0;
  std::string text;
};
DESCRIBE(Choice, id, text)

/// Enter and escape name buttons.
struct ModalDialog {
  std::uint32_t id = 0;
  std::string title, message;
  std::vector<Choice> buttons;
  std::uint8_t enterButton = 0, escapeButton = 0;
  std::vector<Choice> choices;
  bool priority = false;
};
DESCRIBE(ModalDialog, id, title, message, buttons, enterButton, escapeButton, choices, priority)

struct GameEditText {
  std::uint32_t id = 0;
  std::uint16_t itemId = 0, maxLength = 0;
  std::string text;
  OneLine writer, time;
};
DESCRIBE(GameEditText, id, itemId, maxLength, text, writer, time)

struct GameEditList {
  std::uint32_t id = 0, doorId = 0;
  std::string text;
};
DESCRIBE(GameEditList, id, doorId, text)

struct GmAction {
  std::uint8_t reason = 0;
  // A value of 5 is binary 101 and allows actions 0 and 2. Eight bits leave room for actions 0 to
  // 7.
  std::uint8_t flags = 0;  // bit n allows action n
};
DESCRIBE(GmAction, reason, flags)

struct GmActions {
  std::vector<GmAction> actions;
};
DESCRIBE(GmActions, actions)

struct BugReport {};
DESCRIBE(BugReport)

struct RuleViolationChannel {
  std::uint16_t channelId = 0;
};
DESCRIBE(RuleViolationChannel, channelId)

struct RuleViolationRemove {
  OneLine reporter;
};
DESCRIBE(RuleViolationRemove, reporter)

struct RuleViolationCancel {
  OneLine reporter;
};
DESCRIBE(RuleViolationCancel, reporter)

struct RuleViolationLock {};
DESCRIBE(RuleViolationLock)

}  // namespace qn::event
