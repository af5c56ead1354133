/*
 * Compares each place of WorldPlace::all() with what depends on it: its scenes, the managers on
 * its floor, its titles, and the lists in the world scene. The world scene is loaded once and
 * serves all places, while each floor is loaded, searched and discarded in turn. A mismatch is
 * reported under the file that it concerns, and the loop goes on with the next place.
 */
#include "places.h"

#include "engine/assets/resources.h"
#include "engine/assets/tree_loader.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "game/camp/fortress/creature_details.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/places.h"
#include "game/flow/world_map.h"
#include "game/ui/rows/location_row.h"

using engine::TreeBuilder;

namespace {

constexpr auto inactiveToo = engine::SceneObject::Inactive::Include;

void report(const std::string& file, const WorldPlace& place, const std::string& fault) {
  engine::resources::report({file, 1, place.name(), fault});
}

// Goes through the roots in order and takes the first match, inactive objects included. The result
// is empty if no root has a T.
template <class T>
engine::Ref<T> findIn(const std::vector<engine::SceneObject*>& roots) {
  for (engine::SceneObject* root : roots)
    if (const auto found = root->getInChildren<T>(inactiveToo)) return found;
  return {};
}

void checkFloor(const WorldPlace& place) {
  // Without its scene there is no floor to load, so the rest of this function is skipped. A
  // missing boss scene is reported too, but does not stop the comparison of the floor.
  if (!engine::scenes::exists(place.scene()))
    return report("game/flow/places.cpp", place, "needs a scene " + place.scene());
  if (place.boss && !engine::scenes::exists(place.boss->scene()))
    report("game/flow/places.cpp", place, "needs a scene " + place.boss->scene());
  const auto roots = TreeBuilder::loadScene(place.scene());
  const std::string file = TreeBuilder::sceneFile(place.scene());
  // A floor without the manager gets the same report as one whose manager has another value.
  if (const auto run = findIn<GameManager>(roots); !run || run->location != place.location)
    report(file, place, "is not the location of its GameManager");
  if (const auto floor = findIn<GenerationManager>(roots); !floor || floor->mapType != place.map)
    report(file, place, "has another mapType here than in game/flow/places.cpp");
  for (engine::SceneObject* root : roots) TreeBuilder::discard(root);
}

void checkTexts(const WorldPlace& place) {
  for (const char* difficulty : {"", "_nightmare", "_inferno"})
    if (const std::string term = "Locations/Titles/" + place.name() + difficulty;
        !engine::texts::isKnown(term))
      report("content/texts/common.en.json", place, "lacks the term " + term);
}

}  // namespace

void checkPlaces() {
  const auto world = TreeBuilder::loadScene("world");
  const auto map = findIn<WorldManager>(world);
  const auto bestiary = findIn<BestiaryDetailsManager>(world);
  for (const WorldPlace& place : WorldPlace::all()) {
    checkFloor(place);
    checkTexts(place);
    // One and the same entry must have both the location and Endless, so a place with only an
    // ordinary entry is reported.
    if (std::ranges::none_of(map->locationsList, [&](const auto& entry) {
          return entry->location == place.location && entry->Endless;
        }))
      report("content/ui/world/world_map.json", place, "has no endless entry");
    if (!bestiary->allLocationIcons.Contains(place.location))
      report("content/ui/camp/bestiary_page.json", place, "is not in allLocationIcons");
  }
  // The map and the bestiary belong to these objects, so they must stay until the loop is done.
  for (engine::SceneObject* root : world) TreeBuilder::discard(root);
}
