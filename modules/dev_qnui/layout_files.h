#pragma once

#include "modules/dev_qnui/qnml.h"

// Where layouts lie, and how they are written.
namespace qn::dev_qnui {

/// "a/../x" gives "/x.qnui". Empty for an empty text, and for a path that leads above "/".
std::string normalizePath(std::string_view text);
/// "/game_idle/idle_panel.qnui" gives "idlepanel"; "newScreen" when no letter or digit is left.
std::string screenIdFromPath(std::string_view path);

/// The layouts of modules, mods and styles, sorted.
std::vector<std::string> collectQnuiFiles();

struct StyleFile {
  std::string path;
  Qnml document;
};
/// Those under the folder that define a style, sorted.
std::vector<StyleFile> readStyleFiles(const std::string& folder = "/styles");

struct WriteResult {
  std::string writePath;  // from the work folder
  Refusal failure;
};
/// Where a path of the file tree lies in the work folder.
WriteResult workDirWritePath(const std::string& virtualPath);
/// First the backup, when there is one; then the text, which is read back.
WriteResult persistText(const std::string& virtualPath, const std::string& text,
                        const std::optional<std::string>& backup);

}  // namespace qn::dev_qnui
