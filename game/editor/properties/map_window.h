#pragma once

#include <optional>
#include <vector>

#include "engine/core/types/enums.h"
#include "game/editor/forms/form_window.h"
#include "game/editor/properties/map_draft.h"
#include "game/maps/file/sanitise.h"

class InEditor_UI_ConfirmPopup;

// The properties of the open map, in six tabs. They are a draft until the author applies them,
// which is no step that can be undone.
class InEditor_UI_MapPropertiesWindow : public InEditor_UI_DynamicEditorFormWindow {
 public:
  NESTED_ENUM(MapPropertiesTab, General = 0, Start = 1, Environment = 2, Rules = 3, Debug = 4,
              Editors = 5)

  std::vector<engine::Ref<engine::Button>> _tabButtons;  // by tab
  engine::Ref<engine::Label> _txtValidationSummary;
  engine::Ref<engine::Button> _btnApply;
  engine::Ref<InEditor_UI_ConfirmPopup> _confirmPopup;
  engine::Colour _applyColorClean{0.55f, 0.55f, 0.55f, 1}, _applyColorDirty{1, 1, 1, 1};

  void frame() override;

  void ShowForCurrentMap();
  void followOpenMap();  // due when the editor has opened another one, or closed it
  void followTitle();    // due when the map was saved under another one
  void followZone(const std::string& formerId, const std::string& id);
  bool asksAboutChanges();  // false: there is nothing to ask
  void keepChanges();       // without asking
  void SelectTab(int tab);
  void Btn_Apply() { TryApply(); }
  bool TryApply();
  void Btn_CloseWindow();  // asks when there are changes

  const MapPropertiesDraft& CurrentDraft() const { return _draft; }
  bool IsDirty() const { return !_draft.ContentEquals(_baselineDraft); }

 private:
  void RebuildActiveTab();
  void RefreshUiState();
  void closeWithLightOfMap();

  MapPropertiesTab _activeTab = MapPropertiesTab::General;
  MapPropertiesDraft _draft, _baselineDraft;
  std::weak_ptr<QuarrydeepMap> _map;  // whose they are
  bool wasEditorOpen = false;
};
