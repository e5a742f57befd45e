#pragma once

#include "modules/dev_qnui/drag.h"
#include "modules/dev_qnui/marks.h"
#include "modules/dev_qnui/picker.h"
#include "modules/dev_qnui/property_panel.h"
#include "modules/dev_qnui/stage.h"
#include "modules/modulelib/controller.h"

namespace qn::dev_qnui {

/// The layout editor: one file on the stage, one selected widget, and the window with its tree and its properties.
/// The file is written only at the end of an operation that has passed every check, and a backup before it.
class Editor {
 public:
  Editor(Controller& module, StatusLine& status);

  /// Built, and hidden, when it is first asked for.
  Widget& window();
  Widget* builtWindow() const { return window_.get(); }
  /// With its preview, and all that lies over that.
  void setVisible(bool on);
  const Stage& stage() const { return stage_; }
  Picker& picker() { return picker_; }
  /// Destroys all that it has made.
  void end();

  // The document (editor.cpp)

  void loadTarget();
  void reloadTarget();
  void setAutoReload(bool on);
  void closeStage();
  void selectWidget(Widget* widget);
  /// "on", "checked", "disabled" or "hidden". States are never written.
  void applyState(const std::string& state, bool value);
  /// Previews the panel's values on the selected widget.
  bool applyAll();
  void addPropertyFromInput();
  void removeProperty(const std::string& key);
  void saveFile();

  // Pointing at the stage (editor_pointing.cpp)

  void setPickMode(bool on);
  void setGuides(bool on);
  /// The inspector has the mouse: edit mode ends, and the editor's boxes are hidden meanwhile.
  void yieldToInspector(bool on);
  void restackLayers();
  /// The editor's overlays, which the inspector looks through.
  std::array<const Widget*, 2> overlays() const { return {capture_.get(), marks_.layer()}; }

  // Elements and files (editor_elements.cpp)

  void browseFiles();
  void newScreen();
  void editAnchors();
  void addElement();
  void removeElement();
  /// Removes the widget that the question named, whichever is selected by now; without a question, the selected one.
  void confirmRemoveElement();

 private:
  /// Goes on at once, or when the user has said what becomes of the changes that are not saved. Whatever loads a file
  /// or closes one begins here.
  void settleChanges(std::function<void()> goOn);
  /// False also when the stage shows the file with faults.
  bool loadInto(const std::string& path, IndexPath keptPath = {});
  void loadAgain() { loadInto(std::string(stage_.path()), selectedPath_); }
  void clearStage();
  void rebuildTree();
  void showInfo();
  void showSelection();

  /// What the panel held for a widget when another one was selected. The next save writes it too.
  struct Unsaved {
    Weak<Widget> widget;
    Mapping place;
    std::vector<PropertyPanel::Edit> edits;
  };
  /// With that of the selected widget.
  std::vector<Unsaved> allUnsaved() const;
  /// Into the panel, which has just been filled from the file.
  void restoreEdits();
  static Refusal edit(Qnml& document, const Unsaved& unsaved);

  void refreshSelectionVisuals();
  void drawGuides();
  void pressStage(Point point);
  void finishDrag();
  Widget* stageWidgetAt(Point point) const;

  void insertElement(const std::string& styleName, const Mapping& parent, const IndexPath& keptPath);
  void deleteNode(Mapping named);
  /// Writes the edited document over the one that was read. Gives the path from the work folder; none for a failure.
  std::optional<std::string> write(const Qnml& edited);

  Controller& module_;
  StatusLine& status_;
  Weak<Widget> window_;
  Stage stage_;
  PropertyPanel panel_;
  Marks marks_;
  Picker picker_;
  Ref<Event> watch_;

  Weak<Widget> selected_;
  IndexPath selectedPath_;  // outlasts the widget, for the next load
  Mapping current_, toRemove_;
  std::vector<Unsaved> unsaved_;    // without the selected widget's
  bool isSettingControls_ = false;  // changes of the tree and the check boxes meanwhile are not the user's input

  Weak<Widget> capture_;  // takes the mouse during edit mode
  std::optional<Drag> drag_;
  bool hasGuides_ = false, isYielding_ = false;
};

}  // namespace qn::dev_qnui
