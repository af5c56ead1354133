#pragma once

#include "engine/core/component.h"
#include "game/combat/forward.h"
#include "game/heroes/forward.h"
#include "game/ui/hud/stats_bar.h"

// Shows whom a hero is fighting: name, level, type and health.
class PlayerTargetStatsUI : public engine::Component {
 public:
  StatsBar hpBar_1;
  StatsBar hpBar_2;
  engine::Ref<engine::Label> txt_targetName;
  engine::Ref<engine::Label> txt_targetClass;
  engine::Ref<engine::Image> img_targetIcon;
  engine::Ref<engine::Image> img_preyIcon;
  engine::Ref<engine::Image> bar_status_poison;

  engine::Ref<Creature> _cachedTarget;  // the texts show this target, at `_cachedLvl`
  int _cachedLvl = 0;
  engine::Ref<engine::RectTransform> _rect;
  engine::Ref<Character> _character;  // the hero whose target is shown

  void UpdateStats(engine::Ref<Creature> target);  // empty: hides the frame
  void SetCharacter(engine::Ref<Character> character) { _character = character; }
  engine::RectTransform& Rect();

 private:
  void describe(Creature& target);
};
