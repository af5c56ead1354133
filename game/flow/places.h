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

// The hall of a boss, to which the fifth floor of the story leads.
struct BossHall {
  using Tracks = std::vector<engine::Ref<engine::Sound>>;

  Locations location;
  c::MapTypes map;
  Locations next;   // the place behind it
  int nextEntry;    // and its story among the map's entries
  Locations opens;  // what the first victory unlocks on the world map
  Tracks MusicController::*music;
  bool beginsQuietly = false;  // the boss sleeps: the music of fights waits until it wakes

  std::string scene() const;
};

// A place of the world that has floors. Its location names its scene ("floor_crypt"), what the
// store knows of it ("crypt", "cryptEndless") and its texts.
struct WorldPlace {
  enum class Floors { Rooms, Caves, Either };
  using Templates = std::vector<engine::Ref<engine::SceneObject>>;
  using Tracks = BossHall::Tracks;
  using Record = CharacterStatisticDatabase::StatisticTypesChilds;

  Locations location;
  c::MapTypes map;  // its number in what is stored of fallen heroes
  Floors floors;
  Tracks MusicController::*music;
  Templates SpawnerByLocation::*monsters;       // who comes up its stairs
  bool monstersTravel = true;                   // and up those of other places
  QD_ScenarioCreatureCategory creatureHeading;  // of its monsters, in the editor of maps
  Record deepestFloor, bestScore;
  std::optional<BossHall> boss = {};
  // Camps, lairs and ambushes show walls, litter and monsters of the place that the heroes come
  // from. A place that has none for them borrows those of another.
  std::optional<c::MapTypes> borrowsFrom = {};
  // The text that names its endless floors on the world map; none: they are called as it is.
  const char* endlessTerm = nullptr;

  std::string name() const;
  std::string scene() const;
  std::string endlessKey() const;  // open without an end; holds the floors cleared there

  // Whether a way leads there already. The first place is open to all.
  static bool isOpen(Locations location);
  static bool isStoryOver();  // its last stairs lie behind the player
  static std::span<const WorldPlace> all();
  // None: it has no floors.
  static const WorldPlace* find(Locations location);
  static const WorldPlace* find(c::MapTypes map);
  // "crypt" or "floor_crypt"; also by the scene of its boss.
  static const WorldPlace* find(const std::string& name);
  // As the world map calls the endless floors of a location.
  static std::string endlessTitle(const std::string& location);
  // The one whose boss lives there.
  static const WorldPlace* ofHall(Locations hall);
};
