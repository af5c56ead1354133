#include "game/editor/actions/creature_pictures.h"

#include <map>

#include "engine/core/routine.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "game/combat/creature/creature.h"
#include "game/editor/core/editor_manager.h"
#include "game/maps/lists/catalogues.h"
#include "game/monsters/saveable.h"
#include "game/ui/rows/creature_card.h"

using engine::Ref;
using Inactive = engine::SceneObject::Inactive;
using Visuals = QD_ScenarioCreatureRowVisuals;
using Picture = Visuals::Picture;

Picture Visuals::TryGetSpriteFromCreature(const Ref<Creature>& creature) {
  if (!creature) return {};
  if (const Picture portrait = portraitOf(*creature)) return portrait;
  return creature->headSprite ? creature->headSprite->picture : Picture();
}

template <class Part>
static Picture firstPicture(const Visuals::Root& root) {
  for (const auto& part : root->getAllInChildren<Part>(Inactive::Include))
    if (part->picture) return part->picture;
  return {};
}

Picture Visuals::ExtractSpriteFromHierarchy(const Root& root) {
  if (!root) return {};
  if (const Picture own =
          TryGetSpriteFromCreature(root->getInChildren<Creature>(Inactive::Include)))
    return own;
  const Picture sprite = firstPicture<engine::Sprite>(root);
  return sprite ? sprite : firstPicture<engine::Image>(root);
}

Picture Visuals::TryGetSpriteFromTemplate(const Root& model) {
  if (const Picture own = ExtractSpriteFromHierarchy(model); own || !model) return own;
  static std::map<Root, Picture> made;  // cached, because lists are refreshed after every change
  Picture& known = made[model];
  if (known) return known;
  const Root host = engine::createObject("[ScenarioIconProbe]_" + model->name);
  const engine::OnExit end([host] { engine::destroy(host); });
  host->setIsolated(true);
  const auto probe = engine::spawn(model, host);
  probe->setActive(true);
  return known = ExtractSpriteFromHierarchy(probe);
}

Picture Visuals::TryGetSpriteFromResourcesPath(const std::string& resourcesPath) {
  const std::string path =
      InEditor_ScenarioCreatureCatalog::NormalizeStoredPrefabPath(resourcesPath);
  return path.empty() ? Picture()
                      : TryGetSpriteFromTemplate(SavingObject::LoadPrefabFromStoredPath(path));
}

Picture Visuals::TryGetSpriteForSpawnRowPrefabPath(const std::string& prefabPath) {
  if (const Picture own = TryGetSpriteFromResourcesPath(prefabPath)) return own;
  return TryGetSpriteFromTemplate(InEditor_ScenarioCreatureCatalog::TryGetTemplateByStoredPath(
      InEditor_Manager::Instance, prefabPath));
}
