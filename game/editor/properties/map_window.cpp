/*
 * Runs the window that edits a map's properties: it loads a draft and a baseline, shows one tab at
 * a time, and applies or discards the changes. Each change of the draft leads to RefreshUiState,
 * which validates it and sets the summary and the Apply button. Applying validates again, writes
 * the draft to the editor and makes it the new baseline. Other editor events, such as a saved
 * title or a renamed zone, are carried into both drafts so that they do not pass for the author's
 * changes.
 */
#include "game/editor/properties/map_window.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/core/open_map.h"
#include "game/editor/forms/confirm_popup.h"
#include "game/editor/properties/editors_hub.h"
#include "game/editor/properties/map_checks.h"
#include "game/editor/properties/map_tabs.h"
#include "game/editor/view/light_sync.h"
#include "game/foundation/players_language.h"
#include "game/maps/model/map_model.h"

COMPONENT(InEditor_UI_MapPropertiesWindow, _tabButtons, _txtValidationSummary, _btnApply,
          _confirmPopup, _applyColorClean, _applyColorDirty, SelectTab, Btn_Apply, Btn_CloseWindow)

using Window = InEditor_UI_MapPropertiesWindow;
using Light = QD_MapEditorLightingSync;

void Window::ShowForCurrentMap() {
  if (!openMap()) return engine::log::warning("[MapProperties] No map loaded.");
  // The weak pointer gives null once its map is gone, so a draft is kept only for the very map
  // that is still open.
  if (object().isActive() && _map.lock() == openMap()) return bringToFront();  // keeps its draft
  _map = openMap();
  _draft = MapPropertiesDraft::LoadFromEditorState(InEditor_Manager::Instance, openMap());
  // Must come before the baseline is cloned; otherwise, repairs made on loading would count as
  // unsaved changes.
  _draft.PrepareEditableSnapshot();
  _baselineDraft = _draft.Clone();
  SelectTab(int(MapPropertiesTab::General));
  Show("Map Properties");
}

void Window::followOpenMap() {
  if (!object().isActive()) return;
  openMap() ? ShowForCurrentMap() : object().setActive(false);
}

// Updates the tab "Editors", which shows numbers of things made in other editors.
void Window::frame() {
  const bool isOpen = QD_MapEditorsHub::isEditorOpen();
  // The exchange comes first in the condition, so the state is stored every frame, whichever tab
  // is shown. Only the step from open to closed rebuilds the tab.
  if (std::exchange(wasEditorOpen, isOpen) && !isOpen && _activeTab == MapPropertiesTab::Editors)
    RebuildActiveTab();
}

// A title that the author has changed in the draft is kept.
void Window::followTitle() {
  const auto title =
      MapPropertiesDraft::NormalizeManifestTitle(InEditor_Manager::Instance->MapManifestTitle);
  if (!object().isActive() || title == _baselineDraft.Title) return;
  // Compared with the old baseline, so this must precede the next line. If "Mine" is saved as
  // "Cave", an untouched draft becomes "Cave", while a draft with "Pit" keeps it and still counts
  // as changed.
  if (_draft.Title == _baselineDraft.Title) _draft.Title = title;
  _baselineDraft.Title = title;
  RebuildActiveTab();
  RefreshUiState();
}

void Window::followZone(const std::string& formerId, const std::string& id) {
  if (!object().isActive()) return;
  // The baseline gets the new id too, so that a renamed zone alone does not make the draft dirty.
  for (MapPropertiesDraft* draft : {&_draft, &_baselineDraft})
    if (auto& zone = draft->MapSettings.rulesSettings.respawnCustomZoneId; zone == formerId)
      zone = id;
  RebuildActiveTab();
  RefreshUiState();
}

bool Window::askAboutChanges() {
  if (!object().isActive() || !IsDirty()) return false;
  // As there are changes, this shows the question and returns at once. True therefore means that
  // the answer is still to come.
  Btn_CloseWindow();
  return true;
}

void Window::keepChanges() {
  // The first TryApply repairs the settings, so that the second one succeeds.
  if (object().isActive() && IsDirty() && !TryApply()) TryApply();
}

// --- Tabs ---

void Window::SelectTab(int tab) {
  _activeTab = MapPropertiesTab(tab);
  for (std::size_t i = 0; i < _tabButtons.size(); ++i)
    if (const auto face = _tabButtons[i] ? _tabButtons[i]->get<engine::Image>() : nullptr)
      face->colour =
          int(i) == tab ? engine::Colour{1, 1, 1, 1} : engine::Colour{0.45f, 0.45f, 0.45f, 1};
  RebuildActiveTab();
  RefreshUiState();
}

void Window::RebuildActiveTab() {
  using enum MapPropertiesTab;
  const MapPropertiesTabs::Calls calls{[this] { RefreshUiState(); },
                                       [this] { RebuildActiveTab(); }};
  // Filling the rows must not look like input by the author. A new tab has to leave the switch
  // with break, because a return would keep the callbacks suppressed.
  SuppressFormCallbacks(true);
  ClearDynamicRows();
  switch (_activeTab) {
    case General:
      QD_MapPropertiesGeneralTabUi::Build(*this, _draft, calls);
      break;
    case Start:
      QD_MapPropertiesStartTabUi::Build(*this, _draft, calls);
      break;
    case Environment:
      QD_MapPropertiesEnvironmentTabUi::Build(*this, _draft, calls);
      break;
    case Rules:
      QD_MapPropertiesRulesTabUi::Build(*this, _draft, calls);
      break;
    case Debug:
      QD_MapPropertiesDebugTabUi::Build(*this, _draft, calls);
      break;
    case Editors:
      QD_MapPropertiesEditorsTabUi::Build(*this, openMap());
      break;
  }
  SuppressFormCallbacks(false);
}

void Window::RefreshUiState() {
  const auto validation = QD_MapPropertiesValidator::Validate(&_draft);
  const bool canApply = IsDirty() && !validation.HasErrors();
  _txtValidationSummary->text(inPlayersLanguage(validation.BuildFooterSummary(IsDirty())));
  _btnApply->interactable(canApply);
  _btnApply->get<engine::Image>()->colour = canApply ? _applyColorDirty : _applyColorClean;
}

// --- Applying and closing ---

bool Window::TryApply() {
  auto result = QD_MapPropertiesValidator::Validate(&_draft);
  // Repairs reach the draft even if errors then block applying. The draft is not validated again
  // in this call, so a further attempt is needed.
  result.ApplyNormalizations(_draft, QD_MapAutoFixes::On);
  if (result.HasErrors()) {
    RebuildActiveTab();  // shows repairs before they are applied
    RefreshUiState();
    engine::log::warning("[MapProperties] Apply blocked:\n" + result.BuildSummaryText());
    return false;
  }
  // Remembered now, because the baseline is replaced below before anything else could tell.
  const bool hasNewTitle = _draft.Title != _baselineDraft.Title;
  _draft.ApplyToEditorState(InEditor_Manager::Instance, openMap());
  // Only after a change, because the save window may contain a new title that is not applied yet.
  if (hasNewTitle && InEditor_System::Instance)
    InEditor_System::Instance->SyncMapManifestTitleUiFromManager();
  Light::TryApplyEnvironmentPreview(_draft.MapSettings.environmentSettings, &result);
  // Cloned after applying, which normalizes the draft, so that draft and baseline are equal and
  // Apply is disabled.
  _baselineDraft = _draft.Clone();
  RebuildActiveTab();
  RefreshUiState();
  return true;
}

void Window::Btn_CloseWindow() {
  if (!IsDirty()) return closeWithLightOfMap();
  _confirmPopup->ShowThreeChoice(
      "You have unsaved Map Properties changes.", "Apply Changes", "Discard", "Cancel",
      [this] {
        // If applying is blocked, the window stays open with the draft, so that the author can
        // correct it.
        if (TryApply()) closeWithLightOfMap();
      },
      [this] { closeWithLightOfMap(); });
}

// Restores the map's light, because the draft's may have been previewed.
void Window::closeWithLightOfMap() {
  Light::RefreshFromCurrentMap(true);
  Btn_Close();
}
