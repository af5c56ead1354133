#pragma once

#include <string>

#include "engine/core/component.h"
#include "game/combat/forward.h"
#include "game/items/forward.h"

// The icon of an effect, with a countdown.
class EffectIcon : public engine::Component {
 public:
  engine::Ref<IEffect> effect;
  bool isOfItem = false;  // effects of gear have no countdown
  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Label> CD;
  float timeCD = 0;  // seconds last shown
  int count = 0;
  std::string ID;  // kind of effect

  static std::string idOf(const IEffect& effect);

  void Init(engine::Ref<IEffect> effect);
  void Init(engine::Ref<IEffect> effect, bool showTime);
  void Init(engine::Ref<ItemEffectArtifact> itemEffect);
  void Init(engine::Ref<ItemEffectArmor> itemEffect);
  void Init(engine::Ref<ItemEffectWeapon> itemEffect);
  void FixedUpdateMethod();
  bool Equals(const EffectIcon& other) const;

 private:
  void showItem(const ItemEffect& itemEffect, engine::Ref<engine::Picture> picture);
};
