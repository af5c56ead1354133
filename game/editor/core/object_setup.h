#pragma once

#include <vector>

#include "engine/core/component.h"

// Makes a placed object one that can be picked and seen in the editor, and nothing more.
struct InEditor_MapObjectEditorSetup {
  using Root = engine::Ref<engine::SceneObject>;

  static constexpr const char* OtherLightSpriteTag = "OtherLight";  // never tinted

  static void DisableChildColliders(const Root& root);
  static void EnsureRootPickableColliderAndLayer(const Root& root);
  static void EnsureSpriteRendererLayer(const Root& root);
  static bool IsZone(const engine::SceneObject& object);  // it lies round other things
  // What can be picked there. Zones come last: whatever stands in them is meant first.
  static std::vector<engine::Ref<engine::Collider>> PickableAt(engine::Vec2 place);
  // Furniture stands upright, however it is turned; in play it does so as it is made.
  static void SetUpright(const Root& root);
  // A trap that plays its clip would be saved in the colours of that moment.
  static void StopClips(const Root& root);

  // What is placed looks like the brush that placed it, also where chance chose the colours.
  static void CaptureBrushSpriteColors(const Root& root, std::vector<engine::Colour>& output);
  static void ApplyBrushSpriteColors(const Root& root, const std::vector<engine::Colour>& colors);
};

// On a template: how the editor's palette shows it.
class InEditor_ObjCustomProps : public engine::Component {
 public:
  engine::Ref<engine::Picture> customPreview;  // none: its first sprite
  engine::Vec2 customIconSize{1, 1};
};

// Not used by any template. A click on this part picks another object: the one it belongs to.
class InEditor_SelectableObject : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> rootObject;
};
