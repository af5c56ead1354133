#include "game/ui/pages/fallen_heroes.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/layout.h"
#include "engine/ui/text/label.h"

COMPONENT(WorldMap_DeadCharPreview, charPreview, floorNumbers)

// Not in enabled(), as the map hides and shows its places again.
void WorldMap_DeadCharPreview::created() {
  for (const auto& marker : charPreview) marker->setActive(false);
  for (const auto& number : floorNumbers) number->text("");
}

void WorldMap_DeadCharPreview::ActivatePreview(int charIndex, int floor) {
  charPreview.at(std::size_t(charIndex))->setActive(true);
  floorNumbers.at(std::size_t(charIndex))->text(floor >= 1 ? std::to_string(floor) : "");
}

// The more markers there are, the closer together they are. Gaps are negative, because the layout
// also widens the markers.
void WorldMap_DeadCharPreview::RecalculateSpaces() {
  constexpr float spacings[] = {0, -200, -170, -150, -130, -110};
  const auto shown = std::size_t(
      std::ranges::count_if(charPreview, [](const auto& marker) { return marker->isActive(); }));
  if (shown == 0) return;
  get<engine::LayoutGroup>()->spacing.x = shown <= std::size(spacings) ? spacings[shown - 1] : 0;
}
