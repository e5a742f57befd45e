#include "modules/client_entergame/token_dialog.h"

#include "engine/base/translate.h"
#include "engine/toolkit/text_edit.h"

namespace qn::client_entergame {

namespace {
constexpr int kLongest = 8, kWidth = 350, kAround = 16, kFieldHeight = 22;
}

Ref<MessageBox> askForToken(std::function<void(const std::string&)> entered, std::function<void()> cancelled) {
  const Ref<MessageBox> dialog = Widget::create<MessageBox>("MessageBoxWindow", &root());
  const BoxAction cancel = [cancelled](MessageBox& box) {
    box.destroy();
    cancelled();
  };
  const BoxAction accept = [entered](MessageBox& box) {
    auto& field = box.find<TextEdit>("tokenEdit");
    const std::string token(trim(field.text()));
    if (!token.empty()) {
      box.destroy();
      return entered(token);
    }
    const Ref<MessageBox> missing = displayErrorBox(tr("Error"), tr("Token is required."));
    connect(missing.get(), box.destroyed, [missing = missing.get()] { missing->destroy(); });
    connect(&box, missing->confirmed, [&box, &field] {
      box.raise();
      field.focus();
    });
  };
  dialog->compose(tr("Two-Factor Authentication"), tr("Please enter a new, valid token:"),
                  {{tr("Cancel"), cancel}, {tr("Ok"), accept}});
  dialog->answerKeys(accept, cancel);

  const Ref<TextEdit> field = Widget::create<TextEdit>("TextEdit", dialog.get());
  field->setId("tokenEdit");
  field->setMaximumLength(kLongest);
  field->anchor(AnchorEdge::Top, "content", AnchorEdge::Bottom);
  field->anchor(AnchorEdge::Left, "parent", AnchorEdge::Left);
  field->anchor(AnchorEdge::Right, "parent", AnchorEdge::Right);
  field->setMargin({.top = 8, .right = kAround, .left = kAround});
  dialog->setWidth(kWidth);
  dialog->WindowWidget::setHeight(dialog->height() + kFieldHeight + 12);
  field->focus();
  return dialog;
}

}  // namespace qn::client_entergame
