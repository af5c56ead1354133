// Controller: arrows, knives and the thrown shield.
#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/attacks/blow.h"
#include "game/combat/controller/controller.h"
#include "game/combat/hit/harm.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/floor/cell_grid.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/equipment.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/net/custom_network.h"
#include "game/skills/upgrades.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;

// Creates a projectile through the network if netArrowSpawn is set, naming the model instead of
// passing it, and otherwise only locally. The result is empty without a model, so callers must
// check it.
Ref<SceneObject> blow::makeProjectile(const Ref<SceneObject>& model, Vec2 at) {
  if (!model) return {};
  return Controller::netArrowSpawn ? CustomNetwork::Instantiate(model->name, at)
                                   : engine::spawn(model, engine::Place{at});
}

namespace {

// Also false without an AI or a target, so callers may use ai->_target once this is true.
bool hasTargetAndBehavior(const AIController* ai, ADDITIONAL_BEHAVIORS behavior) {
  return ai && ai->_target && ai->HasAdditionalBehavior(behavior);
}

// Applies the effects of the hero's equipment and perks to an arrow.
void addHeroBonuses(ArrowController& arrow, Character& hero, bool addPush) {
  arrow.SetMissChance(hero.debuff_missAttackChance);
  if (addPush) arrow.addPushOnHit = hero.ring_pushAttackPercentMod * 0.1f;
  // HasPassiveParam fills in perk. With 1.5 container damage and a perk value of 3, the product
  // 4.5 is cut to 4.
  if (int perk = 0; hero.HasPassiveParam(PerkEffectTypes::params_containers_destrChest, perk))
    arrow.SetContainersDamage(engine::toIntTowardZero(hero.attackDamageContainers * float(perk)));
}

}  // namespace

// Creates an arrow, launches it and adds what depends on the shooter and the shot. The result is
// empty for a monster that another player controls, and also if there is no model or the model has
// no ArrowController.
Ref<ArrowController> Controller::SpawnArrow(Vec2 arrowPos, Vec2 direction,
                                            const DamageStruct& damage, const Shot& shot) {
  if (dynamic_cast<AIController*>(this) && harm::isRemote(*_creature)) return {};
  Ref<SceneObject> made =
      blow::makeProjectile(shot.arrowGoCustom ? shot.arrowGoCustom : arrowGo, arrowPos);
  Ref<ArrowController> arrow = made ? made->get<ArrowController>() : nullptr;
  if (!arrow) return {};
  auto ai = dynamic_cast<AIController*>(this);
  if (hasTargetAndBehavior(ai, ADDITIONAL_BEHAVIORS::DISTANCE_LIMIT_TARGET)) {
    arrow->EnableDistanceLimit(true);
    // The limit is a squared distance: a target 3 away gives 9. It is measured at launch, so it
    // doesn't grow if the target moves away.
    arrow->SetMaxFlightDistanceSqr((ai->_target->position() - object().position()).squaredLength());
  }
  Ref<Character> hero = as<Character>(_creature);
  ArrowLaunch launch{.parent = _creature->faction,
                     .direction = direction,
                     .maxTargets = arrowThroughs,
                     .source = this,
                     .criticalChance = hero ? hero->CriticalChance() : 1,
                     .criticalMod = stealthDamageMod};
  if (hero && hero->Weapon) launch.effects = hero->Weapon->effects;
  arrow->Init(damage, launch);

  if (hero) addHeroBonuses(*arrow, *hero, shot.addPush);
  arrow->takePictureOf(*_creature);
  arrow->blackenForShadow(*_creature);
  if (hasTargetAndBehavior(ai, ADDITIONAL_BEHAVIORS::DISTANCE_FOLLOW))
    arrow->followTarget = ai->_target;
  if (shot.addPowerShootTrail) {
    arrow->addPowerTrail();
    arrow->speedMod = 1.4f;
  }
  if (shot.addToCluster && ClustersManager::Instance) ClustersManager::Instance->AddTarget(made);
  return arrow;
}

// Counts a shot of another player's monster, so that its quiver empties here too.
static void countRemoteShot(AIController& ai) {
  // The count goes down only for monsters with limited arrows. It reaches 0 on one shot, and that
  // shot hides the quiver.
  if (ai.HasBehavior(BEHAVIORS::COMBAT_DISTANCE_LIMIT) && --ai.arrowsLimit == 0 && ai.arrowsLimitGo)
    ai.arrowsLimitGo->setActive(false);
}

void Controller::ArchEvent(float mod) {
  using T = CharacterSkill::AnimationTriggers;
  // For players the running skill decides what happens, provided it belongs to one of these
  // triggers. The rest of the method is for other controllers.
  if (auto player = dynamic_cast<PlayerController*>(this))
    return player->LastSkillAnimationEvent(
        {T::Arch, T::ArchStr, T::t_crossbowLH, T::t_crossbowVolley});
  auto ai = dynamic_cast<AIController*>(this);
  if (harm::isRemote(*_creature)) {
    if (ai) countRemoteShot(*ai);
    return;
  }

  // The animation event passes the strength of the shot as mod; anything above 1 is a strong shot.
  const bool strong = mod > 1;
  // Read before the price is taken, because the damage below depends on the stamina that the
  // shooter had before this shot.
  const float stamina = _creature->ST;
  _creature->ST_cur(stamina - _creature->GetAttackPrice(strong ? 2 : 0.5f));
  if (strong && ai && ai->HasBehavior(BEHAVIORS::MULTIARCH_HUNTER)) {
    // The number of arrows grows by one for every 8 points: 20 * 0.125 is 2.5, cut to 2, plus 2
    // makes 4.
    start(HUNTER_MultiArch(engine::toIntFloor(huntStrAtck2 * 0.125f) + 2));
    return;
  }
  // A strong shot does 80% of the damage, whatever its mod. Other shots use mod itself, or 40% of
  // it if the shooter had less than 1.5 stamina: a mod of 1 then gives 0.4.
  DamageStruct damage = _creature->Damage() * (strong ? 0.8f : stamina < 1.5f ? mod * 0.4f : mod);
  if (multiArch > 1) damage = damage * (1 - float(multiArch / 12));
  const Vec2 heading = object().forward(), from = Vec2(object().position()) + heading * 0.125f;
  if (multiArch == 1)
    SpawnArrow(from, heading, damage, {.addPush = true, .addPowerShootTrail = strong});
  else
    start(MultiArchCoroutine(from, damage));
}

// Shoots straight at the target, whichever way the creature faces.
void Controller::ArchToAnyDirectionEvent() {
  auto ai = dynamic_cast<AIController*>(this);
  if (!ai || !ai->_target || harm::isRemote(*_creature)) return;
  const Vec3 way = (ai->_target->position() - object().position()).unit();
  Ref<SceneObject> made = blow::makeProjectile(arrowGo, object().position() + way * 0.25f);
  if (!made) return;
  // The model may be an arrow or a trap's missile. An arrow gets the creature's damage and
  // modifiers, a missile only its direction.
  if (Ref<ArrowController> arrow = made->get<ArrowController>())
    arrow->Init(_creature->Damage(), {.parent = _creature->faction,
                                      .direction = way,
                                      .maxTargets = arrowThroughs,
                                      .source = this,
                                      .stunMod = attackStunningMod,
                                      .criticalMod = stealthDamageMod});
  else if (Ref<ArrowForTrap> missile = made->get<ArrowForTrap>())
    missile->InitDontRotate(Vec2(way));
}

// --- Knives ---

namespace {

// Returns the directions of the knives: x is forwards, y to the left. Higher skill levels throw
// more knives.
std::vector<Vec2> knifeDirections(float skill) {
  // A knife that goes 1 forwards and a third sideways flies about 18 degrees off the middle.
  constexpr float third = 1 / 3.f;
  if (skill < 5) return {{1, 0}, {1, -third}, {1, third}};
  if (skill < 7) return {{1, 0}, {1, -third}, {1, third}, {-1, -0.5f}, {-1, 0.5f}};
  if (skill < 9)
    return {{1, 0}, {1, -third}, {1, third}, {-1, -1.5f}, {-1, 1.5f}, {-1, -0.5f}, {-1, 0.5f}};
  if (skill < 11)
    return {{1, 0}, {1, -third}, {1, third},  {0, 1},    {0, -1},
            {1, 1}, {1, -1},     {-1, -0.5f}, {-1, 0.5f}};
  return {{1, 0},  {0, 1},      {0, -1},    {1, 1},      {1, -0.5f}, {1, 0.5f},
          {1, -1}, {-1, -1.5f}, {-1, 1.5f}, {-1, -0.5f}, {-1, 0.5f}};
}

}  // namespace

void Controller::ThrowKnives() {
  if (!controlled) return;
  if (auto player = dynamic_cast<PlayerController*>(this))
    return player->LastSkillAnimationEvent({CharacterSkill::AnimationTriggers::knives360});
  _creature->ST_cur(_creature->ST - _creature->GetAttackPrice(1));
  // The damage starts at half and grows by 5% per point of huntSpec2, so 10 points give the full
  // damage.
  const DamageStruct damage = _creature->Damage() * (huntSpec2 * 0.05f + 0.5f);
  const Vec2 here = object().position();
  // Creatures of other factions within 1.2 are hurt directly, in addition to the knives that start
  // from the same place.
  for (const Ref<engine::Collider>& near :
       engine::physics::inCircle(here, 1.2f, engine::LayerMask::all()))
    if (const Ref<Creature> other = near ? near->get<Creature>() : nullptr;
        other && other->faction != _creature->faction)
      other->SetDamage(damage, {.source = this});

  // The fallback is stored, so later throws use the ordinary arrow model as well.
  if (!arrowGoKnive) arrowGoKnive = arrowGo;
  // The number of knives rises by two for every 5 points of huntSpec2: 0 gives level 3 and three
  // knives, 5 gives level 5 and five, and 20 gives level 11 and eleven.
  for (const Vec2 way : knifeDirections(huntSpec2 * 0.4f + 3)) {
    const Ref<SceneObject> made = blow::makeProjectile(arrowGoKnive, here);
    if (const Ref<ArrowController> knife = made ? made->get<ArrowController>() : nullptr)
      knife->Init(damage, {.parent = _creature->faction,
                           .direction = way.turned(object().angle()),
                           .source = this});
  }
}

void Controller::ArchSpecial(bool press) {
  if (!press) return;
  auto player = dynamic_cast<PlayerController*>(this);
  // A special skill chosen for the player takes precedence over the controller's own
  // archerSkill_Special.
  const int kind = player && player->customSkill_Spec ? player->customSkill_Spec->enumIndex
                                                      : int(archerSkill_Special);
  const char* const triggers[] = {"DarkOn", "BackRoll", "ArchExpl"};
  // The kind is used as an index into the three triggers, so anything outside 0 to 2 must stop
  // here.
  if (kind < 0 || kind > 2 || !EnsureAnim()) return;
  if (kind == int(ArcherSkillsSpecial::stealth)) speed_mod = 0.2f;
  anim->trigger(triggers[kind]);
}

void Controller::PlayBowSFX() { show::sound(object().position(), _creature->BowSound); }

// --- The warrior's thrown shield ---

bool Controller::HasShieldToThrow() const { return !shieldThrowTemp; }

void Controller::ShieldThrowReturns() {
  // Launches the same shield again with damage, targets, stun and critical values at 0, so that
  // its way back deals no damage.
  if (shieldThrowTemp)
    shieldThrowTemp->Init(0, {.maxTargets = 0,
                              .maxNeighbours = 0,
                              .source = this,
                              .stunMod = 0,
                              .criticalChance = 0,
                              .criticalMod = 0});
}

void Controller::ShieldThrowGet() {
  if (!shieldThrowTemp) return;
  Ref<Character> hero = as<Character>(_creature);
  // White at full opacity makes the shield in the hand visible again.
  if (hero && hero->LeftHandSprite) hero->LeftHandSprite->colour = {1, 1, 1, 1};
  destroy(Ref(&shieldThrowTemp->object()));
  // HasShieldToThrow tests this reference, so the hero can throw again only once it is empty.
  shieldThrowTemp = nullptr;
}
