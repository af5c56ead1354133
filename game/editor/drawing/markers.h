#pragma once

#include <vector>

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/input/collider_listener.h"

// Things that are only visible in the editor.
class InEditor_Object : public engine::Component {
 public:
  void started() override;
  virtual void EditorEnable() {}  // called after placing or copying it
};

// A start position for players: either a single fixed one, or one of several random ones.
class InEditor_SpawnPosition : public InEditor_Object {
 public:
  using Markers = std::vector<engine::Ref<engine::SceneObject>>;

  static constexpr const char* PlayerSpawnPrefabName = "_SYSTEM__PLAYER_SPAWN_POSITION";
  static constexpr const char* RandomSpawnPrefabName = "_SYSTEM__RANDOM_SPAWN_POSITION";
  static Markers InstanceS;  // in the order of the hierarchy

  bool RandomSpawnPosition = false;

  void enabled() override;
  void disabled() override { UnregisterInstance(); }

  // A fixed start cannot exist together with others.
  void EditorEnable() override { RegisterInstance(true); }
  void RegisterFromMapLoad() { RegisterInstance(false); }
  void RegisterInstance(bool resolveConflicts);
  void UnregisterInstance();
  void showOtherStarts(bool on) const;  // shows or hides the starts that this one replaced
  static void PurgeNullInstances();
  static void ClearEditorInstances();
  static engine::Ref<engine::SceneObject> GetSpawnPrefab(bool random);  // may be empty

 private:
  void hideOtherStarts();

  Markers rivals_;
};

// Reports double clicks on its object.
class DoubleClickHandler : public engine::Component, public engine::ColliderListener {
 public:
  static constexpr float doubleClickThreshold = 0.3f;  // seconds

  engine::Event<> OnDoubleClickEvent;
  float lastClickTime = -1;  // game time

  void mousePressed() override;
  void press(float time);
  void OnDoubleClick() { OnDoubleClickEvent(); }
};
