// Tools for finding mistakes, only used in the sandbox.
#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/items/forward.h"

class Note;
class SO_ItemRing;

// F2 saves a screenshot in the data folder, under the next free number.
class ScreenshotCreator : public engine::Component {
 public:
  void started() override;
  void frame() override;
};

// Not used until you put it on an object that disappears for no known reason: it logs when that
// happens and, in a build with sanitizers, from where.
class FoundWhoDestroyThis : public engine::Component {
 public:
  void disabled() override;
};

// Data for a console that does not exist yet, so its object is destroyed at once.
class DebugLogCommandsExtension : public engine::Component {
 public:
  using Templates = std::vector<engine::Ref<engine::SceneObject>>;

  bool isEnabled = true;
  Templates instancedObjects, gates, mobs_champions, mobs_normal, mobs_secret,
      mobs_bosses;                                                               // not read
  std::vector<engine::Ref<SO_ItemUsable>> items_usables, items_passive;          // not read
  std::vector<engine::Ref<SO_ItemTrash>> items_trash, items_treasures;           // not read
  std::vector<engine::Ref<SO_ItemRing>> items_rings;                             // not read
  std::vector<engine::Ref<SO_ItemEquip>> items_body, items_head, items_shields;  // not read
  std::vector<engine::Ref<SO_ItemWeapon>> items_weapons;                         // not read
  std::vector<engine::Ref<Note>> notes_catacombs, notes_ratsLair;                // not read

  void created() override;
};
