#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/component.h"

// A window of the map editor, shown and hidden by activating its object. It cannot be closed while
// a window opened from it is still open.
class InEditor_UI_Window : public engine::Component {
 public:
  using Window = engine::Ref<InEditor_UI_Window>;

  // Authored
  std::string headerText;                        // text or term
  engine::Ref<engine::Label> rich_header;        // may be empty
  engine::Ref<engine::SceneObject> contentRoot;  // parent of the rows
  engine::Colour lineColor_odd, lineColor_even;  // backgrounds of rows; the first is even

  std::vector<Window> openedWindows;
  bool _isInitialized = false;

  // An empty text is a valid title too.
  void Show(const std::optional<std::string>& headerTextOverride = {});
  virtual void Btn_Close();
  void OpenSubWindow(const Window& window);
  void bringToFront();
  void closeInnerWindows();  // without asking
  void UpdateLinesColor();
  // Hides the window if it was active in its scene, unless it has already been shown.
  virtual void ApplyInitialHiddenStateAfterSpawn();

  void started() override;

 protected:
  // Shakes the window that was opened from this one and must be closed first. Returns false if
  // there is none.
  bool shakeInnerWindow();
};
