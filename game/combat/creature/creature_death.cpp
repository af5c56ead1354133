// Creature: death, rewards for the killer, explosions and shadows.
#include "engine/assets/resources.h"
#include "engine/core/random.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/creature/creature.h"
#include "game/combat/creature/explosion.h"
#include "game/combat/effects/aura_manager.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/drop.h"
#include "game/maps/placed/side.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/companion.h"
#include "game/net/creature_net_controller.h"
#include "game/net/custom_network.h"
#include "game/net/run_events.h"
#include "game/ui/hud/minimap.h"
#include "game/ui/hud/popup_text_manager.h"
#include "game/ui/result/killer_portrait.h"

namespace {

using Perks = PerkEffectTypes;
using engine::as;
using engine::Ref;
using engine::SceneObject;

engine::Vec3 placeOf(const Creature& creature) { return creature.object().position(); }

bool isSeenFrom(const Creature& creature, engine::Vec3 place) {
  return !creature.ctrl || !creature.ctrl->ObstacleToTarget(place, true, false);
}

// --- A companion dies in the hero's place ---

bool trySavingByCompanion(Creature& dying, const Ref<engine::Object>& source) {
  const Ref<Character> hero(dynamic_cast<Character*>(&dying));
  const auto controller = as<PlayerController>(dying.ctrl);
  Ref<MobPet> saviour;
  if (!hero || !controller || !GameManager::Instance || !controller->GetPetSaveCharacter(saviour))
    return false;

  const engine::Vec2 at = placeOf(dying);
  HitTerms sacrifice{.source = harm::localSource(source), .ignoreShield = true};
  sacrifice.ignoreDefencePersent = 100;
  saviour->SetDamage(saviour->HP, sacrifice);
  dying.alive = false;  // cannot be killed again before the rescue
  dying.UseAnitdote();
  GameManager::Instance->start(GameManager::Instance->RessurectionCoroutine(hero));
  constexpr engine::Colour rescued{1, 0, 1, 1};
  constexpr const char* term = "UI/Words/Rescued";
  if (PopupTextManager::Instance)
    PopupTextManager::Instance->CreatePopupText_WorldPosition(
        at, engine::texts::upper(engine::texts::translate(term)) + "!", rescued, 1);
  show::textForPeers(at, term, rescued);
  return true;
}

// --- Rewards for the killer ---

// Hits nearby marked creatures of other factions with a share of the killer's damage.
void strikeMarked(Creature& dying, Controller& killer, float percent) {
  constexpr int mostBolts = 5;
  // Creatures dying of the same hit are left out, because they would die twice.
  const auto marked = [&](const Ref<engine::Collider>& collider) {
    const auto other = collider->get<Creature>();
    return other && other != &dying && other->HP >= 1 &&
           other->faction != killer._creature->faction &&
           other->BuffsContainsType(DebuffTypes::DamageOtherOnKill);
  };
  const engine::Vec2 at = placeOf(dying);
  auto struck = engine::physics::inCircle(at, 3, killer.targets);
  std::erase_if(struck, std::not_fn(marked));
  int bolts = 0;
  for (auto target = struck.rbegin(); target != struck.rend() && bolts < mostBolts; ++target) {
    show::lightning(at, (*target)->object().position(), {3, 1.4f, {1, 0, 0, 1}});
    ++bolts;
  }
  const DamageStruct blow(c::DamageTypes::Dark,
                          static_cast<float>(killer._creature->DamageFull()) * percent / 100);
  killer.OverlapAttackEvent(struck, blow, false);
}

void applyOnKillDebuffs(Creature& dying, Controller& killer) {
  if (const auto vampire = dying.BuffsGet(DebuffTypes::VampireOnKill))
    killer._creature->VampireHP(vampire->value(), placeOf(dying));
  if (const auto chain = dying.BuffsGet(DebuffTypes::DamageOtherOnKill))
    strikeMarked(dying, killer, chain->value());
}

// Only the monster's owner adds coins, hidden until they drop.
void addCoins(Mob& dying, int percent) {
  if (percent == 0 || !dying.Coins || !engine::net::decides(dying.object())) return;
  const auto coins = engine::spawn(dying.Coins, {placeOf(dying)});
  if (!coins) return;
  ItemDrop::KeepPrivate(coins);
  dying.dropedGo.push_back(coins);
  const float value = static_cast<float>(percent) / 100 * static_cast<float>(dying._coinsDrop);
  if (const auto drop = coins->get<ItemDrop>())
    drop->UpgradeCoinsState(engine::toIntFloor(std::ceil(value)));
  coins->setActive(false);
}

// With each hit, other players' heroes also send what happens to the victim if it dies. Returns the
// controller that has stored this, or an empty reference for a hero of this game.
Ref<CreatureNetController> remoteKillInfo(const Character& hero, Mob& dying) {
  return hero.OwnsHealth() ? nullptr : dying.NetEntityCreature();
}

// Returns a percentage of the monster's coins.
int goldFor(Mob& dying, Character& hero) {
  const auto told = remoteKillInfo(hero, dying);
  return told ? told->strikersGold : hero.GetPassiveParam(Perks::special_humanoidsKill_gold);
}

bool isHauntedBy(Mob& dying, Character& hero) {
  if (engine::is<BossAI>(dying.ctrl) || !engine::net::decides(dying.object())) return false;
  const auto told = remoteKillInfo(hero, dying);
  return told ? told->strikerHaunts : harm::rollChance(hero, float(hero.debuff_shadowChance));
}

void rewardByVictimClass(Mob& dying, Character& hero) {
  int value = 0;
  switch (dying.mobClass) {
    case MobClassess::humanoid:
      if (hero.HasPassiveParam(Perks::special_humanoidsKill_XP, value)) {
        const auto worth = static_cast<float>(dying.XP_price);
        dying.XP_price =
            engine::toIntTowardZero(worth + (1 + static_cast<float>(value) / 100) * worth);
      }
      addCoins(dying, goldFor(dying, hero));
      break;
    case MobClassess::mutant:
    case MobClassess::demon:
      if (hero.HasPassiveParam(Perks::special_demonAndMutantKillHp, value))
        hero.AddHP(static_cast<float>(value));
      break;
    case MobClassess::undead:
    case MobClassess::elemental:
      if (hero.HasPassiveParam(Perks::special_undeadAndElemKillMp, value))
        hero.AddMP(static_cast<float>(value), true);
      break;
    default:
      break;
  }
}

void payHero(Creature& dying, Character& hero) {
  const engine::Vec2 at = placeOf(dying);
  if (const float life = Creature::WeaponEffects_Contains(hero, WeaponEffects::vamp_hp);
      life != 0 && dying.IsAlivedCreature())
    hero.VampireHP(TowerMod::isActive(TowerMod::ModTypes::NoLifeSpheres) ? life / 2 : life, at);
  if (const float mana = Creature::WeaponEffects_Contains(hero, WeaponEffects::vamp_mp); mana != 0)
    hero.VampireST(mana, at);

  auto* monster = dynamic_cast<Mob*>(&dying);
  if (!monster) return;
  if (isHauntedBy(*monster, hero)) {
    monster->monsterRessurection = true;
    monster->hpDamagePerSecond_temp = 15;
  }
  int cloak = 0;
  if (monster->IsAlivedCreature() && hero.charClass == CharacterClasses::NECROM &&
      hero.HasPassiveParam(Perks::perk_necr_bonesCloak_bonusHP, cloak)) {
    const auto most = static_cast<float>(cloak);
    if (hero.perk_bonusHP_bonesCloak < most)
      hero.perk_bonusHP_bonesCloak = std::clamp(hero.perk_bonusHP_bonesCloak + 1, 0.f, most);
  }
  rewardByVictimClass(*monster, hero);
}

void payKiller(Creature& dying, const Ref<engine::Object>& source) {
  const auto killer = as<Controller>(source);
  if (!killer || !killer->_creature) return;
  if (auto* monster = dynamic_cast<Mob*>(&dying)) monster->damageSourceTemp = source;
  applyOnKillDebuffs(dying, *killer);
  if (const auto hero = as<Character>(killer->_creature);
      hero && engine::is<PlayerController>(killer))
    payHero(dying, *hero);
}

}  // namespace

void Creature::OnDie(Ref<engine::Object> source) {
  if (!alive) return;
  if (auto* companion = dynamic_cast<MobPet*>(this); companion && companion->TryRessurect()) return;
  if (trySavingByCompanion(*this, source)) return;
  payKiller(*this, source);
  CreateDeadBody(source);

  alive = false;
  OnDieEvent();
  OnAnyCreatureDiedEvent(this, source);
  auto* hero = dynamic_cast<Character*>(this);
  if (hero) KillerPortrait::record(*hero);
  if (const auto auras = AuraManager::Instance) {
    if (hero) {
      auras->UnregisterAuraSource(hero);
      hero->OnSceneLoaded.remove(hero, &Character::OnSceneLoadedHandler);
    }
    auras->UnregisterCreature(this);
  }
  Death();
}

void Creature::Death() {}

void Creature::Debug_Kill() { SetDamage(HP_max()); }

// --- After a monster's death ---

namespace {

struct ExplosionKind {
  bool happens = false;
  bool hurtsFriends = true;
};

ExplosionKind explosionOf(Creature& dead) {
  if (dead.explOnDie) return {true, !dead.BuffsContainsType(BuffTypes::DieExplosion)};
  const auto ai = as<AIController>(dead.ctrl);
  if (!ai) return {};

  ExplosionKind explosion;
  if (ai->HasBehavior(BEHAVIORS::EXPLORATION_ON_DIE)) explosion = {true, ai->explorateAll};
  if (ai->HasBehavior(BEHAVIORS::EXPLORATION_ON_DIE_DAMAGE_FRIENDS)) explosion = {true, true};
  if (ai->explorateAll && dead.BuffsContainsType(DebuffTypes::Frost)) {  // too cold to explode
    explosion.happens = false;
    if (GameManager::Instance)
      show::pooled(&AssetsContainerManager::pool_eff_dmg_ice, *GameManager::Instance, placeOf(dead),
                   1.5f, dead.object().angle());
  }
  if (dead.BuffsContainsType(BuffTypes::DieExplosion)) explosion.hurtsFriends = false;
  dead.explOnDie = explosion.happens;
  return explosion;
}

void showExplosion(const Creature& dead) {
  const auto assets = AssetsContainerManager::Instance();
  const engine::Vec3 at = placeOf(dead);
  const auto buff = dead.BuffsGet(BuffTypes::DieExplosion);
  if (buff && buff->OnUseGo())
    show::effect(buff->OnUseGo(), at, 1.5, dead.object().angle());
  else if (!buff && assets)
    show::effect(assets->particles_explosion, at, 1.5, dead.object().angle());
  showExplosionTrace(at);
}

void burst(Creature& dead, c::Factions side, bool hurtsFriends) {
  const auto ai = as<AIController>(dead.ctrl);
  const bool hurtsFoes = ai && ai->explorateAll;
  if (!hurtsFoes) side = dead.faction;  // only hurts its own kind
  if (dead.explDamage == DamageStruct()) dead.explDamage = dead.DamageFull();
  explode({.dead = &dead,
           .at = placeOf(dead),
           .radius = dead.ctrl ? dead.ctrl->explRadius : 0,
           .damage = dead.explDamage,
           .faction = side,
           .toFriends = hurtsFriends && side != c::Factions::Human ? 1.f : 0.f,
           .toFoes = hurtsFoes ? 2.f : 0.f,
           .reaches = [&dead](engine::Vec3 place) { return isSeenFrom(dead, place); }});
}

// With this rule of the tower, common monsters may come back as shadows.
void reviveInTower(Creature& dead) {
  const auto* monster = dynamic_cast<const Mob*>(&dead);
  if (!monster || dead.hpDamagePerSecond != 0 || monster->mobPriority > MobPriority::elite ||
      dead.faction != c::Factions::Monster || !engine::random().shareChance(0.25f) ||
      !TowerMod::isActive(TowerMod::ModTypes::MobsShadows))
    return;
  dead.monsterRessurection = true;
  dead.hpDamagePerSecond_temp = 9;
}

bool raiseShadow(Creature& dead) {
  const auto saved = dead.get<SavingObject>();
  if (dead.isShadow || !saved || !(dead.necroRessurection || dead.monsterRessurection))
    return false;
  if (dead.monsterRessurection) dead.necroRessurection = false;
  // Friendly shadows are raised by the game of their master, hostile ones by the owner's game.
  if (!dead.necroRessurection && !engine::net::decides(dead.object())) return false;
  const engine::Vec3 at = placeOf(dead);
  const auto copy = CustomNetwork::Instantiate(saved->GetClearPath(), at, dead.object().angle());
  if (const auto monster = copy ? copy->get<Mob>() : Ref<Mob>())
    dead.SetAsShadow(monster, dead.necroRessurection, dead.hpDamagePerSecond_temp);
  if (const auto assets = AssetsContainerManager::Instance())
    show::effect(assets->particles_shadow_ressurection, at, 1.5);
  return true;
}

void shareLife(Creature& dead) {
  const auto near = engine::physics::inCircle(placeOf(dead), 4, engine::LayerMask::all());
  if (near.empty()) return;
  float life = (dead.HP_max() + dead.necrBloodHpRes) / static_cast<float>(near.size());
  if (TowerMod::isActive(TowerMod::ModTypes::NoLifeSpheres)) life /= 4;
  for (const auto& collider : near) {
    const auto other = collider ? collider->get<Creature>() : Ref<Creature>();
    if (other && other->faction != dead.faction && isSeenFrom(dead, other->object().position()))
      other->AddHP(life);
  }
}

}  // namespace

void leaveRemains(Creature& dead, c::Factions side) {
  show::sound(placeOf(dead), dead.DeathSound, dead.deathSFX_volume);
  if (const ExplosionKind explosion = explosionOf(dead); explosion.happens) {
    showExplosion(dead);
    burst(dead, side, explosion.hurtsFriends);
  }
  reviveInTower(dead);
  if (!raiseShadow(dead) && dead.necroLife) shareLife(dead);
}

void Creature::OnDeath_Root() { leaveRemains(*this, faction); }

// --- Shadows ---

namespace {

void tint(Creature& creature, engine::Colour32 colour) {
  creature._defColor = colour;
  for (const auto& sprite : creature.customBodySprites)
    if (sprite) sprite->colour = colour;
}

// Returns the local player who killed it, also by a companion, or else the nearest player.
Ref<PlayerController> masterOfShadow(const Creature& dead) {
  const auto* monster = dynamic_cast<const Mob*>(&dead);
  const auto killer = monster ? as<Controller>(monster->damageSourceTemp) : Ref<Controller>();
  auto player = as<PlayerController>(killer);
  if (const auto companion = as<AIController>(killer); companion && companion->followTarget)
    player = companion->followTarget->get<PlayerController>();
  if (player && player->_creature->NetConfirm()) return player;
  const auto mine = ownHeroNear(placeOf(dead));
  return mine ? as<PlayerController>(mine->ctrl) : Ref<PlayerController>();
}

void befriend(Mob& shadow, const Ref<PlayerController>& master) {
  SceneObject& object = shadow.object();
  const auto ai = as<AIController>(shadow.ctrl);
  const int bodiless = engine::layers::number("MonNoBody");
  if (const auto marker = object.get<MinimapTarget>()) {
    marker->customColor = {0, 1, 1, 1};
    marker->UpdateIcon();
  }
  if (ai && ai->trigger) ai->trigger->targetsList.clear();
  if (auto* companion = dynamic_cast<MobPet*>(&shadow))
    companion->companionType = MobPet::companionTypes::temp;

  if (master) master->AddPet(&object, true, true);
  if (object.layer == bodiless && ai) {
    if (master) ai->obstaclesLayer = master->obstaclesLayer;
    if (ai->_ai) ai->_ai->setEnabled(true);
  }
  object.layer = engine::layers::number("Pets");
}

}  // namespace

void lookLikeShadow(Mob& mob) {
  const auto assets = AssetsContainerManager::Instance();
  mob.isShadow = true;
  mob.mobClass = MobClassess::undead;
  if (assets) mob.deadBodySprites = assets->deadBody_shadows;
  const bool isFriend = mob.faction == c::Factions::Human;
  tint(mob, isFriend ? engine::Colour32{0, 51, 89, 230} : engine::Colour32{13, 13, 13, 230});
  if (mob.archer_bowstring)
    mob.archer_bowstring->colourStart = mob.archer_bowstring->colourEnd = {0, 0, 0, 1};
}

void Creature::SetAsShadow(Ref<Mob> mob, bool friendly, float hpDamagePerSecond_temp) {
  mob->mobPrice = 0;
  mob->XP_price = 0;
  countAsEnemy(*mob, false);  // unlike other monsters, shadows need not be killed
  mob->mobPriority = MobPriority::normal;
  mob->upperWasUsed = true;
  mob->lvl = lvl;
  mob->Init();

  mob->faction = friendly ? c::Factions::Human : c::Factions::Monster;
  lookLikeShadow(*mob);
  const auto assets = AssetsContainerManager::Instance();
  if (hpDamagePerSecond_temp != -1) mob->hpDamagePerSecond = 1 / hpDamagePerSecond_temp;
  if (assets && assets->particles_blood_shadows)
    mob->cachedBloodParticle = engine::spawn(assets->particles_blood_shadows, {placeOf(*this)});
  if (const auto saved = mob->get<SavingObject>()) saved->active = false;

  const auto ai = as<AIController>(mob->ctrl);
  if (friendly)
    befriend(*mob, masterOfShadow(*this));
  else if (GameManager::Instance && ai)
    GameManager::Instance->AddMob(ai, true);
  if (ai) ai->RemoveBehavior(BEHAVIORS::SPAWN_SELF_ON_DIE);
}
