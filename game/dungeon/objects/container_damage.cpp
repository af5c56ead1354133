// Part of Container: hits, how they look, and breaking.
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/net/session.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "game/camp/people/npc.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/floor/walk_grid.h"
#include "game/dungeon/objects/breakable.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/places/location_script.h"
#include "game/dungeon/places/robbery.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/scores.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/in_editor.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/saveable.h"
#include "game/net/arrow_net_controller.h"
#include "game/net/container.h"
#include "game/net/custom_network.h"
#include "game/net/dungeon_network_manager.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using Assets = AssetsContainerManager;
namespace net = engine::net;

namespace {

constexpr float wreckerFactor = 3;

Vec2 placeOf(const engine::Component& thing) { return thing.object().position(); }

std::vector<Ref<Creature>> creaturesAround(Vec2 place, float radius) {
  std::vector<Ref<Creature>> found;
  for (const auto& collider : engine::physics::inCircle(place, radius, engine::LayerMask::all()))
    if (const auto creature = collider->get<Creature>();
        creature && std::ranges::count(found, creature) == 0)
      found.push_back(creature);
  return found;
}

// --- Reactions to a hit ---

Ref<ArrowController> arrowOf(const Ref<SceneObject>& source) {
  if (!source) return {};
  if (const auto arrow = source->get<ArrowController>()) return arrow;
  const auto shared = source->get<ArrowNetController>();
  return shared && shared->customObject ? shared->customObject->get<ArrowController>() : nullptr;
}

Ref<Creature> attackerOf(const Ref<SceneObject>& source) {
  if (const auto creature = source->get<Creature>()) return creature;
  const auto arrow = arrowOf(source);
  const auto shooter = arrow ? engine::as<Controller>(arrow->source) : nullptr;
  return shooter ? shooter->_creature : nullptr;
}

void reactToAttacker(Container& container, Creature& attacker, float damage) {
  using enum Container::EventOnDamage;
  if (container.eventOnDamage == SetDamage)
    attacker.SetDamage(0.15f * attacker.HP_max() * damage,
                       {.source = Assets::shared(&Assets::eff_d_damageMirror)});
  if (container.eventOnDamage == AddMP) attacker.VampireST(2, placeOf(container));
  if (container.eventOnDamage == AddHP) attacker.VampireHP(1, placeOf(container));
}

void fireBack(const SceneObject& shot) {
  const auto model = Assets::shared(&Assets::ammo_fireball_mini);
  if (!model) return;
  const Vec2 back = -shot.forward();
  const auto fireball =
      CustomNetwork::Instantiate(model, Vec2(shot.position()) + back * 0.15f, shot.angle() + 180)
          ->get<ArrowController>();
  fireball->ignoreContainers = true;
  fireball->Init(5.f, {.parent = c::Factions::_NoFaction, .direction = back});
}

void explode(Vec2 place) {
  show::effect(Assets::shared(&Assets::particles_explosion), place, 2);
  show::sound(place, Assets::shared(&Assets::sfx_explosion));
  const float fire =
      (float(std::clamp(GameManager::Instance->curDungLvl, 0, 100)) * 0.06f + 1) * 2.5f;
  for (const auto& creature : creaturesAround(place, 1))
    if (creature)
      creature->SetDamage({c::DamageTypes::Fire, fire},
                          {.source = Assets::shared(&Assets::eff_d_damageExplosion)});
}

// Sends the hit to the other games. Returns false if another game has to report it.
bool sendToPeers(Container& container, float damage, const Ref<SceneObject>& source) {
  if (source && net::isShared(*source)) {
    if (!net::decides(*source)) return false;
    if (const auto arrow = source->get<ArrowController>(); arrow && !arrow->returnToFather) {
      if (damage < container.hp)
        source->setParent(&container.object());
      else
        net::destroy(source);
    }
  }
  container.CNC->SendEvent_Attack(damage, source, container.childIndex);
  return true;
}

void layDown(const Ref<SceneObject>& loot, Vec2 place) {
  const auto shared = ItemDrop::Share(loot, place);
  shared->setActive(true);
  shared->get<ItemDrop>()->Init(0);
}

// isAnothers: this game drops the item itself, because the owner only drops what it has rolled.
void addBonusItem(Container& container, bool isAnothers) {
  for (int draws = 0; draws < 25; ++draws) {
    const auto item = engine::random().pick(container.itemsList);
    if (!container.CanGenerateLootItem(item)) continue;
    const auto made = item->CreateDrop();
    container.DefInitDropWithQuality(made->get<ItemDrop>());
    if (isAnothers) return layDown(made, placeOf(container));
    container.droped.push_back(made);
    return made->setActive(false);
  }
}

// --- Looks ---

Ref<SceneObject> shakingPart(const Container& container) {
  return container.altReactionTransform ? container.altReactionTransform : Ref(&container.object());
}

// Returns the offset of the collider nearest to the point.
Vec2 struckOffset(const Container& container, Vec2 point) {
  const auto colliders = container.object().getAll<engine::Collider>();
  Vec2 offset = colliders.empty() ? Vec2() : colliders[0]->offset();
  float nearest = 999;
  for (const auto& collider : colliders) {
    const float apart =
        (container.object().pointToWorld(collider->offset()) - point).squaredLength();
    if (apart >= nearest) continue;
    nearest = apart;
    offset = collider->offset();
  }
  return offset;
}

Vec2 particlesPlace(const Container& container, Vec2 collOffset) {
  return container.object().pointToWorld(container.particlesOnColliderPosition ? collOffset
                                                                               : Vec2());
}

void showStage(const Container& container) {
  const auto sprite = shakingPart(container)->get<engine::Sprite>();
  for (auto stage = container.damageSprites.rbegin();
       sprite && stage != container.damageSprites.rend(); ++stage)
    if (float(stage->hp) >= container.hp) {
      sprite->picture = stage->sprite;
      return;
    }
}

// Returns null if the player has turned remains off.
Ref<SceneObject> leaveRemains(const Container& container, Vec2 collOffset, float angle,
                              const std::vector<Ref<engine::Picture>>& pictures, int order) {
  const auto model = Assets::shared(&Assets::template_dec_destrObject);
  if (!model || pictures.empty() ||
      (SettingsManager::Instance && !SettingsManager::vid_destrContainer()))
    return {};
  const Vec2 place = container.object().pointToWorld(
      container.destrSpritesOnColliderPosition ? collOffset : Vec2());
  const auto remains = engine::spawn(model, {place, angle});
  if (!remains) return {};
  const auto sprite = remains->get<engine::Sprite>();
  sprite->picture = engine::cosmeticRandom().pick(pictures);
  sprite->order = order;
  return remains;
}

// --- Breaking ---

void releaseStuckProjectiles(const Container& container) {
  for (const auto& arrow : container.object().getAllInChildren<ArrowNetController>()) {
    if (!arrow || !net::isShared(arrow->object())) continue;
    arrow->object().setParent({});
    if (net::decides(arrow->object())) net::destroy(&arrow->object());
  }
}

void count(const char* key, const char* achievement) {
  const int broken = FileBasedPrefs::GetInt(key) + 1;
  FileBasedPrefs::SetInt(key, broken);
  if (broken > 49 && AchievementsManager::IsSignedIn())
    AchievementsManager::SendAchievement(achievement);
}

// Counts for every player in the run, like kills.
void countBroken(const Container& container) {
  if (container.coffin) count("coffins", "grave_robber");
  if (container.hide) count("hiddenDesr", "keen_eye");
}

void remove(Container& container) {
  Ref<SceneObject> whole = &container.object();
  if (container.DestroyParent && whole->parent()) {
    whole = whole->parent();
    if (const auto beam = whole->get<DestroyWall_Beam>()) beam->DestroyVoid();
  }
  WorldGrid::RegenerateArea(*whole);
  if (GameManager::isOnline() && container.CNC && net::isShared(container.CNC->object()))
    net::destroy(whole);
  else
    engine::destroy(whole);
}

void anger(NPC& owner, Vec2 place) {
  constexpr int mobs = 10;
  constexpr const char* traderFight = "ReturnFortress_TraderFight";
  owner.faction = c::Factions::HumanNoFriendly;
  owner.UpdateAtFightState(true);
  if (const auto body = owner.get<engine::Body>()) body->mass(1);
  if (owner.UO && owner.UO->_IUO) owner.UO->_IUO->setEnabled(false);
  if (owner.Type == NPC::NPC_Type::Trader) {
    owner.Trader_AngryPrices(true);
    if (FileBasedPrefs::GetInt(traderFight) != -1) FileBasedPrefs::SetInt(traderFight, 1);
  }
  for (const auto& collider : engine::physics::inCircle(place, 15, engine::LayerMask::of({mobs})))
    if (const auto mob = collider->get<Mob>(); mob && mob->faction == c::Factions::Human)
      mob->lockAsTarget = false;
  if (ScriptManager::Instance)
    ScriptManager::Instance->NpcsFactionUpdate(c::Factions::HumanNoFriendly, true);
}

}  // namespace

// --- Hits ---

void Container::SetDamage(float damage, bool notPlayerDamage, bool containerDestrEffect,
                          Ref<SceneObject> source) {
  if (EDITOR_OBJECT || !object().isActiveInHierarchy() || hp <= 0) return;
  // Hits by another player's hero or shot are shown when that player's game reports them.
  if (!GameManager::isOnline() || !CNC || !source || !net::isShared(*source) ||
      net::decides(*source))
    DamageReaction(damage, notPlayerDamage, source ? source->position() : object().position());
  if (source && eventOnDamage != EventOnDamage::None)
    if (const auto attacker = attackerOf(source)) reactToAttacker(*this, *attacker, damage);
  if (TowerMod::isActive(TowerMod::ModTypes::ContainersExplosion)) {
    if (source && source->get<ArrowController>() && engine::random().shareChance(0.25f))
      fireBack(*source);
    if (damage >= hp) explode(placeOf(*this));
  }
  const float told = containerDestrEffect ? damage * wreckerFactor : damage;
  if (GameManager::isOnline() && CNC && !sendToPeers(*this, told, source)) return;
  SetDamagePrivat(damage, notPlayerDamage, containerDestrEffect);
}

void Container::SetDamagePrivat(float damage, bool notPlayerDamage, bool containerDestrEffect) {
  if (hp <= 0) return;
  const bool decides = !belongsToAnotherPeer();
  if (containerDestrEffect) {
    damage *= wreckerFactor;
    if (!useGuaranteedLootOverride && damage >= hp && !itemsList.empty() &&
        engine::random().shareChance(0.15f))
      addBonusItem(*this, !decides);
  }
  const bool holds = damage < hp;
  if (decides) hp -= damage;
  if (--hitCounter <= 0 && holds && !notPlayerDamage) {  // only in the attacker's game
    EventOnHit();
    hitCounter = hitCounterMax;
  }
  if (CNC) CNC->UpdateStateHP();
  if (hp <= 0 && decides) return fallApart();
  CreateDebrisOnDamage(struckOffset(*this, placeOf(*this)));
  show::sound(placeOf(*this), sfx_OnHit);
}

void Container::DestroyWithDelay(float delay) {
  later("break", delay, [this] { SetDamage(hp + 1, false, false, {}); });
}

// --- What a hit looks like ---

void Container::showHit(Vec2 sourcePoint) {
  show::effect(DamageParticles, particlesPlace(*this, struckOffset(*this, sourcePoint)), 1);
  if (!shaked && playDamageAnimation) start(Shake(0.085f, 0.12f));
  showStage(*this);
}

void Container::DamageReaction(float damage, bool notPlayerDamage, Vec2 sourcePoint) {
  const Vec2 offset = struckOffset(*this, sourcePoint);
  const bool isFelt =
      !notPlayerDamage && playDamageAnimation && SettingsManager::NeedVibration(false);
  for (int player = 0; isFelt && player < KeyBinding::localPlayerCount(); ++player)
    if (const auto hero = GameManager::localHero(player);
        hero && (placeOf(*hero) - placeOf(*this)).squaredLength() < 6)
      engine::input::phoneVibration(0.03f, player);
  showHit(sourcePoint);
  if (damage < hp) return CreateDebrisOnDamage(offset);

  showBreaking(offset);  // before hiding the object, because remains must stay visible
  if (GameManager::isOnline() && CNC) CustomNetwork::DisableReaction(&CNC->object());
}

engine::Routine Container::Shake(float time, float strength) {
  if (EDITOR_OBJECT) co_return;
  const Ref<SceneObject> part = shakingPart(*this);
  const Vec2 rest = part->position();
  shaked = true;
  const engine::OnExit settle([this] { shaked = false; });
  for (const double end = engine::time::now() + time; engine::time::scale() != 0;) {
    auto& dice = engine::cosmeticRandom();
    part->position(rest + Vec2{dice.range(-strength, strength), dice.range(-strength, strength)});
    co_await engine::frameEnd();
    part->position(rest);
    if (hp <= 0 || engine::time::now() >= end) break;
    co_await engine::nextFrame();
  }
}

void Container::CreateDebrisOnDamage(Vec2 collOffset) {
  if (maxDebris <= 0) return;
  const auto debris = leaveRemains(*this, collOffset, float(engine::cosmeticRandom().range(0, 360)),
                                   OnDamageObject_Sprites, destrObjectSprites_customLayerOrder - 1);
  if (!debris) return;
  engine::destroy(debris, 50);
  --maxDebris;
}

void Container::CreateDestrObjectFromSprites(Vec2 collOffset) {
  const auto wreck = leaveRemains(*this, collOffset, shakingPart(*this)->angle(),
                                  DestroyObject_Sprites, destrObjectSprites_customLayerOrder);
  if (!wreck) return;
  wreck->localScale(object().localScale());
  if (alt_destrSpriteTransformRoot) {
    wreck->position(alt_destrSpriteTransformRoot->position());
    wreck->angle(alt_destrSpriteTransformRoot->angle());
  }
  if (!GameManager::Instance->BossArena && (DestroyedSpawnObjects || destrSpawnObj_autodestroy))
    engine::destroy(wreck, 150);
}

void Container::showBreaking(Vec2 collOffset) {
  if (std::exchange(destrParticlesInstanced, true)) return;
  if (SettingsManager::vid_otherEffects()) {
    show::effect(DestroyedParticles, particlesPlace(*this, collOffset), 1);
    show::effect(DestroyedParticles2, particlesPlace(*this, collOffset), 50);
  }
  CreateDestrObjectFromSprites(collOffset);
  if (!DetachOnDestroy) return;
  DetachOnDestroy->setParent({});
  if (const auto saved = DetachOnDestroy->get<SavingObject>()) saved->active = true;
  if (const auto sprite = DetachOnDestroy->get<engine::Sprite>()) sprite->show();
}

// --- Breaking ---

void Container::fallApart() {
  const Vec2 place = placeOf(*this);
  if (GameManager::isOnline()) releaseStuckProjectiles(*this);
  robbery::note(place);
  if (containerType == ContainerType::TombOpened) GameManager::Instance->OnEveryTombOpened();
  if (containerType == ContainerType::Chest) GameManager::Instance->OnEveryChestDestroy();
  if (DestroySoundsArray.empty())
    show::sound(place, DestroySound);
  else
    show::sound(place, DestroySoundsArray);
  if (explRange > 0 && AttackDebuff && AttackDebuff->debuffType == DebuffTypes::Poison)
    for (const auto& creature : creaturesAround(place, explRange))
      if (creature) harm::fill(*creature, harm::Meter::Poison, AttackDebuff->value());

  if (!dropItemsOnDestroy && !useGuaranteedLootOverride) ClearDroplist(true);
  ActivateDrop({});
  countBroken(*this);
  if (hide)
    show::text(place, engine::texts::translate("UI/Words/HidenObject"), {0.6f, 0.1f, 0.8f, 1},
               1.25f);
  showBreaking(struckOffset(*this, place));
  DestroyedSpawnObjectsFunction();
  EventOnDestroy();
  ActionOnDestroy();
  remove(*this);
  ShowSecretTiles(false);
}

void Container::DestroyedSpawnObjectsFunction() {
  auto& dice = engine::random();
  for (int left = DestroyedSpawnObjects ? destrSpawnObj_count : 0; left > 0; --left) {
    if (!dice.shareChance(destrSpawnObj_chance)) continue;
    const Vec2 aside{dice.range(-1.f, 1.f), dice.range(-1.f, 1.f)};
    const auto made = CustomNetwork::Instantiate(
        DestroyedSpawnObjects, placeOf(*this) + aside * destrSpawnObj_range,
        object().angle() + destrSpawnObj_range * float(dice.range(0, 360)));
    if (const auto ai = made->get<AIController>()) {
      GameManager::Instance->RemoveMob(ai);  // may already count as one that must die
      made->get<Mob>()->uncheckInGM = true;
      GameManager::Instance->AddMob(ai, true);
    } else if (destrSpawnObj_autodestroy) {
      engine::destroy(made, dice.rangeInclusive(13, 16));
    }
  }
}

// Does nothing while the floor is being rebuilt or unloaded, with one exception: players who join
// late see at once what others have broken.
void Container::destroyed() {
  const auto run = GameManager::Instance;
  const auto scene = object().scene();
  if (EDITOR_OBJECT || !onDestroyEnabled || !run || !scene || engine::scenes::isUnloading(scene) ||
      (engine::time::now() < scene->loadedAt() + 1 && !wasStruck) || isInEditor())
    return;
  const auto session = DungeonNetworkManager::Instance;
  const bool isSharedDungeon = run->IsConnected() && session && session->DungIsActive();
  if (isSharedDungeon && !run->IsServer()) {
    showBreaking({});
    countBroken(*this);
  }
  if (Master && hp <= 1 && (!run->IsConnected() || isSharedDungeon)) anger(*Master, placeOf(*this));
  ShowSecretTiles(false);
}
