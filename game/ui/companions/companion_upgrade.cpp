/*
 * Runs the camp window in which a player looks after the constant companion. Initialize loads the
 * companion into petUI, passes it on to the skill shop and locks the gamepad input of the game,
 * which Btn_Close releases again. The list of companions opens on top; when it closes,
 * OnSelectCompanionClose replaces the companions in the world and calls Initialize again to
 * refresh the window.
 */
#include "game/ui/companions/companion_upgrade.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/pets_db.h"
#include "game/dungeon/places/camp_place.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/monsters/companion.h"
#include "game/ui/companions/companion_bar.h"
#include "game/ui/companions/companion_choice.h"
#include "game/ui/companions/companion_skills.h"
#include "game/ui/companions/pet_ui_controller.h"
#include "game/ui/kit/display.h"

COMPONENT(PetUpgradeInCamp, txt_title, btn_showPetsList, petUI, petSkillsShop, selectCompanion,
          sfx_onShow, sfx_onHide, Btn_ShowPetsList, Btn_Close)

using engine::as;
using engine::Ref;
using engine::SceneObject;

void PetUpgradeInCamp::Initialize(Ref<Character> targetCharacter, Ref<LocationManager_Camp> camp) {
  // Companions always follow the first of two local players, whoever opens the window.
  _character = KeyBinding::isSplitScreen() ? GameManager::localHero(0) : targetCharacter;
  if (!_character) return;
  display::show(petUI, true);
  display::show(petSkillsShop, true);
  if (!selectCompanion->IsInited()) display::show(selectCompanion, false);
  petUI->CheckMyPet();
  // Has to follow CheckMyPet, which decides what GetLoadedPet returns.
  petSkillsShop->SetPet(petUI->GetLoadedPet());
  GameManager& run = *GameManager::Instance;
  run.lockGamepadInput(true);
  run.ChangeState(GameManager::ScreenStates::OTHER);
  run.ShowGoldAndGems(true);
  DefaultSelect();
  campManager = camp;
  show::menuSound(sfx_onShow);
  closeProcessActive = false;
}

void PetUpgradeInCamp::DefaultSelect() {
  display::show(txt_title, true);
  engine::selection::set(&btn_showPetsList->object());
}

void PetUpgradeInCamp::Btn_ShowPetsList() {
  display::show(selectCompanion, false);
  selectCompanion->get<QDUI_Controller>()->Show();
  display::show(txt_title, false);
  selectCompanion->Initialize(_character);
  // Control comes back through this callback, which rebuilds the window.
  selectCompanion->OnClose = [this] { OnSelectCompanionClose(); };
  show::menuSound(sfx_onShow);
}

// A newly chosen companion appears at once.
void PetUpgradeInCamp::OnSelectCompanionClose() {
  if (_character) {
    auto& companions = _character->ctrl->Pets;
    const auto bar = GameManager::Instance->PetUI;
    // Companions that no longer exist are dropped first, as the loop below calls into each object.
    std::erase_if(companions, [](const auto& object) { return !object; });
    // Goes over a copy because the loop removes entries from the real list. Only constant
    // companions are replaced; others stay with the hero.
    for (const Ref<SceneObject>& object : std::vector(companions)) {
      const auto pet = object->get<MobPet>();
      if (!pet || pet->companionType != MobPet::companionTypes::constantPet) continue;
      // The bar is told while the companion still exists.
      if (bar) bar->OnDie(pet);
      std::erase(companions, object);
      engine::destroy(object);
    }
    as<PlayerController>(_character->ctrl)->LoadPets();
    GameManager::Instance->CheckPetsUiRightButton();
    if (campManager) campManager->UpdatePetsInFence(_character);
  }
  Initialize(_character, campManager);
  show::menuSound(sfx_onHide);
}

void PetUpgradeInCamp::Btn_Close() {
  // The window lives on for half a second while it hides, so a second press must not run the
  // closing again.
  if (std::exchange(closeProcessActive, true)) return;
  GameManager& run = *GameManager::Instance;
  run.lockGamepadInput(false);
  get<QDUI_Controller>()->Hide();
  // Real time lets the window go even while game time stands still.
  engine::destroy(&object(), 0.5, engine::Clock::Real);
  show::menuSound(sfx_onHide);
}
