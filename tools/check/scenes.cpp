/*
 * Tests scene names from two sources with engine::scenes::exists: quoted names in the .cpp files
 * of src/game, and the targets of gates among the SceneObject resources. Names in code are
 * recognised by their spelling alone, so a scene called otherwise goes unnoticed there.
 */
#include "scenes.h"

#include <filesystem>
#include <fstream>

#include "engine/assets/resources.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/pattern.h"
#include "game/dungeon/usables/stairs.h"

namespace fs = std::filesystem;
namespace resources = engine::resources;

namespace {

void checkFile(const fs::path& file) {
  // The quotes belong to the match, so the whole string must fit: "floor_crypt" and "_shop2" do,
  // but "floor_1" does not, as only letters may follow "floor_".
  static const engine::texts::Pattern name(
      R"#("((floor_[A-Za-z]+|(_ambush|_treasury|_miniBoss_|_tutorial_|_shop|_loading|subLoc)\w*))")#");
  std::ifstream text(file);
  int number = 0;
  for (std::string line; std::getline(text, line);) {
    ++number;
    for (auto found = name.find(line); found; found = name.find(line, found->begin + found->length))
      if (const std::string& scene = found->groups[1]; !engine::scenes::exists(scene))
        resources::report({file.string(), number, scene, "there is no such scene"});
  }
}

void checkGate(const UO_Move_to_Location& gate) {
  if (gate._returnToDungeon) return;
  auto targets = gate.altRandomScenes;
  // The single target counts only if there are no random ones. The list is a copy, so the gate
  // itself stays unchanged.
  if (targets.empty()) targets.push_back(gate.targetSceneID);
  for (const std::string& scene : targets)
    if (!scene.empty() && !engine::scenes::exists(scene))
      resources::report({"content/" + resources::pathOf(gate.object()) + ".json", 1,
                         gate.object().name, "leads to \"" + scene + "\", which is no scene"});
}

}  // namespace

void checkScenes() {
  for (const auto& entry : fs::recursive_directory_iterator(engine::besideProgram("src/game")))
    if (entry.path().extension() == ".cpp") checkFile(entry.path());
  for (const auto& model : resources::all<engine::SceneObject>())
    if (const auto gate = model->get<UO_Move_to_Location>()) checkGate(*gate);
}
