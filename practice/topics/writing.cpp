// Books and letters are read and written in a window.

#include "engine/base/clock.h"
#include "engine/protocol/messages/dialogs.h"
#include "practice/topic.h"

namespace qn::practice {
namespace {

// Windows that one player can have open. open() makes room before it adds, so the map does not
// grow past this and == is enough.
constexpr std::size_t kMostOpen = 16;

struct Signature {
  static constexpr const char* kKeptAs = "signature";
  std::string writer, date;
};
DESCRIBE(Signature, writer, date)

/// The windows that the world has opened for a player, by their numbers.
struct OpenTexts {
  struct Text {
    Ref<Item> item;
    Position readFrom;
  };
  std::map<std::uint32_t, Text> texts;
};

class Writing : public Topic {
  void start() override {
    hear(&Writing::onText);
    game().usingItem.add([this](Player& player, const Place& place) {
      const Item& item = *place.item;
      // A writable item opens even when blank. Another one needs text on it, and must be one that
      // can be picked up and looked at.
      const bool isBook = item.has(ThingAttribute::Writable) || (item.has(ThingAttribute::Pickupable) &&
                                                                 item.has(ThingAttribute::Look) && !item.text.empty());
      if (isBook) open(player, place.item);
      return isBook;
    });
  }

  void open(Player& player, const Ref<Item>& item) {
    auto& texts = player.state<OpenTexts>().texts;
    // Numbers only count up, so the first entry is the oldest: a seventeenth window pushes it out,
    // and its answer is then ignored.
    if (texts.size() == kMostOpen) texts.erase(texts.begin());
    texts[++lastId_] = {item, player.position()};
    const Signature* signature = item->findState<Signature>();
    player.send(event::GameEditText{lastId_, item->id(), item->type().record().textLength, item->text,
                                    signature ? signature->writer : "", signature ? signature->date : ""});
  }

  void onText(Player& player, const request::SendEditedText& edited) {
    // The window is taken out before the checks, so it is good for one answer, even a refused one.
    // A number that was not opened for this player finds nothing.
    const auto window = player.state<OpenTexts>().texts.extract(edited.id);
    if (!window) return;
    Item& item = *window.mapped().item;
    // What counts is where the player stood when the window opened, not where the item lies now.
    if (!player.carries(item) && !isNear(player.position(), window.mapped().readFrom))
      throw Refusal("It is too far away.");
    if (!item.has(ThingAttribute::Writable) || edited.text.size() > item.type().record().textLength)
      throw Refusal("That does not fit on it.");
    // The new text is written first and the old one compared: sending it back unchanged keeps the
    // earlier signature.
    if (std::exchange(item.text, edited.text) == edited.text) return;
    item.state<Signature>() = edited.text.empty()
                                  ? Signature()
                                  : Signature{player.name(), formatLocalTime(unixTime(), "%d %b %Y").value_or("")};
  }

  std::uint32_t lastId_ = 0;
};

}  // namespace

TOPIC(writing, Writing)

}  // namespace qn::practice
