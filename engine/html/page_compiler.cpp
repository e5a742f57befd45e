/*
 * Turns parsed HTML nodes into the parts from which a page is built. compile() hands the nodes to
 * addChildren(), which splits texts into words with addText(), dissolves simple phrases with
 * mergeInline() and makes parts of other nodes with element(), which calls addChildren() again for
 * what is inside. Parts reach their list through place(), which adds the table boxes that are
 * missing. Surroundings carry what is inherited from outside, while Content holds the state of the
 * list being filled: a pending blank, the link, the colour and the last added box.
 */
#include "engine/html/page_compiler.h"

#include <algorithm>

#include "engine/toolkit/library/button.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/scroll_area.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/toolkit/text_edit.h"

namespace qn {

namespace {

bool isBlank(char c) { return c == ' ' || c == '\n' || c == '\t' || c == '\r' || c == '\f'; }

ElementFacts factsOf(const HtmlNode& node) {
  ElementFacts facts{node.tag, {}, {}, node.attributes};
  if (const std::string* id = node.attribute("id")) facts.id = *id;
  if (const std::string* given = node.attribute("class")) {
    const std::string classes = collapseBlanks(*given);
    for (std::string_view name : words(classes)) facts.classes.emplace_back(name);
  }
  return facts;
}

/// The text as lines that end where it keeps its breaks, with the blanks that show.
std::vector<std::string> linesOf(const std::string& text, WhiteSpace how) {
  // Where neither lines nor blanks are kept, "a  b\n c" is the one line "a b c". Where just the
  // lines are kept, it becomes "a b" and "c".
  std::vector<std::string> lines;
  for (std::string_view line : how.keepsLines ? split(text, '\n') : std::vector<std::string_view>{text})
    lines.push_back(how.keepsBlanks ? std::string(line) : collapseBlanks(line));
  return lines;
}

/// Of an element that holds nothing but text.
std::string textOf(const HtmlNode& node, WhiteSpace how = {}) {
  std::vector<std::string> parts(1);  // between its "br"
  // Any child that is not a text counts as a break: "a<br>b" gives the parts "a" and "b", then
  // "a\nb\n", and the last newline is taken off below.
  for (const HtmlNode& child : node.children)
    child.isText() ? void(parts.back() += child.text) : void(parts.emplace_back());
  std::string text;
  for (const std::string& part : parts)
    for (const std::string& line : linesOf(part, how)) text.append(line).append("\n");
  text.pop_back();
  if (how.keepsLines && text.ends_with('\n')) text.pop_back();  // nothing begins behind the last break
  return text;
}

/// Whether nothing stands beside it in its line.
bool isAlone(const HtmlNode& node, const std::vector<HtmlNode>& among) {
  // Compares addresses, so the node must be an element of this very list and not a copy.
  return std::ranges::all_of(among, [&](const HtmlNode& other) {
    return &other == &node || (other.isText() && collapseBlanks(other.text).empty());
  });
}

/// The cells that it takes.
std::shared_ptr<const BoxVariants> spanning(std::shared_ptr<const BoxVariants> boxes, const HtmlNode& node) {
  auto number = [&](const char* name) {
    const std::string* text = node.attribute(name);
    // A missing or unreadable number counts as 1, and the rest is held between 1 and 100: "0"
    // gives 1, "500" gives 100.
    return text ? static_cast<int>(std::clamp(toNumber(*text).value_or(1), 1.0, 100.0)) : 1;
  };
  const int columns = number("colspan"), rows = number("rowspan");
  if (columns == 1 && rows == 1) return boxes;
  // The boxes are shared with other elements of the same style, so the spans go into a copy.
  auto wide = std::make_shared<BoxVariants>(*boxes);
  for (BoxRules& rules : wide->rules) rules.columns = columns, rules.rows = rows;
  return wide;
}

/// Whether something in it is compiled, whose faults are reported with its place.
bool hasCode(const HtmlNode& node) {
  // Looks at the element and its direct children. Elements further down are asked when they are
  // compiled themselves.
  return node.tag == "script" ||
         std::ranges::any_of(node.attributes,
                             [](const auto& a) { return a.first.starts_with('*') || a.first.starts_with("on"); }) ||
         std::ranges::any_of(node.children, [](const HtmlNode& child) {
           return child.tag == "option" || child.text.find("{{") != child.text.npos;
         });
}

bool isOneRepeat(const std::vector<Ref<const PagePart>>& parts) {
  return parts.size() == 1 && parts[0]->repeat && !parts[0]->repeat->filter && parts[0]->repeat->row->style;
}

}  // namespace

// True for an element without children too, which is why element() also checks whether the text is
// empty.
bool PageCompiler::isTextOnly(const HtmlNode& node) {
  return std::ranges::all_of(node.children, [](const HtmlNode& child) { return child.isText() || child.tag == "br"; });
}

std::string collapseBlanks(std::string_view text) {
  std::string collapsed;
  for (std::string_view word : words(text)) collapsed.append(collapsed.empty() ? "" : " ").append(word);
  return collapsed;
}

TemplatePlace PageCompiler::placeOf(const HtmlNode& node) const {
  const std::string* id = node.attribute("id");
  return {"Controller: " + options_.controller + " | " + options_.source + ":" + std::to_string(node.line),
          id ? *id : std::string(), node.markup};
}

std::vector<Ref<const PagePart>> PageCompiler::compile(const std::vector<HtmlNode>& nodes, const Surroundings& around) {
  std::vector<Ref<const PagePart>> parts;
  // The content refers to the list, so what is gathered in it is what gets returned.
  Content content{parts, around.display};
  addChildren(nodes, around, content);
  return parts;
}

// Elements

Ref<PagePart> PageCompiler::element(const HtmlNode& node, const Surroundings& around) {
  if (const std::string* rule = node.attribute("*for"); rule && !options_.isForeign)
    return repeated(node, *rule, around);

  Ref<PagePart> part = new PagePart;
  if (hasCode(node)) part->place = placeOf(node);
  if (!options_.isInserted) part->line = node.line;
  // mergeInline() may have looked up the style of this very node just before. The field is cleared
  // at once, because the children compiled below use it as well.
  const Known known = std::exchange(next_, {});
  const bool isKnown = known.node == &node;
  const auto facts = isKnown ? known.facts : std::make_shared<const ElementFacts>(factsOf(node));
  part->facts = facts;
  // A script returns without a style or boxes, and place() therefore adds it as it is, with no
  // table box around it.
  if (node.tag == "script") {
    part->script = statements(node.text, {}, part->place, {"self"}, around.rowNames);
    return part;
  }

  const Styled& styled = isKnown ? *known.styled : styleOf(node, *facts, around);
  Class& type = styled.style->type();
  const WhiteSpace whiteSpace = styled.inherited->whiteSpace;
  part->boxes = spanning(styled.boxes, node);
  part->scrolls = styled.scrolls;
  part->passesClicks = styled.passesClicks;

  std::vector<Attribute> own = readAttributes(node, *part, type, around);
  const bool isChoice = type.isA(ComboBox::type());
  const bool holdsText = !type.isA(WindowWidget::type()) && isTextOnly(node);
  // A text edit takes the text of its first child as it was written, with its blanks and line
  // breaks.
  const std::string text = !holdsText                                             ? std::string()
                           : type.isA(TextEdit::type()) && !node.children.empty() ? node.children[0].text
                                                                                  : textOf(node, whiteSpace);
  if (isChoice) {
    for (const HtmlNode& option : node.children) {
      if (option.tag != "option") continue;
      const std::string shown = textOf(option);
      // Without a "value" the shown text is also the data: "<option>Two</option>" gives "Two" for
      // both. If several options are selected, the last one wins.
      const std::string* value = option.attribute("value");
      part->options.emplace_back(boundText(shown, *part, around), value ? *value : shown);
      if (option.attribute("selected")) part->chosenOption = part->options.back().second;
    }
  } else if (!text.empty()) {
    // In a foreign template "{{" is ordinary text. A plain element keeps fixed text in its part
    // and can share its style, while another widget gets it as an attribute, which costs a style
    // of its own.
    if (text.find("{{") != text.npos && !options_.isForeign)
      part->values.push_back(boundText(text, *part, around));
    else if (isPlainElement(type))
      part->text = text;
    else
      own.emplace_back("text", Value(text), type);
  }
  // readAttributes() may have bound the text already, and then the element has a text although
  // nothing is written inside it.
  const bool hasText =
      holdsText && (!text.empty() || std::ranges::find(part->values, "text", &BoundValue::name) != part->values.end());
  const bool isBox = isPlainElement(type) || type.isA(WindowWidget::type()) || type.isA(ScrollArea::type());
  // An empty box is still a container, since children may be added to it. Another kind of widget
  // becomes one when it holds more than text and breaks.
  if (!isChoice && !hasText && (isBox || !holdsText)) {
    const bool isList = type.isA(ListView::type());  // it places its rows itself
    part->isContainer = !isList;
    Surroundings inner{around.elements, part->boxes->always().display, styled.inherited, around.rowNames};
    // A bare pointer, valid because the part and the local variable both hold the facts while the
    // children are compiled.
    inner.elements.push_back(facts.get());
    Content content{part->children, inner.display, part->link};
    addChildren(node.children, inner, content);
    if (isList && !isOneRepeat(part->children)) {
      warning("{}: a list holds one element, with \"*for\" and without \"if:\".", placeOf(node).source);
      part->children.clear();
    }
    part->propagatesColor = styled.changesColor || type.isA(Button::type());
  }
  part->style = styled.style;
  if (own.empty()) return part;
  // A style for it alone, which is dear: what most elements have is set on their widgets.
  const Ref<Style> style =
      new Style(*styled.style, type, styled.style->name(), options_.source + ":" + std::to_string(node.line));
  for (const Attribute& attribute : own) style->add(attribute);
  style->finish();
  part->style = style;
  return part;
}

void PageCompiler::addChildren(const std::vector<HtmlNode>& nodes, const Surroundings& around, Content& to) {
  for (const HtmlNode& node : nodes) {
    if (node.isText()) {
      addText(node, around, to);
      continue;
    }
    if (node.tag == "style" || node.tag == "link" || node.tag == "meta" || node.tag == "title") continue;
    // In a flex container each child is an item of its own, and a child that is alone in its line
    // has no words to join. Both stay elements.
    if (to.display != DisplayKind::Flex && !isAlone(node, nodes) && mergeInline(node, around, to)) continue;
    const Ref<PagePart> part = element(node, around);
    // The blanks at the ends of a phrase stand around it.
    const bool isPhrase = part->boxes && part->boxes->always().display == DisplayKind::Inline &&
                          !node.children.empty() && node.children.front().isText() && node.children.back().isText();
    // In "a<span id="n"> b </span>c" the span counts as spaced from "a", and the line below leaves
    // a blank pending for "c".
    part->isSpaced = to.isSpaced || (isPhrase && isBlank(node.children.front().text.front()));
    to.isSpaced = isPhrase && isBlank(node.children.back().text.back());
    place(part, around, to);
  }
}

namespace {

/// The box that a browser adds around a part of a table that stands elsewhere, or something else that stands in a
/// table; None: it needs none.
DisplayKind missingBox(DisplayKind around, DisplayKind inside) {
  using enum DisplayKind;
  // A row takes cells, and a table or row group takes rows. Elsewhere a cell asks for a row first,
  // and that row asks for a table when it is placed in turn.
  if (inside == None) return None;
  if (around == Row) return inside == Cell ? None : Cell;
  const bool isRow = inside == Row || inside == RowGroup;
  if (around == Table || around == RowGroup) return isRow ? None : Row;
  return inside == Cell ? Row : isRow ? Table : None;
}

}  // namespace

void PageCompiler::place(Ref<const PagePart> part, const Surroundings& around, Content& to) {
  // A repeat has no box itself, so the box of its row decides.
  const BoxVariants* boxes = part->repeat ? part->repeat->row->boxes.get() : part->boxes.get();
  const bool isPlaced = boxes && !boxes->always().isAbsolute;
  const DisplayKind missing = isPlaced ? missingBox(to.display, boxes->always().display) : DisplayKind::None;
  if (missing == DisplayKind::None) {
    // A part that fits here ends the added box, and a cell after it starts a new one. Scripts and
    // absolute elements leave the box open, as they take no place in the flow.
    if (isPlaced) to.added = nullptr;
    to.parts.push_back(std::move(part));
    return;
  }
  // Neighbours that lack the same box share it: two cells in a row end up in one added row.
  if (!to.added || to.added->display != missing) {
    HtmlNode box;
    box.tag = box.name = "box";
    box.attributes = {{"style", missing == DisplayKind::Table ? "display: table"
                                : missing == DisplayKind::Row ? "display: table-row"
                                                              : "display: table-cell"}};
    const Ref<PagePart> made = element(box, around);
    // The added box may need one too. For a cell in a block, a row is made here, and placing it
    // makes a table around it. This comes before "added" is set, because placing changes that
    // field.
    place(made, around, to);
    // Refers to the children of the box, which lives on in the list that it was placed in.
    to.added = std::make_shared<Content>(made->children, missing);
  }
  // What is inside may still lack a box: a word directly in a table got a row above, and gets a
  // cell within that row here.
  place(std::move(part), around, *to.added);
}

/// Merges the words of an inline element such as "<b>" into the surrounding text, so that lines can break inside it.
/// One that code may ask for, or that is more than coloured words, stays an element of its own.
bool PageCompiler::mergeInline(const HtmlNode& node, const Surroundings& around, Content& to) {
  const bool isNamed = std::ranges::any_of(node.attributes, [&](const auto& attribute) {
    const std::string& name = attribute.first;
    // In a foreign template just "title" keeps an element apart. Elsewhere each attribute but
    // these three does, including an id, an event or a "*if".
    return options_.isForeign ? name == "title" : name != "class" && name != "style" && name != "color";
  });
  if (isNamed || node.children.empty() || node.tag == "script") return false;
  const auto facts = std::make_shared<const ElementFacts>(factsOf(node));
  const Styled& styled = styleOf(node, *facts, around);
  if (!styled.isPhrase) {
    // addChildren() calls element() for this node next, which then need not look up the style
    // again.
    next_ = {&node, facts, &styled};
    return false;
  }

  // The display stays that of the outer element, because the words go into its content and not
  // into a box of their own.
  Surroundings inner{around.elements, around.display, styled.inherited, around.rowNames};
  inner.elements.push_back(facts.get());
  // An address can occur here in foreign templates alone, since elsewhere "href" already counts as
  // a name above.
  const std::string* address = node.attribute("href");
  const std::string link = std::exchange(to.link, address ? *address : to.link);
  const bool ownsColor = std::exchange(to.ownsColor, to.ownsColor || styled.boxes->always().ownsColor);
  addChildren(node.children, inner, to);
  // Link and colour hold for the words inside and are put back. A pending blank is left as it is,
  // because it belongs before whatever follows.
  to.link = link;
  to.ownsColor = ownsColor;
  return true;
}

/// A text between elements: word by word where lines break, so that pictures and links stand among them.
void PageCompiler::addText(const HtmlNode& node, const Surroundings& around, Content& to) {
  const WhiteSpace how = around.inherited->whiteSpace;
  const std::vector<std::string> lines = linesOf(node.text, how);
  for (std::size_t i = 0; i < lines.size(); ++i) {
    if (i > 0) {
      HtmlNode lineBreak;
      lineBreak.tag = lineBreak.name = "br";
      place(element(lineBreak, around), around, to);
      // The new line starts without a blank, whatever the line before it left behind.
      to.isSpaced = false;
    }
    const std::string& line = lines[i];
    if (line.empty()) {
      // A text of nothing but blanks, as between two elements, makes no word but separates its
      // neighbours.
      to.isSpaced |= !node.text.empty() && !how.keepsLines;
      continue;
    }
    // Where blanks are kept they are part of the line itself, and a pending one would show twice.
    to.isSpaced |= i == 0 && !how.keepsBlanks && isBlank(node.text.front());
    // A text with code stays one part, because its words are not known before it is read.
    if (line.find("{{") != line.npos && !options_.isForeign) {
      const Ref<PagePart> part = word({}, around, to);
      part->place = placeOf(node);
      part->values.push_back(boundText(line, *part, around));
      place(part, around, to);
    } else if (to.display != DisplayKind::Flex && how.wraps && !how.keepsBlanks) {
      // "red  fox " gives "red" and a spaced "fox", and its last blank stays pending for the next
      // element.
      for (std::string_view piece : words(line)) {
        place(word(std::string(piece), around, to), around, to);
        to.isSpaced = true;
      }
    } else {
      place(word(line, around, to), around, to);
    }
    to.isSpaced = !how.keepsBlanks && isBlank(node.text.back());
  }
}

Ref<PagePart> PageCompiler::word(const std::string& text, const Surroundings& around, const Content& in) {
  // All words share these empty facts. Their empty tag is how PageLayout::counts() tells words
  // from elements.
  static const auto* none = new std::shared_ptr<const ElementFacts>(std::make_shared<ElementFacts>());
  const Styled& styled = styleOfWords(around, !in.link.empty(), in.ownsColor);
  Ref<PagePart> part = new PagePart;
  part->facts = *none;
  part->style = styled.style;
  part->boxes = styled.boxes;
  part->isSpaced = in.isSpaced;
  part->text = text;
  part->link = in.link;
  return part;
}

}  // namespace qn
