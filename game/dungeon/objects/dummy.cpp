#include "game/dungeon/objects/dummy.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/monsters/mob.h"
#include "game/ui/popups/notifications_manager.h"

COMPONENT(DummyManager, dummyObject, secondsTimer, damageCounter)

namespace {

constexpr float reportEvery = 3;  // seconds

std::string line(const char* term, float value) {
  return engine::texts::translate(term) + ": " + engine::texts::number(value, "F2");
}

}  // namespace

void DummyManager::started() {
  if (!dummyObject) dummyObject = get<Mob>();
  if (dummyObject) dummyObject->OnDamageWithParamsEvent.add(this, &DummyManager::OnDamage);
}

void DummyManager::OnDamage(DamageStruct damage) { damageCounter = damageCounter + damage; }

void DummyManager::frame() {
  secondsTimer += engine::time::delta();
  if (secondsTimer < reportEvery) return;
  if (const auto total = float(damageCounter); total > 0 && NotificationsManager::Instance)
    NotificationsManager::Instance->ShowMessage(
        NotificationsManager::PenMessages::other,
        line("Characters/Stats/DamagePerSecond", total / reportEvery) + "\n" +
            line("Characters/Stats/DamageFull", total),
        {1, 1, 1, 1}, {}, reportEvery);
  damageCounter = {};
  secondsTimer = 0;
}
