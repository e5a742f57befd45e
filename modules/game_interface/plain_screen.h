#pragma once

#include "modules/game_interface/game_interface.h"
#include "modules/testing.h"

namespace qn {

/// For tests of other modules: a game screen that only remembers what it is asked for.
class PlainScreen : public GameInterface {
 public:
  /// Until the module "plain_screen" is unloaded.
  static void load() {
    static const ModuleDescriptor descriptor{"plain_screen", [] { return Ref<Module>(new PlainScreen); }};
    static const bool isKnown = (ModuleLoader::the().add(descriptor, "/"), true);
    if (isKnown) useModules({"plain_screen"});
  }

  Widget& rootPanel() override { return *panel_; }
  Widget& mapPanel() override { return *panel_; }
  bool isFullView() const override { return isFull; }
  void startUseWith(Item& item) override { aimed = item.data().id; }
  bool isChatVisible() const override { return false; }

  static inline int aimed = 0;
  static inline bool isFull = false;

 protected:
  void onInit() override {
    panel_ = make<Widget>();
    root().addChild(panel_);
    panel_->fill();
  }
  void onTerminate() override { panel_->destroy(); }

 private:
  Ref<Widget> panel_;
};

}  // namespace qn
