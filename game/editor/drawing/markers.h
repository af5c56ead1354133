#pragma once

#include <vector>

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/input/collider_listener.h"

// What only the editor shows.
class InEditor_Object : public engine::Component {
 public:
  void started() override;
  virtual void EditorEnable() {}  // it was placed or copied
};

// Where players start: at one fixed place, or at any of several.
class InEditor_SpawnPosition : public InEditor_Object {
 public:
  using Markers = std::vector<engine::Ref<engine::SceneObject>>;

  static constexpr const char* PlayerSpawnPrefabName = "_SYSTEM__PLAYER_SPAWN_POSITION";
  static constexpr const char* RandomSpawnPrefabName = "_SYSTEM__RANDOM_SPAWN_POSITION";
  static Markers InstanceS;  // in the order in which they came

  bool RandomSpawnPosition = false;

  void enabled() override;
  void disabled() override { UnregisterInstance(); }

  // A fixed start stands alone.
  void EditorEnable() override { RegisterInstance(true); }
  void RegisterFromMapLoad() { RegisterInstance(false); }
  void RegisterInstance(bool resolveConflicts);
  void UnregisterInstance();
  void showRivals(
      bool on) const;  // those that went when it came: due when that is undone or redone
  static void PurgeNullInstances();
  static void ClearEditorInstances();
  static engine::Ref<engine::SceneObject> GetSpawnPrefab(bool random);  // or none

 private:
  void removeRivals();

  Markers rivals_;
};

// Hears of double clicks on its object.
class DoubleClickHandler : public engine::Component, public engine::ColliderListener {
 public:
  static constexpr float doubleClickThreshold = 0.3f;  // seconds

  engine::Event<> OnDoubleClickEvent;
  float lastClickTime = -1;  // game time

  void mousePressed() override;
  void press(float time);
  void OnDoubleClick() { OnDoubleClickEvent(); }
};
