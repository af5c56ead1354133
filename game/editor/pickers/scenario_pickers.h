#pragma once

#include "game/editor/pickers/catalog_picker.h"

class InEditor_UI_ScenarioObjectCatalogIconButton : public CatalogIconButton {
 public:
  engine::Ref<engine::Label> _objectNameLabel;

 protected:
  engine::Ref<engine::Label> nameLabel() const override { return _objectNameLabel; }
};

// Both report the path of the chosen template. Without a title, they show the usual one.
class InEditor_UI_ScenarioCreaturePickerWindow : public CatalogPicker {
 public:
  void ShowPickCreature(const Chosen& onResourcesPathChosen,
                        const std::optional<std::string>& windowTitle = {});

 protected:
  std::vector<std::string> categoryLabels() const override;
  std::vector<Entry> entriesOf(int category) const override;
  const char* logTag() const override { return "[ScenarioCreaturePicker]"; }
};

class InEditor_UI_ScenarioObjectPickerWindow : public CatalogPicker {
 public:
  void ShowPickObject(const Chosen& onResourcesPathChosen,
                      const std::optional<std::string>& windowTitle = {});

 protected:
  std::vector<std::string> categoryLabels() const override;
  std::vector<Entry> entriesOf(int category) const override;
  const char* logTag() const override { return "[ScenarioObjectPicker]"; }
};
