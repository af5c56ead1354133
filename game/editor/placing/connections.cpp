#include "game/editor/placing/connections.h"

#include <algorithm>

#include "engine/core/types/type.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/teleports.h"
#include "game/editor/core/editor_manager.h"

COMPONENT(ConnectionsLineRenderer, prefab_lineRenderer)

using Lines = ConnectionsLineRenderer;

bool Lines::LineClass::IsActive() const {
  return root && target && root->isActiveInHierarchy() && target->isActiveInHierarchy();
}

void Lines::LineClass::DrawLines() const {
  lineRenderer->points = {root->position(), target->position()};
}

static void erase(Lines::LineClass& line) {
  if (line.lineRenderer) engine::destroy(Lines::Thing(&line.lineRenderer->object()));
}

Lines::Thing Lines::partnerOf(const Thing& thing) {
  if (const auto teleport = thing->get<UO_ManualTeleport>(); teleport && teleport->targetTeleport)
    return &teleport->targetTeleport->object();
  const auto door = thing->get<UO_Door>();
  const auto editor = InEditor_Manager::Instance;
  if (!door || door->keyID.empty()) return {};
  return editor->FindObjectOnScene(editor->GetKeyItem(door->keyID));
}

void Lines::TryAdd(const Thing& thing) {
  if (std::ranges::any_of(lineRenderers, [&](const LineClass& line) {
        return line.root == thing || line.target == thing;
      }))
    return;
  const Thing partner = partnerOf(thing);
  if (!partner) return;
  const auto line = engine::spawn(prefab_lineRenderer, &object())->get<engine::Line>();
  lineRenderers.push_back({thing, partner, line});
  lineRenderers.back().DrawLines();
}

void Lines::TryRemove(const Thing& thing) {
  const auto found = std::ranges::find_if(lineRenderers, [&](const LineClass& line) {
    return line.root == thing || line.target == thing;
  });
  if (found == lineRenderers.end()) return;
  erase(*found);
  lineRenderers.erase(found);
}

void Lines::DisableAll() {
  std::ranges::for_each(lineRenderers, erase);
  lineRenderers.clear();
}

void Lines::lateFrame() {
  std::erase_if(lineRenderers, [](LineClass& line) {
    if (line.IsActive()) return line.DrawLines(), false;
    erase(line);
    return true;
  });
}
