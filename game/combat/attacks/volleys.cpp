// Controller: several arrows per shot.
#include "game/combat/controller/controller.h"

#include "engine/core/random.h"
#include "engine/scene/scene_object.h"
#include "game/combat/attacks/blow.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/equipment.h"

using engine::Ref;

namespace {

// Two arrows of a fan, one on each side.
struct ArrowPair {
  // Matched against multiArch; a fan takes every row with its size.
  int fanSize;
  // The sign only decides which side is shot first, as both are used. 0.5 is about 27 degrees off
  // the middle.
  float aside;  // sideways cells per cell forward
  // Share of the middle arrow's damage.
  float damage;
};
// With the middle arrow, one row makes 3 arrows, two make 5 and three make 7.
constexpr ArrowPair arrowPairs[] = {{3, -1 / 3.f, 0.5f}, {5, -0.25f, 0.5f},    {5, 0.5f, 0.7f},
                                    {7, -0.2f, 0.5f},    {7, -1 / 3.5f, 0.5f}, {7, 0.5f, 0.7f}};

DamageStruct firstSalvoDamage(Controller& shooter) {
  DamageStruct damage = shooter._creature->Damage();
  // A blade's slash counts as piercing when it is greater: slash 12 and pierce 5 give pierce 12.
  damage.dmg_phys_pierc = std::max(damage.dmg_phys_pierc, damage.dmg_phys_slash);
  const Ref<Character> hero = as<Character>(shooter._creature);
  if (dynamic_cast<PlayerController*>(&shooter) && hero && hero->Shield)
    damage.AddDamageType(c::DamageTypes::Phys_pierc, hero->Shield->Armor);
  // 2% per point of huntStrAtck2, so 5 points multiply by 1.1.
  return damage * (1 + shooter.huntStrAtck2 * 0.02f);
}

Ref<ArrowController> shootBolt(Controller& shooter, engine::Vec2 direction,
                               const DamageStruct& damage) {
  const engine::SceneObject& object = shooter.object();
  const auto made = blow::makeProjectile(
      shooter.arrowGo, engine::Vec2(object.position()) + object.forward() * 0.125f);
  const Ref<ArrowController> bolt = made ? made->get<ArrowController>() : nullptr;
  // An empty result means that no bolt was made; the caller must check before using it.
  if (!bolt) return {};
  bolt->Init(damage, {.parent = shooter._creature->faction,
                      .direction = direction,
                      .strAttack = engine::random().shareChance(0.5f),
                      .source = &shooter});
  if (const Ref<Character> hero = as<Character>(shooter._creature)) {
    bolt->missChance = hero->debuff_missAttackChance;
    // A ring of 20 percent adds a push of 2.
    bolt->addPushOnHit = hero->ring_pushAttackPercentMod * 0.1f;
  }
  bolt->takePictureOf(*shooter._creature);
  bolt->blackenForShadow(*shooter._creature);
  return bolt;
}

}  // namespace

// Shoots one bolt after another, each with half the damage of the last.
engine::Routine Controller::HUNTER_MultiArch(int count) {
  if (!controlled) co_return;
  DamageStruct damage = firstSalvoDamage(*this);
  // Read once, so the whole salvo keeps its direction even if the shooter turns.
  const engine::Vec2 right = object().forward();
  Staing(0);
  // Undoes Staing(0) however the routine ends, so no exit leaves the shooter held.
  const engine::OnExit release([this] { Staing(1); });
  // A count of 3 with damage 40 shoots 40, 20 and 10; a count below 1 shoots nothing.
  for (bool firstShoot = true; count >= 1; --count, firstShoot = false) {
    const Ref<ArrowController> bolt = shootBolt(*this, right, damage);
    if (bolt && firstShoot) bolt->addPowerTrail();
    damage = damage * 0.5f;
    co_await engine::seconds(0.2);
  }
}

engine::Routine Controller::MultiArchCoroutine(engine::Vec2 arrowPos, DamageStruct damage) {
  const bool isPlayer = dynamic_cast<PlayerController*>(this);
  SpawnArrow(arrowPos, object().forward(), damage, {.addPush = true, .addToCluster = isPlayer});
  // Copied because the routine spans frames: a change of multiArch must not mix rows of two fans.
  const int fanSize = multiArch;
  for (const ArrowPair& pair : arrowPairs) {
    if (pair.fanSize != fanSize) continue;
    co_await engine::nextGameFrame();
    // Direction is read anew for each pair, while arrowPos stays where the shot began.
    const engine::Vec2 ahead = object().forward(), aside = ahead.turned(90) * pair.aside;
    SpawnArrow(arrowPos, ahead + aside, damage * pair.damage, {});
    SpawnArrow(arrowPos, ahead - aside, damage * pair.damage, {});
  }
}
