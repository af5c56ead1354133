#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// A window of the editor whose rows are made anew whenever its content changes.
class InEditor_UI_DynamicEditorFormWindow : public engine::Component {
 public:
  using Root = engine::Ref<engine::SceneObject>;
  using Action = std::function<void()>;

  // Rows, below the root
  Root FormRowsRoot() const { return UNBUILT(); }
  void SetFormRowsRootOverride(const Root& root) { UNBUILT(); }
  void AddDynamicSectionHeaderRow(const std::string& title) { UNBUILT(); }
  void AddDynamicInfoBoxRow(const std::string& message) { UNBUILT(); }
  void AddDynamicPreviewRow(const std::string& label, const std::string& text) { UNBUILT(); }
  void AddDynamicInputRow(const std::string& label, const std::string& value,
                          const std::string& placeholder,
                          const std::function<void(const std::string&)>& onEndEdit) {
    UNBUILT();
  }
  void AddDynamicComboboxRow(const std::string& label, const std::vector<std::string>& options,
                             int selectedIndex, const std::function<void(int)>& onSelected) {
    UNBUILT();
  }
  void AddDynamicButtonRow(const std::string& buttonText, const Action& onClick) { UNBUILT(); }
  void AddDynamicDestructiveButtonRow(const std::string& buttonText, const Action& onClick) {
    UNBUILT();
  }

  // Asked before the window closes; false keeps it open.
  void SetCloseInterceptor(const std::function<bool()>& tryClose) { closeInterceptor = tryClose; }
  void ClearCloseInterceptor() { closeInterceptor = {}; }

  std::function<bool()> closeInterceptor;
};
