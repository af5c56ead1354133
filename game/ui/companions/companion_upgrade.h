/*
 * Declares the camp window that joins the companion's values, the skill shop and the list of
 * companions, and that keeps the hero it was opened for.
 */
#pragma once

#include "game/heroes/forward.h"
#include "game/ui/kit/window.h"

class LocationManager_Camp;
class PetSkillsShop;
class PetUI_controller;
class SelectCompanionUI;

// The trapper's window in the camp, where companions are upgraded, taught and exchanged.
class PetUpgradeInCamp : public TempUiLayer {
 public:
  engine::Ref<engine::Label> txt_title;
  engine::Ref<engine::Button> btn_showPetsList;
  engine::Ref<PetUI_controller> petUI;
  engine::Ref<PetSkillsShop> petSkillsShop;
  engine::Ref<SelectCompanionUI> selectCompanion;
  engine::Ref<engine::Sound> sfx_onShow, sfx_onHide;

  void Initialize(engine::Ref<Character> targetCharacter,
                  engine::Ref<LocationManager_Camp> campManager);
  void DefaultSelect();
  void Btn_ShowPetsList();
  void OnSelectCompanionClose();
  void Btn_Close() override;

 private:
  engine::Ref<Character> _character;
  // Kept so that OnSelectCompanionClose can update the fence; may be empty.
  engine::Ref<LocationManager_Camp> campManager;
  // Set by the first Btn_Close, cleared by Initialize.
  bool closeProcessActive = false;
};
