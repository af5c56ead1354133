#include "game/scenario/runtime/menus.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/local_hero.h"
#include "game/foundation/players_language.h"
#include "game/heroes/character.h"
#include "game/maps/play.h"
#include "game/scenario/runtime/menu_views.h"
#include "game/scenario/runtime/runtime.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/result/death_screen.h"

COMPONENT(QD_ScenarioCustomMenuController, _menuPanelPrefab, _buttonPrefab)

using engine::Ref;
using engine::SceneObject;
using Menus = QD_ScenarioCustomMenuController;

Ref<Menus> Menus::Instance;

namespace {

std::string reasonSuffix(const std::string& reason) { return reason.empty() ? "" : " — " + reason; }

bool isHeroAlive() {
  const auto hero = soleHero();
  return !hero || hero->alive;
}

void fillParent(SceneObject& object) {
  const auto rect = object.get<engine::RectTransform>();
  if (!rect) return;
  rect->stretch();
  object.localScale(1);
}

}  // namespace

// --- Lifecycle ---

void Menus::created() {
  if (Instance && Instance != this) {
    engine::log::warning(
        "[UI] Duplicate QD_ScenarioCustomMenuController — destroying extra instance.");
    return engine::destroy(&object());
  }
  Instance = this;
  EnsurePanelInstance();
}

void Menus::frame() {
  if (DeathScreenNew::isOpen()) {  // the run has ended, and its result must stay visible
    awaitingAction_ = {};
    if (_actionData) CloseInternal(true, false);
  } else if (awaitingAction_ && isHeroAlive()) {
    Show(std::exchange(awaitingTrigger_, {}), std::exchange(awaitingAction_, {}));
  } else if (_actionData) {
    _pause.Keep();
  }
}

void Menus::destroyed() {
  if (Instance == this) Instance = {};
}

void Menus::ConfigurePrefabs(const Object& panel, const Object& button) {
  if (panel) _menuPanelPrefab = panel;
  if (button) _buttonPrefab = button;
}

void Menus::BindPanelReferences(const Object& panelRoot, const Ref<engine::Label>& titleText,
                                const Ref<engine::Label>& descriptionText,
                                const Object& buttonsContent,
                                const Ref<engine::ScrollView>& scrollRect) {
  _panelRoot = panelRoot;
  _titleText = titleText;
  _descriptionText = descriptionText;
  _buttonsContent = buttonsContent;
  _scrollRect = scrollRect;
}

Menus::Object Menus::ResolveUiParentTransform() const {
  if (const auto parent = CustomMapManager::ResolveScenarioUiParentStatic()) return parent;
  const auto canvas = object().getInParents<engine::Canvas>();
  return canvas ? &canvas->object() : &object();
}

bool Menus::EnsurePanelInstance() {
  if (_panelInstance) return bool(_buttonsContent);
  if (!_menuPanelPrefab) {
    engine::log::warning(
        "[UI] Assign _menuPanelPrefab on QD_ScenarioCustomMenuController (or via "
        "CustomMapManager).");
    return false;
  }
  const Object panel = engine::spawn(_menuPanelPrefab, ResolveUiParentTransform());
  panel->name = _menuPanelPrefab->name + " (Runtime)";
  _panelInstance = panel->get<QD_ScenarioCustomMenuPanelView>();
  _panelInstance->ApplyToController(*this);
  _panelInstance->onLeft.add(this, &Menus::leave);
  fillParent(*_panelRoot);
  _panelRoot->setActive(false);
  return bool(_buttonsContent);
}

// --- Opening ---

bool Menus::IsOpen() const { return _panelRoot && _panelRoot->isActive(); }

void Menus::Show(const Trigger& sourceTrigger, const Action& action) {
  if (!_runtime || !action || DeathScreenNew::isOpen()) return;
  if (!isHeroAlive()) {  // reviving the hero would resume the game behind the menu
    awaitingTrigger_ = sourceTrigger;
    awaitingAction_ = action;
    return;
  }
  if (IsOpen()) {
    _runtime->EmitScenarioMenuDebugLine(
        "[UI] ShowCustomButtons replace: closing previous panel without callback.");
    CloseInternal(true, false);
  }
  if (!EnsurePanelInstance())
    return engine::log::error("[UI] ShowCustomButtons: panel prefab is not configured.");
  if (!_buttonPrefab)
    return engine::log::error(
        "[UI] ShowCustomButtons: assign _buttonPrefab (QD_ScenarioCustomMenuButtonView).");
  _sourceTrigger = sourceTrigger;
  _actionData = action;
  _snapshot.CopyFrom(_runtime, sourceTrigger);
  _runtime->EmitScenarioMenuDebugLine(
      "[UI] ShowCustomButtons panel=" + action->showCustomButtonsPanelId +
      " callback=" + action->showCustomButtonsCallbackEventId +
      " buttons=" + std::to_string(action->showCustomButtonsEntries.size()));
  _pause.Apply();
  _panelInstance->PrepareForOpen();
  const auto text = [&](const std::string& raw) {
    return _runtime->FormatMenuTemplate(_snapshot, raw);
  };
  if (_titleText) _titleText->text(text(action->showCustomButtonsTitleRaw));
  if (_descriptionText) {
    const std::string description = text(action->showCustomButtonsDescriptionRaw);
    _descriptionText->text(description);
    _descriptionText->object().setActive(!description.empty());
  }
  const int shown = RebuildButtons();
  _runtime->EmitScenarioMenuDebugLine("[UI] ShowCustomButtons spawned visible buttons: " +
                                      std::to_string(shown));
  if (shown == 0) return CloseInternal(true, false);  // could not be closed
  _panelInstance->allowLeaving(action->intParam != 0 || !hasChoice());
  _panelRoot->setActive(true);
  engine::layout::rebuild(_panelRoot->get<engine::RectTransform>());
  _panelInstance->ApplyGamepadNavigation();
}

// --- Buttons ---

int Menus::RebuildButtons() {
  ClearSpawnedButtons();
  if (!_actionData || !_buttonsContent || !_buttonPrefab) return 0;
  const auto& entries = _actionData->showCustomButtonsEntries;
  for (int i = 0; i < int(entries.size()); ++i)
    if (entries[std::size_t(i)]) addButton(i, *entries[std::size_t(i)]);
  return int(_spawnedButtons.size());
}

void Menus::addButton(int authorIndex, const QD_CustomMenuButtonData& entry) {
  std::string hidden, disabled, unaffordable;
  const auto trace = [&](const std::string& what, const std::string& reason) {
    _runtime->EmitScenarioMenuDebugLine("[UI] Button " + what + " failed: id=" + entry.buttonId +
                                        reasonSuffix(reason));
  };
  if (!_runtime->TryEvaluateAllConditionsForMenu(_snapshot, entry.showConditions, hidden))
    return trace("hidden because show condition", hidden);
  const bool enabled =
      _runtime->TryEvaluateAllConditionsForMenu(_snapshot, entry.enableConditions, disabled);
  const bool affordable = _runtime->TryCanAffordMenuCosts(_snapshot, entry.costs, unaffordable);
  if (!enabled)
    trace("disabled because enable condition", disabled);
  else if (!affordable)
    trace("disabled because cost", unaffordable);
  const bool interactable = enabled && affordable;

  const auto view = _panelInstance->addButton(_buttonPrefab);
  view->object().name = entry.buttonId;
  view->Bind(authorIndex, entry.buttonId, _runtime->FormatMenuTemplate(_snapshot, entry.textRaw),
             interactable ? "" : BuildDisabledReason(entry, unaffordable, disabled),
             _runtime->BuildMenuCostsDisplay(_snapshot, entry.costs), entry.colorPreset,
             interactable, entry.iconId, [this](int index) { OnButtonClicked(index); });
  _spawnedButtons.push_back(view);
}

void Menus::ClearSpawnedButtons() {
  for (const auto& button : _spawnedButtons)
    if (button) engine::destroy(&button->object());
  _spawnedButtons.clear();
}

std::string Menus::BuildDisabledReason(const QD_CustomMenuButtonData& entry,
                                       const std::string& costFailReason,
                                       const std::string& enableFailSummary) const {
  const std::string own = _runtime->FormatMenuTemplate(_snapshot, entry.disabledReasonRaw);
  if (!engine::texts::isBlank(own)) return own;
  return costFailReason.empty() ? inPlayersLanguage(enableFailSummary) : costFailReason;
}

bool Menus::hasChoice() const {
  return std::ranges::any_of(_spawnedButtons,
                             [](const auto& view) { return view->_button->interactable(); });
}

// --- Choice ---

void Menus::OnButtonClicked(int authorIndex) {
  const Action action = _actionData;
  if (!_runtime || !action || !WindowLayer::wasRead() || authorIndex < 0 ||
      authorIndex >= int(action->showCustomButtonsEntries.size()))
    return;
  const auto entry = action->showCustomButtonsEntries[std::size_t(authorIndex)];
  if (!entry) return;
  std::string reason;
  const auto reject = [&](const char* what) {
    _runtime->EmitScenarioMenuDebugLine(std::string("[UI] Click rejected: ") + what +
                                        " failed for id=" + entry->buttonId + reasonSuffix(reason));
  };
  if (!_runtime->TryEvaluateAllConditionsForMenu(_snapshot, entry->enableConditions, reason))
    return reject("enable condition");
  if (!_runtime->TryCanAffordMenuCosts(_snapshot, entry->costs, reason)) return reject("cost");
  if (entry->spendCostsOnClick) _runtime->TrySpendMenuCosts(_snapshot, entry->costs);
  const QD_CustomMenuChoiceEmitContext choice{
      .PanelId = action->showCustomButtonsPanelId,
      .ButtonId = entry->buttonId,
      .ButtonIndex = authorIndex,
      .ButtonText = _runtime->FormatMenuTemplate(_snapshot, entry->textRaw),
      .SourceZoneId = _snapshot.SourceZoneId,
      .SourceObjectId = _snapshot.SourceObjectId};
  _runtime->EmitScenarioMenuDebugLine("[UI] Click panel=" + choice.PanelId + " button=" +
                                      choice.ButtonId + " index=" + std::to_string(authorIndex));
  CloseInternal(true, true);
  _runtime->EmitCustomMenuChoice(action->showCustomButtonsCallbackEventId, choice);
}

void Menus::leave() {
  if (WindowLayer::wasRead()) CloseInternal(true, true);
}

void Menus::CloseInternal(bool restorePause, bool animateBackground) {
  ClearSpawnedButtons();
  if (restorePause) _pause.Restore();
  _sourceTrigger = {};
  _actionData = {};
  if (!_panelInstance) return;
  if (animateBackground) return _panelInstance->CloseWithBackgroundFade();
  _panelInstance->CancelCloseAnimation();
  _panelRoot->setActive(false);
  _panelInstance->ResetAfterClose();
}
