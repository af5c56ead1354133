/*
 * Small components that adjust scene objects while the game runs: they swap a sprite's look, shift
 * decoration layers with the camera, keep the path grid current, open selling beside a trader, and
 * change parents or sibling order. They do not call each other; each acts from its own engine
 * callbacks. Several first look for a running game or camera through a global instance and do
 * nothing without it.
 */
#include "game/dungeon/furnishing/object_aids.h"

#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/floor/walk_grid.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/in_editor.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/display.h"

COMPONENT(HiddenObjectAltSprite, customSprite, customColor)
COMPONENT(LimitedParallax, parallaxRadius, baseParallaxStrength, heightInfluence, heightEffectCurve,
          childSprites)
COMPONENT(PathFindingObstacle)
COMPONENT(ShopTrigger, ShopButton)
COMPONENT(DetachBeforeDestroy, objects)
COMPONENT(DetachOnSpawn)
COMPONENT(SetChildIndex, setAsLast)

using engine::Vec2;

// --- Looks ---

bool HiddenObjectAltSprite::isRevealed() {
  const auto run = GameManager::Instance;
  return run && std::ranges::any_of(run->Player_Local(),
                                    [](const auto& hero) { return hero->art_compass; });
}

// The sprite's own picture and colour are stored before the first change, because ChangeSpriteType
// falls back to them.
void HiddenObjectAltSprite::started() {
  sprite_ = get<engine::Sprite>();
  _defSprite = sprite_->picture;
  _defColor = sprite_->colour;
  _useDarkness = TowerMod::isActive(TowerMod::ModTypes::Darkness);
  ChangeSpriteType(isRevealed());
}

void HiddenObjectAltSprite::ChangeSpriteType(bool useCompass) {
  if (!sprite_) return;
  if (customSprite) sprite_->picture = useCompass ? customSprite : _defSprite;
  // Darkness takes precedence over customColor: the sprite turns white, and only its opacity tells
  // whether the compass reveals it.
  if (_useDarkness)
    sprite_->colour = {1, 1, 1, useCompass ? 0.7f : 0.4f};
  else if (customColor.a != 0)
    sprite_->colour = useCompass ? customColor : _defColor;
}

void LimitedParallax::started() {
  // A missing child still gets an entry, so that both lists keep the same indices.
  for (const auto& child : childSprites)
    childInitialPositions.push_back(child ? child->localPosition() : engine::Vec3());
  if (heightEffectCurve.keys.empty()) heightEffectCurve.keys = {{0, 0}, {0.5f, 0.5f}, {1, 1}};
}

void LimitedParallax::frame() {
  if (!CameraController::Instance) return;
  const Vec2 middle = CameraController::Instance->GetMidPosition();
  // A middle that is not a number would spread into the position of each layer.
  if (std::isnan(middle.x) || std::isnan(middle.y)) return;
  Vec2 offset = object().pointToLocal(middle);
  if (offset.length() > parallaxRadius) offset = offset.unit() * parallaxRadius;
  for (std::size_t i = 0; i < childSprites.size(); ++i) {
    if (!display::isShown(childSprites[i])) continue;
    // The divisor is the count, so four layers read the curve at 0, 0.25, 0.5 and 0.75. Where the
    // curve returns its input, the default strengths are 0.1, 0.15, 0.2 and 0.25.
    const float height = heightEffectCurve.at(float(i) / float(childSprites.size()));
    const Vec2 shift = offset * (baseParallaxStrength + height * heightInfluence);
    // Starting from the initial position each time keeps the shifts from adding up over frames.
    childSprites[i]->localPosition(childInitialPositions[i] - engine::Vec3(shift));
  }
}

// --- Ways ---

void PathFindingObstacle::created() {
  cachedColliders = object().getAllInChildren<engine::Collider>();
}

void PathFindingObstacle::setPresent(bool isThere) {
  // The state starts as absent and changes only together with a grid update, so repeated calls
  // with the same value cost nothing.
  if (wasEnabled == isThere || !GameManager::Instance) return;
  UpdatePathfinding();
  wasEnabled = isThere;
}

void PathFindingObstacle::destroyed() {
  if (GameManager::Instance) UpdatePathfinding();
}

void PathFindingObstacle::UpdatePathfinding() {
  // The list dates from creation, so a collider may be gone by now. Triggers do not block the way
  // and are skipped.
  for (const auto& collider : cachedColliders)
    if (collider && !collider->isTrigger()) WorldGrid::RegenerateArea(collider);
}

// --- Trade ---

void ShopTrigger::triggerStayed(engine::Collider& other) {
  if (other.object().tag != "Player") return;
  hasCustomer_ = true;
  display::show(ShopButton, true);
  if (const auto trader = object().getInParents<Controller>())
    trader->Rotate(Vec2(other.object().position() - trader->object().position()));
}

// Not in `triggerStayed`, which would miss presses: not every frame has a physics step.
void ShopTrigger::frame() {
  // The flag carries the last physics step's result into each frame, where button presses are
  // read.
  if (hasCustomer_ && GameManager::isInGame() && KeyBinding::menusUseGamepad() &&
      KeyBinding::Instance->InputData().WasPressed.Btn_Y.triggered())
    GameManager::Instance->DisplaySell({}, false);
}

void ShopTrigger::triggerLeft(engine::Collider& other) {
  if (other.object().tag != "Player") return;
  hasCustomer_ = false;
  display::show(ShopButton, false);
}

// --- Parents ---

void DetachBeforeDestroy::destroyed() {
  // When the whole scene unloads, the children should go with it, so they are not detached.
  if (!GameManager::Instance || engine::scenes::isUnloading(object().scene())) return;
  for (auto child = objects.rbegin(); child != objects.rend(); ++child)
    if (*child) (*child)->setParent({});
}

void DetachOnSpawn::started() {
  if (isInEditor()) return;
  object().setParent({});
  if (GameManager::isOnline()) engine::scenes::move(&object(), engine::scenes::active());
}

void SetChildIndex::started() {
  // The object counts among its parent's children: with four of them, the last index is 3.
  if (setAsLast && object().parent()) object().siblingIndex(object().parent()->childCount() - 1);
}
