/*
 * Declares the component that guides a new player's first building in the fortress. Its references
 * and the grid's default place are public settings, while the private routines and handlers share
 * the three fields at the end.
 */
#pragma once

#include "engine/core/component.h"

class Building;
class DialogueGraph;
class TutorialMask_138;
class VisualNovel_DialogueSystem;

// Greets new players in the fortress, and lets them build something for their hero for free. The
// dialogues call the first three functions.
class Tutorial_Base : public engine::Component {
 public:
  engine::Ref<VisualNovel_DialogueSystem> _dialogueSystem;
  engine::Ref<DialogueGraph> _dialogue_GreetingsAndBuild, _dialogue_AfterBuild;
  engine::Ref<TutorialMask_138> _mask;
  engine::Ref<engine::ScrollView> _buildingsScroll;
  engine::Ref<engine::RectTransform> _buildingsGrid;
  engine::Ref<engine::SceneObject> bld_warrior, bld_archer, bld_wizard;
  engine::Ref<engine::RectTransform> btn_upgradeBuilding;
  engine::Ref<engine::Animator> but_Gold;
  // Where freezeView puts the grid, and how large it makes it.
  engine::Int2 _buildingGrid_defPosition{68, 5}, _buildingGrid_defSizeDelta{468, 330};

  void Tutorial_TakeClass();
  void Tutorial_Build();
  void Tutorial_LoadNextScene();
  void StartTutorial();

  void started() override;

 private:
  engine::Routine greet();
  engine::Routine build();
  engine::Routine awaitChoice();
  engine::Routine awaitBuilding();
  engine::Routine finish();
  void freezeView(bool frozen);
  void showTarget();
  void showUpgradeButton();
  void noteChoice();
  void noteBuilding();
  void ActivateFreeBuilding();

  // Set by build before it waits, since showTarget and noteChoice rely on it.
  engine::Ref<Building> target_;
  // Set by noteChoice and cleared at the start of awaitChoice.
  bool isChosen_ = false;
  // Set by noteBuilding or by the automatic purchase, and cleared in awaitBuilding before its
  // loop.
  bool wasBuilded = false;
};
