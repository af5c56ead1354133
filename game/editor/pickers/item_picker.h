#pragma once

#include "game/editor/pickers/catalog_picker.h"

// Reports the name of the chosen item. Without a title, it shows the usual one.
class InEditor_UI_EditorItemPickerWindow : public CatalogPicker {
 public:
  using Window = engine::Ref<InEditor_UI_EditorItemPickerWindow>;

  // Creates a closed window. Without a template, it logs a warning with `user` and returns null.
  static Window make(const Window& prefab, const engine::Ref<engine::SceneObject>& parent,
                     const std::string& user);

  void ShowPickItem(const Chosen& onItemNameChosen,
                    const std::optional<std::string>& windowTitle = {});

 protected:
  std::vector<std::string> categoryLabels() const override;
  std::vector<Entry> entriesOf(int category) const override;
  const char* logTag() const override { return "[EditorItemPicker]"; }
};
