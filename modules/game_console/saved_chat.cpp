/*
 * Writes a tab's lines as a dated section to a text file named after world, character and tab.
 * Saving again adds another section to the same file. The outcome is shown to the player if the
 * text messages module is loaded; the file is written either way.
 */
#include "modules/game_console/saved_chat.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/system/files.h"
#include "modules/game_textmessage/text_messages.h"
#include "modules/gamelib/shown_place.h"

namespace qn::game_console {

namespace {

bool isUnfitForFileName(char c) {
  // Without the cast, bytes from 0x80 up would be negative where char is signed, and letters
  // beyond ASCII would be replaced.
  return static_cast<unsigned char>(c) < ' ' || std::string_view("/\\:*?\"<>|").find(c) != std::string_view::npos;
}

bool append(const std::string& path, const std::string& section) {
  Files& files = Files::the();
  if (!files.exists(path)) return files.write(path, toUtf8(section));
  // Appending means writing the whole file anew. If the old content cannot be read, nothing is
  // written, so the earlier sections are not lost.
  const auto before = files.read(path);
  if (!before) warning("The saved chat {} cannot be read.", path);
  return before && files.write(path, mixedToUtf8(*before) + "\n" + toUtf8(section));
}

}  // namespace

void saveChat(const ChatLines& lines, const std::string& world, const std::string& character, const std::string& tab) {
  std::string name = fmt::format("{} - {} - {}.txt", world, character, tab);
  // A tab called "Buy/Sell" ends up in a file with "Buy_Sell" in its name.
  std::ranges::replace_if(name, isUnfitForFileName, '_');
  std::string section = "\nChannel saved at " + formatLocalTime(unixTime(), "%a %b %d %H:%M:%S %Y").value_or("");
  for (const Ref<ChatLine>& line : lines.all()) section += "\n" + line->shown.text;

  const std::string path = "/" + name;
  const bool isSaved = append(path, section);
  auto* messages = loaded<TextMessages>();
  if (!messages) return;
  if (isSaved)
    messages->displayStatus(tr("Channel appended to %s", shownPlace(path)));
  else
    messages->displayFailure(tr("The channel could not be saved to %s", shownPlace(path)));
}

}  // namespace qn::game_console
