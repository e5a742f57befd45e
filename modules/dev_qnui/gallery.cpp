/*
 * Opens a window and fills it with one row per style, each in an event of its own. The queue is
 * made at the start: a header for each file, then that file's definitions. stepSoon ties the next
 * step to the window, step takes one entry and asks for another, and finish reports once the queue
 * is used up. The state of a run lies in build_, which close empties.
 */
#include "modules/dev_qnui/gallery.h"

#include "engine/toolkit/layout_loader.h"

namespace qn::dev_qnui {

namespace {
constexpr int kMaxSampleHeight = 90, kLeastRowHeight = 26;
}

void Gallery::open() {
  close();
  window_ = loadLayout("/modules/dev_qnui/dev_qnui_gallery");
  // The queue and the index point into these documents, so the vector must not change or go before
  // them.
  build_ = {.files = std::make_shared<std::vector<StyleFile>>(readStyleFiles())};
  for (const StyleFile& file : *build_.files) {
    build_.queue.push_back({&file, nullptr});
    for (const MarkupNode* definition : file.document.styleDefs()) {
      build_.queue.push_back({&file, definition});
      // A later definition of the same name takes the place of an earlier one. One without a base
      // is not indexed, and renderStyle passes over it too.
      if (const auto [name, base] = styleNamesOf(*definition); !base.empty()) build_.index[name] = definition;
    }
  }
  window_->focus();
  window_->find("galleryCount").setText("building...");
  status_.say(fmt::format("Style gallery: building {} entries...", build_.queue.size()));
  stepSoon();
}

void Gallery::close() {
  if (const Ref<Widget> window = window_.get()) window->destroy();  // and with it the next step
  build_ = {};
}

void Gallery::stepSoon() {
  scheduleEvent(
      window_.get(), [this] { step(); }, 1);
}

void Gallery::step() {
  if (build_.next == build_.queue.size()) return finish();
  const auto files = build_.files;  // a script that hears of the new sample may close the gallery
  // next moves on before the work, so an entry that throws is not tried again.
  const Entry entry = build_.queue[build_.next++];
  if (!entry.definition) {
    Widget::createNeeded("QnuiGalleryHeader", &window_->find("galleryList"))
        ->setText(fmt::format("{}   ({})", entry.file->path, entry.file->document.styleDefs().size()));
  } else {
    // A failure costs one style and not the whole build.
    try {
      renderStyle(entry);
    } catch (const std::exception& failure) {
      build_.broken.push_back({entry.definition->tag, entry.file->path, fmt::format("error: {}", failure.what())});
    }
  }
  window_->find("galleryCount").setText(fmt::format("building {}/{}", build_.next, build_.queue.size()));
  stepSoon();
}

void Gallery::renderStyle(const Entry& entry) {
  const StyleNames names = styleNamesOf(*entry.definition);
  if (names.base.empty()) return;
  const Ref<Widget> row = Widget::createNeeded("QnuiGalleryRow", &window_->find("galleryList"));
  Widget& label = row->find("styleName");
  label.setText(fmt::format("{}  <  {}", names.name, names.base));
  // A sample is tried only when the check finds no problem. If it still comes back null, the
  // general reason below is given.
  const Refusal problem = styleProblem(build_.index, names.name);
  if (Widget* sample = problem ? nullptr : makeSample(names.name, row->find("sampleSlot"), {120, 18})) {
    sample->anchor(AnchorEdge::Left, "parent", AnchorEdge::Left);
    // Centred, a tall sample would lose as much above as below. At a height of 200 the margin
    // below is (200 - 90) / 2 = 55, which brings its upper edge into view.
    sample->anchor(AnchorEdge::VerticalCenter, "parent", AnchorEdge::VerticalCenter);
    // Of a window that is cut, the title bar says most.
    if (sample->height() > kMaxSampleHeight)
      sample->setMargin(&Borders::top, (sample->height() - kMaxSampleHeight) / 2);
    // A sample 200 high gives a row of 96, and one 10 high gives 16, raised to 26.
    row->setHeight(std::max(std::min(sample->height(), kMaxSampleHeight) + 6, kLeastRowHeight));
    ++build_.shown;
    return;
  }
  const std::string reason = problem.value_or("needs a specific parent or setup");
  label.setText(fmt::format("{}   ({})", label.text(), reason));
  label.setTooltip(fmt::format("{}: {}", names.name, reason));
  label.change(&ComputedStyle::color, Color::parse("#ff8080"));
  label.anchor(AnchorEdge::Right, "parent", AnchorEdge::Right);
  build_.broken.push_back({names.name, entry.file->path, reason});
}

void Gallery::finish() {
  // Headers and definitions without a base are in neither number: 2 files with 5 styles each queue
  // 12 entries, but at most 10 are counted here.
  const std::size_t failed = build_.broken.size();
  window_->find("galleryCount")
      .setText(fmt::format("{} rendered in {} files   |   {} could not render", build_.shown,
                           needed(build_.files.get()).size(), failed));
  if (failed) info("[dev_qnui] {} style(s) in data/styles cannot be instantiated:", failed);
  for (const Broken& style : build_.broken) info("  {:<34} {:<34} {}", style.name, style.file, style.reason);
  status_.say(
      fmt::format("Style gallery: {} live samples, {} broken (listed in the terminal, Ctrl+T).", build_.shown, failed));
}

}  // namespace qn::dev_qnui
