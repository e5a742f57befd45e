/*
 * Checks signals, access to objects by name and weak references on two small classes: a Bell goes
 * on calling its other handlers when a script assigns one, while a Toy, marked replaceable, hides
 * them. The handlers leave traces in local variables, which the tests compare after ringing. The
 * list of handlers for a whole class is shared by all tests, so a handler connected there must end
 * before the variables that it captures.
 */
#include "engine/base/signal.h"

#include <gtest/gtest.h>

#include "engine/base/class.h"
#include "engine/base/log.h"

namespace qn {
namespace {

class Bell : public Object {
  OBJECT(Bell)
 public:
  int loudness() const { return loudness_; }
  void setLoudness(int loudness) { loudness_ = loudness; }
  std::string greet(const std::string& name, std::optional<int> times) {
    return name + std::to_string(times.value_or(1));
  }

  Signal<"onRing", Bell&, int> rung;
  Signal<"onQuiet"> quiet;

 private:
  int loudness_ = 3;
};

Class& Bell::type() {
  static Class c = Class::of<Bell>("Bell", Object::type())
                       .property("loudness", &Bell::loudness, &Bell::setLoudness)
                       .operation("greet", &Bell::greet)
                       .signal(&Bell::rung);
  return c;
}

/// What scripts may change at will, as they may windows.
class Toy : public Bell {
  OBJECT(Toy)
};

Class& Toy::type() {
  static Class c = Class::of<Toy>("Toy", Bell::type()).replaceable();
  return c;
}

class Clapper : public Callable {
 public:
  explicit Clapper(std::vector<int>& heard) : heard_(heard) {}
  Value call(Arguments arguments) override {
    heard_.push_back(static_cast<int>(arguments[1].whole()));
    return {};
  }

 private:
  std::vector<int>& heard_;
};

TEST(Signal, RunsInOrderUntilOneAnswersTrue) {
  Ref<Bell> bell = make<Bell>();
  std::string order;
  connect(nullptr, bell->rung, [&](Bell&, int) { order += "a"; });
  connect(nullptr, bell->rung, [&](int loudness) { order += std::to_string(loudness); return true; });
  connect(nullptr, bell->rung, [&] { order += "never"; });
  connect(nullptr, bell->rung, [&] { order += "first "; }, Order::First);
  // The handler in front runs first although it was connected last. The one that adds "a" returns
  // nothing and so lets the next run, which adds the 7, answers true and keeps "never" from
  // running.
  EXPECT_TRUE(bell->rung(*bell, 7));
  EXPECT_EQ(order, "first a7");
}

TEST(Signal, AFailingHandlerIsLoggedAndTheNextRuns) {
  expectLog("cracked");
  Ref<Bell> bell = make<Bell>();
  bool reached = false;
  // The braces show that the message is logged as it is and not read as a format.
  connect(nullptr, bell->rung, [] { throw std::runtime_error("cracked {}"); });
  connect(nullptr, bell->rung, [&] { reached = true; });
  EXPECT_FALSE(bell->rung(*bell, 1));
  EXPECT_TRUE(reached);
  EXPECT_EQ(Log::the().lines().back().text, "onRing: cracked {}");
}

TEST(Signal, HandlersMayDestroyConnectAndDisconnectWhileItRuns) {
  Ref<Bell> bell = make<Bell>();
  Ref<Object> owner = make<Object>();
  Weak<Bell> watched(bell);
  std::string order;
  Ref<Slot> second;
  connect(nullptr, bell->rung, [&] {
    order += "1";
    second->disconnect();
    owner->destroy();
    // This must precede the reset of bell, whose arrow throws once it is null. The new slot's
    // number is above the latest one at the start of the emission, so the walk skips it.
    connect(nullptr, bell->rung, [&] { order += "4"; });
    bell = nullptr;  // the last reference, inside its own signal
  });
  second = connect(nullptr, bell->rung, [&] { order += "2"; });
  connect(owner.get(), bell->rung, [&] { order += "3"; });
  // A plain reference, because the handler empties bell. The emission's own CallStack keeps the
  // object in memory until the walk is over.
  Bell& still = *bell;
  still.rung(still, 1);
  EXPECT_EQ(order, "1") << "a new one hears it from the next time on";
  EXPECT_FALSE(watched);
}

TEST(Signal, AClassHandlerHearsEveryInstanceOfItsClass) {
  class LoudBell : public Bell {
    OBJECT(LoudBell)
  };
  Ref<Object> owner = make<Object>();
  Ref<Bell> before = make<Bell>();
  int heard = 0;
  connectEvery<Bell>(owner.get(), &Bell::rung, [&](int loudness) { heard += loudness; });
  Ref<Bell> after = make<Bell>();
  before->rung(*before, 1);
  after->rung(*after, 10);
  connect(nullptr, after->rung, [] { return true; }, Order::First);
  after->rung(*after, 100);  // one in front comes before those of the class
  // The 1 and the 10 are heard; the 100 was answered in front before the class's handlers had
  // their turn.
  EXPECT_EQ(heard, 11);
  owner->destroy();
  before->rung(*before, 10'000);
  EXPECT_EQ(heard, 11);
}

TEST(Signal, WhatAScriptAssignsEndsWithItAndSilencesOthersOnlyWhereScriptsMayChangeAll) {
  struct Case {
    Ref<Bell> bell;
    const char *others, *othersWithNothingAssigned;
  };
  for (const auto& [bell, others, othersWithNothingAssigned] :
       {Case{make<Bell>(), "every code ", "every code "}, Case{make<Toy>(), "", "every "}}) {
    std::string heard;
    const auto say = [&heard](std::string text) { return [&heard, text] { heard += text; }; };
    const auto ring = [&, bell = bell] {
      heard.clear();
      bell->rung(*bell, 1);
      return heard;
    };
    const Ref<Slot> every = connectEvery<Bell>(nullptr, &Bell::rung, say("every "));
    connect(nullptr, bell->rung, say("code "));
    const Ref<Object> set = make<Object>();
    {
      // Slots made in this scope belong to the set, so destroying it below ends what was assigned.
      const CodeOwnerScope script(set.get());
      bell->set("onRing", toCallable(say("first ")));
      EXPECT_EQ(ring(), std::string(others) + "first ");
      bell->set("onRing", toCallable(say("second ")));
      EXPECT_EQ(ring(), std::string(others) + "second ");
    }
    set->destroy();
    EXPECT_EQ(ring(), "every code ");
    bell->set("onRing", List());
    EXPECT_EQ(ring(), others);
    bell->set("onRing", Value());
    // Assigning nothing gives a Toy the class's handler back, but not the one that says "code ".
    EXPECT_EQ(ring(), othersWithNothingAssigned);
    // It has no owner and the class's list outlives the test, so it would go on writing to a
    // string that is gone.
    every->disconnect();
  }
}

TEST(Signal, AScriptCanWrapAHandler) {
  const Ref<Bell> toy = make<Toy>();
  const Ref<Object> owner = make<Object>();
  int rings = 0;
  connect(owner.get(), toy->rung, [&](int) { ++rings; });
  // For a handler written in C++, what is read here is its slot itself.
  const Value old = toy->get("onRing"), self(toy.get());
  // The wrapper calls the hidden slot directly and passes the sender alone; the loudness left out
  // becomes 0.
  toy->set("onRing", toCallable([&old](Value self) { old.callable()->call({&self, 1}); }));
  toy->rung(*toy, 7);
  EXPECT_EQ(rings, 1);
  owner->destroy();  // as when its module is loaded anew
  // The slot is still held but its owner is gone, so the call returns before the handler runs.
  old.callable()->call({&self, 1});
  EXPECT_EQ(rings, 1);
}

TEST(Object, OffersByNameWhatItsClassDescribes) {
  Ref<Bell> bell = make<Bell>();
  bell->set("loudness", 5);
  EXPECT_EQ(bell->get("loudness"), Value(5));
  // The property offers this getter; no operation of that name is described.
  EXPECT_EQ(bell->call("getLoudness"), Value(5));
  const Value name[] = {"Ann"};
  EXPECT_EQ(bell->call("greet", name), Value("Ann1"));
  EXPECT_THROW(bell->call("greet"), std::runtime_error);
  EXPECT_THROW(bell->set("loudness", Value(List{})), WrongKind);

  bell->set("colour", "gold");  // nothing described: a free field
  EXPECT_EQ(bell->get("colour"), Value("gold"));
  Bell::type().setField("owner", "town");
  EXPECT_EQ(bell->get("owner"), Value("town"));
}

TEST(Object, HandlersFromOutsideAreFoundAgainAndRemoved) {
  Ref<Bell> bell = make<Bell>();
  std::vector<int> heard;
  Ref<Callable> clapper = make<Clapper>(heard);
  bell->set("onRing", clapper);
  EXPECT_EQ(bell->get("onRing"), Value(clapper));
  EXPECT_THROW(bell->set("onRing", List{clapper, 5}), WrongKind);  // and the old one stays
  bell->rung(*bell, 4);
  EXPECT_TRUE(bell->rung.remove(clapper.get()));
  EXPECT_FALSE(bell->rung.remove(clapper.get()));
  bell->rung(*bell, 5);
  EXPECT_EQ(heard, std::vector{4});
}

TEST(Weak, IsEmptyOnceItsObjectIsDestroyedOrFreed) {
  Ref<Bell> bell = make<Bell>();
  Weak<Bell> weak(bell), other(bell);
  bell->destroy();
  EXPECT_FALSE(weak);
  EXPECT_TRUE(weak.wasSet());
  EXPECT_TRUE(bell->isDestroyed());
  // Taken from an object that is destroyed but still in memory, a weak reference is empty from the
  // start.
  EXPECT_FALSE(Weak<Bell>(bell));
  bell = nullptr;
  EXPECT_FALSE(other);
}

}  // namespace
}  // namespace qn
