/*
 * Swaps a sprite's picture and colour depending on whether a local hero has the compass, starting
 * from the look the sprite had when the component started.
 */
#include "game/dungeon/furnishing/hidden_object.h"

#include "engine/core/types/type.h"
#include "engine/render/renderer.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/tower/tower_mods.h"
#include "game/heroes/character.h"

COMPONENT(HiddenObjectAltSprite, customSprite, customColor)

bool HiddenObjectAltSprite::isRevealed() {
  const auto run = GameManager::Instance;
  return run && std::ranges::any_of(run->Player_Local(),
                                    [](const auto& hero) { return hero->art_compass; });
}

void HiddenObjectAltSprite::started() {
  sprite_ = get<engine::Sprite>();
  _defSprite = sprite_->picture;
  _defColor = sprite_->colour;
  _useDarkness = TowerMod::isActive(TowerMod::ModTypes::Darkness);
  ChangeSpriteType(isRevealed());
}

// Does nothing before started has set sprite_. Darkness overrides customColor: it makes the sprite
// white and changes only its opacity, 0.7 with the compass and 0.4 without.
void HiddenObjectAltSprite::ChangeSpriteType(bool useCompass) {
  if (!sprite_) return;
  if (customSprite) sprite_->picture = useCompass ? customSprite : _defSprite;
  if (_useDarkness)
    sprite_->colour = {1, 1, 1, useCompass ? 0.7f : 0.4f};
  else if (customColor.a != 0)
    sprite_->colour = useCompass ? customColor : _defColor;
}
