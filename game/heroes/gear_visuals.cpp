// Character: visible effects of equipment, also on companions, and its bonuses for them.
#include "engine/net/entity.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/heroes/armour_effects.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/monsters/companion.h"

namespace {

using engine::as;
using Template = engine::Ref<engine::SceneObject>;
using Perks = PerkEffectTypes;

// --- Searching equipment ---

// Returns this property of the first effect of that kind that has it.
template <class Answer>
Answer firstOf(const engine::Ref<SO_ItemEquip>& item, ArmorEffect kind, Answer ItemEffect::*part) {
  Answer found;
  forEffects(item, kind, [&](const auto& effect) {
    // The callback cannot end the walk, so later effects are still visited. This test keeps them
    // from replacing a value already found, while an empty value leaves the place open for the
    // next effect of the kind.
    if (!found) found = (*effect).*part;
  });
  return found;
}

// Asks the pieces in the order of armourOf, so when two of them have the effect, the earlier one's
// value wins. A piece without a value is passed over, and an empty Answer means that no piece has
// one.
template <class Answer>
Answer firstWorn(const Character& hero, ArmorEffect kind, Answer ItemEffect::*part) {
  for (const auto& item : armourOf(hero))
    if (const Answer found = firstOf(item, kind, part)) return found;
  return {};
}

// Returns which member to read, not its value, so that firstOf and firstWorn can serve heroes and
// companions with the same search.
Template ItemEffect::*visualOf(bool forCompanion) {
  return forCompanion ? &ItemEffect::companionEffectVisual : &ItemEffect::effectVisual;
}

// --- Companions ---

// In this game, other players' heroes have no list of companions, although these are here.
void forCompanionsOf(const engine::net::Entity& hero, auto toDo) {
  // The whole scene is searched, and the owner of the network entity tells whose companion it is.
  // This finds MobPet objects only, while the lists used by forCompanions can hold any Mob.
  for (const auto& companion : engine::findAll<MobPet>())
    if (const auto entity = companion->get<engine::net::Entity>();
        entity && entity->isAttached() && entity->owner() == hero.owner())
      toDo(engine::Ref<Mob>(companion));
}

void forCompanions(const Character& hero, auto toDo) {
  const auto entity = hero.get<engine::net::Entity>();
  if (entity && entity->isAttached() && !entity->isOwner()) return forCompanionsOf(*entity, toDo);
  const auto player = as<PlayerController>(hero.ctrl);
  if (!player) return;
  for (const auto* list : {&player->Pets, &player->SpawnedMobs})
    for (const auto& object : std::vector(*list))
      if (const auto mob = object ? object->get<Mob>() : engine::Ref<Mob>()) toDo(mob);
}

// Returns whether this is the first reference to the effect.
bool addReference(std::map<ArmorEffect, int>& counts, ArmorEffect effect) {
  // A missing count is created as 0, so the first call makes it 1 and returns true; a second makes
  // it 2 and returns false.
  return ++counts[effect] == 1;
}

// Returns whether this was the last reference to the effect.
bool removeReference(std::map<ArmorEffect, int>& counts, ArmorEffect effect) {
  const auto count = counts.find(effect);
  // An effect without a count is left alone, so a surplus removal cannot push it below zero. A
  // count of 2 drops to 1 and returns false; the next call reaches 0 and goes on to the erase.
  if (count == counts.end() || --count->second > 0) return false;
  // Erasing keeps the map's keys equal to the active effects. The methods that show all visuals
  // again go by the keys and ignore the counts, so an entry left at 0 would bring back an ended
  // effect.
  counts.erase(count);
  return true;
}

}  // namespace

// --- Visible effects, while an item with them is worn ---

void Character::RegisterArmorEffectVisuals(engine::Ref<ItemEffectArmor> itemEff, bool equip) {
  // Each call with equip needs one matching call without it for the same effect, because the
  // counts are all that tells whether another worn item still needs the visual.
  const ArmorEffect kind = itemEff->effect;
  if (ItemEffectArmorVisuals::AppliesToCompanions(kind))
    equip ? CompanionEquipmentVisual_AddRef(kind) : CompanionEquipmentVisual_RemoveRef(kind);
  // The hero's count is separate from that of the companions and depends on this item having a
  // visual of its own. One effect can therefore be counted for both, for one of them or for
  // neither.
  if (itemEff->effectVisual)
    equip ? PlayerEquipmentVisual_AddRef(kind) : PlayerEquipmentVisual_RemoveRef(kind);
}

// Only the step from 0 to 1 changes what is seen; a second item with the same effect just raises
// the count.
void Character::CompanionEquipmentVisual_AddRef(ArmorEffect effect) {
  if (addReference(companionEquipmentVisualRefCounts, effect))
    SetCompanionEquipmentVisualActive(effect, true);
}

// With two such items worn, taking one off leaves the visual in place; taking off the second
// removes it.
void Character::CompanionEquipmentVisual_RemoveRef(ArmorEffect effect) {
  if (removeReference(companionEquipmentVisualRefCounts, effect))
    SetCompanionEquipmentVisualActive(effect, false);
}

// Works like the companions' count, but in a map of its own, so the hero's visual can end while
// theirs goes on.
void Character::PlayerEquipmentVisual_AddRef(ArmorEffect effect) {
  if (addReference(playerEquipmentVisualRefCounts, effect))
    SetPlayerEquipmentVisualActive(effect, true);
}

void Character::PlayerEquipmentVisual_RemoveRef(ArmorEffect effect) {
  if (removeReference(playerEquipmentVisualRefCounts, effect))
    SetPlayerEquipmentVisualActive(effect, false);
}

// Reaches the companions present at this moment. One that joins later needs
// ApplyCompanionEquipmentVisualsToMob to catch up.
void Character::SetCompanionEquipmentVisualActive(ArmorEffect effect, bool active) {
  forCompanions(*this, [&](const engine::Ref<Mob>& mob) {
    ApplyCompanionEquipmentVisualToMob(mob, effect, active);
  });
}

void Character::SetPlayerEquipmentVisualActive(ArmorEffect effect, bool active) {
  // The template is looked up in the armour worn right now, so the item must be in its slot before
  // its first reference is added. Removal needs just the kind and works after the item has gone.
  if (active)
    EnsurePlayerEquipmentVisual(effect, GetPlayerEquipmentVisualPrefab(effect));
  else
    RemovePlayerEquipmentVisual(effect);
}

// Leaves the counts as they are, so repeated calls do not upset later removals.
void Character::ApplyPlayerEquipmentVisualsToSelf() {
  for (const auto& [effect, count] : playerEquipmentVisualRefCounts)
    SetPlayerEquipmentVisualActive(effect, true);
}

// Brings one mob up to date with all active effects. No references are added, because the counts
// belong to worn items and not to companions.
void Character::ApplyCompanionEquipmentVisualsToMob(engine::Ref<Mob> mob) {
  for (const auto& [effect, count] : companionEquipmentVisualRefCounts)
    ApplyCompanionEquipmentVisualToMob(mob, effect, true);
}

void Character::ApplyCompanionEquipmentVisualToMob(engine::Ref<Mob> mob, ArmorEffect effect,
                                                   bool active) {
  if (active)
    mob->EnsureCompanionEquipmentVisual(effect, GetCompanionEquipmentVisualPrefab(effect));
  else
    mob->RemoveCompanionEquipmentVisual(effect);
}

// --- Templates and sounds of worn effects ---

Template Character::TryGetEffectVisualPrefabFromEquip(engine::Ref<SO_ItemEquip> item,
                                                      ArmorEffect effect, bool forCompanion) {
  return firstOf(item, effect, visualOf(forCompanion));
}

Template Character::TryGetCompanionVisualPrefabFromEquip(engine::Ref<SO_ItemEquip> item,
                                                         ArmorEffect effect) {
  return TryGetEffectVisualPrefabFromEquip(item, effect, true);
}

Template Character::GetPlayerEquipmentVisualPrefab(ArmorEffect effect) const {
  return firstWorn(*this, effect, visualOf(false));
}

Template Character::GetCompanionEquipmentVisualPrefab(ArmorEffect effect) const {
  return firstWorn(*this, effect, visualOf(true));
}

// An effect has one template for the hero and one for companions; the visual shown when it
// triggers is the same one that is shown while it is worn.
Template Character::TryGetArmorEffectProcVisualFromEquip(engine::Ref<SO_ItemEquip> item,
                                                         ArmorEffect effect, bool forCompanion) {
  return TryGetEffectVisualPrefabFromEquip(item, effect, forCompanion);
}

// There is one sound per effect, whoever it triggers for, so no flag for companions is needed.
engine::Ref<engine::Sound> Character::TryGetArmorEffectProcSoundFromEquip(
    engine::Ref<SO_ItemEquip> item, ArmorEffect effect) {
  return firstOf(item, effect, &ItemEffect::effectProcSound);
}

Template Character::GetArmorEffectProcVisualFromEquipment(ArmorEffect effect,
                                                          bool forCompanion) const {
  return firstWorn(*this, effect, visualOf(forCompanion));
}

engine::Ref<engine::Sound> Character::GetArmorEffectProcSoundFromEquipment(
    ArmorEffect effect) const {
  return firstWorn(*this, effect, &ItemEffect::effectProcSound);
}

// --- Bonuses of companions ---

int Character::GetCompanionDealAndGetDamageFromEquipment() const {
  int sum = 0;
  for (const auto& item : armourOf(*this)) SumCompanionDealAndGetDamage(item, sum);
  return sum;
}

// Adds to sum instead of setting it, so the caller has to start from 0. Two pieces with 10 and 5
// give 15.
void Character::SumCompanionDealAndGetDamage(engine::Ref<SO_ItemEquip> item, int& sum) {
  sum += sumOfEffects(item, ArmorEffect::companionsDealAndGetDamage);
}

// Permanent pets and mercenaries qualify without a perk. Any other mob is judged by its class:
// undead need one perk parameter above 0, all other classes need another. The mob must not be
// null.
bool Character::ShouldApplyCompanionPerkBonuses(engine::Ref<Mob> mob) const {
  if (const auto companion = as<MobPet>(mob))
    if (companion->companionType == MobPet::companionTypes::constantPet ||
        companion->companionType == MobPet::companionTypes::mercenary)
      return true;
  return GetPassiveParam(mob->mobClass == MobClassess::undead
                             ? Perks::comp_mersAndPets_necrSummonActive
                             : Perks::comp_mersAndPets_druidSummonActive) > 0;
}

void Character::ApplyCompanionEquipmentBonuses(engine::Ref<Mob> mob) {
  const int ofEquipment = GetCompanionDealAndGetDamageFromEquipment();
  // Both fields are assigned, not increased, so the method can be repeated without piling up
  // bonuses. The perk is then added to one of them: with 15 from armour and 10 from the perk,
  // getDamageMod_companion is 15 and damageMod_companion 25.
  mob->getDamageMod_companion = ofEquipment;
  mob->damageMod_companion = ofEquipment;
  if (ShouldApplyCompanionPerkBonuses(mob))
    mob->damageMod_companion += GetPassiveParam(Perks::comp_mersAndPets_addDmgPercent);
  ApplyCompanionEquipmentVisualsToMob(mob);
}

// Mobs hold their own copies of the results, so a change of armour or perks does not reach them
// until this or ApplyCompanionEquipmentBonuses runs.
void Character::RefreshAllCompanionEquipmentBonuses() {
  forCompanions(*this, [&](const engine::Ref<Mob>& mob) { ApplyCompanionEquipmentBonuses(mob); });
}

// --- Queries ---

bool Character::HasPassiveParam(PerkEffectTypes type, int& value,
                                engine::Ref<engine::SceneObject>& goFromDictionary) const {
  const auto& objects = _passiveSkills.effectObjectsDictionary;
  const auto found = objects.find(type);
  // The object is written in either case, and is empty without an entry, so the caller is not left
  // with an older one. The returned answer comes from the overload without an object and does not
  // depend on the dictionary.
  goFromDictionary = found == objects.end() ? Template() : found->second;
  return HasPassiveParam(type, value);
}

// A caller that asks first triggers these effects just where the hero's health is owned.
bool Character::CanProcLocalEquipmentEffects() { return OwnsHealth(); }
