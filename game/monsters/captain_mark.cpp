#include "game/monsters/captain_mark.h"

#include "engine/core/types/type.h"
#include "engine/render/picture.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/monsters/wound_bar.h"

COMPONENT(CaptainMark, mark, material)

void CaptainMark::show() {
  if (shown_ || !mark) return;
  for (const auto& sprite : get<Creature>()->customBodySprites)
    if (sprite) sprite->material = material;
  shown_ = engine::spawn(mark, &object());
  const auto crown = shown_->getInChildren<engine::Sprite>();
  const auto bar = get<WoundBar>();
  if (!crown || !bar) return;
  constexpr float underBar = 0.14f, crownHeight = 0.14f;  // in cells
  crown->object().localPosition(engine::Vec2{0, bar->height - underBar});
  bar->height += crownHeight;
}
