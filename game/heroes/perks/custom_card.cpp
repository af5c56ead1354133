/*
 * Carries out the choice of a class by replacing the leader's hero with one of another class. The
 * inventory is pointed at the hero and the class is started, then the gear comes off and a new
 * hero takes over position, inventory and progress before the old one is destroyed.
 */
#include "game/heroes/perks/custom_card.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/heroes/character.h"
#include "game/heroes/chosen_class.h"
#include "game/items/equipment.h"
#include "game/ui/inventory/inventory_manager.h"

ASSET(CustomCardData, customTitle, customDescription, customIcon, customBgColor, customOffset,
      customSize, customCardBG, showFrameEffect, showCardEffects, customPage)

ASSET(CustomCardDataSelectClass, characterIndex)

namespace {

// Works on the bag's current character, so the bag must already be set to this hero.
void takeOffGear(InventoryManager& bag, const Character& hero) {
  if (hero.Weapon) bag.UnequipItem(EquipmentSlots::Weapon);
  if (hero.Shield) bag.UnequipItem(EquipmentSlots::Shield);
  if (hero.Body) bag.UnequipItem(EquipmentSlots::Body);
  if (hero.Head) bag.UnequipItem(EquipmentSlots::Head);
  if (hero.Art1) bag.UnequipItem(EquipmentSlots::Art_1);
}

void replaceHero(Character& old, const engine::Ref<engine::SceneObject>& model) {
  const auto hero =
      engine::spawn(model, {old.object().position(), old.object().angle()})->get<Character>();
  hero->inventory = old.inventory;
  hero->lvl = old.lvl;
  // Needs the copied level and empties the bar, so it has to stand between the copying of lvl and
  // of xp_cur.
  hero->UpdateXPmax();
  hero->xp_cur = old.xp_cur;
  engine::destroy(&old.object());
}

}  // namespace

void CustomCardDataSelectClass::OnActivate() {
  const auto hero = heroOfLeader();
  const auto bag = GameManager::Instance->Inventory;
  bag->SetCharacter(hero);
  // An index outside the first classes changes no hero, though the bag has been set by then.
  if (characterIndex < 0 || characterIndex >= firstClasses) return;
  startWithClass(characterIndex);
  if (characterIndex == 0) return;  // already a warrior
  bag->SetCharacter(hero);
  takeOffGear(*bag, *hero);
  replaceHero(*hero, GenerationManager::Instance->GEN->characters.at(std::size_t(characterIndex)));
}
