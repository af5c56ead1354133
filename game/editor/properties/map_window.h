#pragma once

#include <optional>
#include <vector>

#include "engine/core/types/enums.h"
#include "game/editor/forms/form_window.h"
#include "game/editor/properties/map_draft.h"
#include "game/maps/file/sanitise.h"

class InEditor_UI_ConfirmPopup;

// Edits the properties of the open map in six tabs. Changes are a draft until the author applies
// them, which cannot be undone.
class InEditor_UI_MapPropertiesWindow : public InEditor_UI_DynamicEditorFormWindow {
 public:
  NESTED_ENUM(MapPropertiesTab, General = 0, Start = 1, Environment = 2, Rules = 3, Debug = 4,
              Editors = 5)

  std::vector<engine::Ref<engine::Button>> _tabButtons;  // in the order of MapPropertiesTab
  engine::Ref<engine::Label> _txtValidationSummary;
  engine::Ref<engine::Button> _btnApply;
  engine::Ref<InEditor_UI_ConfirmPopup> _confirmPopup;
  engine::Colour _applyColorClean{0.55f, 0.55f, 0.55f, 1}, _applyColorDirty{1, 1, 1, 1};

  void frame() override;

  void ShowForCurrentMap();
  void followOpenMap();  // to be called after opening or closing a map
  void followTitle();    // to be called after saving the map with a new title
  void followZone(const std::string& formerId, const std::string& id);
  bool askAboutChanges();  // false if there are no changes
  void keepChanges();      // without asking
  void SelectTab(int tab);
  void Btn_Apply() { TryApply(); }
  bool TryApply();
  void Btn_CloseWindow();  // asks if there are changes

  const MapPropertiesDraft& CurrentDraft() const { return _draft; }
  bool IsDirty() const { return !_draft.ContentEquals(_baselineDraft); }

 private:
  void RebuildActiveTab();
  void RefreshUiState();
  void closeWithLightOfMap();

  MapPropertiesTab _activeTab = MapPropertiesTab::General;
  MapPropertiesDraft _draft, _baselineDraft;
  std::weak_ptr<QuarrydeepMap> _map;  // the map to which they belong
  bool wasEditorOpen = false;
};
