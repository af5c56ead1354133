/*
 * Fills two windows with a cell per companion and acts on the cell that is clicked. The first
 * works on saved preferences: a key made of creature ID and class number holds 0 for not owned, -1
 * for owned but left behind and 1 for chosen. The second works on the companions that are with the
 * hero now, and either strikes the chosen one down or turns it against the hero. In both,
 * Initialize must get a hero before a cell can be chosen.
 */
#include "game/ui/companions/companion_choice.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/storage/texts.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/pets_db.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/shrines.h"
#include "game/foundation/asset_holder.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/companion.h"
#include "game/ui/companions/companion_upgrade.h"
#include "game/ui/companions/shop_cell.h"
#include "game/ui/kit/window.h"
#include "game/ui/popups/notifications_manager.h"

COMPONENT(SelectCompanionUI, txt_title, template_petObject, root_petsList, petUpgradeInCamp,
          Btn_Close)
COMPONENT(SacrificeCompanionUI, txt_title, template_petObject, root_petsList, Btn_Close)

using engine::as;
using engine::Ref;
using engine::SceneObject;
using Prefs = FileBasedPrefs;

namespace {

// Added to each key, so every class keeps its own companions. An ID "wolf" and class 2 give
// "wolf2", and the choice is stored under "pet2".
std::string currentClass() { return std::to_string(Prefs::GetInt(keys::curChar, 0)); }

ShopCellObject& addCell(const Ref<SceneObject>& model, const Ref<SceneObject>& list) {
  return *engine::spawn(model, list)->get<ShopCellObject>();
}

// Gives a gamepad a starting point. An empty list leaves the selection as it was.
void selectFirst(const SceneObject& list) {
  if (list.childCount() > 0) engine::selection::set(list.child(0));
}

}  // namespace

// --- Choosing a companion ---

void SelectCompanionUI::Initialize(Ref<Character> targetCharacter) {
  _character = targetCharacter;
  if (!_character) return;
  // Removes the cells of an earlier call, so opening the window again does not double the list.
  engine::destroyChildren(*root_petsList);
  const auto along = _character->ctrl->GetRealPets();
  PetsDB& registry = *PetsDB::Instance();
  for (int i = 0; i < int(registry.AllPets.size()); ++i) {
    const auto model = registry.GetPet(Pets(i))->get<Creature>();
    // A missing key reads as 0, so companions never obtained get no cell. Both -1 and 1 pass.
    if (!model || Prefs::GetInt(model->creatureID + currentClass(), 0) == 0) continue;
    const bool isActive = std::ranges::any_of(
        along, [&](const auto& pet) { return pet->creatureID == model->creatureID; });
    ShopCellObject& cell = addCell(template_petObject, root_petsList);
    cell.InitializePet(*registry.LoadPet(Pets(i))->get<Mob>(), isActive);
    // Captures the index in the registry, not the position in the list. If only pets 0 and 2 are
    // owned, the second cell passes 2.
    cell.onClick = [this, i] { SelectCompanion(i); };
  }
  selectFirst(*root_petsList);
  GameManager::Instance->lockGamepadInput(true);
  _initialized = true;
}

// Keeps one chosen companion per class: the earlier one goes back to -1 before the new one becomes
// 1. Picking the chosen one again sends it back and clears the choice, and a value of 0 changes
// nothing.
void SelectCompanionUI::SelectCompanion(int index) {
  const std::string heroClass = currentClass(), chosenKey = "pet" + heroClass;
  const std::string key =
      PetsDB::Instance()->GetPet(Pets(index))->get<Creature>()->creatureID + heroClass;
  const int owned = Prefs::GetInt(key, 0);
  if (owned < 0) {
    // The stored string is the full key with the class number, so it can be written to directly.
    if (const auto before = Prefs::GetString(chosenKey, ""); !before.empty())
      Prefs::SetInt(before, -1);
    Prefs::SetString(chosenKey, key);
    Prefs::SetInt(key, 1);
  } else if (owned > 0) {
    Prefs::SetInt(key, -1);
    Prefs::SetString(chosenKey, "");
  }
  Btn_Close();
  // Runs last, so the callback already finds the new choice in the preferences.
  if (OnClose) OnClose();
}

void SelectCompanionUI::Btn_Close() {
  get<QDUI_Controller>()->Hide();
  if (petUpgradeInCamp) petUpgradeInCamp->DefaultSelect();
}

// --- Sacrificing a companion ---

void SacrificeCompanionUI::Initialize(Ref<Character> targetCharacter,
                                      Ref<UO_SacrificeCompanion> sacrificeStatue) {
  // One window of this kind exists at a time, and a newer one replaces the older.
  if (Instance && Instance != this) engine::destroy(&Instance->object());
  Instance = this;
  _character = targetCharacter;
  _sacrificeStatue = sacrificeStatue;
  if (!_character || !_sacrificeStatue) return;
  engine::destroyChildren(*root_petsList);
  const auto companions = _character->ctrl->GetRealPets();
  for (int i = 0; i < int(companions.size()); ++i) {
    ShopCellObject& cell = addCell(template_petObject, root_petsList);
    cell.InitializeSacrifize(*companions[std::size_t(i)]);
    // Here the index is the position among the hero's current companions, unlike in the window
    // above.
    cell.onClick = [this, i] { SelectCompanion(i); };
  }
  selectFirst(*root_petsList);
  // Btn_Close lifts this lock again.
  GameManager::Instance->lockGamepadInput(true);
}

namespace {

// Shield and defence are left out, so the amounts worked out by SelectCompanion count in full.
void strike(Creature& victim, float damage) {
  victim.SetDamage(damage, {.ignoreShield = true, .ignoreDefencePersent = 100});
}

void makeHostile(Character& hero, const Ref<Creature>& companion) {
  as<PlayerController>(hero.ctrl)->SetPetAsEnemy(companion);
  // Without the asset the companion still turns hostile, just without the rage effect.
  if (const auto assets = AssetsContainerManager::Instance(); assets && assets->eff_b_Rage)
    companion->AddEffect(assets->eff_b_Rage);
}

void warn(const Ref<Character>& hero, const char* term, const UO_SacrificeCompanion& statue) {
  NotificationsManager::notify(hero, engine::texts::upper(engine::texts::translate(term)),
                               {1, 0, 0, 1}, statue.sfx_onFail, 1);
}

// Mercenaries resist twice as often.
float chanceToResist(const UO_SacrificeCompanion& statue, const Ref<Creature>& victim) {
  const auto pet = as<MobPet>(victim);
  if (!pet) return statue.chanceResist;
  // Besides giving the chance, this takes away what could keep a pet alive, so it must run before
  // the blow. It applies to a pet that resists as well, which then fights without that protection.
  pet->Immortal = false;
  pet->StopPetsImmortal();
  pet->ChangeRessurectionCounter(999);
  const bool isMercenary = pet->companionType == MobPet::companionTypes::mercenary;
  // A statue with a chance of 0.2 gives 0.4 for a mercenary.
  return statue.chanceResist * (isMercenary ? 2 : 1);
}

}  // namespace

void SacrificeCompanionUI::SelectCompanion(int index) {
  // The window lingers for a moment after closing, and a second click in that time must not cost
  // another companion.
  if (closing_) return;
  // Asks for the list again, because companions may have been lost since the window opened.
  const auto companions = _character->ctrl->GetRealPets();
  if (index >= int(companions.size())) return Btn_Close();  // died meanwhile
  const Ref<Creature> victim = companions[std::size_t(index)];
  UO_SacrificeCompanion& statue = *_sacrificeStatue;
  statue.Activate(victim);
  if (engine::random().shareChance(chanceToResist(statue, victim))) {
    makeHostile(*_character, victim);
    warn(_character, "Secret/UI/SacrificeFight", statue);
    // A tenth of the current health: a victim with 200 left loses 20 and goes on fighting with
    // 180.
    strike(*victim, victim->HP_cur() * 0.1f);
    show::blood(statue, victim->object().position(), 1);
  } else {
    strike(*victim, victim->HP_max());
  }
  bool othersFight = false;
  // Runs whether or not the victim resisted: the hero's other mercenaries turn hostile either way.
  for (const Ref<Creature>& other : companions) {
    const auto pet = other != victim ? as<MobPet>(other) : nullptr;
    if (!pet || pet->companionType != MobPet::companionTypes::mercenary) continue;
    makeHostile(*_character, pet);
    othersFight = true;
  }
  // One warning stands for all of them, so it waits until the loop is done.
  if (othersFight) warn(_character, "Secret/UI/MercenaryFight", statue);
  Btn_Close();
}

void SacrificeCompanionUI::Btn_Close() {
  // Both a choice and the close button can end up here. The second call must not unlock the input
  // or schedule the removal again.
  if (std::exchange(closing_, true)) return;
  GameManager::Instance->lockGamepadInput(false);
  get<QDUI_Controller>()->Hide();
  // Counts in real time, so the window also goes away while the game is paused.
  engine::destroy(&object(), 0.5, engine::Clock::Real);
}
