#pragma once

#include <functional>
#include <vector>

#include "engine/core/component.h"
#include "game/foundation/constants.h"
#include "game/maps/play/modal_pause.h"

class CustomMapManager;
class QD_ScenarioCustomMenuButtonView;
class QD_ScenarioCustomMenuPanelView;

// Lets the player choose the hero of a map before it begins. What is behind the menu stays covered,
// and the game still, until the hero stands there.
struct QD_CustomMapClassSelectionMenu {
  using Classes = std::vector<CharacterClasses>;
  using Selected = std::function<void(CharacterClasses)>;

  static constexpr const char* Title = "Choose Class";
  static constexpr const char* Description = "Select a hero for this custom map.";
  static constexpr engine::Colour ClassSelectionBackgroundColor{0, 0, 0, 1};

  // Ends with the choice, or at once when there is nothing to choose or to show it with.
  static engine::Routine ShowAndWait(engine::Ref<CustomMapManager> mapManager,
                                     Classes allowedClasses, Selected onSelected,
                                     std::function<void()> onCancelledOrFailed);
  static void DismissBlockingOverlayAfterPlayerSpawn();
  static void ReleaseBlockingOverlayIfAny();  // at once: the scene ends
};

// One showing of that menu.
class QD_CustomMapClassSelectionMenuRunner : public engine::Component {
 public:
  using Menu = QD_CustomMapClassSelectionMenu;

  bool KeepsBlockingOverlay = false;

  void destroyed() override;

  void Begin(CustomMapManager& mapManager, Menu::Classes allowedClasses, Menu::Selected onSelected,
             std::function<void()> onCancelledOrFailed);
  bool IsComplete() const { return _isComplete; }
  void DismissBlockingOverlay();  // the object goes with it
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
