// Effects without duration.
#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/net/session.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/effects/effect_kinds.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/item_effect.h"
#include "game/monsters/bosses/boss_paladin.h"
#include "game/monsters/companion.h"
#include "game/net/creature_net_controller.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/run_events.h"

using engine::as;
using engine::Ref;
using engine::Vec2;

namespace {

// --- Healing ---

void addHealth(Creature& creature, float value) {
  const auto* hero = dynamic_cast<const Character*>(&creature);
  // Only a positive bonus counts, and only for heroes: 100 doubles the value, while a negative one
  // is ignored.
  if (hero && hero->healthEffectsMod > 0) value *= 1 + hero->healthEffectsMod / 100;
  creature.AddHP(value);
}

void addMana(Creature& creature, float value) {
  constexpr engine::Colour blue{0, 0, 1, 1};
  creature.ST_cur(creature.ST + value);
  // The text shows the value granted, not the difference in ST before and after.
  const std::string text = "+" + engine::texts::number(value, "F1");
  show::text(creature.object().position(), text, blue);
  show::textForPeers(creature.object().position(), text, blue);
}

void healFully(Creature& creature) {
  effects::endHealingBlocks(creature);
  if (auto* hero = dynamic_cast<Character*>(&creature)) {
    // Whole points only: with 33.5 of 100 health, 66 is added. Other creatures get their maximum
    // assigned directly instead.
    hero->AddHP(std::trunc(hero->HP_max() - hero->HP));
    if (hero->ctrl) hero->ctrl->HealPets();
  } else {
    creature.HP = creature.HP_max();
  }
  creature.ST = creature.ST_max();
  creature.RemoveEffect(DebuffTypes::Poison);
}

// Restores everything if the value is 0.
void heal(Creature& creature, float value) {
  // Returns before the network check below, so a full heal is applied directly in this game.
  if (value == 0) return healFully(creature);
  // Limits the heal to what is missing: at 80 of 100 health, a value of 50 gives 20.
  const float amount = std::min(value, creature.HP_max() - creature.HP);
  // Without this confirmation, health stays unchanged here and the amount goes out as an event,
  // without its fraction.
  if (creature.NetConfirm())
    creature.AddHP(amount);
  else
    GlobalEventListener_Dungeon::SendEvent_GetHP(engine::toIntTowardZero(amount));
}

// --- Companions ---

void wake(MobPet& companion) {
  companion.StopPetsImmortal();
  if (companion.ressurectionCounter > 0) companion.ChangeRessurectionCounter(0);
  if (companion.ctrl) companion.ctrl->ChangeControlled(true);
}

void reviveCompanions(const Creature& creature, float percent) {
  const auto player = as<PlayerController>(creature.ctrl);
  if (!player) return;
  // A copy made before the calls below, so that companions who join the list through them can be
  // told from those already there.
  const auto before = player->Pets;
  player->HealPets(percent, true);
  player->LoadPets();
  for (const auto& object : player->Pets) {
    const auto pet = object ? object->get<Creature>() : nullptr;
    if (!pet) continue;
    const auto companion = as<MobPet>(pet);
    // Remembered before waking, because the answer is needed again afterwards to decide on the
    // health.
    const bool slept = companion && companion->tempImPet;
    if (slept) wake(*companion);
    // Sets health only for companions that were asleep or are new to the list; the others keep
    // what HealPets left them. With 50 percent and a maximum of 120, such a companion gets 60.
    if (slept || std::ranges::find(before, object) == before.end())
      pet->HP_cur(pet->HP_max() * percent / 100);
  }
}

// --- Others ---

float attributeOf(const Character& hero, CharacterStats stat) {
  switch (stat) {
    case CharacterStats::STR:
      return float(hero.Att_Strength());
    case CharacterStats::AGL:
      return float(hero.Att_Agility());
    case CharacterStats::END:
      return float(hero.Att_Endurance());
    case CharacterStats::INT:
      return float(hero.Att_Intelegence());
    // Other stats add nothing to the damage.
    default:
      return 0;
  }
}

void throwKnife(Creature& creature, const Buff& buff) {
  // Checked before anything else, so a buff with no object to throw costs no ST.
  if (!buff.OnUseGo()) return;
  creature.ST_cur(creature.ST - 1);
  if (creature.ctrl && !creature.ctrl->hyperArmor) creature.GetDamageState();
  float damage = buff.value();
  // Two thirds of the attribute are added: a value of 10 and an attribute of 15 give 10 + 15 / 1.5
  // = 20. Creatures that are not heroes throw with the value alone.
  if (const auto* hero = dynamic_cast<const Character*>(&creature))
    damage += attributeOf(*hero, buff.targetStat) / 1.5f;
  const Vec2 ahead = creature.object().forward();
  const auto thrown = engine::spawn(
      buff.OnUseGo(), engine::Place{Vec2(creature.object().position()) + ahead * 0.3f});
  if (const auto knife = thrown ? thrown->get<ArrowController>() : nullptr)
    knife->Init(damage, {.parent = creature.faction, .direction = ahead, .source = creature.ctrl});
}

void giveExperience(Creature& creature, float percent, bool fromNet) {
  // Comes before the check for a hero, so other creatures make the gesture too, though they gain
  // nothing.
  if (creature.ctrl && creature.ctrl->EnsureAnim()) creature.ctrl->anim->trigger("t_getBuff");
  auto* hero = dynamic_cast<Character*>(&creature);
  if (!hero) return;
  int xp = engine::toIntTowardZero(hero->xp_max * percent / 100);
  // During a run, the gain is at least 300, or 50 per dungeon level if that is more. With a share
  // of 100, level 4 gives 300 and level 8 gives 400. Without a GameManager, the share stays as it
  // is.
  if (GameManager::Instance) xp = std::max({xp, GameManager::Instance->curDungLvl * 50, 300});
  const auto entity = hero->NetEntityCreature();
  hero->AddXP(xp, fromNet, entity ? &entity->object() : nullptr, true);
}

void shortenDebuffs(Creature& creature, const Buff& buff, const EffectTerms& terms) {
  // An effect that arrived from the network gets no entity here, so it is not sent out again and
  // cannot bounce between games.
  const auto entity =
      GameManager::isOnline() && !terms.fromNet ? creature.NetEntityCreature() : nullptr;
  if (entity)
    entity->SendEvent_GetBuff(true, int(buff.buffType), buff.Passive ? -1 : buff.time(), buff.name,
                              buff.value());
  // Debuffs whose time() is 0 or less are skipped, as there is nothing to shorten. The rest stop
  // at zero: 3 seconds left minus a value of 5 gives 0, not -2.
  for (const Ref<IEffect>& effect : creature.buffsList)
    if (engine::is<Debuff>(effect) && effect->time() > 0)
      effect->timeReal(std::max(0.f, effect->timeReal() - buff.value()));
}

// Returns where the heroes started. In the paladin's hall, this is in front of him, not behind.
Vec2 startOfFloor() {
  // Clients take the point from the host's state once it is attached, and otherwise from their own
  // generated floor. Both managers are used unchecked from here on, so the caller must have tested
  // them, as teleportToStart does.
  const auto host = engine::net::isClient() ? DungeonNetworkManager::Instance : nullptr;
  Vec2 start = host && host->isAttached() ? Vec2(host->state().StartPoint())
                                          : GenerationManager::Instance->GEN->charPos;
  const auto knight = engine::findFirst<BossAI_Paladin>();
  // Applies only once the fight has started. The horizontal position is kept and only y changes.
  if (GameManager::Instance->location == Locations::waterDungBoss && knight && knight->FightStarted)
    start.y = 8;
  return start;
}

// From an arena beside the floors, the way back leads through the gate.
bool goBackThroughGate(Creature& creature) {
  // Returns true only if the gate has taken over, in which case the caller must not move the
  // creature as well. A preference that was never stored counts as 0 and leaves the ordinary
  // teleport in force.
  if (GameManager::Instance->location != Locations::miniBossArena ||
      FileBasedPrefs::GetInt(keys::helloFromGates, 0) != 1)
    return false;
  const auto gate = engine::findFirst<UO_Move_to_Location>();
  if (!gate) return false;
  gate->target(&creature);
  gate->OnUse();
  return true;
}

void teleportToStart(Creature& creature, const Buff& buff) {
  const auto floor = GenerationManager::Instance;  // exists in hand-made places too
  // The order matters: goBackThroughGate uses GameManager::Instance unchecked and may already move
  // things along, so it comes last, after all the plain tests.
  if (!floor || !floor->GEN || !GameManager::Instance || goBackThroughGate(creature)) return;
  Vec2 start = startOfFloor();
  // Something in the obstacle layer within 0.2 of the start means that the creature cannot simply
  // be put there. A creature without a controller has no such layer to test and goes to the start
  // regardless.
  if (creature.ctrl &&
      !engine::physics::inCircle(start, 0.2f, creature.ctrl->obstaclesLayer).empty()) {
    const auto paths = engine::PathGrid::Instance;
    // Players' maps have no camp, and guests cannot leave without the host.
    const bool staysHere = GameManager::isOnPlayersMap() || engine::net::isClient();
    // Finding a substitute point needs the path grid, so without one the scene is loaded even
    // where the creature would otherwise stay.
    if (!staysHere || !paths) return Fading::LoadScene("_shop");
    // Searches from where the creature stands now, so this must happen before it is moved.
    start = paths->reachable(creature.object().position(), start);
  }
  // Shown before the move, while the object's position is still the point of departure.
  show::effect(buff.OnUseGo(), creature.object().position(), 1);
  show::effect(buff.OnUseGo(), start, 1);
  creature.object().position(start);
  if (const auto player = as<PlayerController>(creature.ctrl);
      player && GameManager::Instance->petsCanTeleport)
    player->SetSpawnedMobsPositions(false, false);
}

void burn(Creature& creature, float value) {
  // Two percent of maximum health plus the value: a maximum of 200 and a value of 5 give 9.
  const float damage = creature.HP_max() * 0.02f + value;
  creature.SetDamage(
      damage,
      {.notPlayerDamage = true,
       .source = AssetsContainerManager::shared(&AssetsContainerManager::eff_d_damageFire)});
  constexpr float flames = 5;
  // In about 30 of 100 cases, a fire effect with the same damage follows the immediate hit.
  if (engine::random().percentChance(30)) creature.AddFireEffect(damage, flames);
}

void showUseEffect(Creature& creature, const Buff& buff) {
  // Spawned under the creature, so it moves along until it is removed.
  if (buff.OnUseGo()) engine::destroy(engine::spawn(buff.OnUseGo(), &creature.object()), 1.5);
}

// Returns whether this game applies the effect. Otherwise, it only shows it.
bool shareHealing(Creature& creature, const Buff& buff, const EffectTerms& terms) {
  const bool isGift = buff.buffType == BuffTypes::HP_add || buff.buffType == BuffTypes::MP_add;
  // HealMe and Antidot, used here on a creature whose health belongs to another game, are applied
  // without an event from this function. For HealMe with a value, heal() then decides between
  // changing health and sending it.
  if (!isGift && !terms.fromNet && !creature.OwnsHealth()) return true;
  const auto entity =
      GameManager::isOnline() && !terms.fromNet ? creature.NetEntityCreature() : nullptr;
  if (entity)
    entity->SendEvent_GetBuff(true, int(buff.buffType), buff.time(), buff.name, buff.value());
  // Only the owner of the health changes it. If a player uses HP_add on a creature owned
  // elsewhere, this game sends the event and gets false, so it just shows the effect; the owner
  // receives it with fromNet set, gets true and adds the health.
  return creature.OwnsHealth();
}

// True means that the kind was dealt with, even if it was only shown or had nothing to act on.
// False is left for kinds without a case below.
bool applyInstantBuff(Creature& creature, const Buff& buff, const EffectTerms& terms) {
  const float value = buff.value();
  // heals() must be tested first, because shareHealing may send an event and is meant for the
  // healing kinds alone.
  if (effects::heals(buff.buffType) && !shareHealing(creature, buff, terms))
    return showUseEffect(creature, buff), true;
  switch (buff.buffType) {
    case BuffTypes::HP_add:
      // The comma operator runs these calls from left to right and returns the last operand, true.
      return addHealth(creature, value), showUseEffect(creature, buff), true;
    case BuffTypes::MP_add:
      return addMana(creature, value), showUseEffect(creature, buff), true;
    case BuffTypes::HealMe:
      return heal(creature, value), showUseEffect(creature, buff), true;
    case BuffTypes::Antidot:
      return creature.UseAnitdote(), showUseEffect(creature, buff), true;
    case BuffTypes::ThrowKnife:
      return throwKnife(creature, buff), true;
    case BuffTypes::XP_valuePersent:
      return giveExperience(creature, value, terms.fromNet), true;
    case BuffTypes::Usable_ResAndHealPets:
      return reviveCompanions(creature, value), true;
    case BuffTypes::ReduceDebuffsTime_Instantly:
      return shortenDebuffs(creature, buff, terms), true;
    case BuffTypes::TeleportStartPoint:
      return teleportToStart(creature, buff), true;
    default:
      return false;
  }
}

}  // namespace

// Each kind named here needs its own case in applyInstantBuff; otherwise it would be shared with
// other players and then reported as not instant.
bool effects::heals(BuffTypes kind) {
  return kind == BuffTypes::HP_add || kind == BuffTypes::MP_add || kind == BuffTypes::HealMe ||
         kind == BuffTypes::Antidot;
}

bool effects::isSentToPeers(BuffTypes kind) {
  switch (kind) {
    case BuffTypes::HP_add:
    case BuffTypes::MP_add:
    case BuffTypes::HealMe:
    // These first four are the kinds in heals(), which shareHealing sends itself.
    case BuffTypes::Antidot:
    case BuffTypes::ThrowKnife:
    case BuffTypes::XP_valuePersent:
    case BuffTypes::Usable_ResAndHealPets:
    case BuffTypes::TeleportStartPoint:
    case BuffTypes::Usable_SummonCreatureByStat:
    case BuffTypes::OpenPortal:
      return false;
    // A new kind counts as sent unless it is added to the list above.
    default:
      return true;
  }
}

bool effects::applyInstantEffect(Creature& creature, const Ref<IEffect>& effect,
                                 const EffectTerms& terms) {
  if (const auto* buff = dynamic_cast<const Buff*>(effect.get()))
    return applyInstantBuff(creature, *buff, terms);
  // Whatever is not a Buff must be a Debuff, as the cast is not checked. JustDamage_Fire is the
  // one debuff handled here; for the others, false tells the caller that nothing was applied.
  if (as<Debuff>(effect)->debuffType != DebuffTypes::JustDamage_Fire) return false;
  burn(creature, effect->value());
  return true;
}
