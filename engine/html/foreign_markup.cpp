#include "engine/html/foreign_markup.h"

#include <algorithm>

#include "engine/html/html_page.h"
#include "engine/system/web_address.h"

namespace qn {

namespace {

constexpr std::string_view kPhrases[] = {"a", "img", "b", "strong", "i", "em", "u", "font", "span"};
constexpr std::string_view kBlocks[] = {"p",     "br",    "ul",  "ol", "li", "table", "tr", "td",     "th",
                                        "tbody", "thead", "div", "h1", "h2", "h3",    "h4", "center", "hr"};
constexpr std::string_view kAttributes[] = {"style", "width",       "height",      "src",     "alt",     "href",
                                            "align", "valign",      "border",      "title",   "vspace",  "hspace",
                                            "color", "cellpadding", "cellspacing", "colspan", "rowspan", "bgcolor"};

constexpr std::string_view kLinkCall = "self:openContentLink(";

template <std::size_t N>
bool isIn(const std::string_view (&list)[N], std::string_view name) {
  return std::ranges::find(list, name) != std::end(list);
}

void sanitize(HtmlNode& page, int& roomForPictures) {
  std::vector<HtmlNode> kept;
  for (HtmlNode& node : page.children) {
    if (node.tag == "script" || node.tag == "style" || node.tag == "title") continue;
    sanitize(node, roomForPictures);
    if (!node.isText() && !isIn(kPhrases, node.tag) && !isIn(kBlocks, node.tag)) {
      std::ranges::move(node.children, std::back_inserter(kept));
      continue;
    }
    // Nothing runs on a click; followForeignLink reads the one call that a link may make.
    for (auto& [name, value] : node.attributes)
      if (node.tag == "a" && name == "onclick" && value.starts_with(kLinkCall)) name = "href";
    if (const std::string* source = node.attribute("src");
        node.tag == "img" && !(source && isWebAddress(*source) && roomForPictures-- > 0))
      continue;
    std::erase_if(node.attributes, [](const auto& attribute) { return !isIn(kAttributes, attribute.first); });
    node.name = node.tag;
    kept.push_back(std::move(node));
  }
  page.children = std::move(kept);
}

bool isOneParagraph(const HtmlNode& page) {
  return std::ranges::all_of(page.children, [](const HtmlNode& node) {
    return node.isText() || (isIn(kPhrases, node.tag) && isOneParagraph(node));
  });
}

}  // namespace

void sanitizeForeignMarkup(HtmlNode& page) {
  int mostPictures = 32;
  sanitize(page, mostPictures);
  if (page.children.empty() || !isOneParagraph(page)) return;
  HtmlNode lines;
  lines.tag = lines.name = "div";
  lines.attributes = {{"style", "white-space: pre-line"}};
  lines.children = std::move(page.children);
  page.children = {std::move(lines)};
}

void followForeignLink(Widget& clicked, const std::string& link) {
  const std::string_view text = trim(link);
  if (!text.starts_with(kLinkCall) || !text.ends_with(')')) return;
  const auto number = toNumber(text.substr(kLinkCall.size(), text.size() - kLinkCall.size() - 1));
  const Ref<HtmlPage> page = HtmlPage::of(clicked);
  if (!number || !page || !page->controller()) return;
  const Value which(roundToWhole(*number));
  try {
    page->controller()->call("openContentLink", {&which, 1});
  } catch (const std::exception& failure) {
    warning("{}: {}", link, failure.what());
  }
}

}  // namespace qn
