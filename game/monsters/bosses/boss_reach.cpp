#include "game/monsters/bosses/boss_reach.h"

#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "game/dungeon/objects/container.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/mob.h"

BossReach::BossReach(const BossAI& boss, engine::Vec2 centre, float radius,
                     engine::LayerMask layers) {
  for (const engine::Ref<engine::Collider>& found :
       engine::physics::inCircle(centre, radius, layers)) {
    if (!found || &found->object() == &boss.object()) continue;
    if (const auto creature = found->get<Creature>())
      (creature->faction == boss._creature->faction ? allies : enemies).push_back(creature);
    else if (const auto container = found->get<Container>())
      containers.push_back(container);
  }
}
