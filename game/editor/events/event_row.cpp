#include "game/editor/events/event_row.h"

#include <algorithm>
#include <cmath>

#include "engine/core/types/type.h"
#include "engine/ui/text/label.h"

COMPONENT(InEditor_UI_ScenarioTreeViewComponent)

using engine::Colour;
using Row = InEditor_UI_ScenarioTreeViewComponent;

void Row::UpdateName() {
  const std::string& name = node().name;
  const auto* tag = node().tagAs<QD_EventTreeNodeTag>();
  title->text(tag && tag->hasValidationError ? "<color=red>[!]</color> " + name : name);
}

void Row::GraphicsColoring(Colour foregroundColor, Colour backgroundColor, float fadeDuration) {
  const auto* tag = node().tagAs<QD_EventTreeNodeTag>();
  const bool isFolder = tag && tag->nodeKind == QD_EventTreeNodeKind::Folder;
  if (isFolder)
    backgroundColor = BlendFolderTintOntoRowBackground(backgroundColor, tag->labelColor);
  TreeRow::GraphicsColoring(foregroundColor, backgroundColor, fadeDuration);
  if (!tag || isFolder) {
    title->colour = Colour().withAlpha(foregroundColor.a);
    return;
  }
  const Colour own = tag->labelColor.withAlpha(1);
  const bool isOff = node().name.starts_with(disabledPrefix);
  title->colour = isOff ? (own + DisabledEventLabelBlend) * 0.5f : own;
}

// Colours are blended more strongly the more they differ from white.
Colour Row::BlendFolderTintOntoRowBackground(Colour listBackground, Colour folderTint) {
  if (folderTint.a <= 0.001f) return listBackground;
  const float distance =
      std::abs(folderTint.r - 1) + std::abs(folderTint.g - 1) + std::abs(folderTint.b - 1);
  if (distance < 0.035f) return listBackground;
  const float share = std::clamp(distance * 0.55f + 0.28f, 0.24f, 0.78f);
  const auto blend = [&](float from, float to) {
    return std::clamp(std::lerp(from, to, share), 0.f, 1.f);
  };
  return {blend(listBackground.r, folderTint.r), blend(listBackground.g, folderTint.g),
          blend(listBackground.b, folderTint.b),
          std::clamp(std::max(listBackground.a, share * 0.3f + 0.2f), 0.f, 1.f)};
}
