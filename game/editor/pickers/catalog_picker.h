#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/editor/forms/editor_window.h"

namespace engine {
class ComboBox;
class ScrollView;
}  // namespace engine

// One thing to choose in a picker: its picture over its name.
class CatalogIconButton : public engine::Component {
 public:
  engine::Ref<engine::Image> _iconImage;
  engine::Ref<engine::Button> _selectButton;  // none: the one on this object

  void Setup(const engine::Ref<engine::Picture>& icon, const std::string& displayName,
             const std::function<void()>& onClicked, const std::string& tip = {});

 protected:
  virtual engine::Ref<engine::Label> nameLabel() const = 0;
};

class InEditor_UI_ScenarioCreatureCatalogIconButton : public CatalogIconButton {
 public:
  engine::Ref<engine::Label> _creatureNameLabel;

 protected:
  engine::Ref<engine::Label> nameLabel() const override { return _creatureNameLabel; }
};

// A window that offers the things of one category at a time as a grid of pictures. A click on one
// reports it and closes the window; closing it otherwise reports nothing. It reopens on the
// category that was used last.
//
// A picker of something else only says what there is: it overrides categoryLabels, entriesOf and
// logTag, and has a public operation of its own that calls pick. Its page builds on
// ui/editor/pickers/catalog_picker.
class CatalogPicker : public InEditor_UI_Window {
 public:
  using Chosen = std::function<void(const std::string& value)>;

  // Authored
  engine::Ref<engine::ComboBox> _categoryCombobox;
  engine::Ref<engine::SceneObject> _iconsRoot;  // none: the scroll view's content
  engine::Ref<engine::ScrollView> _scrollRect;
  engine::Ref<CatalogIconButton> _catalogIconButtonPrefab;

  void created() override;
  void Btn_Close() override;
  void ApplyInitialHiddenStateAfterSpawn() override {}  // its opener hides it

 protected:
  struct Entry {
    std::string value;  // reported without the spaces around it; an empty one is left out
    std::string name;   // none: the value is shown
    engine::Ref<engine::Picture> icon;
    std::string tip = "";  // none: the name
  };
  virtual std::vector<std::string> categoryLabels() const = 0;
  virtual std::vector<Entry> entriesOf(int category) const = 0;  // always a known category
  virtual const char* logTag() const = 0;                        // such as "[ItemPicker]"

  // Only the last caller hears of the choice.
  void pick(const Chosen& onChosen, const std::string& title);

 private:
  void OnCategorySelectedFromCombobox(int index, std::string label);
  void RebuildCatalogIcons(int categoryIndex);
  void ClearSpawnedIcons();
  void choose(const std::string& value);

  Chosen _onPathChosen;
  int _lastCategoryIndex = 0;
  std::vector<engine::Ref<CatalogIconButton>> _spawnedIcons;
};
