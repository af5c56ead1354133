#include "game/skills/effects/movement.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/controller/summons.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/effects/effect_ends.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/heroes/hero_values.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/net/creature_net_controller.h"
#include "game/net/custom_network.h"
#include "game/skills/caster.h"
#include "game/skills/effects/damage_zone.h"
#include "game/skills/effects/injections.h"
#include "game/skills/effects/strike.h"
#include "game/skills/effects/traces.h"
#include "game/skills/level.h"
#include "game/ui/hud/minimap.h"
#include "game/ui/popups/notifications_manager.h"

ASSET(SE_JumpToTarget, selectTargetType, jumpToCursorIfPossible, damageEveryoneInRay, lerpMovement,
      preferBack, sfx_onFinish_volume, sfx_onFinish, rangeMod)

ASSET(SE_Control, range, multiplyRangeInjector, sfx_onSuccess_volume, sfx_onSuccess,
      sfx_onFail_volume, sfx_onFail, sfx_onCancelControl)

ASSET(SE_AddEffect, targets_self, targets_friends, targets_enemies, range, multiplyRangeInjector)

ASSET(SE_LongPress_CreateReturnPoint, returnPointPrefab, onReturningParticles, sfx_onInstall,
      sfx_onRemove, sfx_onUse, onCreateEffect, effectTimer)

ASSET(SE_SwitchStealth)

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using engine::texts::translate;
using Injector = SkillDamageInjectContainer;
using Inject = Injector::InjectTypes;

namespace {

constexpr engine::Colour red{1, 0, 0, 1};

Vec2 placeOf(const engine::Component& part) { return part.object().position(); }

// Returns the range factor of the last injector that has one.
float rangeFactorOf(const SkillLvl& block, int lvl) {
  float factor = 1;
  for (const Injector& injector : block.damageInjectors)
    if (injector.injectType == Inject::MultiplyRange && injector.CheckLvl(lvl))
      factor = injector.GetResult(lvl) * 0.01f;
  return factor;
}

Ref<IEffect> copyAtLevel(const Ref<IEffect>& model, const Injector& injector, int lvl) {
  const Ref<IEffect> copy = engine::clone(model);
  copy->_value = injector.GetResult(lvl);
  copy->_time = copy->_timeReal = injector.GetResultTime(lvl);
  return copy;
}

}  // namespace

// --- Leaps ---

namespace {

// A leap that also hits everyone in its way.
struct Leap : Strike {
  Vec2 start;

  bool growsWithDistance() const {
    for (const Injector& injector : injectors())
      if (injector.injectAmmoType == Injector::InjectAmmoTypes::DamageFromDistance)
        return injector.CheckTarget({}, lvl, &source->object()) && injector.GetResult(lvl) > 0;
    return false;
  }
  // Hits each target once, because being pushed back makes the hero cross it again.
  void meet(const Ref<Creature>& target) {
    if (std::ranges::count(struck, Ref(&target->object())) > 0) return;
    DamageStruct dealt = damage;
    beforeHit(target, dealt);
    const float far = (placeOf(*target) - start).squaredLength() / 16;
    if (far > 1 && growsWithDistance()) dealt.Multiply(far + 1);
    struck.push_back(&target->object());
    target->SetDamage(dealt, {.source = source});
    afterHit(target, dealt);
  }
  void cross(Vec2 direction, Vec2 to) {
    const Vec2 from = placeOf(*source);
    for (const auto& hit :
         engine::physics::rayAll(from, direction, (to - from).length(), source->targets)) {
      if (!hit) continue;
      if (const auto target = hit.collider->get<Creature>();
          target && target->faction != source->_creature->faction)
        meet(target);
      else if (const auto container = hit.collider->get<Container>())
        container->SetDamage(power ? 2 : 1, false, false, &source->object());
    }
  }
};

Vec2 atPointer(const PlayerController& player, float reach) {
  const Vec2 here = placeOf(player);
  const Vec2 way = CameraController::Instance->MouseOffset(player.playerID(), reach) - here;
  return here + way * std::min(1.f, reach / std::max(way.length(), 0.001f));
}

}  // namespace

void SE_JumpToTarget::Invoke(DamageStruct damage, Ref<Controller> source, int lvl,
                             const SkillLvl* effectsContainer) const {
  SceneObject& caster = source->object();
  float range = rangeMod * injections::reachFactor(source);
  for (const Injector& injector : effectsContainer->damageInjectors)
    if (injector.injectType == Inject::MultiplyRange && injector.CheckTarget({}, lvl, &caster)) {
      range *= injector.GetResult(lvl) * 0.01f;
      break;
    }

  const Vec2 here = caster.position();
  const Ref<PlayerController> player = playerOf(source);
  const bool toCursor = jumpToCursorIfPossible && player && CameraController::Instance &&
                        PlayerInputManager::inputTypeOf(player->playerID()) == InputTypes::PC &&
                        KeyBinding::MousePosition() != Vec2{};
  const float reach = range * source->_creature->attackRange / 1.5f;
  Goal goal = toCursor ? Goal{atPointer(*player, reach), here} : goalAmongEnemies(*source, reach);
  if ((goal.landing - here).squaredLength() < 1e-10f) goal.landing = here + caster.forward() * 3;

  const float distance = (goal.landing - here).length();
  const Vec2 direction = (goal.landing - here) / distance;
  caster.angle(direction.angle());
  const engine::LayerMask inTheWay{source->obstaclesLayer.bits |
                                   source->movementObstaclesLayer.bits};
  if (const auto wall = engine::physics::ray(here, direction, distance, inTheWay))
    goal.landing = wall.point - direction * 0.5f;

  // Only one leap or dash at a time.
  constexpr float stepsPerCell = 1.25f;
  source->stop(source->bersMoveToTargetCoroutine);
  source->bersMoveToTargetCoroutine = source->start(
      JumpToTargetCoroutine(damage, source, lvl, effectsContainer, goal.landing, direction,
                            lerpMovement ? engine::toIntTowardZero(distance * stepsPerCell) : 1));
  if (preferBack) source->RotateToForced(goal.facing);
}

// Returns the caster's own position if there is no enemy.
SE_JumpToTarget::Goal SE_JumpToTarget::goalAmongEnemies(Controller& source, float reach) const {
  const Vec2 here = placeOf(source);
  auto found = engine::physics::inCircle(here, reach, source.targets);
  std::erase_if(found, [&](const Ref<engine::Collider>& collider) {
    const Ref<Creature> creature = collider->get<Creature>();
    return !creature || creature->faction == source._creature->faction ||
           source.ObstacleToTarget(placeOf(*creature), true, true);
  });
  if (selectTargetType == SelectTargetType::Random)
    return {found.empty() ? here : placeOf(*engine::random().pick(found)), here};

  const bool nearest = selectTargetType == SelectTargetType::Nearest;
  Goal goal{here, here};
  float best = nearest ? 1.5f * reach : 0;
  for (const auto& collider : std::vector(found.rbegin(), found.rend())) {
    const Vec2 there = placeOf(*collider);
    const float squared = (there - here).squaredLength();
    if (nearest ? squared >= best : squared <= best) continue;
    best = squared;
    goal = {there, there};
    if (preferBack)
      goal.landing -= collider->object().forward() *
                      (GetColliderRadius(collider, collider->get<Creature>()) * 0.8f + 0.2f);
  }
  return goal;
}

engine::Routine SE_JumpToTarget::JumpToTargetCoroutine(DamageStruct damage, Ref<Controller> source,
                                                       int lvl, const SkillLvl* effectsContainer,
                                                       Vec2 targetPoint, Vec2 direction,
                                                       int steps) const {
  Leap leap{{source, lvl, effectsContainer, damage}, placeOf(*source)};
  leap.beforeHit({}, leap.damage);
  injections::setDamageType(leap.damage, *effectsContainer);
  if (const Ref<Character> hero = heroOf(source)) hero->UpdateDamage(leap.damage);

  steps = std::max(steps, 1);
  for (int step = 1; step <= steps; ++step) {
    const Vec2 next = leap.start + (targetPoint - leap.start) * (float(step) / float(steps));
    if (damageEveryoneInRay) leap.cross(direction, next);
    source->object().position(next);
    co_await engine::nextPhysicsStep();  // so that its speed does not depend on the frame rate
  }
  source->object().position(targetPoint);
  show::sound(targetPoint, sfx_onFinish, sfx_onFinish_volume);
  source->start(Strike::end(leap));  // runs on its own, because the next leap stops this routine
}

float SE_JumpToTarget::GetColliderRadius(Ref<engine::Collider> collider,
                                         Ref<Creature> creature) const {
  if (const auto circle = engine::as<engine::CircleCollider>(collider)) return circle->radius();
  if (creature && creature->coll) return creature->coll->radius();
  const Vec2 size = collider->bounds().size();
  return std::max(size.x, size.y) / 2;
}

// --- Mind control ---

namespace {

Ref<Creature> nearestFreeMind(Controller& source, float radius) {
  const Vec2 here = placeOf(source);
  Ref<Creature> nearest;
  for (const auto& collider : engine::physics::inCircle(here, radius, source.targets)) {
    const Ref<Creature> one = collider->get<Creature>();
    if (!one || one->faction == source._creature->faction ||
        one->BuffsContainsType(BuffTypes::Control) || source.ObstacleToTarget(placeOf(*one), true))
      continue;
    if (!nearest ||
        (placeOf(*one) - here).squaredLength() < (placeOf(*nearest) - here).squaredLength())
      nearest = one;
  }
  return nearest;
}

void release(const Controller& master) {
  AIController& mind = *master.controlledMob;
  if (mind.followTarget != &master.object()) return;  // free, or another one's
  if (const auto entity = mind._creature ? mind._creature->NetEntityCreature() : nullptr)
    entity->SendEvent_SetAsControlled(false, 0, {});
  mind.ControllOff();
}

void takeOver(Controller& source, Creature& target, const Injector& injector, int lvl) {
  if (source.controlledMob) release(source);
  const Ref<IEffect> buff = copyAtLevel(injector.addBuffSelf, injector, lvl);
  source._creature->AddEffect(buff);
  const Ref<SceneObject> mark =
      buff->OnUseGo() ? engine::spawn(buff->OnUseGo(), {placeOf(target)}, &target.object())
                      : nullptr;
  source.controlledMob = target.get<AIController>();
  summons::showInHud(&target, buff->icon());
  if (source.controlledMob) source.controlledMob->Control(mark, buff->time(), &source.object());
  source.UpdateSpawnedMobsList();
  if (const auto entity = GameManager::isOnline() ? target.NetEntityCreature() : nullptr)
    entity->SendEvent_SetAsControlled(true, buff->time(), &source.object());
}

}  // namespace

void SE_Control::Activate(DamageStruct, Ref<Controller> source, int lvl,
                          const SkillLvl* effectsContainer) const {
  const auto fail = [&](Vec2 at, const std::string& term, const std::string& more = "") {
    show::answer(at, translate(term) + more, red);
    show::textForPeers(at, term, red);
    show::sound(placeOf(*source), sfx_onFail, sfx_onFail_volume);
  };
  const Ref<Creature> target = nearestFreeMind(
      *source, range * (multiplyRangeInjector ? rangeFactorOf(*effectsContainer, lvl) : 1));
  if (!target) return fail(placeOf(*source), "UI/Words/NoTarget");
  const Vec2 there = placeOf(*target);

  int will = shownLevel(*source->_creature);
  for (const Injector& injector : effectsContainer->damageInjectors)
    will += injections::addedLevels(injector, lvl);
  const int permille = std::clamp(1000 - (target->lvl - will), 50, 1000);
  if (!engine::random().shareChance(float(permille) / 1000))
    return fail(there, "UI/Words/Fail", " (" + std::to_string(permille / 10) + "%)");

  for (const Injector& injector : effectsContainer->damageInjectors) {
    if (!injector.CheckLvl(lvl)) continue;
    if (!injector.CheckTarget(&target->object(), lvl, &source->object()))
      return fail(there, "UI/Words/FailControl");
    if (injector.injectType == Inject::SpawnObject)
      traces::show(injector.spawnObjData.spawnedPrefab, there, 1.5);
    if (injector.injectType == Inject::AddBuffSelf) takeOver(*source, *target, injector, lvl);
  }
  show::sound(placeOf(*source), sfx_onSuccess, sfx_onSuccess_volume);
}

void SE_Control::OnLongPress(Ref<Controller> source, int) const {
  if (!source->controlledMob) return;
  release(*source);
  effect_ends::tell(*source->_creature, source->_creature->BuffsGet(BuffTypes::Control));
  source->_creature->RemoveEffect(BuffTypes::Control);
  show::menuSound(sfx_onCancelControl);
}

// --- Effects for those around ---

namespace {

bool isFury(const Ref<Buff>& buff) {
  return buff && (buff->buffType == BuffTypes::Rage || buff->buffType == BuffTypes::BattleMad ||
                  buff->buffType == BuffTypes::RaptureOfBattle);
}

}  // namespace

void SE_AddEffect::Activate(DamageStruct, Ref<Controller> source, int lvl,
                            const SkillLvl* effectsContainer) const {
  const float factor = multiplyRangeInjector ? rangeFactorOf(*effectsContainer, lvl) : 1;
  for (const Injector& injector : effectsContainer->damageInjectors)
    if (injector.CheckLvl(lvl)) ActivateEffect(source, injector, lvl, factor);
}

void SE_AddEffect::ActivateEffect(Ref<Controller> source, const Injector& injector, int lvl,
                                  float rangeFactor) const {
  Ref<IEffect> model;
  if (injector.injectType == Inject::AddBuffSelf) model = injector.addBuffSelf;
  if (injector.injectType == Inject::AddTargetDebuff && !injector.addDebuffsToTarget.empty())
    model = injector.addDebuffsToTarget.front();
  if (!model) return;

  const Ref<IEffect> effect = copyAtLevel(model, injector, lvl);
  effect->instance(false);  // everybody gets a copy with its own time
  effect->_ignoreInStatsPreview = injector.HideInStatsPreview();
  if (injector.HideInStatsPreview()) effect->OnUseGo({});
  if (const Ref<Character> hero = heroOf(source);
      hero && hero->charClass == CharacterClasses::BERSERKER && isFury(engine::as<Buff>(effect)))
    effect->_timeReal = effect->_time *=
        1 + float(perkOf(hero, PerkEffectTypes::perk_bers_autoRage_timerMod)) * 0.01f;

  const auto give = [&](Creature& creature) {
    creature.RemoveEffect(effect);
    creature.AddEffect(effect, {.pop = injector.BuffShowPopup()});
  };
  const Ref<Creature> caster = source->_creature;
  if (targets_self) give(*caster);
  if (!targets_friends && !targets_enemies) return;
  for (const auto& collider :
       engine::physics::inCircle(placeOf(*source), range * rangeFactor, source->targets))
    if (const Ref<Creature> other = collider ? collider->get<Creature>() : nullptr;
        other && other != caster && (other->faction == caster->faction) == targets_friends &&
        injector.CheckTarget(&other->object(), lvl, &source->object()))
      give(*other);
}

// --- The return point ---

namespace {

void notify(const Ref<Creature>& hero, const std::string& term, engine::Colour colour) {
  NotificationsManager::notify(hero, translate(term), colour, {}, 3);
}

}  // namespace

void SE_LongPress_CreateReturnPoint::OnLongPress(Ref<Controller> source, int lvl) const {
  const Ref<Creature> caster = source->_creature;
  caster->RemoveEffect(onCreateEffect->buffType);
  DisableSkill(caster);
  const engine::Vec3 here = source->object().position();
  traces::show(onReturningParticles, here, 1);
  placedBy(*this, source) = CustomNetwork::Instantiate(returnPointPrefab, here);
  notify(caster, "Quests/Messages/ReturnPointInstalled", {1, 0.92156863f, 0.015686275f, 1});
  show::menuSound(sfx_onInstall);

  const Ref<Buff> buff = engine::clone(onCreateEffect);
  buff->instance(true);
  buff->_time = buff->_timeReal = effectTimer.Get(lvl);
  buff->OnRemove.add(source.get(), [this](Ref<Creature> bearer) { DisableSkill(bearer); });
  caster->AddEffect(buff);
}

void SE_LongPress_CreateReturnPoint::Activate(DamageStruct, Ref<Controller> source, int,
                                              const SkillLvl*) const {
  const Ref<SceneObject> point = std::exchange(placedBy(*this, source), {});
  if (point) {
    source->object().position(point->position());
    traces::show(onReturningParticles, point->position(), 1);
    engine::net::destroy(point);
    show::menuSound(sfx_onUse);
  }
  if (const auto buff = source->_creature->BuffsGet(onCreateEffect->buffType)) {
    effect_ends::tell(*source->_creature, buff);
    source->_creature->RemoveEffect(onCreateEffect->buffType);
  }
}

void SE_LongPress_CreateReturnPoint::DisableSkill(Ref<Creature> creature) const {
  const Ref<SceneObject> point = std::exchange(placedBy(*this, creature->ctrl), {});
  if (!point) return;
  traces::show(onReturningParticles, point->position(), 1);
  engine::net::destroy(point);
  notify(creature, "Quests/Messages/ReturnPointRemoved", red);
  show::menuSound(sfx_onRemove);
}

// --- Stealth ---

namespace {

constexpr engine::Colour faint{1, 1, 1, 0.25f}, lessFaint{1, 1, 1, 0.4f}, solid{1, 1, 1, 1};

// Worn things are drawn above other parts, so they must stay a little more visible.
bool isWorn(const Ref<engine::Sprite>& sprite, const Ref<Character>& hero) {
  return hero && (sprite == hero->HeadSprite_Hair || sprite == hero->HeadSprite_Helmet ||
                  sprite == hero->BodySprite_Armor);
}

void fade(Controller& source, bool on) {
  using Inactive = SceneObject::Inactive;
  const Ref<Character> hero = engine::as<Character>(source._creature);
  for (const auto& sprite : source.object().getAllInChildren<engine::Sprite>(Inactive::Include))
    if (const std::string& name = sprite->object().name;
        name != "ShieldEffect" && name != "Light" && !MinimapTarget::isMarker(*sprite))
      sprite->colour = !on ? solid : isWorn(sprite, hero) ? lessFaint : faint;
  if (!hero) return;
  for (const Ref<engine::Line>& leg : {hero->LegLine_R, hero->LegLine_L})
    if (leg) leg->setEnabled(!on);
}

// Pursuers lose the hero by chance, but always if they cannot see them.
void shakeOff(Controller& source, int lvl) {
  if (!GameManager::Instance) return;
  for (const Ref<SceneObject>& mob : GameManager::Instance->mobsGo) {
    const auto ai = mob && mob->isActiveInHierarchy() ? mob->get<AIController>() : nullptr;
    if (!ai || !ai->_enableAI || ai->_target != &source.object()) continue;
    if (engine::random().unit() >= static_cast<float>(lvl) * 0.01f + 0.24f &&
        !source.ObstacleToTarget(mob->position(), true))
      continue;
    ai->_target = nullptr;
    ai->later("Walk", 0.5, [ai = ai.get()] { ai->Walk(2); });
  }
}

}  // namespace

void SE_SwitchStealth::Invoke(DamageStruct, Ref<Controller> source, int lvl, bool state) const {
  source->stealth = state;
  if (!state) return fade(*source, false);
  if (source->_creature->BuffsContainsType(BuffTypes::GetWeapon_Torch))
    source->_creature->RemoveEffect(BuffTypes::GetWeapon_Torch);
  fade(*source, true);
  if (const auto player = engine::as<PlayerController>(source)) {
    player->canRunInStealth = lvl > 15;
    player->canDushInStealth = lvl > 24;
  }
  shakeOff(*source, lvl);
}
