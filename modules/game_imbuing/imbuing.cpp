/*
 * Turns the server's imbuing messages into calls on one active design, and ends that design when
 * the visit or the game ends. A message that opens a window or brings data goes through
 * activateDesign(), which creates the fitting design or reuses the active one. Dialogs and balance
 * changes go through forward(), which never creates a design and does nothing when none fits. The
 * operations registered in type() take the same way, so a call from a layout after the visit has
 * ended is harmless.
 */
#include "engine/toolkit/layout_loader.h"
#include "modules/game_imbuing/new_design/new_design.h"
#include "modules/game_imbuing/old_design/old_design.h"
#include "modules/modulelib/controller.h"

namespace qn::game_imbuing {
namespace {

/// The shrine. The server begins and ends a visit; what it sends decides which of the two designs shows it.
class Imbuing : public Controller {
  OBJECT(Imbuing)
 protected:
  void onInit() override {
    connect(this, session().gameStarted, [this] { terminateActiveDesign(); });
    connect(this, session().gameEnded, [this] { terminateActiveDesign(); });
    connect(this, Session::heard<event::CloseImbuingWindow>(), [this] { terminateActiveDesign(); });
    connect(this, Session::heard<event::OpenImbuingWindow>(),
            [this] { activateDesign<NewDesign>().onOpenImbuingWindow(); });
    // The client version decides here, while a scroll or the opening message always leads to the
    // new design.
    connect(this, Session::heard<event::ImbuementItem>(), [this](const event::ImbuementItem& item) {
      if (isModernImbuementWindow())
        activateDesign<NewDesign>().onImbuementItem(item);
      else
        activateDesign<OldDesign>().onImbuementItem(item);
    });
    connect(this, Session::heard<event::ImbuementScroll>(),
            [this](const event::ImbuementScroll& scroll) { activateDesign<NewDesign>().onImbuementScroll(scroll); });
    connect(this, Session::heard<event::MessageDialog>(),
            [this](const event::MessageDialog& message) { forward(&Design::onMessageDialog, message); });
    connect(this, session().balanceChanged, [this] { forward(&Design::onBalanceChange); });
    connect(this, payments().changed, [this] { forward(&Design::onBalanceChange); });
  }
  void onTerminate() override { terminateActiveDesign(); }

 private:
  bool isModernImbuementWindow() const { return session().clientVersion() >= kSureImbuingSince; }

  template <class T>
  T* active() const {
    return dynamic_cast<T*>(activeDesign_.get());
  }

  template <class T>
  T& activateDesign() {
    // A design of the wanted type is kept, and with it the player's slot and choice; one of the
    // other type is ended first, so that two windows never stand side by side.
    if (T* design = active<T>()) return *design;
    terminateActiveDesign();
    // The flag outlives the designs, so the style is imported once for the controller and not
    // again at the next visit.
    if (!std::exchange(hasStyles_, true)) LayoutLoader::the().importStyle("imbuing_styles");
    const Ref<T> design = make<T>();
    activeDesign_ = design;
    return *design;
  }

  void terminateActiveDesign() {
    // The member is emptied before destroy() runs, so whatever reacts to the destruction finds no
    // active design. The local reference keeps the object alive until destroy() is done.
    if (const Ref<Design> design = std::exchange(activeDesign_, nullptr)) design->destroy();
  }

  /// To the active design, if it has this operation.
  template <class T, class... P, class... A>
  void forward(void (T::*operation)(P...), A&&... arguments) {
    // The reference holds the design for the length of the call, even if the operation leads to
    // the end of the visit. With T as NewDesign the cast gives null for an old design, and the
    // call is skipped.
    if (const Ref<T> design = active<T>()) (design.get()->*operation)(arguments...);
  }

  Value activeDesignName() const { return active<NewDesign>() ? "new" : active<OldDesign>() ? "old" : Value(); }

  Ref<Design> activeDesign_;
  bool hasStyles_ = false;
};

Class& Imbuing::type() {
  using Id = const std::string&;
  static Class c =
      Class::of<Imbuing>("Imbuing", Controller::type())
          .property("MODERN_IMBUEMENT_VERSION", [](Imbuing&) { return kSureImbuingSince; })
          .property("activeDesignName", &Imbuing::activeDesignName)
          .operation("isModernImbuementWindow", &Imbuing::isModernImbuementWindow)
          .operation("hide", [](Imbuing& self) { self.forward(&Design::hide); })
          .operation("close", [](Imbuing& self) { self.forward(&Design::close); })
          .operation("onSelectItem", [](Imbuing& self) { self.forward(&NewDesign::onSelectItem); })
          .operation("onSelectScroll", [](Imbuing& self) { self.forward(&NewDesign::onSelectScroll); })
          .operation("onItemSlot", [](Imbuing& self, Widget& slot) { self.forward(&NewDesign::onItemSlot, slot); })
          .operation("onItemBaseType", [](Imbuing& self, Id id) { self.forward(&NewDesign::onItemBaseType, id); })
          .operation("onScrollBaseType", [](Imbuing& self, Id id) { self.forward(&NewDesign::onScrollBaseType, id); });
  return c;
}

}  // namespace

MODULE(game_imbuing, Imbuing, 1120)

}  // namespace qn::game_imbuing
