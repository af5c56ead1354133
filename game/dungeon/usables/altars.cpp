/*
 * Runs altars that give effects or summon creatures and then rest. Condition tells whether a hero
 * may use one; OnUse then shows the used look, hands out the gift and ends with rest(), even if
 * there was nothing to give. The look goes through the virtual showUsed, so EffectAltar adds its
 * own parts to each change that Altar makes. Creatures that follow a player are kept in
 * PetsFromAltars, which the next summoning altar empties before it calls new ones.
 */
#include "game/dungeon/usables/altars.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/physics/layers.h"
#include "engine/render/particles.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/summons.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/effects/effect_kinds.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/companion.h"
#include "game/net/custom_network.h"
#include "game/net/usable.h"
#include "game/ui/hud/minimap.h"

RECORD(RandomCreature, creatures, minFloor, time)
COMPONENT(Altar, disableOnUse, enableOnUse)
COMPONENT(EffectAltar, chanceOnEnable, randomEnableOnUse, disableAnimationOnUse)
COMPONENT(UO_Altar, effect, removeEffects_OnUse)
COMPONENT(UO_AltarRandomEffect, effects_buffs, effects_debuffs, buff_customTimer,
          debuff_customTimer)
COMPONENT(UO_AltarSpawnCreature, immortalCreatures, creatures, randomCreature, creatureFaction,
          rangeAroundTarget, buff)

using engine::as;
using engine::Ref;
using engine::SceneObject;

namespace {

// Gives the creature a copy of the effect. If above 0, `seconds` replaces the effect's own time.
void giveCopy(Creature& creature, const Ref<IEffect>& effect, float seconds) {
  if (!effect) return;
  // The time is set on a copy, since writing it to the altar's own effect would change what later
  // uses give. With 0 seconds the copy keeps the time it was made with.
  const auto copy = engine::clone(effect);
  if (seconds > 0) {
    copy->time(seconds);
    copy->timeReal(seconds);
  }
  creature.AddEffect(copy);
}

// True for split screen, or online if this machine owns the altar's net controller. Otherwise
// UO_Altar::OnUse blesses only its target.
bool blessesAll(const UO_Altar& altar) {
  const auto shared = altar.get<UsableObjectNetController>();
  return KeyBinding::isSplitScreen() || (GameManager::isOnline() && shared && shared->isOwner());
}

void dismissEarlierCreatures(PlayerController& player) {
  // The list is taken out before the first creature dies, so a change to PetsFromAltars during a
  // death can't disturb the loop.
  auto earlier = std::exchange(player.PetsFromAltars, {});
  std::ranges::reverse(earlier);
  for (const Ref<SceneObject>& object : earlier) {
    if (!object || !object->isActiveInHierarchy()) continue;
    const auto mob = object->get<Mob>();
    // Immortality has to go before the damage below, which is the creature's full HP and ignores
    // shield and defence.
    if (const auto companion = as<MobPet>(mob)) {
      companion->Immortal = false;
      companion->StopPetsImmortal();
    }
    object->get<AIController>()->RemoveAdditionalBehavior(ADDITIONAL_BEHAVIORS::IMMORTAL);
    mob->SetDamage(mob->HP_max(),
                   {.notPlayerDamage = true, .ignoreShield = true, .ignoreDefencePersent = 100});
  }
  GameManager::Instance->CheckPetsUiRightButton();
}

// Entries count as eligible in list order, so back() is the last that fits, not the one with the
// highest minFloor. With minFloor 0, 3 and 6 at depth 6, the first two fit and the second is
// taken. The pointer leads into altar.creatures and holds only while that list is unchanged.
const RandomCreature* chooseCreatures(const UO_AltarSpawnCreature& altar) {
  std::vector<const RandomCreature*> eligible;
  for (const RandomCreature& entry : altar.creatures)
    if (entry.minFloor < FileBasedPrefs::GetInt(keys::curDeep, 1)) eligible.push_back(&entry);
  if (eligible.empty()) return nullptr;
  return altar.randomCreature ? engine::random().pick(eligible) : eligible.back();
}

void follow(Mob& mob, PlayerController& player) {
  if (const auto companion = mob.get<MobPet>())
    companion->SetCompanionType(MobPet::companionTypes::temp);
  player.AddPet(&mob.object(), false, true);
  // This entry is what dismissEarlierCreatures reads at the next summoning.
  player.PetsFromAltars.push_back(&mob.object());
  mob.object().layer = engine::layers::number("Pets");
}

void summon(const UO_AltarSpawnCreature& altar, const Mob& model, float seconds, Creature& user) {
  const auto object = CustomNetwork::Instantiate(
      model.object().name, effects::freeSpotNear(user, altar.rangeAroundTarget),
      float(engine::random().range(0, 360)));
  if (const auto saved = object->get<SavingObject>()) object->remove(*saved);
  Mob& mob = *object->get<Mob>();
  GameManager::Instance->RemoveMob(object->get<AIController>());  // must not count as an enemy
  mob.InitializeSpawnedMob(seconds);
  const auto hero = user.get<Character>();
  // A quarter of the hero's level, rounded down, is added: a level 2 creature called by a level 30
  // hero gets 2 + 7 = 9. The result is at least 1.
  mob.lvl = std::max(mob.lvl + (hero ? hero->realLvl : user.lvl) / 4, 1);
  mob.Armor += 80;
  if (altar.immortalCreatures) {
    object->get<AIController>()->AddAdditionalBehavior(ADDITIONAL_BEHAVIORS::IMMORTAL);
    if (const auto companion = mob.get<MobPet>()) companion->ChangeRessurectionCounter(-1);
  }
  // Must precede the marker below, which compares this faction with the user's.
  mob.faction = altar.creatureFaction;
  effects::removeRewards(mob);
  mob.autoSetLvl = false;
  if (const auto marker = object->get<MinimapTarget>(); marker && mob.faction == user.faction)
    marker->Replace(MinimapTarget::MinimapTypes::friendly);
  if (!hero || altar.creatureFaction != c::Factions::Human)
    return GameManager::Instance->AddMob(object->get<AIController>(), true);  // counted again
  follow(mob, *hero->get<PlayerController>());
  summons::recordSummoning(*hero, summons::Way::Altar);
}

}  // namespace

// --- Spent and ready ---

bool Altar::Condition(Ref<Creature> hero) {
  // Asked first and stored, so RestingUse::Condition runs even when NetworkCondition says no; a
  // plain && in the other order would skip it.
  const bool isRested = RestingUse::Condition(hero);
  return NetworkCondition(hero) && isRested;
}

void Altar::DisableIUO() {
  showUsed(true);
  // Particles are only shown at the moment of a use.
  for (const Ref<SceneObject>& thing : enableOnUse)
    if (thing && thing->getInChildren<engine::Particles>(SceneObject::Inactive::Include))
      thing->setActive(false);
  rest();
}

// DisableIUO has just hidden the entries with particles; the second showUsed(true) turns them on
// again.
void Altar::showUse() {
  DisableIUO();
  showUsed(true);
}

void Altar::showUsed(bool isUsed) {
  setAllActive(disableOnUse, !isUsed);
  setAllActive(enableOnUse, isUsed);
}

void EffectAltar::showUsed(bool isUsed) {
  Altar::showUsed(isUsed);
  // Only the ready look touches these entries. For the used look, beginUse decides about them.
  if (!isUsed) setAllActive(randomEnableOnUse, false);
  if (const auto clips = get<engine::ClipPlayer>(); clips && disableAnimationOnUse)
    clips->setEnabled(!isUsed);
}

void EffectAltar::beginUse() {
  UO->OverlapTarget();
  // Comes before the draw, because it would switch on again an entry that enableOnUse lists too.
  // The draw can only hide things; it turns nothing on.
  showUsed(true);
  for (const Ref<SceneObject>& thing : randomEnableOnUse)
    if (thing && engine::random().shareChance(chanceOnEnable)) thing->setActive(false);
}

// --- Gifts ---

void UO_Altar::OnUse() {
  beginUse();
  if (blessesAll(*this)) {
    for (const Ref<Character>& hero : GameManager::Instance->playerList)
      if (hero) hero->AddEffect(effect);
  } else if (target()) {
    target()->AddEffect(effect);
  }
  cleanse();
  rest();
}

void UO_Altar::cleanse() {
  for (DebuffTypes kind : removeEffects_OnUse)
    if (target() && target()->BuffsGet(kind)) target()->RemoveEffect(kind);
}

void UO_AltarRandomEffect::OnUse() {
  beginUse();
  engine::Random& dice = engine::random();
  // With both lists filled, a debuff comes in 35% of uses. If one list is empty the other is used
  // without a roll, and if both are, the altar just rests.
  const bool curses =
      !effects_debuffs.empty() && (effects_buffs.empty() || dice.shareChance(0.35f));
  if (target() && curses)
    giveCopy(*target(), dice.pick(effects_debuffs), float(debuff_customTimer));
  else if (target() && !effects_buffs.empty())
    giveCopy(*target(), dice.pick(effects_buffs), float(buff_customTimer));
  rest();
}

void UO_AltarSpawnCreature::OnUse() {
  UO->OverlapTarget();
  showUsed(true);
  if (const auto user = target()) {
    // Happens before an entry is chosen, so the earlier creatures go even if no entry fits the
    // depth.
    if (const auto player = user->get<PlayerController>()) dismissEarlierCreatures(*player);
    if (const RandomCreature* entry = chooseCreatures(*this)) {
      for (const Ref<Mob>& model : entry->creatures) summon(*this, *model, entry->time, *user);
      // The buff gets the creatures' lifetime; if that is 0, it keeps its own time.
      giveCopy(*user, buff, entry->time);
    }
  }
  rest();
}
