/*
 * Decides on creation whether a seasonal object may stay, and lets a title below it follow the
 * same decision. The checks run from a debug key, through the chance and the session, to the local
 * date. The chance is rolled at the first question and kept in random, so it does not matter
 * whether the parent or the child asks first.
 */
#include "game/dungeon/furnishing/seasons.h"

#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"

COMPONENT(SeasonsObject, active, chance, random, enableInMultiplayer, debugDate, startMonth,
          startDay, endMonth, endDay, test_ID)
COMPONENT(LocationCustomTitle, customTitleID)

using engine::Ref;
using engine::SceneObject;

static void withdrawShared(SceneObject& parent) {
  const std::vector<Ref<SceneObject>> children(parent.children().begin(), parent.children().end());
  for (const auto& child : children) {
    // Goes to the deepest children first, so that they are handled before their parent is
    // destroyed.
    withdrawShared(*child);
    if (!engine::net::isShared(*child)) continue;
    engine::net::decides(*child) ? engine::net::destroy(child) : child->setActive(false);
  }
}

void SeasonsObject::created() {
  // An inactive component leaves its object in place without looking at date or chance.
  if (!active) return;
  if (engine::net::connected() && !enableInMultiplayer) {
    withdrawShared(object());
    for (int i = 0; i < object().childCount(); ++i) object().child(i)->setActive(false);
  }
  if (!ActualSeason()) engine::destroy(Ref(&object()));
}

bool SeasonsObject::ActualSeason() {
  // This comes before the chance, session and date checks, so a debug key overrides all three.
  if (engine::log::isDebugBuild && !test_ID.empty() && FileBasedPrefs::GetInt(test_ID) == 1)
    return true;
  if (!ChanceResult() || engine::net::connected()) return false;
  const engine::Date date = engine::Date::local();
  const std::pair today{date.month(), date.day()};
  const bool hasBegun = today >= std::pair{startMonth, startDay};
  const bool lasts = today <= std::pair{endMonth, endDay};
  return startMonth > endMonth ? hasBegun || lasts : hasBegun && lasts;
}

bool SeasonsObject::ChanceResult() {
  // The result stays below 1, so a chance of 1 passes and a chance of 0 fails.
  if (random < 0) random = engine::random().range(0.f, 0.999999f);
  return random < chance;
}

bool SeasonsObject::allows(const Component& child) {
  // Only the direct parent is asked; a season further up has no effect.
  const auto parent = child.object().parent();
  const auto season = parent ? parent->get<SeasonsObject>() : nullptr;
  return !season || season->ActualSeason();
}

void LocationCustomTitle::created() {
  if (!SeasonsObject::allows(*this)) return;
  const auto run = GameManager::Instance ? GameManager::Instance : engine::findFirst<GameManager>();
  if (run) run->customTitleID = customTitleID;
}
