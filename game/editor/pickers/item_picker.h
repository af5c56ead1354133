#pragma once

#include "game/editor/pickers/catalog_picker.h"

// Reports the name of the chosen item. An absent title gives the usual one.
class InEditor_UI_EditorItemPickerWindow : public CatalogPicker {
 public:
  using Window = engine::Ref<InEditor_UI_EditorItemPickerWindow>;

  // A new one, still closed. Without a template: none, and a line in the log that names the user.
  static Window make(const Window& prefab, const engine::Ref<engine::SceneObject>& parent,
                     const std::string& user);

  void ShowPickItem(const Chosen& onItemNameChosen,
                    const std::optional<std::string>& windowTitle = {});

 protected:
  std::vector<std::string> categoryLabels() const override;
  std::vector<Entry> entriesOf(int category) const override;
  const char* logTag() const override { return "[EditorItemPicker]"; }
};
