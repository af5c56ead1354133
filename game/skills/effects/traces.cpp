/*
 * Lets the other players of an online game see short-lived effects and fires that only one game
 * has created. show creates the effect locally and passes it to tell, which sends its resource
 * path, position, time and, for a fire, its damage. On the other side, hear looks the path up,
 * applies the same isTrace test and creates its own copy.
 */
#include "game/skills/effects/traces.h"

#include <map>

#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/dying_fire.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/foundation/show.h"
#include "game/net/protocol/floor_events.h"

using engine::Ref;
using engine::SceneObject;

namespace {

// Whether others may create this here: mere looks, or fires that do not hurt their own side.
bool isTrace(const SceneObject& model) {
  // A fire is judged by its damage to its own faction, wherever it is stored; anything else by its
  // resource path.
  const auto fire = model.get<TrapDamageContinus>();
  const bool isHarmless =
      fire ? fire->myFactionDamageMod == 0 : engine::resources::pathOf(model).starts_with("FX/");
  return isHarmless && !engine::net::isSharedTemplate(model);
}

}  // namespace

void traces::show(const Ref<SceneObject>& model, engine::Vec2 at, float seconds) {
  // Nothing is sent if no effect was created here.
  if (const auto shown = ::show::effect(model, at, seconds)) tell(*model, *shown, seconds);
}

void traces::tell(const SceneObject& model, const SceneObject& trace, float seconds) {
  if (!GameManager::isOnline() || !isTrace(model)) return;
  // Taken from the created trace, not from the model, so the damage sent is that of this
  // particular fire.
  const auto fire = trace.get<TrapDamageContinus>();
  Event_SkillTrace event(net::GlobalTargets::Others);
  event.Trace(engine::resources::pathOf(model));
  event.Position(trace.position());
  event.Time(seconds);
  if (fire) event.Damage(fire->damage);
  event.Send();
}

// Each game calculates the damage of a fire to its own creatures.
void traces::hear(const Event_SkillTrace& event) {
  constexpr std::size_t most = 60;  // limit per player
  // Static, so the lists outlast the call; each sender has its own and cannot use up the limit of
  // another.
  static std::map<int, std::vector<Ref<SceneObject>>> shownOf;
  auto& shown = shownOf[event.RaisedBy()];
  // Must come before the size check: of 60 entries with 5 null, 55 remain and 5 more traces fit.
  std::erase(shown, nullptr);
  const auto model = engine::resources::find<SceneObject>(event.Trace());
  if (!model || !isTrace(*model) || shown.size() >= most) return;
  if (!model->get<TrapDamageContinus>()) {
    shown.push_back(::show::effect(model, event.Position(), event.Time()));
    return;
  }
  // The component can be used without a null check because the model was found to have one above.
  const auto fire = engine::spawn(model, {event.Position()})->get<TrapDamageContinus>();
  shown.emplace_back(&fire->object());
  fire->damage = event.Damage();
  // Set here because the event carries no faction.
  fire->faction = c::Factions::Human;
  DyingFire::burn(fire->object(), event.Time());
}
