#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/foundation/constants.h"
#include "game/heroes/statistics.h"

class MusicController;
class SpawnerByLocation;
enum class QD_ScenarioCreatureCategory : int;

// A boss hall, which follows the fifth floor of a place in the story.
struct BossHall {
  using Tracks = std::vector<engine::Ref<engine::Sound>>;

  Locations location;
  c::MapTypes map;
  Locations next;   // the place after it
  int nextEntry;    // index of its story entry on the world map
  Locations opens;  // unlocked by the first victory
  Tracks MusicController::*music;
  bool beginsQuietly = false;  // no combat music until the boss wakes up

  std::string scene() const;
};

// A place with floors. The location determines the scene's name ("floor_crypt"), the keys in the
// store ("crypt", "cryptEndless") and the terms of its texts.
struct WorldPlace {
  enum class Floors { Rooms, Caves, Either };
  using Templates = std::vector<engine::Ref<engine::SceneObject>>;
  using Tracks = BossHall::Tracks;
  using Record = CharacterStatisticDatabase::StatisticTypesChilds;

  Locations location;
  c::MapTypes map;  // number in the stored data of fallen heroes
  Floors floors;
  Tracks MusicController::*music;
  Templates SpawnerByLocation::*monsters;       // monsters that come up its stairs
  bool monstersTravel = true;                   // they also come up other places' stairs
  QD_ScenarioCreatureCategory creatureHeading;  // heading for its monsters in the map editor
  Record deepestFloor, bestScore;
  std::optional<BossHall> boss = {};
  // Camps, lairs and ambushes use walls, decoration and monsters of the place from which the heroes
  // come. Places without their own use those of another.
  std::optional<c::MapTypes> borrowsFrom = {};
  // Term for the endless floors on the world map; null: the place's own name.
  const char* endlessTerm = nullptr;

  std::string name() const;
  std::string scene() const;
  std::string endlessKey() const;  // floors cleared there; above 0, endless raids are open

  // Whether the player has unlocked the place. The first one is always open.
  static bool isOpen(Locations location);
  static bool isStoryOver();  // the player has taken the last stairs
  static std::span<const WorldPlace> all();
  // Returns null if the location has no floors.
  static const WorldPlace* find(Locations location);
  static const WorldPlace* find(c::MapTypes map);
  // Accepts "crypt" and "floor_crypt", and the scene of the boss.
  static const WorldPlace* find(const std::string& name);
  // Returns the name of the endless floors, as on the world map.
  static std::string endlessTitle(const std::string& location);
  // Returns the place whose boss is in this hall.
  static const WorldPlace* ofHall(Locations hall);
};
