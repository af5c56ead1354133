#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/component.h"

// A window of the map editor, hidden and shown by switching its object. It stays open as long as a
// window that it has opened: one closes them from the innermost outwards.
class InEditor_UI_Window : public engine::Component {
 public:
  using Window = engine::Ref<InEditor_UI_Window>;

  // Authored
  std::string headerText;                        // or the term of a translated one
  engine::Ref<engine::Label> rich_header;        // none: the window has no title
  engine::Ref<engine::SceneObject> contentRoot;  // parent of the rows
  engine::Colour lineColor_odd, lineColor_even;  // of rows, in turn; the first is even

  std::vector<Window> openedWindows;
  bool _isInitialized = false;

  // An empty title is one, too.
  void Show(const std::optional<std::string>& headerTextOverride = {});
  virtual void Btn_Close();
  void OpenSubWindow(const Window& window);
  void bringToFront();
  void closeInnerWindows();  // without asking them
  void UpdateLinesColor();
  // A window that its scene left switched on hides, unless somebody has shown it already.
  virtual void ApplyInitialHiddenStateAfterSpawn();

  void started() override;

 protected:
  bool isHeldOpen();  // by a window that it has opened, which then shakes
};
