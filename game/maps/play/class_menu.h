#pragma once

#include <functional>
#include <vector>

#include "engine/core/component.h"
#include "game/foundation/constants.h"
#include "game/maps/play/modal_pause.h"

class CustomMapManager;
class QD_ScenarioCustomMenuButtonView;
class QD_ScenarioCustomMenuPanelView;

// Lets the player choose a hero before the map starts. The game is paused and covered until then.
struct QD_CustomMapClassSelectionMenu {
  using Classes = std::vector<CharacterClasses>;
  using Selected = std::function<void(CharacterClasses)>;

  static constexpr const char* Title = "Choose Class";
  static constexpr const char* Description = "Select a hero for this custom map.";
  static constexpr engine::Colour ClassSelectionBackgroundColor{0, 0, 0, 1};

  // Ends after the choice, or at once if there is none or a template is missing.
  static engine::Routine ShowAndWait(engine::Ref<CustomMapManager> mapManager,
                                     Classes allowedClasses, Selected onSelected,
                                     std::function<void()> onCancelledOrFailed);
  static void DismissBlockingOverlayAfterPlayerSpawn();
  static void ReleaseBlockingOverlayIfAny();  // at once, at the end of the scene
};

// A single use of the menu.
class QD_CustomMapClassSelectionMenuRunner : public engine::Component {
 public:
  using Menu = QD_CustomMapClassSelectionMenu;

  bool KeepsBlockingOverlay = false;

  void destroyed() override;

  void Begin(CustomMapManager& mapManager, Menu::Classes allowedClasses, Menu::Selected onSelected,
             std::function<void()> onCancelledOrFailed);
  bool IsComplete() const { return _isComplete; }
  void DismissBlockingOverlay();  // also destroys the object
  void TeardownImmediate();

 private:
  bool EnsurePanel(CustomMapManager& mapManager);
  void RebuildButtons(const engine::Ref<engine::SceneObject>& buttonTemplate);
  void ClearButtons();
  void OnButtonClicked(int index);
  void Finish(bool success, CharacterClasses selected);

  Menu::Classes _allowed;  // in the order of the buttons
  std::vector<engine::Ref<QD_ScenarioCustomMenuButtonView>> _spawnedButtons;
  QD_CustomMapModalUiPause _pause;
  engine::Ref<QD_ScenarioCustomMenuPanelView> _panelInstance;
  Menu::Selected _onSelected;
  std::function<void()> _onFailed;
  bool _isComplete = false;
};
