#include "game/dungeon/furnishing/sprite_variants.h"

#include "engine/core/random.h"
#include "engine/core/type.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"

COMPONENT(RandomSprite, spriteList, randomOnEnable, SR, alternative, altSpriteList,
          randomIndexCache)

void RandomSprite::enabled() {
  if (randomOnEnable) Randomize();
}

void RandomSprite::Randomize() {
  if (!SR) SR = object().getInChildren<engine::Sprite>();
  if (!SR || spriteList.empty()) return;
  randomIndexCache = engine::looksRandom().range(0, int(spriteList.size()));
  const auto index = std::size_t(randomIndexCache);
  SR->picture = spriteList[index];
  if (alternative && index < altSpriteList.size()) alternative->picture = altSpriteList[index];
}
