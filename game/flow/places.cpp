/*
 * Describes the places with floors in one constant table and answers questions about them. The
 * find functions and ofHall search it through firstOf and return a pointer into the table, or
 * null. Scene names, store keys and most titles are derived from the location's enum name, so
 * renaming an enum value also changes which scenes and stored values are found. isOpen and
 * isStoryOver read the player's progress from the preferences under such names.
 */
#include "game/flow/places.h"

#include "engine/storage/texts.h"
#include "game/dungeon/objects/spawners.h"
#include "game/foundation/music.h"
#include "game/foundation/prefs.h"
#include "game/maps/lists/catalogues.h"

using c::MapTypes;

namespace {

using enum Locations;
using enum WorldPlace::Floors;
using Heading = QD_ScenarioCreatureCategory;
using Music = MusicController;
using Record = WorldPlace::Record;
using Stairs = SpawnerByLocation;

// The tower's default order, on which random choices also depend. Add new places at the end.
constexpr WorldPlace places[] = {
    {.location = catacombs,
     .map = MapTypes::CATACOMBS,
     .floors = Rooms,
     .music = &Music::musicList_DUNGEON_CATACOMBS,
     .monsters = &Stairs::mobsCatacombs,
     .creatureHeading = Heading::Catacombs,
     .deepestFloor = Record::maxFloor_Catacombs,
     .bestScore = Record::maxScore_Catacombs,
     .boss = BossHall{.location = catacombsBoss,
                      .map = MapTypes::CATACOMBS_BOSS,
                      .next = prison,
                      .nextEntry = 4,
                      .opens = prison,
                      .music = &Music::musicList_BOSS_CATACOMBS},
     .endlessTerm = "UI/World/CatacombsDepths"},
    {.location = crypt,
     .map = MapTypes::CRYPT,
     .floors = Rooms,
     .music = &Music::musicList_DUNGEON_CRYPT,
     .monsters = &Stairs::mobsCrypt,
     .creatureHeading = Heading::Crypt,
     .deepestFloor = Record::maxFloor_Crypt,
     .bestScore = Record::maxScore_Crypt},
    {.location = prison,
     .map = MapTypes::PRISON,
     .floors = Rooms,
     .music = &Music::musicList_DUNGEON_PRISON,
     .monsters = &Stairs::mobsPrison,
     .creatureHeading = Heading::Prison,
     .deepestFloor = Record::maxFloor_Prison,
     .bestScore = Record::maxScore_Prison,
     .boss = BossHall{.location = prisonBoss,
                      .map = MapTypes::PRISON_BOSS,
                      .next = waterDung,
                      .nextEntry = 8,
                      .opens = tomb,
                      .music = &Music::musicList_BOSS_PRISON},
     .endlessTerm = "UI/World/PrisonDepths"},
    {.location = waterDung,
     .map = MapTypes::WATERDUNG,
     .floors = Either,
     .music = &Music::musicList_DUNGEON_GARDEN,
     .monsters = &Stairs::mobsGarden,
     .creatureHeading = Heading::Garden,
     .deepestFloor = Record::maxFloor_Garden,
     .bestScore = Record::maxScore_Garden,
     .boss = BossHall{.location = waterDungBoss,
                      .map = MapTypes::WATERDUNG_BOSS,
                      .next = ruins,
                      .nextEntry = 11,
                      .opens = ruins,
                      .music = &Music::musicList_BOSS_GARDEN,
                      .beginsQuietly = true},
     .endlessTerm = "UI/World/GardenDepths"},
    {.location = tomb,
     .map = MapTypes::TOMB,
     .floors = Either,
     .music = &Music::musicList_DUNGEON_HILL,
     .monsters = &Stairs::mobsHill,
     .creatureHeading = Heading::Tomb,
     .deepestFloor = Record::maxFloor_TombHill,
     .bestScore = Record::maxScore_TombHill},
    {.location = ruins,
     .map = MapTypes::RUINs,
     .floors = Rooms,
     .music = &Music::musicList_DUNGEON_BORDERLANDS,
     .monsters = &Stairs::mobsBorderlands,
     .creatureHeading = Heading::Borderlands,
     .deepestFloor = Record::maxFloor_Borderlands,
     .bestScore = Record::maxScore_Borderlands,
     .endlessTerm = "UI/World/RuinsDepths"},
    {.location = dirtDung,
     .map = MapTypes::DIRT_DUNG,
     .floors = Caves,
     .music = &Music::musicList_DUNGEON_GROTTO,
     .monsters = &Stairs::mobsGrotto,
     .monstersTravel = false,
     .creatureHeading = Heading::Grotto,
     .deepestFloor = Record::maxFloor_Grotto,
     .bestScore = Record::maxScore_Grotto},
};

// Returns the first match in table order. The table lives as long as the program, so callers may
// keep the pointer.
const WorldPlace* firstOf(auto isMeant) {
  const auto found = std::ranges::find_if(places, isMeant);
  // As places is a plain array, the iterator is already a pointer to the entry.
  return found == std::end(places) ? nullptr : found;
}

// The location crypt gives "floor_crypt". Boss halls follow the same pattern, so catacombsBoss
// gives "floor_catacombsBoss".
std::string sceneOf(Locations location) { return "floor_" + engine::enumName(location); }

}  // namespace

std::string BossHall::scene() const { return sceneOf(location); }

std::string WorldPlace::name() const { return engine::enumName(location); }

std::string WorldPlace::scene() const { return sceneOf(location); }

std::string WorldPlace::endlessKey() const { return name() + "Endless"; }

// A view of the table itself in its default order, without a copy.
std::span<const WorldPlace> WorldPlace::all() { return places; }

// Compares only the places' own locations: catacombsBoss gives null here, and ofHall finds the
// catacombs for it.
const WorldPlace* WorldPlace::find(Locations location) {
  return firstOf([&](const WorldPlace& place) { return place.location == location; });
}

// Boss maps are not compared either, so CATACOMBS_BOSS gives null.
const WorldPlace* WorldPlace::find(MapTypes map) {
  return firstOf([&](const WorldPlace& place) { return place.map == map; });
}

const WorldPlace* WorldPlace::find(const std::string& name) {
  return firstOf([&](const WorldPlace& place) {
    // For the prison, "prison", "floor_prison" and "floor_prisonBoss" match, but "prisonBoss"
    // doesn't, as a hall is known by its scene only.
    return name == place.name() || name == place.scene() ||
           (place.boss && name == place.boss->scene());
  });
}

bool WorldPlace::isOpen(Locations location) {
  const std::string name = engine::enumName(location);
  // Being first in the table is what opens the catacombs without a stored value, so putting
  // another entry in front would change the open place. For the others one of two numbers is
  // enough: with "crypt" at 0 and "cryptEndless" at 3, the crypt is open.
  return location == places[0].location || FileBasedPrefs::GetInt(name) > 0 ||
         FileBasedPrefs::GetInt(name + "Endless") > 0;
}

bool WorldPlace::isStoryOver() {
  return FileBasedPrefs::GetInt(engine::enumName(Locations::altarOfLight)) > 0;
}

std::string WorldPlace::endlessTitle(const std::string& location) {
  const WorldPlace* place = find(location);
  // "catacombs" has its own term and gives "UI/World/CatacombsDepths". "crypt" has none and gives
  // "Locations/Titles/crypt", as does any name that find doesn't know, with that name at the end.
  return engine::texts::translate(place && place->endlessTerm ? place->endlessTerm
                                                              : "Locations/Titles/" + location);
}

const WorldPlace* WorldPlace::ofHall(Locations hall) {
  // The optional must be tested first, since places such as the crypt have no boss. prisonBoss
  // leads to the prison; a location that is no hall gives null.
  return firstOf(
      [&](const WorldPlace& place) { return place.boss && place.boss->location == hall; });
}
