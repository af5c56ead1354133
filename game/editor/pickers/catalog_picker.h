#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/editor/forms/editor_window.h"

namespace engine {
class ComboBox;
class ScrollView;
}  // namespace engine

// An entry in a picker: a picture above its name.
class CatalogIconButton : public engine::Component {
 public:
  engine::Ref<engine::Image> _iconImage;
  engine::Ref<engine::Button> _selectButton;  // empty: the one of this object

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

// A window with a grid of pictures for one category at a time. Clicking on one reports it and
// closes the window. Closing it in another way reports nothing. It remembers the last category.
class CatalogPicker : public InEditor_UI_Window {
 public:
  using Chosen = std::function<void(const std::string& value)>;

  // Authored
  engine::Ref<engine::ComboBox> _categoryCombobox;
  engine::Ref<engine::SceneObject> _iconsRoot;  // empty: the scroll view's content
  engine::Ref<engine::ScrollView> _scrollRect;
  engine::Ref<CatalogIconButton> _catalogIconButtonPrefab;

  void created() override;
  void Btn_Close() override;
  void ApplyInitialHiddenStateAfterSpawn() override {}  // done by the window that opens it

 protected:
  struct Entry {
    std::string value;  // trimmed when reported; entries without one are left out
    std::string name;   // empty: the value
    engine::Ref<engine::Picture> icon;
    std::string tip = "";  // empty: the name
  };
  virtual std::vector<std::string> categoryLabels() const = 0;
  virtual std::vector<Entry> entriesOf(int category) const = 0;  // category is always valid
  virtual const char* logTag() const = 0;                        // such as "[ItemPicker]"

  // Replaces the callback of an earlier call.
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
