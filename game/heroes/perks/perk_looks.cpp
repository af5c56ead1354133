/*
 * Sends the visible effects of perks from a creature's owner to the other games and plays them
 * there. Both tell functions and tellEnd pass through isOurs, so only the owner of an attached
 * creature in an online run sends, and send packs one Event_PerkLook. On the receiving side hear
 * looks up the perk and hands the effect to a hero's effectManager or to a companion. An effect
 * travels as its position in the perk's visualEffects, so both sides need the same list in the
 * same order.
 */
#include "game/heroes/perks/perk_looks.h"

#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_db.h"
#include "game/heroes/perks/perk_visuals.h"
#include "game/monsters/companion.h"
#include "game/net/protocol/floor_events.h"

using engine::Ref;

namespace {

Ref<PassiveSkill> perkOf(PassiveSkillTypes type) {
  PassiveSkillsDatabase::Instance();  // a host without perks has not loaded it yet
  for (const Ref<PassiveSkill>& perk : PassiveSkillsDatabase::GetSkillsArray())
    if (perk && perk->type == type) return perk;
  return {};
}

bool isOurs(Creature& creature) {
  const auto entity = creature.get<net::Entity>();
  return GameManager::isOnline() && entity && entity->isAttached() && entity->isOwner();
}

void send(Creature& creature, PassiveSkillTypes perk, bool shown, int look, int level) {
  Event_PerkLook event(net::GlobalTargets::Others);
  event.Creature(creature.get<net::Entity>());
  event.Perk(int(perk));
  event.Shown(shown);
  event.Look(look);
  event.Level(level);
  // Companions send no hit point; hear reads it only for a hero's effect whose target is HitPoint.
  if (const auto hero = engine::as<Character>(Ref(&creature)); hero && hero->effectManager)
    event.HitPoint(hero->effectManager->lastHitPoint);
  event.Send();
}

}  // namespace

void perk_looks::tell(Character& hero, PassiveSkillTypes type, const PassiveVisualEffect& look) {
  const auto perk = isOurs(hero) ? hero.PassiveSkills().GetSkill(type) : nullptr;
  if (!perk) return;
  const auto& looks = perk->visualEffects;
  const auto index = std::ranges::find_if(looks, [&](const auto& one) {  // `look` may be a copy
    return one.effectPrefab == look.effectPrefab && one.trigger == look.trigger;
  });
  // Without an entry of the same prefab and trigger nothing is sent; among equal entries the first
  // one counts.
  if (index != looks.end()) send(hero, type, true, int(index - looks.begin()), perk->lvl());
}

void perk_looks::tellEnd(Character& hero, PassiveSkillTypes perk) {
  if (isOurs(hero)) send(hero, perk, false, 0, 0);
}

void perk_looks::tell(Mob& companion, PassiveSkillTypes perk, int level) {
  if (isOurs(companion)) send(companion, perk, true, 0, level);
}

void perk_looks::hear(const Event_PerkLook& event) {
  const auto entity = event.Creature();
  const auto type = PassiveSkillTypes(event.Perk());
  const auto perk = perkOf(type);
  if (!entity || !perk) return;
  if (const auto hero = entity->get<Character>(); hero && hero->effectManager) {
    // The look and level of an end event are mere zeros, so this must return before they are read.
    if (!event.Shown()) return hero->effectManager->RemoveAllEffectsForSkill(type);
    const PassiveVisualEffect& look = perk->visualEffects.at(std::size_t(event.Look()));
    if (look.target == VisualEffectTarget::HitPoint)
      hero->effectManager->SetHitPoint(event.HitPoint());
    hero->effectManager->TriggerEffect(type, &look);
  } else if (const auto companion = entity->get<MobPet>()) {
    // The companion's type is only known in its owner's game.
    const auto kind = std::exchange(companion->companionType, MobPet::companionTypes::constantPet);
    companion->AddPerkVisualEffect(type, event.Level(), perk->visualEffects);
    // The borrowed type lasts only for the call above.
    companion->companionType = kind;
  }
}
