#pragma once

#include <functional>

#include "engine/core/component.h"
#include "game/heroes/forward.h"

// One of a hero's perk slots: filled, free or locked.
class UI_PassiveSkillPreview : public engine::Component {
 public:
  engine::Ref<engine::Image> img_bg, img_icon, img_lockIcon;
  engine::Ref<engine::Label> label_lvl;                                 // its parent is the badge
  engine::Ref<engine::SceneObject> obj_enableLines, linesCustomParent;  // either may be none
  engine::Colour col_normal{1, 1, 1, 0.5f}, col_lvl2, col_lvl3, col_lvl4, col_lvl5;
  engine::Colour col_empty{1, 1, 1, 0.2f}, col_bgNormal{0.8f, 0.8f, 0.8f, 0.05f};

  void Initialize(engine::Ref<PassiveSkill> passiveSkill);  // none: empty
  void ShowLockIcon(bool show);
  void onPress(std::function<void()> action);  // in place of the last; none: arrows pass it by
};

// A row that tells of a hero's perk, or of a bonus that he has for good.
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
