/*
 * Keeps a panel's widgets in step with a stored list of texts. Changes go into record_ first, and
 * refresh() then rebuilds the chooser, the switch and the derived class's view from it and saves.
 * Configs are known by position, so a removal has to correct all positions held elsewhere: those
 * of open dialogs and those stored for other characters.
 */
#include "mods/game_bot/panels/config_list_panel.h"

#include "engine/base/translate.h"
#include "modules/client_textedit/text_dialog.h"

namespace qn::game_bot {
namespace {

constexpr Color kOnColor{0, 170, 0}, kOffColor{255, 0, 0};
constexpr int kGone = -1;

}  // namespace

// The members depend on their order of declaration: record_ needs kind_, and chooser_ and switch_
// are looked up in ui_.
ConfigListPanel::ConfigListPanel(ScriptSet& set, Widget& parent, Kind kind)
    : set_(set),
      ui_(&createPanel(kind.style, parent)),
      kind_(std::move(kind)),
      record_(set, kind_.storageKey),
      chooser_(&ui_->find<ComboBox>("config")),
      switch_(&ui_->find("enableButton")) {
  connect(this, ui_->destroyed, [this] { destroy(); });
  // The texts are shared by the characters, but which one is active is kept for each.
  set.own().keep(placeOfActive());
  const auto switchOff = [this] {
    setEnabled(false);
    showSwitch();
  };
  if (kind_.role) {
    set.hunt().keepSwitch({"storage", kind_.storageKey});
    set.hunt().add(
        this, *kind_.role, [this] { return isEnabled(); }, switchOff);
  } else {
    record_.keepEnabledByCharacter();
  }
  connect(this, chooser_->optionChanged, [this] {
    // refresh() itself changes the chooser. Without this guard such a change could be stored as
    // the player's choice and start another refresh.
    if (isRefreshing_) return;
    record_.set("activeConfig", chooser_->currentIndex() + 1);
    refresh();
  });
  onClick("enableButton", [this] {
    setEnabled(!isEnabled());
    onSwitched();
  });
  connect(this, ui_->find("add").clicked, [this] {
    editText(kind_.newConfig, tr(kind_.editorTitle), [this](int, const std::string& text) { add(text); });
  });
  onClick("edit", [this] {
    beforeEditing();
    // Needs no test, as onClick() runs this only with an active config. The text is read after
    // beforeEditing(), so it includes what that may have stored.
    editText(*activeConfig(), tr(kind_.editorTitle),
             [this](int config, const std::string& text) { setConfig(config, text); });
  });
  onClick("remove", [this] {
    const auto remove = [self = Weak(this)] {
      if (self) self->removeActive();
    };
    ScriptSet::mark(boxes_.ask(tr("Remove config"), kind_.removeQuestion, {{tr("Yes"), remove}, {tr("No")}}));
  });
}

void ConfigListPanel::setEnabled(bool on) {
  // Compared before the new state is stored, so the hunt hears of real changes only.
  if (kind_.role && on != isEnabled()) set_.hunt().noteSwitch(*kind_.role, on);
  record_.set("enabled", on);
}

void ConfigListPanel::onClick(std::string_view id, std::function<void()> action) {
  connect(this, ui_->find(id).clicked, [this, action = std::move(action)] {
    if (activeConfig()) action();
  });
}

void ConfigListPanel::editText(const std::string& text, const std::string& description,
                               std::function<void(int, const std::string&)> edited) {
  TextDialog::Options options;
  options.multiline = !description.empty();
  if (options.multiline) options.description = description;
  // The answer owns the followed position, which keeps it up to date for as long as the dialog can
  // still answer.
  const auto answer = [self = Weak(this), config = followActive(), edited = std::move(edited)](const std::string& now) {
    if (self) edited(*config, now);
  };
  ScriptSet::mark(needed(loaded<TextDialog>()).show(text, options, answer));
}

std::optional<std::string> ConfigListPanel::config(int position) const {
  const Value config = configs().get(position);
  return config.isNone() ? std::nullopt : std::optional(config.text());
}

std::shared_ptr<const int> ConfigListPanel::followActive() {
  const auto position = std::make_shared<int>(active());
  // The panel holds these positions weakly, and drops those of finished dialogs here so that the
  // list does not grow.
  std::erase_if(followed_, [](const std::weak_ptr<int>& each) { return each.expired(); });
  followed_.push_back(position);
  return position;
}

void ConfigListPanel::setConfig(int position, const std::string& text) {
  if (configs().get(position).isNone()) return;
  configs().set(position, text);
  refresh();
}

void ConfigListPanel::add(const std::string& text) {
  configs().append(text);
  // The new text is the last one, so the length is its position: after three configs it is 4.
  record_.set("activeConfig", configs().length());
  refresh();
}

void ConfigListPanel::removeActive() {
  if (!activeConfig()) return;
  const int removed = active();
  configs().remove(static_cast<std::size_t>(removed));
  // With 2 removed, a dialog on 3 now follows 2, one on 2 gets 0, and one on 1 is unchanged.
  for (const std::weak_ptr<int>& each : followed_)
    if (const auto position = each.lock(); position && *position >= removed)
      *position = *position == removed ? 0 : *position - 1;
  // The stored positions of the other characters point into the same list and shift likewise, but
  // the removed one becomes -1, by which refresh() later knows that their config is gone.
  const LiveTable others = set_.own().ofAll(placeOfActive());
  for (const auto& [name, position] : others.pairs())
    if (position.whole() >= removed) others.set(name, position.whole() == removed ? kGone : position.whole() - 1);
  record_.set("activeConfig", kGone);
  // With a role the switch stays as it is, for refresh() to turn off together with the routes.
  if (!kind_.role) setEnabled(false);
  refresh();
}

void ConfigListPanel::showSwitch() {
  switch_->setText(isEnabled() ? tr("On") : tr("Off"));
  switch_->change(&ComputedStyle::color, isEnabled() ? kOnColor : kOffColor);
}

void ConfigListPanel::refresh() {
  if (isDestroyed()) return;
  const CodeOwnerScope code(&set_);  // also when a dialog of another module answers
  isRefreshing_ = true;
  // Must come before the first config is chosen below, which would overwrite the -1 and let the
  // hunt go on with a config nobody picked.
  if (kind_.role && active() == kGone && isEnabled()) {
    setEnabled(false);
    set_.hunt().endRoutes("the config chosen in \"" + tr(kind_.editorTitle) + "\" is gone.", true);
  }
  showSwitch();
  chooser_->clearOptions();
  for (const Value& config : configs().items())
    chooser_->addOption(configName(config.text()).value_or(tr("Unnamed config")));
  // Covers a first start, a removal and a newly filled list alike. With no configs at all the
  // position stays as it is.
  if (active() <= 0 && !chooser_->options().empty()) record_.set("activeConfig", 1);
  const auto config = activeConfig();
  if (config) chooser_->setCurrentIndex(active() - 1);
  show(config.value_or(""), config.has_value());
  isRefreshing_ = false;
  set_.saveConfig();
}

}  // namespace qn::game_bot
