#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/camp/forward.h"
#include "game/monsters/forward.h"

class ChoseCharsManager;
class ShopCellObject;

// A skill slot of the selected companion.
class PetSkillPreview : public engine::Component {
 public:
  int skillIndex = 0;
  engine::Ref<engine::Image> img_lockIcon, img_icon;
  engine::Ref<engine::Label> txt_info;
  engine::Ref<engine::SceneObject> obj_plusCanUpgrade;

  // `newText` is the skill's level, or the companion's level at which the slot opens.
  void Initialize(engine::Ref<engine::Picture> icon, bool isLocked, const std::string& newText,
                  engine::Colour textColor);
  void ShowPlusCanUpgrade(bool show);
  static std::string RomanNumerals(int value);  // 0 is "I"
  void Btn_OnPress();
};

// Where companions learn skills: a list for each slot, and a window for the selected skill.
class PetSkillsShop : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> shopSlotTemplate;

  // The list
  engine::Ref<engine::SceneObject> shopContainer, shopSlotsRoot;
  engine::Ref<engine::Label> txt_foundCounter;
  engine::Ref<engine::ScrollView> scrollRect;

  // The selected skill: its current and its next level
  engine::Ref<engine::SceneObject> selectSkillContainer;
  engine::Ref<engine::Button> shopCell_selectSkillButton, shopCell_upgradeSkillButton;
  engine::Ref<ShopCellObject> shopCell_selectSkill, shopCell_upgradeSkill;
  engine::Ref<engine::Image> img_selectOrUpgradeArrow;
  engine::Int2 upgradeDefOffset{300, 60};  // distance of the two buttons from the middle

  engine::Ref<engine::Sound> sfx_OnSelect, sfx_OnBuy, sfx_OnUpgrade, sfx_OnShowSkillMenu,
      sfx_OnShow, sfx_OnHide;
  engine::Ref<ChoseCharsManager> CCM;  // empty in the camp

  // State
  engine::Ref<MobPet> currentPet;
  int creatureSlotIndex = 0;                       // slot whose list is open
  std::vector<engine::Ref<PetSkill>> skillsArray;  // all skills that can be learnt

  void created() override;
  void frame() override;
  bool IsActive() const;
  int classIndex() const;
  void SetPet(engine::Ref<MobPet> pet) { currentPet = pet; }
  void LoadCurrentPetSkills();

  void ShowShop(int slotIndex);
  void Close(bool playSFX);
  void Btn_Close() { Close(true); }
  void SelectSkillEvent(int index);
  void SelectSkillEvent(engine::Ref<PetSkill> skill, int lvl, bool isDefault);
  void HideSkill();
  void Btn_BuyNewSkill(engine::Ref<PetSkill> skill, int slotIndex, int newLvl);
  void Btn_SelectSkill(engine::Ref<PetSkill> skill, int slotIndex, int lvl);

 private:
  bool holds(int slot, const PetSkill& skill) const;
  bool canPay(const PetSkill& skill, int lvl) const;
  void showPrice(ShopCellObject& cell, const PetSkill& skill, int lvl) const;
  void addSkill(const engine::Ref<PetSkill>& skill);
  void clearSlotsFor(const PetSkill& skill, int slotIndex);
  void pay(const PetSkill& skill, int lvl);
  void finish(const engine::Ref<engine::Sound>& clip);
};
