#pragma once

#include <functional>

#include "engine/core/component.h"
#include "game/heroes/forward.h"

// A perk slot of a hero: filled, free or locked.
class UI_PassiveSkillPreview : public engine::Component {
 public:
  engine::Ref<engine::Image> img_bg, img_icon, img_lockIcon;
  engine::Ref<engine::Label> label_lvl;                                 // its parent is the badge
  engine::Ref<engine::SceneObject> obj_enableLines, linesCustomParent;  // each may be empty
  engine::Colour col_normal{1, 1, 1, 0.5f}, col_lvl2, col_lvl3, col_lvl4, col_lvl5;
  engine::Colour col_empty{1, 1, 1, 0.2f}, col_bgNormal{0.8f, 0.8f, 0.8f, 0.05f};

  void Initialize(engine::Ref<PassiveSkill> passiveSkill);  // empty: a free slot
  void ShowLockIcon(bool show);
  void onPress(std::function<void()> action);  // empty: arrow keys skip the slot
};

// A row that describes a perk or a permanent bonus of a hero.
class UI_PassiveSkill_Inventory : public engine::Component {
 public:
  engine::Ref<engine::Label> label_title, label_descr;
  engine::Ref<engine::Image> img_preview;

  void Initialize(engine::Ref<Character> character, int index);
  void InitializePermanentBonus(engine::Ref<Character> character, int index);
  void ShowPreview();

 private:
  engine::Ref<Character> _character;
  int _index = 0;
  bool permanentBonus = false;
};
