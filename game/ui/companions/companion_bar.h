#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/combat/forward.h"
#include "game/monsters/forward.h"

class PetUI_stats;

// The companions in the HUD; in a shared game the other heroes too. Here they get their orders.
class PetUI_container : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> PetUI_template;  // of one panel
  engine::Ref<engine::SceneObject> container;       // holds them, the newest at the left
  engine::Ref<engine::SceneObject> petBehSettingsGo;
  engine::Ref<PetUI_stats> tempBehSettings;             // whom the orders are for
  std::vector<engine::Ref<engine::Button>> petBehBtns;  // by PetBehaviours
  engine::Ref<engine::Sound> sfx_selectPet;
  std::vector<engine::Ref<engine::Sound>> sfx_changePetBeh;
  engine::Ref<PetUI_stats> groupBehButton;
  engine::Ref<engine::Picture> groupBehIcon;

  // What a gamepad has selected, while its trigger is held
  engine::Ref<engine::SceneObject> gamepadPreviewContainer;  // the frame
  engine::Ref<engine::SceneObject> gamepadPreview_Left, gamepadPreview_Right,
      gamepadPreview_Activate;
  int gamepadSelectIndex = -1;  // of the panels; -1: the button for all
  int gamepadBehIndex = -1;     // of the orders

  // State
  std::vector<engine::Ref<PetUI_stats>> pets;
  std::vector<engine::Ref<engine::SceneObject>> pets_go;  // nobody gets a second panel
  bool groupBehShowed = false;
  engine::Ref<MobPet> tempSettingsCreature;

  void created() override { Init(); }
  void Init();
  void ClearChilds();

  // Who is there
  void AddCompanion(engine::Ref<Creature> creature, engine::Ref<engine::Picture> icon);
  void CheckComp();  // drops the panels of those who are gone
  void OnDie(engine::Ref<Creature> creature);
  void ClearCompanions();
  void UpdateCreatureColor(engine::Ref<Creature> creature, engine::Colour colour);
  void UpdateCreatureLvl(engine::Ref<Creature> creature);
  void UpdateCreatureRessurections(engine::Ref<Creature> creature);

  // Orders
  void ShowPetBehaviourSettings(engine::Ref<MobPet> pet);  // none, or the same again: closes them
  void ShowGroupBehaviours();
  void Btn_SelectPetBeh(int newBeh);

  // With a gamepad
  void GamepadBeginPressPet();
  void GamepadEndPressPet();
  void GamepadDeselectPet();
  void GamepadSelectPet(int step);  // to the left; 0: draws it again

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
