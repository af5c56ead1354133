/*
 * Varies the look of placed objects: by chance, by the land they are in, by their neighbours, or
 * by the distance to another object. The random choices all draw from cosmeticRandom. Pieces that
 * depend on neighbours enter themselves in the manager's dictionary when created and ask for a
 * refresh when started. The manager then completes the dictionary and only afterwards lets each
 * piece choose its picture. Empty picture lists leave the current picture as it is.
 */
#include "game/dungeon/furnishing/sprite_variants.h"

#include "engine/animation/animation.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/dungeon/floor/tile_layers.h"

COMPONENT(RandomSprite, spriteList, randomOnEnable, SR, alternative, altSpriteList,
          randomIndexCache)
COMPONENT(RandomAnimation, animations, playOnEnable, randomTimeOffset)
COMPONENT(RandomRotationOnStart)
COMPONENT(ResetRotationOnStart, rotation)
COMPONENT(SpriteForLocation, sprites_Catacombs, sprites_Crypt, sprites_Prison, sprites_Garden,
          sprites_Hill, sprites_Borderlands, sprites_Grotto, next, location, fails, SR)
COMPONENT(SpriteOverride, defaults, TopLeftSprites, TopSprites, TopRightSprites, LeftSprites,
          RightSprites, DownLeftSprites, DownSprites, DownRightSprites, SingleSprites, inited)
COMPONENT(SpriteOverrideManager)
COMPONENT(SpriteLine, ConnectTo, UpdateChain, spriteScale, spriteRenderer)

using engine::cosmeticRandom;
using engine::Int2;
using engine::Ref;
using engine::Vec2;

Ref<SpriteOverrideManager> SpriteOverrideManager::Instance;

// --- By chance ---

void RandomSprite::enabled() {
  if (randomOnEnable) Randomize();
}

void RandomSprite::Randomize() {
  // Found once, among the object and its children, unless it was already set.
  if (!SR) SR = object().getInChildren<engine::Sprite>();
  if (!SR || spriteList.empty()) return;
  // The upper bound is exclusive: three pictures give an index from 0 to 2.
  randomIndexCache = cosmeticRandom().range(0, int(spriteList.size()));
  const auto index = std::size_t(randomIndexCache);
  SR->picture = spriteList[index];
  // The second sprite takes the picture with the same index, so the two lists belong together. If
  // its list is shorter, it keeps its picture.
  if (alternative && index < altSpriteList.size()) alternative->picture = altSpriteList[index];
}

void RandomAnimation::created() {
  // With playOnEnable set, enabled does this instead, so the first clip is not started twice.
  if (!playOnEnable) PlayRandom();
}

void RandomAnimation::enabled() {
  if (playOnEnable) PlayRandom();
}

void RandomAnimation::PlayRandom() {
  const auto player = get<engine::ClipPlayer>();
  const auto clip = animations.empty() ? nullptr : cosmeticRandom().pick(animations);
  if (!player || !clip) return;
  player->play(clip->name);
  // Moves the new clip to a random point within its length, so that equal objects do not move in
  // step. It must follow play, which selects the clip.
  if (randomTimeOffset)
    engine::Animation::advance(*player, cosmeticRandom().range(0.f, clip->length));
}

void RandomRotationOnStart::started() {
  // Turns on from the angle the object was placed with, in whole degrees.
  object().angle(object().angle() + float(cosmeticRandom().range(0, 360)));
}

void ResetRotationOnStart::started() { object().angle(rotation.z); }

// --- By land ---

void SpriteForLocation::Init() {
  SR = object().getInChildren<engine::Sprite>();
  if (!SR) return;
  // Kept in a field, because Replace reads it and can then be called again without a new search.
  location = findLand(next, fails);
  Replace();
}

void SpriteForLocation::Replace() {
  // The lists are passed by position, in another order than in COMPONENT above: Prison comes
  // before Crypt, and Hill before Garden.
  const Pictures pictures = valueForLand<Pictures>(
      location, {sprites_Catacombs, sprites_Prison, sprites_Crypt, sprites_Hill, sprites_Garden,
                 sprites_Borderlands, sprites_Grotto});
  if (SR && !pictures.empty()) SR->picture = cosmeticRandom().pick(pictures);
}

// --- By neighbours ---

namespace {

// Keys count half units, so pieces at half positions stay distinct: (3.5, 2) becomes (7, 4).
// Rounding to the nearest number absorbs small errors in the position.
Int2 halfCellOf(Vec2 position) {
  return {engine::toIntNearest(position.x * 2), engine::toIntNearest(position.y * 2)};
}

}  // namespace

void SpriteOverride::created() {
  auto& manager = SpriteOverrideManager::Instance;
  if (!manager) manager = engine::findFirst<SpriteOverrideManager>();
  if (manager) manager->AddToDictionary(object().position(), this);
}

void SpriteOverride::started() {
  // Each request restarts the delay, so many pieces starting together cause a single refresh.
  if (SpriteOverrideManager::Instance) SpriteOverrideManager::Instance->UpdateAfterDelayRequest();
}

// Needs a manager in Instance and a complete dictionary. A neighbour is one whole unit away, which
// is two half cells, hence side * 2.
void SpriteOverride::Initialize() {
  const auto has = [this](Int2 side) {
    return SpriteOverrideManager::Instance->dictionary.contains(halfCellOf(object().position()) +
                                                                side * 2);
  };
  const bool left = has({-1, 0}), right = has({1, 0}), down = has({0, -1}), up = has({0, 1});
  const Pictures* patch[3][3] = {{&TopLeftSprites, &TopSprites, &TopRightSprites},
                                 {&LeftSprites, &defaults, &RightSprites},
                                 {&DownLeftSprites, &DownSprites, &DownRightSprites}};
  // The picture shows the piece's place in a patch. Neighbours only to the left and above give
  // patch[2][2], the lower right corner; opposite neighbours cancel out, so all four give
  // defaults. Without a neighbour on both axes, the piece counts as single.
  const Pictures& pictures =
      (left || right) && (up || down) ? *patch[1 + up - down][1 + left - right] : SingleSprites;
  if (const auto sprite = get<engine::Sprite>(); sprite && !pictures.empty())
    sprite->picture = cosmeticRandom().pick(pictures);
  inited = true;
}

void SpriteOverrideManager::created() {
  if (!Instance) Instance = this;
  // Runs at once, so pieces already in the scene do not have to wait for a delayed request.
  refresh();
  defaultInitFinished = true;
}

void SpriteOverrideManager::AddToDictionary(Vec2 position, Ref<SpriteOverride> piece) {
  if (!piece) return;
  // The first piece keeps the cell; another one replaces it only when the reference has become
  // empty.
  if (auto& entry = dictionary[halfCellOf(position)]; !entry) entry = piece;
}

void SpriteOverrideManager::UpdateAfterDelayRequest() {
  stop(tempCoroutine);
  tempCoroutine = start(UpdateAfterDelay(1));
}

engine::Routine SpriteOverrideManager::UpdateAfterDelay(float delay) {
  co_await engine::seconds(delay);
  refresh();
}

void SpriteOverrideManager::refresh() {
  // Removed and inactive pieces must go first, or they would keep their cells from the pieces
  // added below and still count as neighbours.
  std::erase_if(dictionary, [](const auto& entry) {
    return !entry.second || !entry.second->object().isActiveInHierarchy();
  });
  // A guest's own pieces are removed after the host's have arrived, so some are only added now.
  for (const auto& piece : engine::findAll<SpriteOverride>())
    AddToDictionary(piece->object().position(), piece);
  // Only after all pieces are entered, since each one looks up its neighbours. Every refresh picks
  // again, so a piece with several pictures may change.
  for (const auto& [cell, piece] : dictionary) piece->Initialize();
}

// --- Chains ---

void SpriteLine::frame() {
  const auto line = spriteRenderer ? spriteRenderer->get<engine::Line>() : nullptr;
  if (!line) return engine::log::repeatedError(object().name + " has no Mesh Renderer component!");
  if (!ConnectTo) return line->setEnabled(false);
  // Without updates, the line keeps the points it was last given.
  if (!UpdateChain) return;
  const Vec2 from = object().position(), way = Vec2(ConnectTo->position()) - from;
  // Only whole links are drawn: a distance of 2.7 with links of 0.5 gives 5 links, and the line
  // ends after 2.5, just before the target.
  const int links = engine::toIntFloor(way.length() / spriteScale.y);
  line->setEnabled(links > 0);
  // Also leaves before way.unit(), which has no direction to give when both positions are equal.
  if (links <= 0) return;
  line->inWorld = true;
  line->points = {from, from + way.unit() * (spriteScale.y * float(links))};
  line->widthStart = line->widthEnd = spriteScale.x;
  line->textureLength = 1;
  if (!line->picture)
    engine::log::repeatedError(object().name + "'s Mesh Renderer has no material!");
}
