/*
 * Reacts to engine callbacks of objects placed in the dungeon: two triggers answer objects tagged
 * Player, and the other components decide once, on creation or enabling, what is shown. A seasonal
 * object either stays or destroys itself. A title below it asks the same object through allows,
 * and both questions use the roll stored in random, so their chance results agree. Apart from this
 * link, the components do not depend on each other.
 */
#include "game/dungeon/furnishing/scene_bits.h"

#include "engine/animation/animator.h"
#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/render/light.h"
#include "engine/scene/scene.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(TriggerEvent, ScriptObj, Event, once, SendObject, mustBeAlive)
COMPONENT(SeasonsObject, active, chance, random, enableInMultiplayer, debugDate, startMonth,
          startDay, endMonth, endDay, test_ID)
COMPONENT(LocationCustomTitle, customTitleID)
COMPONENT(TempXP_Bonus)
COMPONENT(OtherLight_Enabled, _light)
COMPONENT(CastleRain_OpenGateOnEnter, gates_anim)

using engine::Ref;
using engine::SceneObject;

// --- Entering ---

void TriggerEvent::triggerEntered(engine::Collider& other) {
  if (other.object().tag != "Player") return;
  // With mustBeAlive, an object without a Creature is refused as well as a dead one.
  if (const auto hero = other.get<Creature>(); mustBeAlive && !(hero && hero->alive)) return;
  const Ref<SceneObject> own = &object();  // the operation may destroy it
  // Copied before the call, because this component may be gone when the operation returns.
  const bool hides = once;
  if (ScriptObj)
    ScriptObj->object().send(Event, SendObject ? other.object().name : engine::Argument());
  if (hides && own) own->setActive(false);
}

void CastleRain_OpenGateOnEnter::triggerEntered(engine::Collider& other) {
  if (other.object().tag == "Player" && gates_anim) gates_anim->trigger("Switch");
}

// --- Seasons ---

static void withdrawShared(SceneObject& parent) {
  // A copy, since destroying a child may change the parent's own list during the loop.
  const std::vector<Ref<SceneObject>> children(parent.children().begin(), parent.children().end());
  for (const auto& child : children) {
    withdrawShared(*child);
    if (!engine::net::isShared(*child)) continue;
    // The side that decides about the object destroys it in the session; the others can only hide
    // their copy.
    engine::net::decides(*child) ? engine::net::destroy(child) : child->setActive(false);
  }
}

void SeasonsObject::created() {
  if (!active) return;
  if (engine::net::connected() && !enableInMultiplayer) {
    withdrawShared(object());
    for (int i = 0; i < object().childCount(); ++i) object().child(i)->setActive(false);
  }
  if (!ActualSeason()) engine::destroy(Ref(&object()));
}

bool SeasonsObject::ActualSeason() {
  if (engine::log::isDebugBuild && !test_ID.empty() && FileBasedPrefs::GetInt(test_ID) == 1)
    return true;
  if (!ChanceResult() || engine::net::connected()) return false;
  const engine::Date date = engine::Date::local();
  const std::pair today{date.month(), date.day()};
  const bool hasBegun = today >= std::pair{startMonth, startDay};
  const bool lasts = today <= std::pair{endMonth, endDay};
  // A start month after the end month means a season over New Year. From 12/20 to 1/10, January 5
  // has not begun but still lasts, so either test is enough.
  return startMonth > endMonth ? hasBegun || lasts : hasBegun && lasts;
}

bool SeasonsObject::ChanceResult() {
  if (random < 0) random = engine::random().range(0.f, 0.999999f);
  return random < chance;
}

bool SeasonsObject::allows(const Component& child) {
  const auto parent = child.object().parent();
  const auto season = parent ? parent->get<SeasonsObject>() : nullptr;
  return !season || season->ActualSeason();
}

// --- Others ---

void LocationCustomTitle::created() {
  if (!SeasonsObject::allows(*this)) return;
  // Instance may still be null when this runs, so the scene is searched instead.
  const auto run = GameManager::Instance ? GameManager::Instance : engine::findFirst<GameManager>();
  if (run) run->customTitleID = customTitleID;
}

void TempXP_Bonus::created() { object().setActive(false); }

void OtherLight_Enabled::enabled() {
  // Looked up once and kept. This code reads the option at each enabling, so a later change shows
  // here only at the next one.
  if (!_light) _light = get<engine::Light>();
  if (_light && SettingsManager::Instance) _light->setEnabled(SettingsManager::vid_otherLight());
}
