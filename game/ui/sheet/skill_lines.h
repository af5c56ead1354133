#pragma once

#include <functional>

#include "engine/core/component.h"
#include "game/items/forward.h"
#include "game/skills/forward.h"

class CharacterStatsManager;
class CraftingForgeUI_SkillStat;
class SkillHolder;

// The skill of one slot on the character sheet. In the long form, it shows its main value and the
// button for the next level. In the short form, it is a tab above the details.
class SkillPreviewInGame : public engine::Component {
 public:
  engine::Ref<engine::Label> label_skillTitle;
  engine::Ref<engine::Image> img_icon;
  engine::Ref<CraftingForgeUI_SkillStat> skillStat;
  engine::Ref<engine::Image> img_selected;
  engine::Ref<engine::Button> btn_upgrade;
  engine::Ref<engine::Label> label_upgradePrice;
  engine::Ref<engine::Image> img_upgradePlus, img_upgradeGamepadIcon;
  engine::Ref<CharacterStatsManager> InGame_CSM;
  engine::Ref<engine::Sound> sfx_openLongLine, sfx_closeLongLine;
  std::vector<engine::Ref<engine::SceneObject>> onlyWhenLong;

  // State
  SkillHolder* skillHolder = nullptr;  // belongs to the hero's controller
  bool longLine = true;

  void Initialize(SkillHolder* holder, int curSkillPoints, int maxLvl);
  void ReloadOnChangeLineState(bool newState, int curSkillPoints, int maxLvl);
  void UpdateSelectedState(bool activate);
  void Btn_ChangeLineState();
  void Btn_UpgradeSkill();
  void Save() const;
  engine::Ref<CraftingForgeUI_SkillStat> GetStat() const { return skillStat; }
  int PriceValue() const;

  void frame() override;

 private:
  int shownLevel() const;
  void ReloadTitle(bool selectTitle);
  void ReloadStat();
  void ReloadUpgradeButton(int points, int maxLvl, bool forceDisable);
};

// A skill that can replace the one in a slot.
class SelectSkill_ListItem : public engine::Component {
 public:
  engine::Ref<engine::Image> img_skillPreview;
  engine::Ref<engine::Image> img_itemPreview;  // its parent is the frame
  engine::Ref<engine::Label> label_title;
  engine::Colour color_isSelected, color_normal;
  std::function<void()> OnPress;

  // itemSource: the item with this skill; empty for a learnt one.
  void Initialize(engine::Ref<CharacterSkill> skill, int lvl, engine::Ref<SO_Item> itemSource,
                  std::function<void()> onPress);
  void SetIsSelected(bool isSelected);
  void Btn_OnClick();
};
