#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/html/html_page.h"

namespace qn {

struct HtmlNode;

/// Makes windows from HTML templates, whose code and bindings work with a controller:
///
///     <window id="shop" title="Shop" onescape="self:close()">
///       <input *value="self.search">
///       <div class="offer" *for="let offer in self.offers; trackBy: offer.id" onclick="self:buy(offer)">
///         <img *src="offer.picture"> <b>{{offer.name}}</b>
///         <span *if="offer.isNew">New!</span>
///       </div>
///     </window>
///
/// What the controller says is kept up to date, and what the player writes or chooses goes back to its field. Rules
/// stand in "style" elements and in files named by "<link href>", over those for all pages. A template that was loaded
/// before is kept ready.
class HtmlLoader : public Object {
  OBJECT(HtmlLoader)
 public:
  static HtmlLoader& the();

  /// Its rules apply to every page that is loaded from now on.
  void addGlobalStyleSheet(std::string_view path);

  /// A page as the parent's last child; none, with the reason in Widget::failure(), when there is nothing to show. The
  /// path begins beside the controller's module. Start the page once you know its root.
  Ref<HtmlPage> load(std::string_view path, Object* controller, Widget* parent);
  Ref<HtmlPage> loadText(const std::string& text, const std::string& source, Object* controller, Widget* parent);

  /// Adds what the "style" and "link" elements of some markup say.
  void gatherRules(const HtmlNode& in, const std::string& source, std::vector<StyleRule>& rules) const;

 private:
  struct Known {
    std::string text;
    Ref<const PageTemplate> made;
    unsigned madeIn = 0;
  };
  Ref<const PageTemplate> compile(const std::string& text, const std::string& source, const Object* controller) const;
  std::vector<StyleRule> rulesOf(const std::string& path, const std::string& source) const;

  std::vector<StyleRule> global_;
  std::map<std::string, Known, std::less<>> templates_;
};

}  // namespace qn
