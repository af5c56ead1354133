#include "game/combat/creature/explosion.h"

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/net/entity.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/trap_rules.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/net/protocol/floor_events.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;

void explode(const Explosion& explosion) {
  const auto assets = AssetsContainerManager::Instance();
  HitTerms terms;
  if (assets) terms.source = assets->eff_d_damageExplosion;
  for (const auto& collider :
       engine::physics::inCircle(explosion.at, explosion.radius, engine::LayerMask::all())) {
    // Colliders may also have been destroyed by this explosion.
    if (!collider || !explosion.reaches(collider->object().position())) continue;
    const auto other = collider->get<Creature>();
    if (other && other == explosion.dead) continue;
    if (other) {
      const bool isFriend = other->faction == explosion.faction;
      if (const float share = isFriend ? explosion.toFriends : explosion.toFoes; share > 0)
        other->SetDamage(explosion.damage * share, terms);
    } else if (const auto container = collider->get<Container>();
               container && traps::decides(*container)) {
      container->SetDamage(1, false, false, {});
    }
  }
  show::shake(0.15f, 0.15f);
  if (assets) show::sound(explosion.at, assets->sfx_explosion);
}

void showExplosionTrace(engine::Vec3 at) {
  const auto assets = AssetsContainerManager::Instance();
  if (assets && SettingsManager::Instance && SettingsManager::vid_destrContainer())
    show::effect(assets->template_dec_explosionTrace, at, 90,
                 static_cast<float>(engine::cosmeticRandom().range(0, 360)));
}

// --- Other players' games ---

void sendExplosion(const Creature& dead, const Character& killer) {
  Event_CorpseExploded event(net::GlobalTargets::Others);
  event.Killer(killer.get<net::Entity>());
  event.Position(dead.object().position());
  event.Radius(dead.ctrl->explRadius);
  event.Faction(int(dead.faction));
  for (int type = 0; type < event.Damage.length(); ++type)
    event.Damage[type](dead.explDamage.GetDamageType(c::DamageTypes(type)));
  event.Send();
}

void receiveExplosion(const Event_CorpseExploded& event) {
  Explosion explosion{.at = event.Position(), .radius = event.Radius()};
  explosion.faction = c::Factions(event.Faction());
  if (explosion.faction == c::Factions::Human) explosion.toFriends = 0;  // players hurt no friends
  for (int type = 0; type < event.Damage.length(); ++type)
    explosion.damage.SetDamageType(c::DamageTypes(type), event.Damage[type]());
  explosion.reaches = [at = explosion.at](engine::Vec3 place) {
    return !GameManager::Instance->ObstacleToTarget(at, place, 0);
  };
  if (const auto assets = AssetsContainerManager::Instance())
    show::effect(assets->particles_explosion, explosion.at, 1.5);
  // Marks stay long, so their rate is limited: a manipulated game could send any number.
  static double lastTrace = -1;
  if (const double now = engine::time::now(); std::abs(now - lastTrace) > 0.1) {
    showExplosionTrace(explosion.at);
    lastTrace = now;
  }
  explode(explosion);
}
