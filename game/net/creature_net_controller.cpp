#include "game/net/creature_net_controller.h"

#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/body.h"
#include "engine/physics/layers.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/camp/people/npc.h"
#include "game/combat/controller/controller.h"
#include "game/combat/creature/creature.h"
#include "game/combat/effects/aura_manager.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/effects/effect_ends.h"
#include "game/combat/effects/effect_kinds.h"
#include "game/combat/hit/harm.h"
#include "game/combat/hit/hit.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/input/player_input_manager.h"
#include "game/maps/placed/side.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/feeding.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/companion.h"
#include "game/monsters/looks.h"
#include "game/monsters/mob.h"
#include "game/monsters/saveable.h"
#include "game/net/scene_copies.h"
#include "game/ui/hud/minimap.h"

COMPONENT(CreatureNetController, instantiateOnAwake, customTemplate)

using engine::as;
using engine::Ref;
using engine::SceneObject;

constexpr int host = 1;  // number of the host's game

void CreatureNetController::findParts() {
  if (!ctrl) ctrl = get<Controller>();
  if (!creature) creature = get<Creature>();
}

CreatureNetController::CreatureNetController() = default;

CreatureNetController::~CreatureNetController() = default;

// --- Sharing ---

void CreatureNetController::started() {
  findParts();
  if (!net::connected()) return;
  const auto ai = as<AIController>(ctrl);
  if (object().parent()) {
    object().setParent({});
    instantiateOnAwake = true;
    if (ai) ai->autoAddToGM = true;
  }
  if (isAttached()) return;
  if (net::isClient()) return object().setActive(false);
  if (!instantiateOnAwake) return sharing::attach(object());
  if (!customTemplate && !get<SavingObject>()) return;
  const auto made =
      sharing::replace(object(), customTemplate ? customTemplate : sharing::templateOf(object()));
  if (!made) return;
  const auto heir = made->get<AIController>();
  if (ai && heir) heir->SetAutoAdd(ai->autoAddToGM);
  const auto mob = as<Mob>(creature), copy = made->get<Mob>();
  if (mob && copy) {
    copy->autoSetLvl = mob->autoSetLvl;
    copy->uncheckInGM = mob->uncheckInGM;
    copy->faction = mob->faction;
    copy->lockAsTarget = mob->lockAsTarget;
  }
  engine::destroy(Ref(&object()));
}

// Shows the equipment of its master on a companion.
static void copyMastersVisuals(Mob& companion, const net::Entity& own) {
  if (!GameManager::Instance) return;
  for (const Ref<Character>& hero : GameManager::Instance->playerList)
    if (const auto entity = hero ? hero->get<net::Entity>() : nullptr;
        entity && entity->owner() == own.owner())
      hero->ApplyCompanionEquipmentVisualsToMob(&companion);
}

// Companions of other players change floors with them.
static void followMaster(Mob& companion, const net::Entity& own) {
  engine::scenes::keep(&companion.object());
  copyMastersVisuals(companion, own);
}

// Controlled monsters remain enemies, but those tamed with food become friends for good.
static void followSide(Creature& creature, c::Factions side) {
  creature.faction = side;
  const auto ai = as<AIController>(creature.ctrl);
  if (!ai || side != c::Factions::Human || ai->friendly || !ai->get<AI_DropItemFriend>() ||
      !GameManager::Instance)
    return;
  if (auto* pet = dynamic_cast<MobPet*>(&creature)) followMaster(*pet, *pet->get<net::Entity>());
  uncountFriend(*ai);
  if (const auto marker = ai->get<MinimapTarget>())
    marker->Replace(MinimapTarget::MinimapTypes::friendly);
}

void CreatureNetController::Attached() {
  findParts();
  CreatureState& s = state();
  s.CreatureTransform.bind(&object());
  s.animator(ctrl ? ctrl->EnsureAnim() : nullptr);
  const auto ai = as<AIController>(ctrl);
  if (isOwner()) {
    if (ai) ai->SetAutoAdd(ai->autoAddToGM);
    if (creature && creature->initialed) SendEvent_MobStats();  // it could not be sent before
    // It may die before the first update, and change sides when it does.
    if (creature) creature->OnDieEvent.add(this, &CreatureNetController::sendFaction);
  } else {
    before_ = object().position();
    const auto mob = as<Mob>(creature);
    if (creature && !creature->initialed && !as<Character>(creature)) creature->Init();
    if (mob && entity()->owner() == host && s.MobStats.IsExtra()) mob->uncheckInGM = true;
    const bool isMonster =
        entity()->owner() == host && mob &&
        (mob->faction == c::Factions::Monster || mob->faction == c::Factions::Demons);
    // Most bosses update themselves, and keep the floor from being cleared anyway.
    const bool isListed = isMonster && ai && (ai->autoAddToGM || !is<BossAI>(ai));
    if (isListed && GameManager::Instance) GameManager::Instance->AddMob(ai, true);
    s.changed("Attributes").add(this, [this](int) { GetHealthFromNetwork(); });
    s.changed("Faction").add(this, [this](int) {
      if (creature && creature->initialed) followSide(*creature, c::Factions(state().Faction()));
    });
    if (mob) {
      s.changed("MobStats").add(this, [this](int) { OnGetMobStats(); });
      s.changed("Poison").add(this, [this](int) {
        creature->PoisonCur(creature->PoisonMaxFull() * float(state().Poison()) / 100);
      });
    }
    if (const auto person = as<NPC>(creature))
      s.changed("AtFight").add(
          this, [this, person](int) { person->UpdateAtFightState(state().AtFight()); });
    // Heroes can walk through creatures of guests, or a guest could block them in.
    if (mob && entity()->owner() != host) object().layer = engine::layers::number("Pets");
    // Companions that are not on the heroes' side stay on their floor.
    if (as<MobPet>(creature) && creature->faction == c::Factions::Human)
      followMaster(*mob, *entity());
  }
  if (ctrl) ctrl->ChangeControlled(isOwner());
}

// The creature may be removed together with the news of its death, but the kill must still count.
void CreatureNetController::Detached() {
  if (!isOwner() && creature && creature->HP <= 0) followDeath();
}

// Kills it as if by this game's hero if he hit last, because only his own game knows his rewards.
void CreatureNetController::followDeath() {
  if (!as<Mob>(creature) || !creature->initialed || !creature->alive) return;
  creature->HP = 0;
  const auto hit = std::exchange(ownHit_, nullptr);
  if (hit && hit->attacker && hit->attacker == lastStriker_)
    onKilled(*creature, *hit);
  else
    creature->OnDie();
}

void CreatureNetController::noteOwnHit(const Hit& hit) {
  ownHit_ = std::make_unique<Hit>(hit);
  ownHitTime_ = engine::time::nowSeconds();
}

// --- State sent by the owner ---

// Health above the range of the protocol is scaled down. A living creature never gets 0.
static void sendHealth(CreatureAtts& attributes, Creature& creature) {
  const float most = creature.HP_max();
  attributes.HP_max(most);
  const float scale = most > 0 ? attributes.HP_max() / most : 1;
  attributes.HP_cur(scale < 1 && creature.HP >= 1 ? std::max(creature.HP * scale, 1.f)
                                                  : creature.HP);
}

// Sent early, because others learn of a death before the next update and may remove the creature.
void CreatureNetController::sendFaction() {
  if (creature && isAttached()) state().Faction(int(creature->faction));
}

// Not sent once it is dead, because its killer's bonuses may have changed these values.
static void sendWorth(MobStats& stats, const Mob& mob) {
  if (!mob.alive) return;
  stats.Experience(mob.XP_price);
  stats.Price(mob.mobPrice);
  stats.IsExtra(mob.uncheckInGM);
}

static std::string skillsText(const MobPet& companion) {
  std::string text;
  const auto skills = companion.GetPetSkills();
  const auto levels = companion.GetPetSkillsLvls();
  for (std::size_t i = 0; i < skills.size(); ++i)
    if (skills[i])
      text += std::to_string(skills[i]->GetID()) + " " + std::to_string(levels[i]) + " ";
  return text;
}

void CreatureNetController::SimulateOwner() {
  if (!creature || !creature->initialed) return;
  CreatureState& s = state();
  sendHealth(s.Attributes, *creature);
  s.Attributes.ST_max(creature->ST_max());
  s.Attributes.ST_cur(creature->ST);
  if (creature->alive) sendFaction();  // otherwise, keep the side on which it died
  if (const auto mob = as<Mob>(creature)) {
    s.MobStats.Lvl(mob->lvl);
    s.MobStats.Size(object().localScale().x);
    s.MobStats.lockAsTarget(mob->lockAsTarget);
    sendWorth(s.MobStats, *mob);
    if (const auto companion = as<MobPet>(mob)) s.MobStats.Learnt(skillsText(*companion));
    const float most = mob->PoisonMaxFull();
    s.Poison(most > 0 ? engine::toIntNearest(100 * mob->PoisonCur() / most) : 0);
  }
  if (const auto person = as<NPC>(creature)) s.AtFight(person->atFight);
  if (const auto ai = as<AIController>(ctrl))
    s.Target(ai->_target ? ai->_target->get<net::Entity>() : nullptr);
}

void CreatureNetController::forcePosition() {
  if (isOwner()) state().CreatureTransform.jump();
}

void CreatureNetController::GetHealthFromNetwork() {
  if (!creature || !creature->initialed) return;
  const CreatureState& s = state();
  creature->SetBaseStats(s.Attributes.HP_max(), s.Attributes.ST_max());
  maxStatsWasUpdated = true;
  creature->HP_cur(s.Attributes.HP_cur());
  creature->ST_cur(s.Attributes.ST_cur());
  creature->faction = c::Factions(s.Faction());
  const bool isSlain = s.Attributes.HP_max() > 0 && creature->HP <= 0;  // its owner has sent 0
  const auto mob = as<Mob>(creature);
  if (mob) mob->OnGetDamage();  // its picture may depend on its health
  if (isSlain) followDeath();
}

// --- A monster's level and affix ---

void CreatureNetController::SendEvent_MobStats() {
  const auto mob = as<Mob>(creature ? creature : get<Creature>());
  if (!mob || !isOwner()) return;
  auto& stats = state().MobStats;
  stats.Lvl(mob->lvl);
  stats.Damage(mob->attackDamage);
  stats.Upgrade(int(mob->upper));
  stats.Size(object().localScale().x);
  stats.lockAsTarget(mob->lockAsTarget);
  sendWorth(stats, *mob);
}

void CreatureNetController::takeStats(int level, float damage, int upgrade) {
  const auto mob = as<Mob>(creature);
  if (!mob) return;
  mob->lvl = level;
  mob->attackDamage = damage;
  // MobUppers::HERO_CAPTAIN is too large to be sent.
  mob->upper = upgrade < int(MobUppers::_endValue) ? MobUppers(upgrade) : MobUppers::HERO_CAPTAIN;
  if (upgrade <= 0) return;
  mob->mobPriority = MobPriority::upper;
  mob->UseUppers();
}

// Each game rewards its own heroes. Guests' creatures give nothing, whatever their game sends.
static void receiveWorth(Mob& mob, const MobStats& stats, bool isHosts) {
  if (!mob.alive) return;
  mob.XP_price = isHosts ? stats.Experience() : 0;
  mob.mobPrice = isHosts ? stats.Price() : 0;
  if (isHosts) countAsEnemy(mob, !stats.IsExtra());
}

// Effects of the skills on the companion itself are applied and sent by its owner's game.
static void applySkillsText(MobPet& companion, const std::string& text) {
  companion.petSkillsSystem = std::make_shared<PetPassiveSkills>();
  PetPassiveSkills& known = *companion.petSkillsSystem;
  std::istringstream parts(text);
  std::size_t slot = 0;
  for (int id, level; slot < known.activeSkills.size() && parts >> id >> level;) {
    const auto skill = PetSkillsDB::Instance()->GetByIndex(id);
    if (!skill || level < 0 || level > skill->MaxLvl()) continue;
    known.activeSkills[slot] = skill;
    known.skillLvls[slot++] = level;
    for (const PetSkillEffect& effect : skill->effectLvls[std::size_t(level)].effects)
      if (effect.effectType == PetSkillEffect::EffectType::CustomType)
        known.AddParams(effect.customType, effect.customValue);
  }
}

void CreatureNetController::OnGetMobStats() {
  if (!net::connected()) return;
  const auto& stats = state().MobStats;
  takeStats(stats.Lvl(), stats.Damage(), stats.Upgrade());
  if (const auto mob = as<Mob>(creature)) receiveWorth(*mob, stats, entity()->owner() == host);
  object().localScale(stats.Size());
  if (creature) creature->lockAsTarget = stats.lockAsTarget();
  if (const auto companion = as<MobPet>(creature)) {
    applySkillsText(*companion, stats.Learnt());
    // A companion that cannot be attacked is lying on the ground until it recovers.
    if (companion->stuningParticles)
      companion->stuningParticles->setActive(!companion->lockAsTarget);
  }
  for (const auto& looks : object().getAllInChildren<ChangeSpriteWithLvl>()) looks->enabled();
}

void CreatureNetController::OnEvent(Event_SendMobStats& event) {
  if (!event.FromSelf()) takeStats(event.Level(), event.Damage(), event.Upgrade());
}

// --- Damage ---

void CreatureNetController::SendEvent_GetDamage(const Hit& hit) {
  if (!net::connected() || !isAttached()) return;
  const auto entityOf = [](const auto& component) {
    const auto shared =
        component ? component->object().template getInParents<net::Entity>() : Ref<net::Entity>();
    return shared && shared->isAttached() ? shared : nullptr;
  };
  lastStriker_ = hit.attacker;
  Event_OnGetDamage event(entity());
  if (!hit.isDecidedByVictim)
    event.Source(entityOf(hit.attacker));  // games may only name their own creatures
  if (hit.attacker) event.ArrowSource(entityOf(hit.arrowSource));
  if (const auto hero = hit.attacker ? as<Character>(hit.attacker->_creature) : Ref<Character>()) {
    event.Gold(hero->GetPassiveParam(PerkEffectTypes::special_humanoidsKill_gold));
    event.Haunts(harm::rollChance(*hero, float(hero->debuff_shadowChance)));
  }
  // Only their own game knows how heroes and companions defend themselves.
  const bool isSettled = hit.monster && !hit.companion && hit.outcome != HitOutcome::Unknown;
  if (isSettled) event.Outcome(int(hit.outcome));
  const DamageStruct& damage = isSettled ? hit.beforeArmour : hit.incoming;
  const float all = totalOf(damage);
  event.Damage(all);
  for (int type = 0; all > 0 && type < event.Shares.length(); ++type)
    event.Shares[type](
        engine::toIntNearest(event.mostShare * damage.GetDamageType(c::DamageTypes(type)) / all));
  event.IgnoredArmour(hit.ignoreDefencePersent);
  event.Power(hit.strAttack);
  event.Critical(hit.critical);
  event.Send();
}

static DamageStruct damageOf(const Event_OnGetDamage& event) {
  DamageStruct shares;
  for (int type = 0; type < event.Shares.length(); ++type)
    shares.SetDamageType(c::DamageTypes(type), float(event.Shares[type]()));
  const float all = totalOf(shares);
  return all > 0 ? shares * (event.Damage() / all) : event.Damage();
}

void CreatureNetController::OnEvent(Event_OnGetDamage& event) {
  if (event.FromSelf() || !creature || !harm::isAllowed(*creature, event.RaisedBy())) return;
  const auto shot = event.ArrowSource();
  const auto arrow = shot ? shot->object().getInChildren<ArrowController>() : nullptr;
  const auto source = event.Source();
  lastStriker_ = source ? source->get<Controller>() : nullptr;
  strikersGold = event.Gold();
  strikerHaunts = event.Haunts();
  Hit hit = beginHit(*creature, damageOf(event),
                     {.critical = event.Critical(),
                      .source = lastStriker_,
                      .strAttack = event.Power(),
                      .arrowSource = arrow,
                      .ignoreDefencePersent = event.IgnoredArmour(),
                      .sendPopup = event.showPopup()});
  hit.outcome = HitOutcome(event.Outcome());
  hit.beforeArmour = hit.incoming;
  takeHit(*creature, hit);
  if (isOwner() && creature && arrow && !creature->lastHitNegatedForEffects)
    arrow->afflict(*creature);
  if (isOwner() && creature) sendHealth(state().Attributes, *creature);  // it may have died
}

// A guest has started a fight with this person.
void CreatureNetController::OnEvent(Event_OnUseUO&) {
  if (const auto person = as<NPC>(creature); person && isOwner()) person->Event_FightStart();
}

// --- Attacks and buttons ---

// Limits how often a held button is sent.
bool CreatureNetController::suppressRepeat(bool pressed, bool last) {
  const auto now = engine::time::nowSeconds();
  if (pressed == last && now <= nextSkillDelay) return true;
  nextSkillDelay = now + 0.1f;
  return false;
}

void CreatureNetController::SendEvent_Attack(int index, bool pressed) {
  if (!net::connected() || !creature || !creature->NetConfirm() ||
      suppressRepeat(pressed, networkState_skill_spd))
    return;
  AttackEvent_Spd attack(entity());
  attack.Pressed(pressed);
  attack.AttackIndex(index);
  attack.Send();
}

void CreatureNetController::SendEvent_AttackStrength(int index, bool pressed) {
  if (!net::connected() || !creature || !creature->NetConfirm() ||
      suppressRepeat(pressed, networkState_skill_str))
    return;
  AttackEvent_Strength attack(entity());
  attack.Pressed(pressed);
  attack.SkillIndex(index);
  attack.Send();
}

void CreatureNetController::SendEvent_AttackSpecial(bool pressed) {
  if (!net::connected() || !creature || !creature->NetConfirm() ||
      suppressRepeat(pressed, networkState_skill_spec))
    return;
  AttackEvent_Special attack(entity());
  attack.Pressed(pressed);
  attack.Send();
}

void CreatureNetController::OnEvent(AttackEvent_Spd& event) {
  constexpr int heldDrain = 46;
  networkState_skill_spd = event.Pressed();
  if (event.FromSelf()) return;
  if (const auto hero = as<Character>(creature)) {
    if (PlayerInputManager::Instance)
      PlayerInputManager::Instance->Attack(hero, event.Pressed(), true);
  } else if (event.AttackIndex() == heldDrain) {
    ctrl->Necr_AttackSpd_Health(event.Pressed());
  } else {
    ctrl->nextAttack = 0;  // its owner has already checked this
    if (ctrl->staing <= 0) ctrl->staing = 1;
    ctrl->AttackRPC(event.AttackIndex());
  }
}

void CreatureNetController::OnEvent(AttackEvent_Strength& event) {
  networkState_skill_str = event.Pressed();
  if (!event.FromSelf() && PlayerInputManager::Instance)
    PlayerInputManager::Instance->AttackStrChar(as<Character>(creature), event.Pressed(), true);
}

void CreatureNetController::OnEvent(AttackEvent_Special& event) {
  networkState_skill_spec = event.Pressed();
  if (!event.FromSelf() && PlayerInputManager::Instance)
    PlayerInputManager::Instance->BlockCharacter(as<Character>(creature), event.Pressed(), true);
}

// --- Effects ---

void CreatureNetController::SendEvent_GetBuff(bool buff, int /*type*/, float time,
                                              const std::string& path, float value) {
  if (!net::connected() || !isAttached()) return;
  Event_CreatureAddEffect effect(entity());
  effect.Buff(buff);
  effect.Time(time);
  effect.EffPath(path);
  effect.Value(value);
  effect.Send();
}

// Effects of auras are sent repeatedly.
static bool isOfAura(const Event_CreatureAddEffect& event, const std::string& path) {
  if (std::abs(event.Time() - AuraManager::remoteSeconds) < 0.05f) return true;
  const auto debuff = event.Buff() ? nullptr : engine::resources::find<Debuff>(path);
  return debuff && (debuff->debuffType == DebuffTypes::ZombieStenchDebuff ||
                    debuff->debuffType == DebuffTypes::TerrorDebuff ||
                    debuff->debuffType == DebuffTypes::Slowly);
}

static bool tryRenewEffect(Creature& creature, const Event_CreatureAddEffect& event,
                           const std::string& path) {
  const float time = event.Time();
  for (const Ref<IEffect>& effect : creature.buffsList)
    if (effect_ends::assetOf(effect->name) == path && effect->time() == time &&
        (event.Buff() || effect->value() == event.Value())) {
      effect->timeReal(time);
      return true;
    }
  return false;
}

// Whether it follows that player's hero. This includes the host's monsters if tamed or controlled.
static bool isLedBy(const Creature& creature, int player) {
  const auto ai = as<AIController>(creature.ctrl);
  const auto master = ai && ai->followTarget ? ai->followTarget->get<net::Entity>() : nullptr;
  return master && master->isAttached() && master->owner() == player;
}

// Guests may only heal others, or give them effects of auras. They may only weaken enemies.
static bool mayAddEffect(const Creature& creature, const Event_CreatureAddEffect& event) {
  constexpr std::size_t most = 200;  // far more than equipment and perks can cause
  if (event.IsFromHost()) return true;
  if (creature.buffsList.size() >= most) return false;
  if (!event.Buff()) return event.Value() >= 0 && harm::isAllowed(creature, event.RaisedBy());
  // Heroes who are hurt by healing cannot be healed by others.
  const bool canBeHealed =
      creature.faction == c::Factions::Human && creature.alive && creature.antiRegen <= 0;
  const auto gift =
      canBeHealed ? engine::resources::find<Buff>(effect_ends::assetOf(event.EffPath())) : nullptr;
  return event.IsFromOwner() || isLedBy(creature, event.RaisedBy()) ||
         (gift && effects::heals(gift->buffType) && event.Value() > 0) ||
         AuraManager::isAuraBuff(effect_ends::assetOf(event.EffPath()), event.Value());
}

void CreatureNetController::OnEvent(Event_CreatureAddEffect& event) {
  if (event.FromSelf() || !creature || !mayAddEffect(*creature, event)) return;
  const std::string path = effect_ends::assetOf(event.EffPath());
  const float time = event.Time();
  if (isOfAura(event, path) && tryRenewEffect(*creature, event, path)) return;
  Ref<IEffect> effect;
  if (event.Buff()) {
    const auto asset = engine::resources::find<Buff>(path);
    if (!asset || !(effects::isSentToPeers(asset->buffType) || effects::heals(asset->buffType)))
      return;
    const auto copy = engine::clone(asset);
    copy->Passive = time == -1;
    effect = copy;
    if (!copy->Passive) {
      effect->time(time);
      effect->timeReal(time);
    }
  } else {
    const auto asset = engine::resources::find<Debuff>(path);
    if (!asset) return;
    // Fire only does damage in the owner's game.
    if (asset->debuffType == DebuffTypes::FireEffect && isOwner())
      return creature->AddFireEffect(event.Value(), effects::burnTicksIn(time));
    effect = engine::clone(asset);
    effect->time(time);
    effect->timeReal(time);
  }
  if (event.Value() != 0) effect->value(event.Value());
  const bool callsShadow = creature->necroRessurection;
  creature->AddEffect(effect, {.pop = false, .fromNet = true});
  creature->necroRessurection = callsShadow;  // it comes back only for the player who marked it
}

// Copies the owner's target, but not just after a hit by this game, which the owner may not know.
void CreatureNetController::followTarget() {
  constexpr float newsTakes = 0.5f;
  const auto ai = as<AIController>(ctrl);
  if (!ai || engine::time::nowSeconds() < ownHitTime_ + newsTakes) return;
  const auto target = state().Target();
  ai->_target = target ? &target->object() : nullptr;
}

// The end of an effect is not sent, so copies count down as well. If a standing creature is pushed,
// it also moves in this game. Otherwise, both games would keep resetting its position.
void CreatureNetController::physicsStep() {
  if (!net::connected() || !creature || !isAttached() || isOwner()) return;
  followTarget();
  if (!creature->buffsList.empty()) creature->UpdateBuffs();
  if (!ctrl) return;
  constexpr float weakest = 0.05f;  // cells per second
  const bool stands = !state().Move();
  state().CreatureTransform.yields(stands && ctrl->rigid &&
                                   ctrl->rigid->velocity().length() > weakest);
  ctrl->ResetVelocity();
  constexpr float slowest = 0.3f;  // cells per second; faster counts as walking
  const engine::Vec2 here = object().position(), before = std::exchange(before_, here);
  const bool isPushed = engine::is<Character>(creature) && stands;
  if (distance(before, here) > slowest * engine::time::step() && !isPushed) ctrl->MovementEffects();
}

// --- Mind control ---

void CreatureNetController::SendEvent_SetAsControlled(bool controlled, float time,
                                                      Ref<SceneObject> wizard) {
  if (!net::connected() || !isAttached()) return;
  Event_CreatureSetAsControlled control(entity());
  control.Controlled(controlled);
  control.Time(time);
  control.Wizard(wizard ? wizard->get<net::Entity>() : nullptr);
  control.Send();
}

void CreatureNetController::OnEvent(Event_CreatureSetAsControlled& event) {
  const auto ai = as<AIController>(ctrl);
  if (event.FromSelf() || !ai || !creature) return;
  if (!event.Controlled()) {
    if (event.IsFromOwner() || isLedBy(*creature, event.RaisedBy())) ai->ControllOff();
    return;
  }
  // Guests may take over a creature that is already controlled, but not a companion.
  if (!ai->friendly && !harm::isAllowed(*creature, event.RaisedBy())) return;
  const auto wizard = event.Wizard();
  const auto particle =
      engine::spawn(engine::resources::find<SceneObject>("controlPrtcls"), Ref(&object()));
  if (particle) particle->localPosition({});
  ai->Control(particle, event.Time(), wizard ? Ref<SceneObject>(&wizard->object()) : nullptr);
}
