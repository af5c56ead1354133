#include "game/monsters/bosses/paladin_hammer.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/scene.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/monsters/bosses/boss_paladin.h"

COMPONENT(PaladinHummer, hummer, parent, targetFaction, timeToActive, follow, rigid, targetPos,
          targetTransform, time)

using engine::Ref;
using engine::Vec2;

// Each game aims at one of its own heroes. If there are two, it is the one whom the paladin fights.
static Ref<Character> victimOf(const Ref<engine::SceneObject>& paladin) {
  const auto boss = paladin ? paladin->get<BossAI_Paladin>() : nullptr;
  Ref<Character> chosen = GameManager::localHero();  // may be replaced by the second player's
  if (!chosen) return engine::findFirst<Character>();
  for (const Ref<Character>& hero : GameManager::Instance->Player_Local())
    if (!chosen->alive || (boss && boss->_target == &hero->object())) chosen = hero;
  return chosen;
}

void PaladinHummer::enabled() {
  const auto hero = victimOf(parent);
  if (hero) targetTransform = &hero->object();
  if (isOfFriend()) targetTransform = parent->get<BossAI_Paladin>()->_target;
  if (targetTransform) targetPos = targetTransform->position();
  time = 0;
  if (!rigid) rigid = get<engine::Body>();
  start(TimedDamage());
}

void PaladinHummer::frame() {
  const float passed = engine::time::delta();
  if (engine::time::scale() == 0 || !parent) return;
  const Vec2 here = object().position();
  // Uses the fixed step, so that the speed does not depend on the frame rate.
  const auto flyTo = [&](Vec2 goal, float pull) {
    rigid->velocity((goal - here) * pull * engine::time::step());
  };
  if (hummer) hummer->angle(hummer->angle() + HummerRotationDegPerSec * passed);
  if (time < timeToActive) {
    if (follow && targetTransform)
      flyTo(targetTransform->position(), 50);
    else
      flyTo(targetPos, 120);
    return;
  }
  const Vec2 home = parent->position();
  flyTo(home, 150);
  if ((home - here).squaredLength() >= 0.5f) return;
  if (const auto paladin = parent->get<BossAI_Paladin>()) paladin->HummerSkillEvent();
  object().setActive(false);
}

engine::Routine PaladinHummer::TimedDamage() {
  constexpr float pause = 0.3f;
  while (true) {
    co_await engine::seconds(pause);
    timeToActive = std::min(timeToActive, 10.f);
    for (const Ref<engine::Collider>& struck :
         engine::physics::inCircle(object().position(), 1.45f, engine::LayerMask::all()))
      if (struck) SendDamage(*struck, 0.5f);
    time += pause;
  }
}

void PaladinHummer::triggerEntered(engine::Collider& other) { SendDamage(other, 10); }

// On players' maps, the paladin can fight for the heroes.
bool PaladinHummer::isOfFriend() const {
  const auto paladin = parent ? parent->get<Creature>() : nullptr;
  return paladin && paladin->faction == targetFaction;
}

void PaladinHummer::SendDamage(engine::Collider& struck, float percent) {
  if (const auto victim = struck.get<Creature>()) {
    if ((victim->faction == targetFaction) != isOfFriend())
      victim->SetDamage(victim->HP_max() * percent * 0.01f);
  } else if (const auto container = struck.get<Container>()) {
    container->SetDamage(1, true, false, &object());
  }
}
