/*
 * Looks for places that would be silent and for sounds that escape the volume settings. It goes
 * through the templates with a MusicController, then through the scenes, which are built one by
 * one just to be searched, and finally through the sound sources of all templates. The faults are
 * reported with the file in which they can be corrected.
 */
#include "music.h"

#include "engine/assets/resources.h"
#include "engine/assets/tree_loader.h"
#include "engine/audio/sound.h"
#include "engine/core/types/type.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/music.h"
#include "game/foundation/sfx.h"

using engine::SceneObject;
using engine::TreeBuilder;
using Kind = engine::ValueType::Kind;

namespace {

constexpr auto inactiveToo = SceneObject::Inactive::Include;

void report(const std::string& file, std::string_view list, const char* fault) {
  engine::resources::report({file, 1, std::string(list), fault});
}

void checkLists(MusicController& music, const std::string& file) {
  // Goes by the type's description, so a list that is added to the class later is checked without
  // a change here.
  for (const engine::Field* field : engine::Type::find(typeid(music))->allFields())
    if (field->type->kind == Kind::List && field->type->size(field->at(&music)) == 0)
      report(file, field->name, "has no track: its place would be silent");
  // The last two are only for experienced players.
  if (music.musicList_MENU.size() < 3)
    report(file, "musicList_MENU", "needs three tracks, or a new player's menu is silent");
}

bool hasAir(SceneObject& root) {
  // Only a source that loops, starts by itself and plays one of the ambience sounds fills the
  // pauses. One such source in the tree is enough.
  return std::ranges::any_of(root.getAllInChildren<engine::SoundSource>(), [](const auto& source) {
    return source->loop && source->playOnEnable && source->clip &&
           source->clip->path().starts_with("sounds/ambience_");
  });
}

void checkScene(const std::string& name) {
  // Gathered over all roots, because the music, the ambience and the game's manager may stand
  // under different ones.
  bool hasMusic = false, hasAmbience = false, isPlayed = false;
  for (SceneObject* root : TreeBuilder::loadScene(name)) {
    hasMusic |= bool(root->getInChildren<MusicController>(inactiveToo));
    hasAmbience |= hasAir(*root);
    isPlayed |= bool(root->getInChildren<GameManager>(inactiveToo));
    if (const auto own = root->getInChildren<CustomAmbienceOnScene>(inactiveToo);
        own && own->musicList.empty())
      report(TreeBuilder::sceneFile(name), "musicList", "has no track: the scene would be silent");
    // The root was built for this search alone. It must not be used after this, so the flags hold
    // plain truth values and no references.
    TreeBuilder::discard(root);
  }
  // Sandboxes may lack music and ambience, but an empty musicList in them has been reported by
  // now.
  if (name.starts_with("sandbox")) return;
  if (isPlayed && !hasMusic)
    report(TreeBuilder::sceneFile(name), "objects", "lack a MusicController");
  if (hasMusic && !hasAmbience)
    report(TreeBuilder::sceneFile(name), "objects",
           "lack a Run/Ambience: it would be silent between two tracks");
}

// Reports sounds that would ignore the player's volume settings.
void checkVolumes() {
  // The volume component must be on the same object as the source. Sources beside a
  // MusicController are exempt.
  for (const auto& model : engine::resources::all<SceneObject>())
    for (const auto& source : model->getAllInChildren<engine::SoundSource>(inactiveToo))
      if (!source->get<AudioVolume>() && !source->get<MusicController>())
        report("content/" + engine::resources::pathOf(*model) + ".json", source->object().name,
               "is as loud with the sounds off: it needs an AudioVolume");
}

}  // namespace

void checkMusic() {
  for (const auto& music : engine::resources::all<MusicController>())
    checkLists(*music, "content/" + engine::resources::pathOf(music->object()) + ".json");
  for (const std::string& name : TreeBuilder::sceneNames()) checkScene(name);
  checkVolumes();
}
