/*
 * Finds, measures and rasterises fonts through FreeType. Font::import fills the definitions in
 * Fonts; a Font is built from one when its name is first asked for, and an opened font file is
 * shared by path. Advances and glyphs are made per character on demand and kept until rescale()
 * discards them. Since a Face is shared between sizes, measure() and glyph() must set the size
 * before they load a character. A missing name falls back to the default font, an unusable file to
 * a system font; with no face at all, texts get estimated widths and empty glyphs.
 */
#include "engine/graphics/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <cmath>
#include <unordered_set>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/graphics/atlas.h"
#include "engine/graphics/scale.h"
#include "engine/graphics/source_line_scope.h"
#include "engine/graphics/system_font.h"
#include "engine/system/disk_folder.h"
#include "engine/system/files.h"
#include "engine/system/markup.h"

namespace qn {

namespace {

FT_Library library() {
  static FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  return library;
}

// Windows-1252 as Unicode, and the marker of a stage.
const std::array<char32_t, 257>& codePoints() {
  static const auto points = [] {
    std::array<char32_t, 257> points{};
    for (int byte = 0; byte < 256; ++byte) {
      const char character = static_cast<char>(byte);
      const std::string utf8 = toUtf8({&character, 1});
      const auto at = [&](std::size_t i) { return static_cast<char32_t>(static_cast<unsigned char>(utf8[i])); };
      // Decodes one to three UTF-8 bytes: E2 82 AC, for example, gives 0x2000 | 0x80 | 0x2C =
      // 0x20AC.
      points[static_cast<std::size_t>(byte)] = utf8.size() == 1 ? at(0)
                                               : utf8.size() == 2
                                                   ? (at(0) & 0x1F) << 6 | (at(1) & 0x3F)
                                                   : (at(0) & 0x0F) << 12 | (at(1) & 0x3F) << 6 | (at(2) & 0x3F);
    }
    points[kStageMarker] = 0xFFFD;
    return points;
  }();
  return points;
}

constexpr int kTabInBlanks = 4;
// Stems on whole pixels, and the same gaps between all letters: of FreeType's ways the one that reads best at 10 to 13
// pixels.
constexpr int kLoad = FT_LOAD_TARGET_NORMAL | FT_LOAD_FORCE_AUTOHINT;

}  // namespace

/// One font file; all sizes of it share it.
struct Font::Face {
  // FreeType reads from this memory for as long as the face is open, so it must not change or move
  // after a successful open().
  std::string bytes;
  FT_Face face = nullptr;
  ~Face() {
    if (face) FT_Done_Face(face);
  }
  void setSize(double pixels) const {
    // FreeType counts in 1/64 of a point, and at 72 dpi a point is a pixel: 19.5 pixels become
    // 1248.
    FT_Set_Char_Size(face, 0, static_cast<FT_F26Dot6>(std::lround(pixels * 64)), 72, 72);
  }
};

/// The fonts by name, and their files by path.
class Fonts {
 public:
  struct Definition {
    std::string file;
    double size = 12, spacing = 0;
    bool bold = false, underlined = false;
    std::string source = {};  // the file that defines it, and the line
    int line = 0;
  };

  static Fonts& the() {
    static auto* fonts = new Fonts;
    return *fonts;
  }

  void define(const std::string& name, Definition definition) {
    definitions_[name] = std::move(definition);
    // The next named() builds the font from the new definition; whoever holds the old Ref keeps
    // the old font.
    made_.erase(name);
  }

  Ref<Font> named(const std::string& name) {
    if (auto made = made_.find(name); made != made_.end()) return made->second;
    auto definition = definitions_.find(name);
    if (definition == definitions_.end()) return nullptr;
    return made_[name] = make(name, definition->second);
  }

  /// The default font, else any that is defined, else one of the system's.
  Ref<Font> standard() {
    if (Ref<Font> font = named("default")) return font;
    return made_["default"] = make("default", {});
  }

  void rescaleAll() {
    for (auto& [name, font] : made_) font->rescale();
  }

  // True only the first time. Font names and, after "file ", paths share the set.
  bool reportOnce(const std::string& name) { return reported_.insert(name).second; }

 private:
  Ref<Font> make(const std::string& name, const Definition& definition) {
    Ref<Font> font = new Font;
    font->name_ = name;
    font->size_ = definition.size;
    font->spacing_ = definition.spacing;
    font->bold_ = definition.bold;
    font->underlined_ = definition.underlined;
    const SourceLineScope place(definition.source, definition.line);
    font->face_ = face(definition.file);
    font->rescale();
    return font;
  }

  std::shared_ptr<Font::Face> face(const std::string& path) {
    if (auto known = faces_.find(path); known != faces_.end()) return known->second;
    auto face = std::make_shared<Font::Face>();
    if (!path.empty())
      if (auto content = Files::the().read(path)) face->bytes = std::move(*content);
    if (!open(*face)) {
      const std::string system = systemFont();
      if (reportOnce("file " + path))
        warning("{}no font {}: {}", path.empty() ? "" : SourceLineScope::place(),
                path.empty() ? "is defined" : "file " + path,
                system.empty() ? "texts cannot be shown" : "texts use " + system);
      if (auto content = readWhole(system)) face->bytes = std::move(*content);
      open(*face);
    }
    // A fallback is stored too, so a bad path is neither read nor reported again.
    return faces_[path] = face;
  }

  static bool open(Font::Face& face) {
    return !face.bytes.empty() && FT_New_Memory_Face(library(), reinterpret_cast<const FT_Byte*>(face.bytes.data()),
                                                     static_cast<FT_Long>(face.bytes.size()), 0, &face.face) == 0;
  }

  std::unordered_map<std::string, Definition> definitions_;
  std::unordered_map<std::string, Ref<Font>> made_;
  std::unordered_map<std::string, std::shared_ptr<Font::Face>> faces_;
  std::unordered_set<std::string> reported_;
};

// A negative advance means not measured yet; zero is a valid width.
Font::Font() { advances_.fill(-1); }

Font::~Font() {
  for (const auto& glyph : glyphs_)
    if (glyph) Atlas::shared().remove(glyph->region);
}

Ref<Font> Font::standard() { return Fonts::the().standard(); }

Ref<Font> Font::named(std::string_view name) {
  const std::string wanted(name);
  if (Ref<Font> font = Fonts::the().named(wanted)) return font;
  if (!wanted.empty() && Fonts::the().reportOnce(wanted))
    warning("{}no font \"{}\": texts use the default font", SourceLineScope::place(), wanted);
  return standard();
}

bool Font::import(std::string_view path) {
  const std::string file(path);
  // Without a slash, npos + 1 wraps to 0 and the folder is empty.
  const std::string folder = file.substr(0, file.rfind('/') + 1);
  if (!file.ends_with(".qnfont")) {
    if (!Files::the().exists(path)) return false;
    const std::string last = file.substr(folder.size());
    Fonts::the().define(last.substr(0, last.rfind('.')), {file});
    return true;
  }
  const auto content = Files::the().read(path);
  if (!content) return false;
  bool found = false;
  for (const MarkupNode& node : parseMarkup(*content).children) {
    if (node.isProperty || !node.tag.starts_with("font ")) continue;
    const auto text = [&](const char* name) {
      const MarkupNode* property = node.property(name);
      return property ? std::string(trim(property->value)) : std::string();
    };
    Fonts::Definition definition;
    definition.source = file;
    definition.line = node.line;
    definition.file = text("file");
    if (!definition.file.starts_with('/')) definition.file = folder + definition.file;
    // A missing or unreadable size counts as 12; one of 300 is cut to 200.
    definition.size = std::clamp(toNumber(text("size")).value_or(12), 4.0, 200.0);
    definition.spacing = std::clamp(toNumber(text("spacing")).value_or(0), -10.0, 50.0);
    definition.bold = text("bold") == "true";
    definition.underlined = text("underline") == "true";
    Fonts::the().define(std::string(trim(std::string_view(node.tag).substr(5))), std::move(definition));
    found = true;
  }
  if (!found) warning("{} defines no font", path);
  return found;
}

void Font::rescaleAll() { Fonts::the().rescaleAll(); }

// Needs face_ to be set. References that glyph() returned end here, and their regions go back to
// the atlas before the glyphs are forgotten.
void Font::rescale() {
  advances_.fill(-1);
  for (auto& glyph : glyphs_) {
    if (glyph) Atlas::shared().remove(glyph->region);
    glyph.reset();
  }
  if (!face_->face) {
    ascent_ = static_cast<int>(std::lround(size_));
    lineHeight_ = static_cast<int>(std::lround(size_ * 1.25));
    return;
  }
  // The height stays the same at every scale, so that layouts do.
  const double unitsPerEm = face_->face->units_per_EM;
  // The descender is negative in FreeType. With ascender 1900, descender -500, 2048 units per em
  // and size 12, the ascent is 11 and the line height 11 + 3 = 14.
  ascent_ = static_cast<int>(std::lround(face_->face->ascender * size_ / unitsPerEm));
  lineHeight_ = ascent_ + static_cast<int>(std::lround(-face_->face->descender * size_ / unitsPerEm));
}

int Font::measure(int character) const {
  const auto index = static_cast<std::size_t>(character);
  const double scale = screenScale();
  double pixels = 0;
  // The tab comes first, as it is below the blank and would otherwise get no width.
  if (character == '\t') {
    return advances_[index] = kTabInBlanks * advance(' ');
  } else if (character < ' ' || !face_->face) {
    pixels = character < ' ' ? 0 : std::round(size_ * scale / 2);
  } else {
    face_->setSize(size_ * scale);
    if (FT_Load_Char(face_->face, codePoints()[index], kLoad) == 0)
      pixels = std::round(static_cast<double>(face_->face->glyph->advance.x) / 64) + std::round(spacing_ * scale) +
               (bold_ ? 1 : 0);
  }
  // From whole pixels back to 1/64 of a unit: 7 pixels at scale 2 give 224, or 3.5 units. A
  // negative result, possible with negative spacing, would read as unknown in advances_ and be
  // measured at each call, hence the 0.
  return advances_[index] = std::max(0, static_cast<int>(std::lround(pixels * 64 / scale)));
}

const Font::Glyph& Font::glyph(int character) const {
  auto& made = glyphs_[static_cast<std::size_t>(character)];
  if (made) return *made;
  // An empty glyph is stored first, so each early return below leaves a valid one, and a failed
  // character is not tried again until rescale().
  made = std::make_unique<Glyph>();
  if (character < ' ' || !face_->face) return *made;

  const double scale = screenScale();
  face_->setSize(size_ * scale);
  FT_GlyphSlot slot = face_->face->glyph;
  if (FT_Load_Char(face_->face, codePoints()[static_cast<std::size_t>(character)], kLoad)) return *made;
  // Thickens sideways only, by an eighteenth of the em but at least one pixel: 36 pixels give 2,
  // or 128 in FreeType's units. Bitmap glyphs have no outline to thicken.
  if (bold_ && slot->format == FT_GLYPH_FORMAT_OUTLINE)
    FT_Outline_EmboldenXY(&slot->outline, static_cast<FT_Pos>(std::lround(std::max(1.0, size_ * scale / 18) * 64)), 0);
  if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL)) return *made;

  const FT_Bitmap& bitmap = slot->bitmap;
  const Size size{static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows)};
  if (size.isEmpty()) return *made;
  // White throughout; only the alpha byte takes the glyph's coverage.
  std::vector<std::uint8_t> pixels(static_cast<std::size_t>(size.width) * size.height * 4, 255);
  for (int y = 0; y < size.height; ++y)
    for (int x = 0; x < size.width; ++x) {
      const std::uint8_t* row = bitmap.buffer + static_cast<std::ptrdiff_t>(y) * bitmap.pitch;
      // A monochrome row holds eight pixels a byte, highest bit first: x = 10 tests byte 1 with
      // mask 0x20.
      pixels[(static_cast<std::size_t>(y) * size.width + x) * 4 + 3] =
          bitmap.pixel_mode == FT_PIXEL_MODE_MONO ? (row[x / 8] & 0x80 >> x % 8 ? 255 : 0) : row[x];
    }
  // bitmap_top counts upwards from the baseline, y downwards from the line's top: ascent 11, scale
  // 2 and a top of 14 give (22 - 14) / 2 = 4 units.
  const auto toUnits = [&](double pixel) { return static_cast<float>(pixel / scale); };
  *made = {toUnits(slot->bitmap_left), toUnits(std::round(ascent_ * scale) - slot->bitmap_top), toUnits(size.width),
           toUnits(size.height), Atlas::shared().add(size, pixels.data())};
  return *made;
}

}  // namespace qn
