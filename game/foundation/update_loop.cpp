/*
 * Calls the registered components once per frame, physics step or late frame, depending on the
 * list they joined. Register squares the distance and adds an entry; callAll then goes through a
 * list, drops entries whose component is gone and calls the others if they are active and near a
 * camera. Cameras must be registered too, because without one nothing is called, not even entries
 * with unlimited distance.
 */
#include "game/foundation/update_loop.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"

COMPONENT(CustomUpdateManager)

engine::Ref<CustomUpdateManager> CustomUpdateManager::Instance;

namespace {

using Types = CustomUpdateManager::UpdateTypes;
using Cameras = std::vector<engine::Ref<engine::SceneObject>>;

// Returns null for kinds without a list.
template <class Manager>
auto listOf(Manager& manager, Types type) -> decltype(&manager.entries_normal) {
  // A template, so that CheckWasRegistered, which is const, gets a pointer to a const list from
  // the same switch.
  switch (type) {
    case Types::Normal:
      return &manager.entries_normal;
    case Types::Fixed:
      return &manager.entries_fixed;
    case Types::Late:
      return &manager.entries_late;
    case Types::_none:
      break;
  }
  return nullptr;
}

bool isNear(const CustomUpdateEntry& entry, const Cameras& cameras) {
  // Only values below 0 are unlimited. With 0 the entry is never near, as no squared length is
  // less than 0.
  if (entry.camMaxDistance < 0) return true;
  const engine::Vec2 place = entry.behaviour->object().position();
  return std::any_of(cameras.begin(), cameras.end(), [&](const auto& camera) {
    return camera &&
           (engine::Vec2(camera->position()) - place).squaredLength() < entry.camMaxDistance;
  });
}

// Backwards, so that entries can leave and join while it runs.
void callAll(std::vector<CustomUpdateEntry>& entries, const Cameras& cameras,
             void (ICustomUpdate::*function)()) {
  if (cameras.empty()) return;
  for (std::size_t i = entries.size(); i-- > 0;) {
    // A call may remove several entries. If there were 5 and the call at index 4 leaves 2, indexes
    // 3 and 2 are skipped.
    if (i >= entries.size()) continue;
    // A copy, because an entry that joins during the call can make the vector move its elements.
    const CustomUpdateEntry entry = entries[i];
    if (!entry.behaviour) {
      entries.erase(entries.begin() + std::ptrdiff_t(i));
      continue;
    }
    if (!entry.behaviour->object().isActiveInHierarchy() || !isNear(entry, cameras)) continue;
    engine::guarded("custom update", entry.behaviour.get(), [&] { (entry.updater->*function)(); });
  }
}

}  // namespace

void CustomUpdateManager::Register(engine::Ref<engine::Component> behaviour, ICustomUpdate& updater,
                                   UpdateTypes updateType, float camMaxDistance) {
  auto* entries = listOf(*this, updateType);
  // A second registration changes nothing, not even the distance; remove the component first to
  // change it.
  if (!entries || CheckWasRegistered(behaviour, updateType)) return;
  // 6 cells become 36. Negative values stay as they are, since -1 squared would be a limit of 1.
  if (camMaxDistance > 0) camMaxDistance *= camMaxDistance;
  entries->push_back({behaviour, &updater, camMaxDistance});
}

void CustomUpdateManager::RemoveRegistred(engine::Ref<engine::Component> behaviour,
                                          UpdateTypes updateType) {
  if (auto* entries = listOf(*this, updateType))
    std::erase_if(*entries, [&](const auto& entry) { return entry.behaviour == behaviour; });
}

bool CustomUpdateManager::CheckWasRegistered(engine::Ref<engine::Component> behaviour,
                                             UpdateTypes updateType) const {
  const auto* entries = listOf(*this, updateType);
  return entries && std::any_of(entries->begin(), entries->end(),
                                [&](const auto& entry) { return entry.behaviour == behaviour; });
}

void CustomUpdateManager::RegisterCamera(engine::Ref<engine::SceneObject> camera) {
  if (std::find(camerasList.begin(), camerasList.end(), camera) == camerasList.end())
    camerasList.push_back(camera);
}

void CustomUpdateManager::created() { Instance = this; }

void CustomUpdateManager::frame() {
  callAll(entries_normal, camerasList, &ICustomUpdate::UpdateFunction);
}

void CustomUpdateManager::physicsStep() {
  callAll(entries_fixed, camerasList, &ICustomUpdate::FixedUpdateFunction);
}

void CustomUpdateManager::lateFrame() {
  callAll(entries_late, camerasList, &ICustomUpdate::LateUpdateFunction);
}
