#include "game/dungeon/floor/blood.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/furnishing/sprite_variants.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/zones.h"
#include "game/net/blood_net_controller.h"
#include "game/net/custom_network.h"
#include "game/net/protocol/floor_events.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(BloodManager, bloodTemplate, bloodsPool, bloodsIndex, bloodRootGo, bloodSize)

using engine::Ref;
using engine::SceneObject;

engine::Ref<BloodManager> BloodManager::Instance;

namespace {

constexpr int soaks = 50;  // number of times that each puddle can be soaked up
constexpr int mostSoaksAtOnce = 5;

engine::Colour colourOf(BloodType type, engine::Random& random) {
  const float pale = random.range(0.f, 0.5f), tint = random.range(0.f, 0.2f);
  if (type == BloodType::poison) return {tint, 1 - pale, tint, random.range(0.75f, 1.f)};
  if (type == BloodType::plasma) return {tint, 1 - tint, 1, random.range(0.75f, 1.f)};
  return {1 - tint, 0, 0, random.range(0.7f, 1.f)};
}

// Poison harms creatures that step in, and plasma restores their mana.
void giveTraits(BloodNetController& controller, BloodType type) {
  SceneObject& puddle = controller.object();
  const auto circle = puddle.get<engine::CircleCollider>();
  if (type == BloodType::normal) {
    if (circle) puddle.remove(*circle);
  } else if (!circle) {
    auto& area = puddle.add<engine::CircleCollider>();
    area.radius(0.2f);
    area.isTrigger(true);
  }
  const bool poison = type == BloodType::poison, plasma = type == BloodType::plasma;
  if (const auto trigger = controller.PT()) trigger->UsePoisoning = poison;
  if (plasma && !puddle.get<ManaRegen>()) puddle.add<ManaRegen>();
  if (const auto mana = puddle.get<ManaRegen>()) mana->speed = plasma ? 2 : 0;
  if (!plasma && GameManager::isOnline()) controller.SendChangeBloodEvent(poison);
}

}  // namespace

void BloodManager::created() {
  Instance = this;
  CreateBloodPool(bloodSize);
}

void BloodManager::destroyed() {
  for (const auto& puddle : bloodsPool)
    if (puddle) engine::destroy(puddle);
}

void BloodManager::CreateBloodPool(int size) {
  if (!bloodRootGo) bloodRootGo = engine::createObject("_BloodRootGo");
  for (int i = 0; i < size; ++i) {
    const auto puddle = CustomNetwork::Instantiate(bloodTemplate, {-100, -100, 0});
    if (!puddle) return;
    puddle->setParent(bloodRootGo);
    puddle->setActive(false);
    bloodsPool.push_back(puddle);
  }
}

void BloodManager::SpawnBlood(BloodType type, engine::Vec2 position, float randomRange,
                              float seconds) {
  if (bloodsPool.empty()) return;
  // Modulo, because the pool may have shrunk.
  const auto puddle = bloodsPool[std::size_t(bloodsIndex) % bloodsPool.size()];
  bloodsIndex = (bloodsIndex + 1) % int(bloodsPool.size());
  if (!puddle) return;
  engine::Random& random = engine::cosmeticRandom();
  const auto controller = puddle->get<BloodNetController>();
  if (const auto looks = controller->RS()) looks->Randomize();
  puddle->setActive(false);  // forgets who stood in it
  puddle->setActive(true);
  const float x = random.range(-0.5f, 0.5f), y = random.range(-0.5f, 0.5f);
  puddle->position(position + engine::Vec2{x, y} * randomRange);
  puddle->angle(float(random.range(0, 360)));
  controller->SR()->colour = colourOf(type, random);
  // Players can hide blood, but some powers still soak it up.
  controller->SR()->setEnabled(type != BloodType::normal || SettingsManager::main_blood());
  if (type == BloodType::normal) activeBloodList[puddle] = soaks;
  giveTraits(*controller, type);
  controller->DisableAfter(seconds > 0 ? seconds : random.range(12.f, 25.f));
}

int BloodManager::CheckStaingOnBlood(engine::Vec2 position, float range) {
  RefreshActiveBloodList();
  int count = 0;
  for (auto& [puddle, left] : activeBloodList) {
    if (count == mostSoaksAtOnce) break;
    if (distance(engine::Vec2(puddle->position()), position) > range) continue;
    --left;
    ++count;
  }
  return count;
}

void BloodManager::RefreshActiveBloodList() {
  std::erase_if(activeBloodList, [](const std::pair<const Ref<SceneObject>, int>& entry) {
    const auto& [puddle, left] = entry;
    if (puddle && puddle->isActive() && left > 0) return false;
    if (puddle) puddle->get<BloodNetController>()->DisableAfter(0);
    return true;
  });
}

void BloodManager::UpdateBloodList() {
  std::erase_if(bloodsPool, [](const Ref<SceneObject>& puddle) { return !puddle; });
}

// Does nothing: blood stays until it dries.
void BloodManager::BloodListClear() {}

void BloodManager::sendTo(int newcomer) {
  if (!Instance) return;
  for (const Ref<SceneObject>& puddle : Instance->bloodsPool) {
    const auto blood = puddle ? puddle->get<BloodNetController>() : nullptr;
    if (!blood || blood->timeLeft() <= 0 || !blood->PT() || !blood->PT()->UsePoisoning) continue;
    Event_PoisonPuddle event(newcomer);
    event.Position(puddle->position());
    event.Time(blood->timeLeft());
    event.Send();
  }
}

void BloodManager::hear(Event_PoisonPuddle& event) {
  if (Instance) Instance->SpawnBlood(BloodType::poison, event.Position(), 0, event.Time());
}
