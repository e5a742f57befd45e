/*
 * Lets a click on one widget of a set check it and uncheck the one chosen before. Adding a widget
 * swaps its click handlers for one that calls selectWidget, the place where the choice changes and
 * the signal goes out. The group holds its members weakly while their handlers hold the group
 * strongly, so the handlers must be cleared to let it go.
 */
#include "engine/toolkit/library/radio_group.h"

#include <algorithm>

namespace qn {

Class& RadioGroup::type() {
  static Class c = Class::of<RadioGroup>("UIRadioGroup", Object::type())
                       .operation("addWidget", &RadioGroup::addWidget)
                       .operation("removeWidget", &RadioGroup::removeWidget)
                       .operation("selectWidget", &RadioGroup::selectWidget)
                       .operation("clearSelected", &RadioGroup::clearSelected)
                       .property("selectedWidget", &RadioGroup::selectedWidget)
                       .property("widgets", &RadioGroup::widgets)
                       .property("firstWidget", &RadioGroup::firstWidget)
                       // A script may go on to ask it, or fill it again.
                       .operation("destroy", &RadioGroup::releaseWidgets)
                       .signal(&RadioGroup::selectionChanged);
  return c;
}

void RadioGroup::addWidget(Widget& widget) {
  widgets_.emplace_back(&widget);
  widget.clicked.replace();
  connect(this, widget.clicked, [group = Ref<RadioGroup>(this), &widget] { group->selectWidget(&widget); });
}

void RadioGroup::removeWidget(Widget& widget) {
  if (selected_.get() == &widget) clearSelected();
  widget.clicked.clear();
  std::erase_if(widgets_, [&](const Weak<Widget>& member) { return !member || member.get() == &widget; });
}

void RadioGroup::selectWidget(Widget* widget, bool silent) {
  const Ref<Widget> now(widget), before(selected_.get());
  if (now == before) return;
  // Stored before either setChecked, so that a handler asking for the selection, or choosing the
  // same widget again, finds the new state and the nested call returns at once.
  selected_ = Weak<Widget>(widget);
  if (before) before->setChecked(false);
  if (now) now->setChecked(true);
  if (!silent) selectionChanged(*this, now.get(), before.get());
}

Widget* RadioGroup::firstWidget() const {
  auto found = std::ranges::find_if(widgets_, [](const Weak<Widget>& member) { return bool(member); });
  return found == widgets_.end() ? nullptr : found->get();
}

std::vector<Widget*> RadioGroup::widgets() const {
  std::vector<Widget*> living;
  for (const Weak<Widget>& member : widgets_)
    if (member) living.push_back(member.get());
  return living;
}

void RadioGroup::releaseWidgets() {
  // The loop walks a list taken out of the group, which is already empty when the first handler
  // goes.
  for (const Weak<Widget>& member : std::exchange(widgets_, {}))
    if (member) member->clicked.clear();
}

void RadioGroup::destroy() {
  // The handlers may hold the last references; without this one the group could be gone before
  // Object::destroy.
  const Ref<RadioGroup> kept(this);
  releaseWidgets();
  Object::destroy();
}

}  // namespace qn
