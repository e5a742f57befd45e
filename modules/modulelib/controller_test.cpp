/*
 * Takes a controller through two games by firing the session's signals directly, with no loader
 * involved. Hooks and handlers write to one static list, whose order shows what was still
 * connected at each point.
 */
#include "modules/modulelib/controller.h"

#include <gtest/gtest.h>

#include "engine/game/session.h"

namespace qn::modulelib {
namespace {

class Diary : public Controller {
  OBJECT(Diary)
 public:
  void onInit() override {
    write("init");
    connect(phase(), session().pinged, [] { write("always"); });
  }
  void onGameStart() override {
    write("start");
    connect(phase(), session().pinged, [] { write("in game"); });
    openModal("UIWidget");
  }
  void onGameEnd() override { write("end"); }
  void onTerminate() override { write("terminate"); }

  static void write(const char* line) { lines.push_back(line); }
  static inline std::vector<std::string> lines;
};
Class& Diary::type() {
  static Class c = Class::of<Diary>("Diary", Controller::type());
  return c;
}

void turn() { EventLoop::the().turn(); }

// The first game runs in full; the second ends before its start hook has had a turn.
TEST(Controller, EndsWithTheGameWhatTheGameMade) {
  Diary::lines.clear();
  const std::size_t windows = root().children().size();
  Ref<Diary> diary = make<Diary>();
  diary->init();
  session().gameStarted();
  EXPECT_EQ(Diary::lines, std::vector<std::string>{"init"});  // its hook runs after every handler of the signal
  turn();
  EXPECT_EQ(root().children().size(), windows + 1);
  session().pinged(1);
  session().gameEnded();
  EXPECT_EQ(root().children().size(), windows);
  // Between the games only the handler from onInit is left, as the other belonged to the first
  // game's phase.
  session().pinged(1);
  session().gameStarted();
  session().gameEnded();  // before the hook's turn came
  turn();
  diary->terminate();
  diary->destroy();
  session().pinged(1);
  // The second "end" has no "start" before it. terminate() adds no third, because the game was
  // already over.
  EXPECT_EQ(Diary::lines,
            (std::vector<std::string>{"init", "start", "always", "in game", "end", "always", "end", "terminate"}));
}

}  // namespace
}  // namespace qn::modulelib
