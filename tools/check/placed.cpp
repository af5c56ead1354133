/*
 * Checks that what a generated floor contains would survive being saved and loaded. Starting from
 * the lists of the generators and from the palace rooms, an Inspection follows templates to the
 * things they may spawn, and visits each template once. A thing with a SavingObject is compared
 * with the template that its path names, since loading would bring back that template. Visible,
 * solid or shining things without one are reported.
 */
#include "placed.h"

#include <set>

#include "engine/assets/resources.h"
#include "engine/physics/collider.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/storage/json.h"
#include "game/dungeon/furnishing/placeholders.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/foundation/lists.h"
#include "game/foundation/replace_text.h"
#include "game/monsters/saveable.h"

using engine::Ref;
using engine::SceneObject;
using Templates = std::vector<Ref<SceneObject>>;
namespace resources = engine::resources;

namespace {

// Components that have done their work before a floor is saved.
constexpr std::string_view actOnlyOnce[] = {"RequiredWalls", "DoorLeaf", "SpawnObjectsAround"};

// Describes an object and its parts. References to parts are saved as empty texts, because only a
// template's root has a path. Those to the root are emptied, too.
std::vector<std::string> makeUp(const SceneObject& object, const std::string& own) {
  // One line for each component, those of the object first and then those of its children. Two
  // objects are equal only if their parts also come in the same order. The objects' names are not
  // included, so a renamed copy is still equal.
  std::vector<std::string> lines;
  for (const engine::Component* part : object.components()) {
    const engine::Type& type = *engine::Type::find(typeid(*part));
    if (contains(actOnlyOnce, type.name)) continue;
    // The cast gives the start of the complete object, which is what the type found above
    // describes.
    const std::string values = engine::json::save(type, dynamic_cast<const void*>(part));
    lines.push_back(std::string(type.name) + replaceAll(values, engine::json::quoted(own), "\"\""));
  }
  for (const SceneObject* child : object.children())
    std::ranges::move(makeUp(*child, own), std::back_inserter(lines));
  return lines;
}

// Holds the templates visited so far, so a single one should serve a whole run. ofTemplate is the
// way in and guards against repeats; ofObject walks down the tree and returns to ofTemplate for
// whatever a spot may spawn.
class Inspection {
 public:
  void ofGenerator(const Generation& g) {
    for (const Templates* list : {&g.doors,
                                  &g.MonsterHeroes,
                                  &g.MonsterHeroes_OnWall,
                                  &g.Altars,
                                  &g.AltarsOnWall,
                                  &g.Gates,
                                  &g.deadBodyTemplates,
                                  &g.UsableObjectsOnWalls,
                                  &g.destrObjects1,
                                  &g.destrObjects2,
                                  &g.destrObjects3,
                                  &g.destrObjectsOnWall_1,
                                  &g.destrObjectsOnWall_2,
                                  &g.destrObjectsOnWall_3,
                                  &g.destrObjectRandomRotation90,
                                  &g.destrCorners,
                                  &g.trapsObjects1,
                                  &g.trapsObjects2,
                                  &g.trapsOnWalls,
                                  &g.trapsOnWalls_x3,
                                  &g.decorations,
                                  &g.decorOnWalls,
                                  &g.GenerateOnAnyFloor.mobsList})
      for (const auto& model : *list) ofTemplate(model);
    // The monsters of the levels are nested one list deeper than the others, so they need a loop
    // of their own.
    for (const LevelLists& level : g.monstersLevelLists)
      for (const auto& model : level.mobsList) ofTemplate(model);
    ofTemplate(g.stairs);
  }

  void ofTemplate(const Ref<SceneObject>& model) {
    // The insertion comes last, so that only roots of templates are remembered. It also comes
    // before the visit, which ends the recursion when two templates can spawn each other.
    if (model && model->isTemplate() && !model->parent() && seen_.insert(model).second)
      ofObject(*model, resources::pathOf(*model));
  }

 private:
  static void report(const std::string& file, const SceneObject& object, const std::string& what) {
    resources::report({"content/" + file + ".json", 1, object.name, what});
  }

  // Visits a thing with a path of its own, a place for such a thing, or a group of both.
  void ofObject(const SceneObject& object, const std::string& file) {
    // Ends the walk here, because ofSaved compares the object with all its children.
    if (const auto saving = object.get<SavingObject>()) return ofSaved(*saving, file);
    if (const auto spot = object.get<RandomObject>())
      for (const auto& choice : spot->objects) ofTemplate(choice.item);
    if (const auto spot = object.get<RandomChest>())
      for (const auto& choice : spot->objects) ofTemplate(choice.obj);
    // Reported once at the highest such object, without going on to its children. An object with
    // none of the three is taken as a mere group, and its children are visited.
    if (object.get<engine::Renderer>() || object.get<engine::Collider>() ||
        object.get<engine::Light>())
      return report(file, object, "has no SavingObject: a saved floor would lose it");
    for (const SceneObject* child : object.children()) ofObject(*child, file);
  }

  static void ofSaved(const SavingObject& saving, const std::string& file) {
    const SceneObject& object = saving.object();
    // An inactive SavingObject ends the inspection of this object without a report.
    if (!saving.active) return;
    // Both sides are described with the template's path as their own, so references to the root
    // are emptied alike in the template and in its copy. When the object is the template itself,
    // the two descriptions are equal.
    if (const auto model = SavingObject::LoadPrefabFromStoredPath(saving.path); !model)
      report(file, object, "the path of its SavingObject names no template");
    else if (makeUp(*model, resources::pathOf(*model)) != makeUp(object, resources::pathOf(*model)))
      report(file, object,
             "differs from " + saving.path + ", as which a saved floor would bring it back: " +
                 "it needs a template and a path of its own");
    // The search includes the object itself, which has to be left out. Inactive parts of the tree
    // are searched too, but a SavingObject that is switched off does no harm there.
    for (const auto& part : object.getAllInChildren<SavingObject>(SceneObject::Inactive::Include))
      if (part->active && &part->object() != &object)
        report(file, part->object(), "is saved by itself and with its parent: it would double");
  }

  std::set<Ref<SceneObject>> seen_;
};

}  // namespace

void checkPlaced() {
  // Shared by all generators and rooms, so a door that several of them use is inspected and
  // reported once.
  Inspection inspection;
  for (const auto& model : resources::all<SceneObject>()) {
    if (const auto generator = model->getInChildren<Generation>())
      inspection.ofGenerator(*generator);
    if (const auto room = model->get<PalaceRoom>()) {
      inspection.ofTemplate(model);
      inspection.ofTemplate(room->chestIfDeadEnd);
    }
  }
}
