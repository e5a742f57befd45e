#pragma once

#include "engine/base/event_loop.h"
#include "engine/toolkit/library/radio_group.h"
#include "engine/toolkit/text_edit.h"
#include "modules/client_entergame/account_service.h"

namespace qn::client_entergame {

/// The form of the account wizard. The service checks what is typed, and marks show which requirements are met: a mark
/// that is met is enabled. The start button waits for all of them.
class AccountForm : public Object {
 public:
  explicit AccountForm(Widget& window);
  void destroy() override;

  /// As the service takes it for a creation.
  Record content() const;
  void setName(const std::string& name);
  /// While the account is being created, nothing can be typed or sent, and nobody goes back: the account may exist by
  /// then.
  void setBusy(bool on);

 private:
  struct Field {
    Ref<TextEdit> edit;
    Ref<Widget> mark, tip;
    std::int64_t lastRequestTime = 0;
    Ref<Event> pending = {};
  };
  /// How the service is asked about a field.
  struct Check {
    const char *type, *name;
    void (AccountForm::*take)(const Record& reply);
  };

  Field field(const char* id, const char* panel) const;
  void listen();
  void onPasswordChange();
  void onRepeatChange();
  void onNameChange();
  void showTip(const Field& field, bool hasFocus);
  void showRequirements();

  void check(Field& field, const Check& check);
  void takeEmailReply(const Record& reply);
  void takePasswordReply(const Record& reply);
  void takeNameReply(const Record& reply);

  void setRequirementState(const Field& field, bool isMet, const std::string& tip = {});
  void showProgress();

  Ref<Widget> window_;
  Field email_, password_, repeat_, name_;
  Ref<RadioGroup> sex_;
  bool isBusy_ = false;
};

}  // namespace qn::client_entergame
