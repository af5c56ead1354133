#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/combat/forward.h"
#include "game/monsters/forward.h"

class PetUI_stats;

// The HUD's list of companions, with their orders. Online, it also shows the other heroes.
class PetUI_container : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> PetUI_template;  // template of one panel
  engine::Ref<engine::SceneObject> container;  // parent of the panels; the newest is on the left
  engine::Ref<engine::SceneObject> petBehSettingsGo;
  engine::Ref<PetUI_stats> tempBehSettings;             // shows who gets the orders
  std::vector<engine::Ref<engine::Button>> petBehBtns;  // by PetBehaviours
  engine::Ref<engine::Sound> sfx_selectPet;
  std::vector<engine::Ref<engine::Sound>> sfx_changePetBeh;
  engine::Ref<PetUI_stats> groupBehButton;
  engine::Ref<engine::Picture> groupBehIcon;

  // Gamepad selection, while the trigger is held
  engine::Ref<engine::SceneObject> gamepadPreviewContainer;  // frame around the selection
  engine::Ref<engine::SceneObject> gamepadPreview_Left, gamepadPreview_Right,
      gamepadPreview_Activate;
  int gamepadSelectIndex = -1;  // index of a panel; -1: the button for all companions
  int gamepadBehIndex = -1;     // index of an order

  // State
  std::vector<engine::Ref<PetUI_stats>> pets;
  std::vector<engine::Ref<engine::SceneObject>> pets_go;  // objects that already have a panel
  bool groupBehShowed = false;
  engine::Ref<MobPet> tempSettingsCreature;

  void created() override { Init(); }
  void Init();
  void ClearChilds();

  // Members
  void AddCompanion(engine::Ref<Creature> creature, engine::Ref<engine::Picture> icon);
  void CheckComp();  // removes panels of creatures that are gone or no longer friendly
  void OnDie(engine::Ref<Creature> creature);
  void ClearCompanions();
  void UpdateCreatureColor(engine::Ref<Creature> creature, engine::Colour colour);
  void UpdateCreatureLvl(engine::Ref<Creature> creature);
  void UpdateCreatureRessurections(engine::Ref<Creature> creature);

  // Orders
  void ShowPetBehaviourSettings(engine::Ref<MobPet> pet);  // empty or the same again: closes
  void ShowGroupBehaviours();
  void Btn_SelectPetBeh(int newBeh);

  // With a gamepad
  void GamepadBeginPressPet();
  void GamepadEndPressPet();
  void GamepadDeselectPet();
  void GamepadSelectPet(int step);  // step: to the left; 0 only redraws the frame

 private:
  engine::Ref<PetUI_stats> panelOf(const engine::Ref<Creature>& creature) const;
  void remove(std::size_t panel);
  void showGroupButton();
  void openSettings(bool open);
  void showDetails(bool show);
  void followTrigger(int order);
  int lowestIndex() const { return pets.size() > 1 ? -1 : 0; }
  engine::Ref<PetUI_stats> selectedPanel();
  void frameAt(const engine::Ref<engine::SceneObject>& selected, bool left, bool right,
               bool usable);
  void selectOrder(int step);
  int nextOrder(int from, int step) const;

  bool initialized_ = false;
};
