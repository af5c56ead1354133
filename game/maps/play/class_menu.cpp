#include "game/maps/play/class_menu.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/foundation/players_language.h"
#include "game/maps/play.h"
#include "game/maps/play/class_labels.h"
#include "game/maps/play/start_hero.h"
#include "game/scenario/runtime/menu_views.h"

COMPONENT(QD_CustomMapClassSelectionMenuRunner)

using engine::Ref;
using engine::SceneObject;
using Menu = QD_CustomMapClassSelectionMenu;
using Runner = QD_CustomMapClassSelectionMenuRunner;

namespace {

Ref<Runner> blockingRunner;  // its background still covers the map

bool TryLogMissingMenuPrefabs(const CustomMapManager& mapManager) {
  const auto check = [](const Ref<SceneObject>& part, const char* field, const char* type) {
    if (!part)
      QD_MapRuntimeStartCharacter::LogWarning(
          std::string("Class selection menu: assign CustomMapManager.") + field + " (" + type +
          ") on the CUSTOM_MAP scene.");
    return bool(part);
  };
  const bool hasPanel = check(mapManager._scenarioCustomMenuPanelPrefab,
                              "_scenarioCustomMenuPanelPrefab", "QD_ScenarioCustomMenuPanelView");
  return check(mapManager._scenarioCustomMenuButtonPrefab, "_scenarioCustomMenuButtonPrefab",
               "QD_ScenarioCustomMenuButtonView") &&
         hasPanel;
}

}  // namespace

// --- The menu ---

engine::Routine Menu::ShowAndWait(Ref<CustomMapManager> mapManager, Classes allowedClasses,
                                  Selected onSelected, std::function<void()> onCancelledOrFailed) {
  if (!mapManager || allowedClasses.size() < 2 || !TryLogMissingMenuPrefabs(*mapManager)) {
    if (onCancelledOrFailed) onCancelledOrFailed();
    co_return;
  }
  const Ref<Runner> runner = &engine::createObject("QD_CustomMapClassSelectionMenu")->add<Runner>();
  const engine::OnExit release([=] {
    if (runner && !runner->KeepsBlockingOverlay) engine::destroy(&runner->object());
  });
  runner->Begin(*mapManager, std::move(allowedClasses), std::move(onSelected),
                std::move(onCancelledOrFailed));
  while (!runner->IsComplete()) co_await engine::nextFrame();
  if (runner->KeepsBlockingOverlay) blockingRunner = runner;
}

void Menu::DismissBlockingOverlayAfterPlayerSpawn() {
  if (const auto runner = std::exchange(blockingRunner, {})) runner->DismissBlockingOverlay();
}

void Menu::ReleaseBlockingOverlayIfAny() {
  const auto runner = std::exchange(blockingRunner, {});
  if (!runner) return;
  runner->TeardownImmediate();
  engine::destroy(&runner->object());
}

// --- A single use of the menu ---

void Runner::destroyed() { _pause.Restore(); }

void Runner::Begin(CustomMapManager& mapManager, Menu::Classes allowedClasses,
                   Menu::Selected onSelected, std::function<void()> onCancelledOrFailed) {
  _allowed = std::move(allowedClasses);
  _onSelected = std::move(onSelected);
  _onFailed = std::move(onCancelledOrFailed);
  if (!EnsurePanel(mapManager)) return Finish(false, CharacterClasses::WARRIOR);
  _pause.ApplyForMapStartClassSelection();
  _panelInstance->PrepareForOpen();
  _panelInstance->SetBackgroundColor(Menu::ClassSelectionBackgroundColor);
  if (const auto title = _panelInstance->TitleText()) title->text(inPlayersLanguage(Menu::Title));
  if (const auto description = _panelInstance->DescriptionText()) {
    description->object().setActive(true);
    description->text(inPlayersLanguage(Menu::Description));
  }
  RebuildButtons(mapManager._scenarioCustomMenuButtonPrefab);
  _panelInstance->PanelRoot()->setActive(true);
  engine::layout::rebuild(_panelInstance->PanelRoot()->get<engine::RectTransform>());
  _panelInstance->ApplyGamepadNavigation();
}

bool Runner::EnsurePanel(CustomMapManager& mapManager) {
  const auto& model = mapManager._scenarioCustomMenuPanelPrefab;
  const Ref<SceneObject> panel = engine::spawn(model, mapManager.ResolveScenarioUiParent());
  panel->name = model->name + " (ClassSelection)";
  _panelInstance = panel->get<QD_ScenarioCustomMenuPanelView>();
  if (const auto rect = _panelInstance->PanelRoot()->get<engine::RectTransform>()) {
    rect->stretch();
    rect->object().localScale(1);
  }
  return bool(_panelInstance->ButtonsContent());
}

void Runner::RebuildButtons(const Ref<SceneObject>& buttonTemplate) {
  ClearButtons();
  for (int i = 0; i < std::ssize(_allowed); ++i) {
    const CharacterClasses cls = _allowed[std::size_t(i)];
    const auto view = _panelInstance->addButton(buttonTemplate);
    view->object().name = engine::enumName(cls);
    view->Bind(i, view->object().name,
               inPlayersLanguage(QD_MapCharacterClassUi::GetDisplayLabel(cls)), "", "",
               QD_CustomMenuButtonColorPreset::Default, true, "",
               [this](int index) { OnButtonClicked(index); });
    _spawnedButtons.push_back(view);
  }
}

void Runner::ClearButtons() {
  for (const auto& button : _spawnedButtons)
    if (button) engine::destroy(&button->object());
  _spawnedButtons.clear();
}

void Runner::OnButtonClicked(int index) {
  if (!_isComplete && index >= 0 && index < std::ssize(_allowed))
    Finish(true, _allowed[std::size_t(index)]);
}

void Runner::Finish(bool success, CharacterClasses selected) {
  if (_isComplete) return;
  ClearButtons();
  if (success)
    _panelInstance->HideContentKeepBackground();
  else
    TeardownImmediate();
  _isComplete = true;
  KeepsBlockingOverlay = success;
  if (success && _onSelected) _onSelected(selected);
  if (!success && _onFailed) _onFailed();
}

void Runner::DismissBlockingOverlay() {
  _pause.Restore();
  const auto panel = std::exchange(_panelInstance, {});
  const auto finish = [own = Ref<SceneObject>(&object()), panel] {
    if (panel) engine::destroy(&panel->object());
    if (own) engine::destroy(own);
  };
  if (panel)
    panel->CloseWithBackgroundFade(finish);
  else
    finish();
}

void Runner::TeardownImmediate() {
  _pause.Restore();
  const auto panel = std::exchange(_panelInstance, {});
  if (!panel) return;
  panel->CancelCloseAnimation();
  engine::destroy(&panel->object());
}
