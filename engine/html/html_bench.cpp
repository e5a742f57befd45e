// Benchmarks of templates, each with its limit.

#include <benchmark/benchmark.h>

#include "engine/html/binding_watch.h"
#include "engine/html/program_styles.h"
#include "engine/toolkit/interface.h"
#include "engine/toolkit/library/scroll_bar.h"

namespace qn {
namespace {

// Handing the size to DoNotOptimize keeps the compiler from dropping the result as unused.
void settleAndPaint() { benchmark::DoNotOptimize(Interface::the().paint().size()); }

/// What a C++ module shows in a row.
class Offer : public Object {
  OBJECT(Offer)
 public:
  // Prices rise by 100 per number, so offer 3 costs 300. The list benchmarks rely on these being
  // below 100,000 for the first 1,000 offers.
  explicit Offer(int id) : name_("Offer " + std::to_string(id)), price_(id * 100) {}
  const std::string& name() const { return name_; }
  int price() const { return price_; }
  void setPrice(int price) { price_ = price; }

 private:
  std::string name_;
  int price_;
};
Class& Offer::type() {
  static Class c = Class::of<Offer>("Offer", Object::type())
                       .property("name", &Offer::name)
                       .property("price", &Offer::price, &Offer::setPrice);
  return c;
}

class Shop : public Object {
  OBJECT(Shop)
 public:
  explicit Shop(int count) {
    for (int i = 0; i < count; ++i) offers.push_back(make<Offer>(i));
  }
  // With 500 offers this splits the rows of watch1000UnchangedBindings: numbers 0 to 250 cost at
  // most 25,000 and are enabled, the other 249 are not.
  int balance() const { return 25'000; }
  std::vector<Ref<Offer>> offers;
};
Class& Shop::type() {
  static Class c =
      Class::of<Shop>("Shop", Object::type()).property("balance", &Shop::balance).property("offers", [](Shop& shop) {
        // The lambda returns by value, so each read of the property copies the vector of
        // references, but not the offers themselves.
        return shop.offers;
      });
  return c;
}

// The root gets a fixed size, so that each benchmark lays out the same area. All texts share the
// source "/bench.html" and with it one entry in the loader's templates, where a new text replaces
// the one before.
Ref<HtmlPage> open(const std::string& markup, Object* controller) {
  useProgramStyles();
  root().setSize({1920, 1080});
  Ref<HtmlPage> page = HtmlLoader::the().loadText(markup, "/bench.html", controller, &root());
  page->start();
  return page;
}

/// For 250 cards of 7 elements.
constexpr const char* kCardStyles = R"(<style>
    .page { display: flex; flex-wrap: wrap; gap: 1px; width: 1920px }
    .card { width: 112px; background: var(--panel); border: 1px solid var(--edge); padding: 3px }
    .card:hover { background: var(--raised) }
    .top { display: flex; gap: 4px }
    .icon { width: 32px; height: 32px; background: var(--bronze) }
    .bar { height: 4px; width: 80%; background: var(--health) }
  </style>)";
// The last closing tag here ends the card itself, which is opened by whoever puts this text to
// use. Card, top, icon, names, two paragraphs and bar make the 7 elements, and 250 cards make
// 1,750.
constexpr const char* kCardContent = R"(
    <div class="top"><div class="icon"></div><div class="names"><p>Dragon lord</p><p>1,250</p></div></div>
    <div class="bar"></div></div>)";
const std::string kCards = std::string(kCardStyles) +
                           R"(<div class="page"><div class="card" *for="let offer in self.offers">)" + kCardContent +
                           "</div>";

/// Rows of three elements, with two texts that follow a field.
constexpr const char* kList = R"(<div><div class="row" *for="let offer in self.offers">
    <p>{{offer.name}}</p><p>{{offer.price}}</p></div></div>)";

// Updates the bindings and paints once more after the page is gone, so that this work is not left
// for the next measured iteration.
void close(Ref<HtmlPage>& page) {
  page->destroy();
  page = nullptr;
  BindingWatch::the().update();
  settleAndPaint();
}

/// Opens windows, each from the text that is given for its number.
void openPages(benchmark::State& state, int offers, const std::function<std::string(int)>& markup) {
  const Ref<Shop> shop = make<Shop>(offers);
  int count = 0;
  for (auto _ : state) {
    // The measured part is making the text, opening the page and the first paint. Counting and
    // closing happen while the timer is paused.
    Ref<HtmlPage> page = open(markup(++count), shop.get());
    settleAndPaint();
    state.PauseTiming();
    // How much there was to make and to paint.
    state.counters["elements"] = static_cast<double>(findAll(*page->root(), ":node-all").size());
    state.counters["quads"] = static_cast<double>(Interface::the().paint().size() / 4);
    close(page);
    state.ResumeTiming();
  }
}

void build1750Elements(benchmark::State& state) {
  // The text is the same each time, so after the first iteration loadText finds the compiled
  // template and only the making of the page remains.
  openPages(state, 250, [](int) { return kCards; });
  // The label just prints the limit next to the result; nothing here compares the measured time
  // with it.
  state.SetLabel("limit 4 ms");
}
BENCHMARK(build1750Elements)->Unit(benchmark::kMillisecond);

/// The same with a template that was never read before.
void build1750ElementsOfANewTemplate(benchmark::State& state) {
  // The number in the comment changes with each iteration, so the text differs from the stored one
  // and loadText has to compile again.
  openPages(state, 250, [](int count) { return kCards + fmt::format("<!--{}-->", count); });
  state.SetLabel("limit 4 ms");
}
BENCHMARK(build1750ElementsOfANewTemplate)->Unit(benchmark::kMillisecond);

/// The same without a repeated element.
void build1750WrittenOutElements(benchmark::State& state) {
  std::string page = std::string(kCardStyles) + R"(<div class="page">)";
  for (int i = 0; i < 250; ++i) page.append(R"(<div class="card">)").append(kCardContent);
  page += "</div>";
  // No offers are needed, as nothing in this text repeats over them. The cards are joined before
  // the timing starts; only the short comment is appended within it.
  openPages(state, 0, [&](int count) { return page + fmt::format("<!--{}-->", count); });
  state.SetLabel("limit 5.4 ms");
}
BENCHMARK(build1750WrittenOutElements)->Unit(benchmark::kMillisecond);

void openAListOf1000(benchmark::State& state) {
  openPages(state, 1000, [](int) { return kList; });
  state.SetLabel("limit 16 ms");
}
BENCHMARK(openAListOf1000)->Unit(benchmark::kMillisecond);

/// Half of the bindings are plain fields, half need a calculation.
void watch1000UnchangedBindings(benchmark::State& state) {
  const Ref<Shop> shop = make<Shop>(500);
  Ref<HtmlPage> page = open(R"(<div><div *for="let offer in self.offers"><p>{{offer.name}}</p>
      <p *enabled="offer.price <= self.balance">Buy</p></div></div>)",
                            shop.get());
  settleAndPaint();
  // 500 rows with two bindings each make 1,000, and the repetition itself accounts for one more.
  // After SkipWithError the loop below does not run.
  if (BindingWatch::the().size() != 1001) state.SkipWithError("not 1,000 bindings");
  for (auto _ : state) BindingWatch::the().update();
  close(page);
  state.SetLabel("limit 0.2 ms");
}
BENCHMARK(watch1000UnchangedBindings)->Unit(benchmark::kMillisecond);

/// From the controller's field to the finished picture.
void changeOneRowOf1000(benchmark::State& state) {
  const Ref<Shop> shop = make<Shop>(1000);
  Ref<HtmlPage> page = open(kList, shop.get());
  settleAndPaint();
  std::size_t told = 0;
  // The second child of a row is its price. The handler refers to a local counter, so the page has
  // to be closed before this function returns.
  for (const Ref<Widget>& row : page->root()->children())
    connect(nullptr, row->children()[1]->textChanged, [&told] { ++told; });
  int count = 0;
  for (auto _ : state) {
    ++count;
    // The first prices end at 99,900, so 100,001 and up are new to any row, and a row that comes
    // round again gets a price 1,000 higher. The first iteration changes row 1, the thousandth row
    // 0.
    shop->offers[static_cast<std::size_t>(count % 1000)]->setPrice(100'000 + count);
    BindingWatch::the().update();
    settleAndPaint();
  }
  // One changed price must give exactly one changed text, so a missed update fails here as well as
  // a touched neighbour.
  if (told != static_cast<std::size_t>(count)) state.SkipWithError("other rows were touched");
  close(page);
  state.SetLabel("limit 1 ms");
}
BENCHMARK(changeOneRowOf1000)->Unit(benchmark::kMillisecond);

Ref<HtmlPage> openLongList(Object& controller) {
  // The list is set as a field of a plain object, so reading it does not pass through the property
  // of Shop, which would copy 100,000 references each time. The Shop itself is gone after this
  // statement.
  controller.set("offers", toValue(Shop(100'000).offers));
  return open(R"(<list style="height: 600px"><div *for="let offer in self.offers">
      <p class="grow">{{offer.name}}</p><p>{{offer.price}}</p></div></list>)",
              &controller);
}

/// One poll of the bindings and one frame.
void watchAnUnchangedListOf100000(benchmark::State& state) {
  const Ref<Object> controller = make<Object>();
  Ref<HtmlPage> page = openLongList(*controller);
  for (auto _ : state) {
    BindingWatch::the().update();
    settleAndPaint();
  }
  // Counted after the loop, to show how many elements exist for the 100,000 items.
  state.counters["elements"] = static_cast<double>(findAll(*page->root(), ":node-all").size());
  close(page);
  state.SetLabel("limit 0.02 ms");
}
BENCHMARK(watchAnUnchangedListOf100000)->Unit(benchmark::kMillisecond);

/// As when the slider is dragged: every row shows another item.
void jumpThroughAListOf100000(benchmark::State& state) {
  const Ref<Object> controller = make<Object>();
  Ref<HtmlPage> page = openLongList(*controller);
  auto& bar = page->root()->find<ScrollBar>("scrollBar");
  for (auto _ : state) {
    // The remainder keeps the jumps going round: from 0, step 244 reaches 1,897,588 and step 245
    // wraps to 5,365.
    bar.setValue(static_cast<double>((bar.value() + 7777) % 1'900'000));
    settleAndPaint();
  }
  close(page);
  state.SetLabel("limit 1 ms");
}
BENCHMARK(jumpThroughAListOf100000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn
