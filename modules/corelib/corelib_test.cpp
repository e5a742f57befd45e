// What scripts find when the program runs.

#include "modules/corelib/corelib.h"

#include <gtest/gtest.h>

#include "engine/base/event_loop.h"
#include "engine/base/log.h"
#include "engine/graphics/keys.h"
#include "engine/modules/module_loader.h"
#include "engine/script/script_host.h"
#include "engine/system/test_loop.h"
#include "engine/toolkit/input_router.h"
#include "modules/corelib/login_state.h"
#include "modules/testing.h"

namespace qn::corelib {
namespace {

// A minimal engine class with one signal, so that the tests can ring it from C++ and listen from
// Lua.
class Bell : public Object {
  OBJECT(Bell)
 public:
  // Scripts connect by the name "onRing"; the handlers get the bell and a number.
  Signal<"onRing", Bell&, int> rung;
};

// Adds nothing of its own. It shows that a handler on the parent class also hears the instances of
// a derived one.
class BigBell : public Bell {
  OBJECT(BigBell)
};

Class& Bell::type() {
  static Class c = Class::of<Bell>("Bell", Object::type()).signal(&Bell::rung);
  return c;
}

// Asking for Bell::type() here builds the parent's description first, whichever class is used
// first. The signal is described there alone.
Class& BigBell::type() {
  static Class c = Class::of<BigBell>("BigBell", Bell::type());
  return c;
}

// The scripts keep a global text, heard, to which handlers append; a test compares it with the
// expected order of calls. The Lua state and the published classes are shared by the whole suite,
// and only heard is emptied before each test.
class CorelibTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    useModules({"corelib"});
    ScriptHost::the().publish(Bell::type());
    ScriptHost::the().publish(BigBell::type());
    // note('a') makes a handler that appends 'a' and returns nothing. In a signalcall that is no
    // answer, so the handlers after it still run.
    runScript("function note(text) return function(...) heard = heard .. text end end");
  }
  void SetUp() override { runScript("heard = ''"); }
  std::string heard() { return ScriptHost::the().global("heard").text(); }
};

// Each line is an expression that must be true.
constexpr std::string_view kPromises = R"lua(
table.concat(('a,,,b'):split(','), '|') == 'a||b'
#(',a'):split(',') == 1 and #('a,'):split(',') == 1 and #(''):split(',') == 0
('  '):trim() == '' and (' a b\n'):trim() == 'a b'
('abc'):ends('bc') and ('abc'):ends('') and ('abc'):starts('') and not ('abc'):ends('abcd')
table.concat(('a , b,c,d'):explode(',', 2), '|') == 'a|b|c,d' and #('ab'):explode('x*') == 1
('Rat (1)'):contains('T (') == 3 and not ('Rat'):contains('T', true) and ('Rat'):contains('^r', false, 1, false)
('x'):rep(50):wrap(445) == '\n' .. ('x'):rep(50) .. ' ' and ('a b'):wrap(15) == 'a \nb '
('the KING\'S axe_2b'):titleCase() == 'The King\'s Axe_2b'
string.pack_custom('I2', 300) == '\44\1' and string.unpack_custom('I2', '\44\1') == 300
select('#', string.unpack_custom('I1I4', string.pack_custom('I1I4', 7, 4294967295))) == 2
failure(string.pack_custom, 'I1', 256):ends('Value out of range for I1: 256')
failure(string.pack_custom, 'I3', 1):ends('Invalid format specifier: I3')
math.round(-2.5) == -3 and math.round(2.45, 1) == 2.5 and math.round(1.25, 1) == 1.3
roundToTwoDecimalPlaces(-0.125) == -0.12
not math.isu16(200) and math.isu16(256) and math.isu8(255) and not math.isu8(-1) and not math.isu8(1.5)
math.isu64(2 ^ 32) and not math.isu64(2 ^ 64)
Bit.hasBit(6, 2) and not Bit.hasBit(6, 1) and Bit.bit(3) == 4 and Bit.setbit(6, 1) == 7
Bit.bxor(5, 3) == 6 and Bit.band(5, 3) == 1 and Bit.band(2 ^ 40 + 1, 2 ^ 40) == 2 ^ 40
table.tostring({'a', 'b', 'c'}) == ' a, b and c' and table.tostring({1}) == ' 1'
table.find({a = 'X'}, 'x', true) == 'a' and table.find({a = 'X'}, 'x') == nil
table.equal({a = {1}}, {a = {1}}) and not table.equal({a = {1}}, {a = {1}, b = false})
not table.isList({}) and table.isList({1, 2}) and not table.isList({1, x = 2})
table.isStringPairList({{'a', 'b'}}) and not table.isStringPairList({{'a', 'b', 'c'}})
not table.isStringPairList({5}) and not table.isStringPairList({'ab'})
table.concat(table.remove_if({1, 2, 3, 4}, function(i, value) return value % 2 == 0 end)) == '13'
table.equal(table.decodeStringPairList(table.encodeStringPairList({{'a', 'b\n'}})), {{'a', 'b\n'}})
#table.permute({1, 2, 3}) == 3
toboolean(' TRUE ') and toboolean(1) and not toboolean('yes') and not toboolean(0) and numbertoboolean(nil)
translateVocation(5) == 9 and translateVocation(13) == 5 and translateVocation(6) == 0
getOppositeAnchor(AnchorLeft) == AnchorRight and getOppositeAnchor(AnchorNone) == AnchorNone
AlignCenter == 48 and MouseFocusReason == 0 and LogFatal == 5 and KeyboardPrimaryModifier == 16
determineKeyComboDesc(KeyC, 17) == 'Ctrl+C' and determineKeyComboDesc(KeyShift, 4) == 'Shift'
determineKeyComboDesc(KeyUnknown, 0) == nil and failure(retranslateKeyComboDesc):find('Unable to translate key combo')
retranslateKeyComboDesc('shift+ctrl+a') == 'Ctrl+Shift+A' and retranslateKeyComboDesc(5) == '5'
retranslateKeyComboDesc('') == nil and translateKeyCombo({}) == nil and translateKeyCombo({KeyA, 1}) == nil
translateKeyCombo({KeyCtrlCmd, KeyEscape}) == 'Ctrl+Escape' and getKeyCode('ESCAPE') == KeyEscape
KeyA == 65 and KeyCodeDescs[KeyEscape] == 'Escape' and KeyF12 == KeyF1 + 11 and KeyCodeDescs[KeyEqual] == '='
rootWidget:widgetAt({x = -5, y = 0}) == nil and #rootWidget:widgetsAt({x = -5, y = 0}) == 0
rootWidget == rootWidget and g_window and HTTP and g_sound and g_keyboard.isShiftPressed() == false
UIWidget ~= nil and UIWidget == UIWidget and noSuchName == nil and _G[5] == nil
makesingleton(rootWidget).isDestroyed() == false and makesingleton(rootWidget).noSuchName == nil
package.loaded == modules and runinsandbox('/modules/corelib/object_pool').ObjectPool ~= ObjectPool
dump({a = {'x'}}) == '{ \n    ["a"] = { \n        [1] = "x"\n    }\n}'
tr('%s: %d%%', 'hp', 5) == 'hp: 5%'
json.decode(json.encode({1, false}))[2] == false and base64.decode(base64.encode('\0a')) == '\0a'
)lua";

// Runs each line of kPromises as a script of its own, so that a broken promise is reported with
// its text and the rest are still checked.
TEST_F(CorelibTest, TheLibraryKeepsItsPromises) {
  // Gives what pcall returns after its first result, which is the error message when f fails. The
  // lines above compare its end or search in it.
  runScript("function failure(f, ...) return select(2, pcall(f, ...)) end");
  // The raw string begins and ends with a line break. Without trim the list could hold empty
  // expressions, which return nothing and so are not true.
  for (std::string_view line : split(trim(kPromises), '\n')) {
    try {
      EXPECT_TRUE(runScript("return " + std::string(line)).isTrue()) << line;
    } catch (const std::exception& failure) {
      ADD_FAILURE() << line << "\n" << failure.what();
    }
  }
}

// Sends presses through the input router to handlers bound in Lua, then works a message box by a
// click and by Enter.
TEST_F(CorelibTest, ScriptsHearTheMouseAndAskThePlayer) {
  useModules({"client_styles"});
  root().setSize({800, 600});
  runScript(R"(
    function say(text) heard = heard .. text .. ' ' end
    widget = g_widgets.loadLayoutText('UIWidget\n  size: 50 50\n', rootWidget)
    g_mouse.bindPress(widget, function(position, button) say(button) end, MouseRightButton)
    g_mouse.bindAutoPress(widget, function(_, position, _, heldMs) say(position.y .. ':' .. heldMs) end, 250)
    g_mouse.bindPressMove(widget, function(position) say(position.x) end))");
  InputRouter& router = InputRouter::the();
  // The right button says its number, 2, on the press and 12 on the move. The left one starts the
  // automatic press at once, with 20:0 for the height and no time held, and then says 12 on its
  // move. It is released before 250 ms pass, so there is no repetition.
  for (MouseButton button : {MouseButton::Right, MouseButton::Left}) {
    router.pressMouse({10, 20}, button);
    router.moveMouse({12, 20});
    router.releaseMouse({12, 20}, button);
  }
  EXPECT_EQ(heard(), "2 12 20:0 12 ");

  // The click runs the callback of the first button, which is handed the button itself. The box is
  // still there afterwards: Enter then runs the last function given, whose box:ok() in turn sets
  // off onOk.
  runScript(R"(
    heard = ''
    local box = displayGeneralBox('Delete', 'Really?', {{text = 'Yes', callback = function(b) say(b:getText()) end},
                                                        {text = 'No'}}, function(box) say('enter') box:ok() end)
    connect(box, {onOk = function() say('ok') end})
    box:descendantById('holder'):childAt(1):click()
    box:focus())");
  passTime(500);
  router.repeatKey(KeyEnter, NoModifier, 0);
  EXPECT_EQ(heard(), "Yes enter ok ");
  // The root outlives the test, so the widget and the box are taken off it here.
  root().destroyChildren();
}

// One handler stands in the slot as a plain function, several as a list. The test goes up to three
// and down to none, then lets a handler remove itself during the call.
TEST_F(CorelibTest, ARecordsSlotGrowsToAListAndBack) {
  // With true, c goes before a and b, hence "cab". Once c and a are gone the slot is b itself
  // again, and disconnect without a handler empties it. In the last part once removes itself while
  // the list is being called: a must not be skipped, so the first call gives "1a" and the second
  // "a".
  runScript(R"(
    local record, a, b, c = {}, note('a'), note('b'), note('c')
    connect(record, 'onRing', a)
    connect(record, {onRing = b})
    connect(record, {onRing = c}, true)
    signalcall(record.onRing)
    disconnect(record, {onRing = c})
    disconnect(record, 'onRing', a)
    assert(record.onRing == b)
    disconnect(record, 'onRing')
    assert(record.onRing == nil)

    local function once() heard = heard .. '1' disconnect(record, 'onRing', once) end
    connect(record, 'onRing', once)
    connect(record, 'onRing', a)
    signalcall(record.onRing)
    signalcall(record.onRing))");
  EXPECT_EQ(heard(), "cab1aa");
}

// A single function hands back its own result, a list only whether one of its handlers answered.
TEST_F(CorelibTest, ASignalCallEndsAtTheFirstAnswer) {
  // The failing handler below is logged instead of ending the call, and the test has to announce
  // that line.
  expectLog("broken");
  EXPECT_EQ(runScript("return signalcall(function(x) return x end, 5)"), Value(5));
  // The first handler fails, the second answers with 5, so the third is not reached and the result
  // is true, not 5.
  EXPECT_EQ(runScript("return signalcall({function() error('broken') end, function() return 5 end, note('late')})"),
            Value(true));
  EXPECT_EQ(heard(), "");
  // An empty slot is a normal case and gives false; a value that cannot be called is an error.
  EXPECT_EQ(runScript("return signalcall(nil)"), Value(false));
  EXPECT_THROW(runScript("signalcall(5)"), std::runtime_error);
}

// A signal rung from C++ reaches C++ handlers, those that scripts put on the object, and those on
// its class and the parent class.
TEST_F(CorelibTest, ScriptsAndCodeShareTheEnginesSignals) {
  // Belongs to the attempt further down to connect the number 5.
  expectLog("unable to connect a non function value");
  // A BigBell, so that handlers on both classes apply to the same object.
  auto bell = make<BigBell>();
  std::string order;
  connect(nullptr, bell->rung, [&](int times) { order += "code" + std::to_string(times); });
  ScriptHost::the().setGlobal("bell", Value(bell));
  runScript(R"(
    first, every = note('first '), note('every ')
    connect(bell, 'onRing', first, true)
    connect(Bell, {onRing = every})
    connect(BigBell, {onRing = every}))");
  // The object's own handler comes first, then one "every" for each of the two classes. The C++
  // handler writes into a text of its own, so its place among them is not checked.
  bell->rung(*bell, 3);
  EXPECT_EQ(heard(), "first every every ");
  EXPECT_EQ(order, "code3");

  runScript("heard = '' disconnect(bell, 'onRing', first) disconnect(BigBell, {onRing = every})");
  // A fresh plain Bell has no handlers of its own and is no BigBell, so what sounds can only come
  // from the class Bell.
  make<Bell>()->rung(*make<Bell>(), 1);
  EXPECT_EQ(heard(), "every ");                                                    // the other class kept its own
  runScript("heard = '' disconnect(Bell, 'onRing') connect(bell, {onRing = 5})");  // reported, and no harm done
  // By now the object and both classes have lost their script handlers, and the 5 was not taken
  // on.
  bell->rung(*bell, 3);
  EXPECT_EQ(heard(), "");
}

// Fields are copied when an instance is created, so a later change to the class reaches only later
// instances.
TEST_F(CorelibTest, ClassesCopyTheirFieldsIntoInstances) {
  // The first bird keeps the 4 legs that Bird took from Animal and never learns to sing; the
  // second has 2 and does. A class that extends an engine class makes real engine objects,
  // userdata, which take the added fields too.
  runScript(R"(
    local Animal = newclass('Animal')
    Animal.legs = 4
    local Bird = extends(Animal, 'Bird')
    local before = Bird.create()
    Bird.legs = 2
    function Bird.sing() return 'tweet' end
    local after = Bird.create()
    assert(before.legs == 4 and before.sing == nil and after.legs == 2 and after.sing() == 'tweet')
    assert(after.getClassName() == 'Bird')
    local Chime = extends(Bell, 'Chime')
    Chime.tone = 'c'
    local chime = Chime.create()
    assert(type(chime) == 'userdata' and chime.tone == 'c'))");
}

// Covers where names go: a sandbox's globals, those of ordinary scripts, exported ones, modules
// and paths.
TEST_F(CorelibTest, NameSpacesStayApart) {
  // The sandbox writes inner and twice into its own space but still finds print outside. The 21 is
  // passed on to the function, so twice() gives 42. An error inside reaches the caller.
  runScript(R"(
    local space = runinsandbox(function(x) inner = x function twice() return inner * 2 end end, 21)
    assert(inner == nil and space.inner == 21 and space.twice() == 42 and space.print == print)
    assert(not pcall(runinsandbox, function() error('no') end))
    stray = 1
    assert(rawget(_G, 'stray') == 1)
    export({shared = 7}) assert(shared == 7) unexport('shared') assert(shared == nil))");
  // A relative path is taken from the folder of the script named in the second argument. In Lua
  // the parentheses prevent a tail call, so that script stays on the stack while resolvepath runs.
  EXPECT_EQ(runScript("return (resolvepath('icon.png'))", "/modules/client_topmenu/topmenu.lua"),
            Value("/modules/client_topmenu/icon.png"));
  EXPECT_EQ(runScript("return resolvepath('/icon.png')"), Value("/icon.png"));
  // An unknown module is nil in the table, while require raises an error for it. Lua's own
  // libraries are found there as well.
  EXPECT_EQ(runScript("return modules.corelib ~= nil and modules.game_nothing == nil and modules.string == string"),
            Value(true));
  EXPECT_THROW(runScript("require('game_nothing')"), std::runtime_error);
  EXPECT_TRUE(runScript("return io.content('modules/corelib/events.lua')").text().starts_with("--"));
}

// The output goes to the log, whose last line is compared.
TEST_F(CorelibTest, PrintShowsValuesUpToTheFirstAbsentOne) {
  // The nil ends the output, so 'b' is not shown.
  runScript("print('a', 1, true, nil, 'b')");
  EXPECT_EQ(Log::the().lines().back().text, "a    1    true");
  runScript("print()");
  EXPECT_EQ(Log::the().lines().back().text, "");
  // The table contains itself, so the dump has to stop at the repetition. The rules of ten signs
  // are as wide as the title line "=== ab ===".
  runScript("local t = {} t.t = t tdump('ab', t)");
  EXPECT_TRUE(Log::the().lines().back().text.starts_with("\n==========\n=== ab ===\n==========\n{ \n"));
}

// Nothing runs inside the script itself; all waits for the event loop.
TEST_F(CorelibTest, EventsRunLaterAndCanBeRemoved) {
  // Each x stands for something that must not run: the removed event and the periodical one whose
  // condition is false at once. The condition of p is true for runs 1 and 2 and false at 3, so p
  // sounds twice. With true, f goes ahead of a, although it was added later.
  runScript(R"(
    local runs = 0
    scheduleEvent(note('s'))
    removeEvent(scheduleEvent(note('x'), 0))
    removeEvent(nil)
    addEvent(note('a'))
    addEvent(note('f'), true)
    periodicalEvent(note('p'), function() runs = runs + 1 return runs < 3 end, 1)
    periodicalEvent(note('x'), function() return false end, 1))");
  EXPECT_THROW(runScript("scheduleEvent(nil, 5)"), std::runtime_error);
  EXPECT_EQ(heard(), "");
  for (int i = 0; i < 10; ++i) EventLoop::the().turn(3);
  std::string all = heard();
  EXPECT_EQ(all.substr(0, 2), "fa");
  // Only "fa" has a fixed place. When s and the two p come depends on the clock, so the letters
  // are sorted before the comparison.
  std::ranges::sort(all);
  EXPECT_EQ(all, "afpps");
}

// G is the scripts' view of the C++ login state: what they write to host and port arrives there,
// the port turned from text into a number.
TEST_F(CorelibTest, TheLoginsSecretsStayOutOfScripts) {
  auto& state = loginState();
  state.password = state.sessionKey = state.authenticatorToken = "secret";
  runScript("G.host = 'example.org' G.port = '7171' G.botContext = {set = 'a'}");
  EXPECT_EQ(state.host, "example.org");
  EXPECT_EQ(state.port, 7171);
  // The chain gives the first of the four that a script can read, so nil means that it reads none.
  EXPECT_EQ(runScript("return G.password or G.sessionKey or G.authenticatorToken or G.account"), Value());
  // Both the host, held in C++, and the table that a script stored must outlast a reload of the
  // modules.
  ModuleLoader::the().reloadAll();
  EXPECT_EQ(runScript("return G.host .. G.botContext.set"), Value("example.orga"));
}

// The pool works as a stack.
TEST_F(CorelibTest, APoolGivesTheLatestBackFirst) {
  // reset is 2 before the first get that follows, so it runs on release and not when an object is
  // handed out again. Then b comes before a, and made stays at 2. After clear the pool has to make
  // a new object.
  runScript(R"(
    local made, reset = 0, 0
    local pool = ObjectPool.new(function() made = made + 1 return {made} end, function() reset = reset + 1 end)
    local a, b = pool:get(), pool:get()
    pool:release(a) pool:release(b)
    assert(reset == 2 and pool:get() == b and pool:get() == a and made == 2)
    pool:release(a) pool:clear()
    assert(pool:get() ~= a))");
}

}  // namespace
}  // namespace qn::corelib
