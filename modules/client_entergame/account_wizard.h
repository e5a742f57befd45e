#pragma once

#include "engine/toolkit/library/window_widget.h"
#include "modules/client_entergame/account_form.h"
#include "modules/client_entergame/world_choice.h"

namespace qn::client_entergame {

/// The window in which a new player makes an account and its first character, through the account service.
class AccountWizard : public Object {
 public:
  void destroy() override;

  /// Asks the service for its worlds first. One that is open comes to the front.
  void open();
  /// Also while it waits: no answer is heard any more.
  void close();
  bool isOpen() const { return visit_ != nullptr; }
  /// The choice of the world, or the form.
  void showWorlds(bool on);
  /// Does what the button of this id does.
  void press(const char* button);

  Signal<"onAnswer"> answered;                  // the opening is over, however it went
  Signal<"onFail", const std::string&> failed;  // the service's reason, for the player; empty when it gives none
  Signal<"onBack"> backAsked;
  Signal<"onCreate", const std::string&, const std::string&> created;  // address and password

 private:
  void build(const Record& status);
  void create();
  void suggestName();

  Ref<Object> visit_;  // from open to close; owns the requests
  Ref<WindowWidget> window_;
  Ref<AccountForm> form_;
  Ref<WorldChoice> worlds_;
  std::string world_;  // where the character will live
};

}  // namespace qn::client_entergame
