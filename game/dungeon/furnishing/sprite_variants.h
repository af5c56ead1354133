#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/foundation/constants.h"

namespace engine {
class Clip;
}

// Shows one of several pictures.
class RandomSprite : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Picture>> spriteList;
  bool randomOnEnable = false;  // chooses again each time, not only once
  engine::Ref<engine::Sprite> SR;
  engine::Ref<engine::Sprite> alternative;  // shows the same number from altSpriteList
  std::vector<engine::Ref<engine::Picture>> altSpriteList;
  int randomIndexCache = -1;

  void created() override { Randomize(); }
  void enabled() override;
  void Randomize();
};

// Plays one of several clips, so that things of a kind do not move in step.
class RandomAnimation : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Clip>> animations;  // must belong to its clip player
  bool playOnEnable = true;                           // false: once, when created
  bool randomTimeOffset = true;

  void created() override;
  void enabled() override;
  void PlayRandom();
};

// Turns its object by a random angle.
class RandomRotationOnStart : public engine::Component {
 public:
  void started() override;
};

// Resets its direction in the world, however its parent was turned.
class ResetRotationOnStart : public engine::Component {
 public:
  engine::Vec3 rotation;  // degrees; only z turns a picture

  void started() override;
};

// Shows the picture of the land that the heroes are in, or come from.
class SpriteForLocation : public engine::Component {
 public:
  using Pictures = std::vector<engine::Ref<engine::Picture>>;

  Pictures sprites_Catacombs, sprites_Crypt, sprites_Prison, sprites_Garden, sprites_Hill,
      sprites_Borderlands, sprites_Grotto;
  std::string next;  // scene of the location; empty: the current one
  c::MapTypes location = c::MapTypes::CATACOMBS;
  int fails = 0;  // attempts to find the location
  engine::Ref<engine::Sprite> SR;

  void started() override { Init(); }
  void Init();
  void Replace();
};

// A piece of a carpet or a platform: an edge, a corner or the middle, by its neighbours.
class SpriteOverride : public engine::Component {
 public:
  using Pictures = std::vector<engine::Ref<engine::Picture>>;

  Pictures defaults, TopLeftSprites, TopSprites, TopRightSprites, LeftSprites, RightSprites,
      DownLeftSprites, DownSprites, DownRightSprites, SingleSprites;
  bool inited = false;

  void created() override;
  void started() override;
  void Initialize();
};

// Lists these pieces. When no more are added, it lets each choose its picture.
class SpriteOverrideManager : public engine::Component {
 public:
  static engine::Ref<SpriteOverrideManager> Instance;

  std::map<engine::Int2, engine::Ref<SpriteOverride>> dictionary;  // by position, in half cells
  bool defaultInitFinished = false;
  engine::RoutineHandle tempCoroutine;

  void created() override;
  void AddToDictionary(engine::Vec2 position, engine::Ref<SpriteOverride> piece);
  void UpdateAfterDelayRequest();
  engine::Routine UpdateAfterDelay(float delay);

 private:
  void refresh();
};

// A chain or a rope of whole links, from its object to another one.
class SpriteLine : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> ConnectTo;
  bool UpdateChain = true;
  engine::Vec2 spriteScale{1, 1};                   // width, and length of a link
  engine::Ref<engine::SceneObject> spriteRenderer;  // has the line that is drawn

  void frame() override;
};
