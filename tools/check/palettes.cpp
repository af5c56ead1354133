/*
 * Compares what the map editor offers with what maps can hold, in both directions. checkPalettes
 * first counts how often each thing stands in the editor's lists, then looks for creatures with
 * the same name, for things that no list offers, and for offered things that are repeated, lack a
 * picture or cannot be placed. The counts are the basis of the later steps, so a new list has to
 * be counted before them.
 */
#include "palettes.h"

#include <map>

#include "engine/assets/resources.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/drawing/markers.h"
#include "game/items/item.h"
#include "game/maps/lists/catalogues.h"
#include "game/maps/lists/prefabs.h"
#include "game/monsters/saveable.h"
#include "game/ui/rows/creature_card.h"

using engine::Ref;
using engine::SceneObject;
namespace resources = engine::resources;

namespace {

void report(const engine::Object& thing, const std::string& what) {
  resources::report({"content/" + resources::pathOf(thing) + ".json", 1, "", what});
}

// A creature is shown by its portrait, so a sprite in its template does not make up for a missing
// one.
bool hasPicture(const Ref<SceneObject>& model) {
  const auto creature = model->get<Creature>();
  return creature ? bool(portraitOf(*creature))
                  : bool(InEditor_ScenarioObjectCatalog::TryGetSpriteFromTemplate(model));
}

// Maps refer to it by this path.
bool canBePlaced(const SceneObject& model) {
  // The path must be the template's own. A copy that still has the path of its original would come
  // back from a map as that original.
  const auto saving = model.get<SavingObject>();
  return saving && saving->active && saving->path == resources::pathOf(model);
}

}  // namespace

// Everything that maps can contain must be available to map makers, under exactly one heading.
void checkPalettes() {
  const auto palettes = resources::find<InEditor_Manager>("DB/MapPalettes");
  const auto decorations = resources::find<PrefabsDatabase>("DB/PrefabsDatabase");
  if (!palettes || !decorations)
    return resources::report({"content/DB", 1, "", "the editor's palettes are missing"});
  // Counts entries, not headings: a creature that is in AllMobsList and also among the decorations
  // gets 2.
  std::map<Ref<engine::Object>, int> offered;
  const auto offer = [&](const auto& things) {
    for (const auto& thing : things)
      if (thing) ++offered[thing];
  };
  using Objects = InEditor_ScenarioObjectCatalog;
  // The value All serves as the end of the loop, so a category placed after it in the enumeration
  // would not be counted.
  for (int i = 0; i < int(QD_ScenarioObjectCategory::All); ++i)
    offer(Objects::GetTemplates(palettes, QD_ScenarioObjectCategory(i)));
  for (int i = 0; i < int(QD_EditorItemCategory::All); ++i)
    offer(InEditor_EditorItemCatalog::GetItems(palettes, QD_EditorItemCategory(i)));
  offer(palettes->AllMobsList);
  offer(palettes->ItemsCoinsAndSpheres);
  offer(decorations->GetPrefabs());

  // Keeps the first creature of each name. With three of the same name, the second and the third
  // are reported, both with the path of the first.
  std::map<std::string, Ref<SceneObject>> named;
  for (const auto& model : palettes->AllMobsList) {
    const std::string name = InEditor_ScenarioCreatureCatalog::GetDisplayName(model);
    if (const auto [other, isNew] = named.emplace(name, model); !isNew)
      report(*model, "is called \"" + name + "\" in the editor, as " +
                         resources::pathOf(*other->second) +
                         " is: it needs a name of its own in texts/editor/creature_variants");
  }
  for (const auto& model : resources::all<SavingObject>())
    if (canBePlaced(model->object()) && !offered.contains(&model->object()))
      report(model->object(),
             "can be placed, but map makers do not find it: add it to a list of "
             "DB/MapPalettes, or to the end of DB/PrefabsDatabase");
  for (const auto& item : resources::all<SO_Item>())
    if (!offered.contains(item))
      report(*item, "is an item that map makers do not find: add it to DB/MapPalettes");
  for (const auto& [thing, times] : offered) {
    if (times > 1) report(*thing, "stands under several headings of DB/MapPalettes");
    // Null for items, which therefore need neither a picture nor a path here. Start positions are
    // allowed although they are not saved like other objects.
    const auto model = engine::as<SceneObject>(thing);
    if (model && !hasPicture(model)) report(*thing, "has no picture for the editor's palette");
    if (model && !canBePlaced(*model) && !model->get<InEditor_SpawnPosition>())
      report(*thing, "stands in the editor's palettes, but no map may hold it");
  }
}
