#include "game/dungeon/traps/zones.h"

#include "engine/core/type.h"
#include "engine/scene/scene_object.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/foundation/show.h"

COMPONENT(OnTriggerArrowDamageType, damageType, onActivate_go, moveOnActivate_toArrowPosition,
          onActivate_sfx)
COMPONENT(PoisonTrigger)

void OnTriggerArrowDamageType::Activate(ArrowController& arrow) {
  arrow.AddDamageElemental(damageType, true);
  if (onActivate_go) {
    engine::Vec2 at = arrow.object().position();
    if (moveOnActivate_toArrowPosition)
      onActivate_go->position(at + arrow.object().forward() * 0.1f);
    onActivate_go->setActive(true);
  }
  show::sound(object().position(), onActivate_sfx);
}

void PoisonTrigger::triggerStayed(engine::Collider& other) { UNBUILT(); }
