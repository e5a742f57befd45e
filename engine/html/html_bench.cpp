// What templates may take, beside what they take.

#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/html/binding_watch.h"
#include "engine/html/html_loader.h"
#include "engine/system/files.h"
#include "engine/toolkit/interface.h"
#include "engine/toolkit/layout_loader.h"

namespace qn {
namespace {

void settleAndPaint() { benchmark::DoNotOptimize(Interface::the().paint().size()); }

/// What a C++ module shows in a row.
class Offer : public Object {
  OBJECT(Offer)
 public:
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
  int balance() const { return 25'000; }
  std::vector<Ref<Offer>> offers;
};
Class& Shop::type() {
  static Class c =
      Class::of<Shop>("Shop", Object::type()).property("balance", &Shop::balance).property("offers", [](Shop& shop) {
        return shop.offers;
      });
  return c;
}

Ref<HtmlPage> open(const std::string& markup, Object* controller) {
  static const bool once = [] {
    Files::the().setWorkFolder(std::filesystem::current_path().string());
    LayoutLoader::the().importStyle("/styles/0-vars.qnui");
    for (const std::string& path : Files::the().listFiles("/styles"))
      if (path.ends_with(".qnui") && !path.ends_with("0-vars.qnui")) LayoutLoader::the().importStyle(path);
    HtmlLoader::the().addGlobalStyleSheet("/styles/html.css");
    HtmlLoader::the().addGlobalStyleSheet("/styles/custom.css");
    return true;
  }();
  (void)once;
  root().setSize({1920, 1080});
  Ref<HtmlPage> page = HtmlLoader::the().loadText(markup, "/bench.html", controller, &root());
  page->start();
  return page;
}

constexpr const char* kLooks = R"(<style>
    .page { display: flex; flex-wrap: wrap; gap: 1px; width: 1920px }
    .card { width: 112px; background: var(--panel); border: 1px solid var(--edge); padding: 3px }
    .card:hover { background: var(--raised) }
    .top { display: flex; gap: 4px }
    .icon { width: 32px; height: 32px; background: var(--bronze) }
    .bar { height: 4px; width: 80%; background: var(--health) }
  </style>)";
constexpr const char* kCard = R"(<div class="top"><div class="icon"></div><div class="names"><p>Dragon lord</p>
    <p>1,250</p></div></div><div class="bar"></div>)";

/// 250 cards of 7 elements, all written out.
std::string writtenPage() {
  std::string markup = kLooks;
  markup += "<div class='page'>";
  for (int i = 0; i < 250; ++i) markup.append("<div class='card'>").append(kCard).append("</div>");
  return markup + "</div>";
}

/// How much there was to make and to paint.
void countAll(benchmark::State& state, const HtmlPage& page) {
  state.counters["elements"] = static_cast<double>(findAll(*page.root(), ":node-all").size());
  state.counters["quads"] = static_cast<double>(Interface::the().paint().size() / 4);
}

void close(Ref<HtmlPage>& page) {
  page->destroy();
  page = nullptr;
  BindingWatch::the().update();
  settleAndPaint();
}

/// As a player opens a window: its template is known.
void build1750Elements(benchmark::State& state) {
  const std::string markup = writtenPage();
  const Ref<Shop> shop = make<Shop>(0);
  Ref<HtmlPage> first = open(markup, shop.get());
  settleAndPaint();
  close(first);
  for (auto _ : state) {
    Ref<HtmlPage> page = open(markup, shop.get());
    settleAndPaint();
    state.PauseTiming();
    countAll(state, *page);
    close(page);
    state.ResumeTiming();
  }
  state.SetLabel("limit 4 ms");
}
BENCHMARK(build1750Elements)->Unit(benchmark::kMillisecond);

/// The same number from a list, with a template that was never read before.
void build1750ElementsOfANewTemplate(benchmark::State& state) {
  const Ref<Shop> shop = make<Shop>(250);
  int count = 0;
  for (auto _ : state) {
    Ref<HtmlPage> page =
        open(fmt::format("{}<!--{}--><div class='page'><div class='card' *for='let offer in self.offers'>{}</div></div>",
                         kLooks, ++count, kCard),
             shop.get());
    settleAndPaint();
    state.PauseTiming();
    countAll(state, *page);
    close(page);
    state.ResumeTiming();
  }
  state.SetLabel("limit 4 ms");
}
BENCHMARK(build1750ElementsOfANewTemplate)->Unit(benchmark::kMillisecond);

/// 1,000 rows of three elements, with two texts that follow a field.
void openAListOf1000(benchmark::State& state) {
  const Ref<Shop> shop = make<Shop>(1000);
  for (auto _ : state) {
    Ref<HtmlPage> page = open(
        R"(<div><div class="row" *for="let offer in self.offers"><p>{{offer.name}}</p><p>{{offer.price}}</p></div></div>)",
        shop.get());
    settleAndPaint();
    state.PauseTiming();
    close(page);
    state.ResumeTiming();
  }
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
  if (BindingWatch::the().size() != 1001) state.SkipWithError("not 1,000 bindings");
  for (auto _ : state) BindingWatch::the().update();
  close(page);
  state.SetLabel("limit 0.2 ms");
}
BENCHMARK(watch1000UnchangedBindings)->Unit(benchmark::kMillisecond);

/// From the controller's field to the finished picture.
void changeOneRowOf1000(benchmark::State& state) {
  const Ref<Shop> shop = make<Shop>(1000);
  Ref<HtmlPage> page = open(
      R"(<div><div class="row" *for="let offer in self.offers"><p>{{offer.name}}</p><p>{{offer.price}}</p></div></div>)",
      shop.get());
  settleAndPaint();
  std::size_t told = 0;
  for (const Ref<Widget>& row : page->root()->children())
    connect(nullptr, row->children()[1]->textChanged, [&told] { ++told; });
  int count = 0;
  for (auto _ : state) {
    ++count;
    shop->offers[static_cast<std::size_t>(count % 1000)]->setPrice(100'000 + count);
    BindingWatch::the().update();
    settleAndPaint();
  }
  if (told != static_cast<std::size_t>(count)) state.SkipWithError("other rows were touched");
  close(page);
  state.SetLabel("limit 1 ms");
}
BENCHMARK(changeOneRowOf1000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn
