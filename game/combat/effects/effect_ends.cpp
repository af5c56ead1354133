#include "game/combat/effects/effect_ends.h"

#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/net/protocol/floor_events.h"

using engine::Ref;

std::string effect_ends::assetOf(const std::string& effect) {
  std::string path = effect.substr(0, effect.find('('));
  path.erase(path.find_last_not_of(' ') + 1);
  return path;
}

void effect_ends::tell(const Creature& creature, const Ref<IEffect>& effect) {
  const auto entity = GameManager::isOnline() ? creature.get<net::Entity>() : nullptr;
  if (!effect || !entity || !entity->isAttached()) return;
  Event_EffectEnds event(net::GlobalTargets::Others);
  event.Creature(entity);
  event.Effect(assetOf(effect->name));
  event.Send();
}

// The creature's next tick removes the effect. Guests may only end effects that weaken their
// enemies, or those of their own creatures.
void effect_ends::hear(const Event_EffectEnds& event) {
  const auto entity = event.Creature();
  const auto creature = entity ? entity->get<Creature>() : nullptr;
  if (!creature) return;
  const bool isHis = event.IsFromHost() || entity->owner() == event.RaisedBy();
  if (!isHis && creature->faction == c::Factions::Human) return;
  for (const Ref<IEffect>& effect : creature->buffsList)
    if (assetOf(effect->name) == event.Effect() && (isHis || engine::is<Debuff>(effect))) {
      effect->time(1);
      effect->timeReal(0);
    }
}
