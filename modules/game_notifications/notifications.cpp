/*
 * Connects the session, scripts and options to two outlets: the banner queue and the screenshot
 * writer. Client events, from the server or from scripts, pass through announce, which checks the
 * option and the character before it queues a banner. Screenshot events pass through onScreenShot,
 * which asks for the player's choice and builds a path, and then takeScreenshot, which captures
 * after a short delay. The writer reports back through its finished signal, and the result is told
 * in the console and the status line. Both outlets live as long as the module, while the options
 * page comes and goes with the game.
 */
#include "modules/game_notifications/notifications.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/game/known_messages.h"
#include "engine/protocol/messages/player.h"
#include "engine/system/files.h"
#include "engine/system/system.h"
#include "engine/toolkit/interface.h"
#include "modules/client_options/options.h"
#include "modules/client_options_window/options_window.h"
#include "modules/game_console/console.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_notifications/banner_queue.h"
#include "modules/game_notifications/screenshot_choices.h"
#include "modules/game_notifications/screenshot_writer.h"
#include "modules/game_textmessage/text_messages.h"
#include "modules/gamelib/shown_place.h"

namespace qn {

using namespace game_notifications;

MODULE(game_notifications, Notifications, 1165)

namespace {

constexpr int kBeforeCapture = 50;  // milliseconds, in which the moment comes onto the screen
constexpr const char* kFolder = "/auto_screenshots";

// A character Knight of level 20 gives "Knight20_LevelUp_" and fourteen digits of local time. The
// time counts whole seconds, so the same event twice within one second gets the same path.
std::string pathFor(const ScreenshotEvent& event) {
  const LocalPlayer* player = session().localPlayer();
  std::string name = player && !player->name().empty() ? player->name() : "player";
  // Separators in a name would otherwise point into another folder. The byte is taken as unsigned
  // so that those above 127 are kept; as negative numbers they would count as control characters.
  std::ranges::replace_if(
      name, [](unsigned char c) { return c < ' ' || c == 127 || c == '/' || c == '\\' || c == ':'; }, '_');
  return fmt::format("{}/{}{}_{}_{}.png", kFolder, name, std::max<int>(player ? player->values().level : 1, 1),
                     event.key(), formatLocalTime(unixTime(), "%Y%m%d%H%M%S").value_or(""));
}

/// Without the empty margins that a map in its own proportions leaves.
Picture photographOf(MapView& map) {
  const Rect all = map.paddingRect();
  // Walks inwards along the middle row and the middle column until a point belongs to a map
  // position. Both stop halfway, so a map without positions cannot keep them running.
  int left = 0, top = 0;
  while (left < all.width / 2 && !map.positionAt({all.x + left, all.y + all.height / 2})) ++left;
  while (top < all.height / 2 && !map.positionAt({all.x + all.width / 2, all.y + top})) ++top;
  // Takes the margins to be equal on both sides: 100 empty pixels on the left of a width of 1000
  // leave 800.
  return Interface::the().screenshot(&map, {all.x + left, all.y + top, all.width - 2 * left, all.height - 2 * top});
}

// An empty failure means that the picture was written.
void tellOfScreenshot(const std::string& path, const std::string& failure) {
  if (!failure.empty()) warning("The screenshot {} cannot be written: {}", path, failure);
  const std::string text = failure.empty() ? tr("Screenshot has been saved to '%s'.", shownPlace(kFolder))
                                           : tr("The screenshot could not be saved: %s.", failure);
  if (auto* console = loaded<Console>()) console->addText(text, tr("Server Log"));
  // A hint stands in the status line, and the console makes no second copy of it.
  if (auto* messages = loaded<TextMessages>()) messages->display(MessageMode::TutorialHint, text);
}

void openFolder() {
  // Needed here too, because onGameStart makes the folder only for games that know the screenshot
  // event.
  Files::the().makeFolder(kFolder);
  SystemServices::the().openFolder(kFolder);
}

}  // namespace

Class& Notifications::type() {
  using Self = Notifications;
  using Text = std::optional<std::string>;
  static Class c =
      Class::of<Self>("Notifications", Controller::type())
          .operation("show",
                     [](Self& self, Text title, Text description, Text image, std::optional<int> hold,
                        std::optional<BannerExtra> extra) {
                       // Goes straight to the queue, so neither the showInfoBanner option nor the
                       // change of character is looked at. Arguments left out become empty texts,
                       // no extra and the usual 3000 ms.
                       self.banners_->show({title.value_or(""), description.value_or(""), image.value_or(""),
                                            extra.value_or(BannerExtra()), hold.value_or(BannerContents::kUsualHold)});
                     })
          .property("notificationsController", [](Self& self) { return &self; })
          .operation("onClientEvent",
                     [](Self& self, int category, const Value& first, const Value& second, const Value& third) {
                       // Takes the same way as an event from the server, so the player's option
                       // applies to scripts as well.
                       self.announce(clientEventOf(category, {first, second, third}));
                     })
          .operation("hideImmediate", [](Self& self) { self.banners_->hideImmediate(); })
          .property("state", [](Self& self) { return std::string(self.banners_->state()); })
          .operation("onScreenShot", &Self::onScreenShot)
          .operation("takeScreenshot", &Self::takeScreenshot)
          .operation("resetValues", [](Self& self) { resetEvents(self.page_.get()); })
          .operation("OpenFolder", [](Self&) { openFolder(); });
  return c;
}

// Made here and not in onInit, so the operations of type() find both from the start.
Notifications::Notifications() : banners_(make<BannerQueue>()), writer_(make<ScreenshotWriter>()) {}
// Defined here because the header only declares the queue and the writer, and destroying their
// references needs the full types.
Notifications::~Notifications() = default;

void Notifications::onInit() {
  for (const auto& [name, number] : clientEventNumbers()) setField(name, number);
  setField("ScreenshotType", screenshotTypes());
  // Connected to the module itself, once, while the screenshot event is connected anew at each
  // game start.
  connect(this, Session::heard<event::ClientEvent>(), [this](const event::ClientEvent& event) { announce(event); });
  connect(this, writer_->finished, &tellOfScreenshot);
}

void Notifications::onGameStart() {
  // Without that message there is no folder, no options page and no automatic picture;
  // takeScreenshot still works for scripts.
  if (!gameKnows<event::TakeScreenshot>()) return;
  connect(phase(), Session::heard<event::TakeScreenshot>(),
          [this](const event::TakeScreenshot& asked) { onScreenShot(asked.type); });
  Files::the().makeFolder(kFolder);
  addScreenshotPage();
}

void Notifications::onGameEnd() {
  // Waiting banners are kept, so the same character can still see them after coming back; announce
  // throws them away for another one.
  banners_->interrupt();
  if (auto* window = loaded<OptionsWindow>()) window->removePage("Misc.", "Screenshot");
}

void Notifications::onTerminate() {
  banners_->destroy();
  writer_->destroy();
}

void Notifications::announce(const event::ClientEvent& event) {
  if (!options().showInfoBanner)
    return debug("The server has sent infobaner, but the checkbox in client_options is disabled..");
  const std::string name = session().localPlayer() ? session().localPlayer()->name() : "";
  // Stores the new name and compares it with the old in one go. character_ starts empty, so the
  // first event of a named character clears the queue too.
  if (name != std::exchange(character_, name)) banners_->hideImmediate();
  if (auto contents = bannerOf(event)) banners_->show(std::move(*contents));
}

void Notifications::addScreenshotPage() {
  const auto makePage = [this](Widget& parent) {
    const Ref<Widget> page = makeScreenshotPage(parent);
    // Remembered weakly for the resetValues operation, which may run when no page is open;
    // resetEvents accepts null for that.
    page_ = page.get();
    connect(this, page->find("openFolder").clicked, [] { openFolder(); });
    connect(this, page->find("resetEvents").clicked, [this] { resetEvents(page_.get()); });
    return page;
  };
  if (auto* window = loaded<OptionsWindow>())
    window->addPage(phase(), {N_("Misc."), N_("Screenshot"), "screenshot", makePage});
}

void Notifications::onScreenShot(int type) {
  if (const ScreenshotEvent* event = wantedEvent(type)) takeScreenshot(pathFor(*event));
}

void Notifications::takeScreenshot(const std::string& path) {
  if (!session().isOnline()) return;
  // The path is fixed at the call, but the screen and the choice between map and whole window are
  // read only when the picture is taken.
  const auto capture = [this, path] {
    auto* screen = loaded<GameInterface>();
    writer_->write(screen && capturesOnlyMap() ? photographOf(screen->mapPanel()) : Interface::the().screenshot(),
                   path);
  };
  // The fixed name allows one pending capture: calls at 0 and 30 ms give a single picture, at
  // about 80 ms, under the second path.
  scheduleNamed("screenshotScheduleEvent", capture, kBeforeCapture);
}

}  // namespace qn
