#include "game/editor/core/object_setup.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/physics/query.h"
#include "engine/render/figure.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/placing/creature_body.h"
#include "game/maps/placed/obstacle_zone.h"
#include "game/scenario/runtime/zone.h"

COMPONENT(InEditor_ObjCustomProps, customPreview, customIconSize)
COMPONENT(InEditor_SelectableObject, rootObject)

using Setup = InEditor_MapObjectEditorSetup;
using Inactive = engine::SceneObject::Inactive;

// --- Picking ---

void Setup::DisableChildColliders(const Root& root) {
  if (!root) return;
  for (const auto& collider : root->getAllInChildren<engine::Collider>(Inactive::Include))
    if (&collider->object() != root) collider->setEnabled(false);
}

void Setup::EnsureRootPickableColliderAndLayer(const Root& root) {
  if (!root) return;
  if (!root->get<engine::Collider>()) root->add<engine::BoxCollider>();
  root->layer = engine::layers::number("Mobs");
  root->get<engine::Collider>()->isTrigger(false);
  if (root->get<Creature>() && !root->get<InEditor_CreatureBody>())
    root->add<InEditor_CreatureBody>();
}

bool Setup::IsZone(const engine::SceneObject& object) {
  return object.get<QD_ScenarioZone>() || object.get<QD_NotMovementZone>();
}

std::vector<engine::Ref<engine::Collider>> Setup::PickableAt(engine::Vec2 place) {
  const auto editor = InEditor_Manager::Instance;
  if (!editor) return {};
  auto found = engine::physics::allAtPoint(place, editor->selectableObjects);
  std::ranges::stable_partition(found, [](const auto& hit) { return !IsZone(hit->object()); });
  return found;
}

// --- Appearance ---

void Setup::EnsureSpriteRendererLayer(const Root& root) {
  if (!root) return;
  for (const auto& sprite : root->getAllInChildren<engine::Sprite>(Inactive::Include))
    if (sprite->sortingLayer == engine::SortingLayer::Default) sprite->order = 0;
}

void Setup::SetUpright(const Root& root) {
  if (!root) return;
  for (const auto& figure : root->getAllInChildren<engine::Figure>())
    if (figure->still)
      for (engine::SceneObject* part : figure->object().children()) part->angle(0);
}

void Setup::StopClips(const Root& root) {
  for (const auto& player : root->getAllInChildren<engine::ClipPlayer>(Inactive::Include))
    player->setEnabled(false);
}

static std::vector<engine::Ref<engine::Sprite>> colouredByBrush(const Setup::Root& root) {
  if (!root) return {};
  auto sprites = root->getAllInChildren<engine::Sprite>();
  std::erase_if(sprites, [](const auto& sprite) {
    return sprite->object().tag == Setup::OtherLightSpriteTag;
  });
  return sprites;
}

void Setup::CaptureBrushSpriteColors(const Root& root, std::vector<engine::Colour>& output) {
  output.clear();
  for (const auto& sprite : colouredByBrush(root)) output.push_back(sprite->colour);
}

void Setup::ApplyBrushSpriteColors(const Root& root, const std::vector<engine::Colour>& colors) {
  const auto sprites = colouredByBrush(root);
  for (std::size_t i = 0; i < std::min(sprites.size(), colors.size()); ++i)
    sprites[i]->colour = colors[i];
}
