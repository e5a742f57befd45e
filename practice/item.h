#pragma once

#include "engine/things/thing_types.h"
#include "practice/topic_states.h"

namespace qn::practice {

/// An item as it is saved.
struct KeptItem {
  std::uint16_t id = 0;
  std::uint16_t count = 0;  // of a stack
  std::string text;         // what is written on it
  std::vector<KeptItem> contents;
  std::optional<Record> topics;  // see TopicStates
};
DESCRIBE(KeptItem, id, count, text, contents, topics)

/// Something that lies on the map, is worn, or lies in a container.
class Item : public RefCounted, public TopicStates {
 public:
  explicit Item(Ref<ThingType> type, int count = 1);
  ~Item() override;
  /// None, and a line in the log, for an id that the game's data lack.
  static Ref<Item> restore(const ThingTypes& types, const KeptItem& kept);
  KeptItem kept() const;

  std::uint16_t id() const { return static_cast<std::uint16_t>(type_->id()); }
  const ThingType& type() const { return *type_; }
  bool has(ThingAttribute attribute) const { return type_->has(attribute); }
  /// Opened, lit, turned: the same item looks and acts like another type from now on.
  void become(Ref<ThingType> type) { type_ = std::move(type); }

  bool isStackable() const { return has(ThingAttribute::Stackable); }
  int count() const { return count_; }
  void setCount(int count) { count_ = count; }
  static constexpr int kFullStack = 100;

  /// In hundredths of an ounce, with all that it holds.
  std::uint32_t weight() const;
  static constexpr int kOunce = 100;

  // Containers

  bool isContainer() const { return type_->record().capacity > 0; }
  std::size_t capacity() const { return pageSize() * (hasPages() ? kMostPages : 1); }
  /// It holds more than a window shows at once.
  bool hasPages() const { return id() == kStoreInbox || id() == kInbox || isDepotBox(); }
  std::size_t pageSize() const { return type_->record().capacity; }
  static constexpr std::uint16_t kStoreInbox = 23396, kInbox = 12902, kFirstDepotBox = 3510, kDepotBoxes = 17;
  bool isDepotBox() const { return id() >= kFirstDepotBox && id() < kFirstDepotBox + kDepotBoxes; }
  static constexpr std::size_t kMostPages = 10;
  const std::vector<Ref<Item>>& contents() const { return contents_; }
  /// The container in which it lies, or none.
  Item* holder() const { return holder_; }
  void add(const Ref<Item>& item, bool inFront = false);
  void remove(const Item& item);
  /// Whether it is this item, or lies in it at any depth.
  bool holds(const Item& item) const;
  /// How many containers lie in each other, this one included.
  int depth() const;

  std::string text;

 private:
  Ref<ThingType> type_;
  int count_;
  std::vector<Ref<Item>> contents_;
  Item* holder_ = nullptr;
};

}  // namespace qn::practice
