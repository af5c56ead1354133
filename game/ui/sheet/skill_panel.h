#pragma once

#include "engine/core/component.h"
#include "game/heroes/forward.h"
#include "game/skills/forward.h"

class CharacterStatsManager;
class ChoseCharsManager;
class CraftingForgeUI_SkillStat;
class SkillHolder;

// Shows what a skill does now and at its next level, and the price of that. The screen that uses it
// connects the three buttons.
class CharSkillDetails : public engine::Component {
 public:
  // The screen that uses this panel: one of them is empty
  engine::Ref<ChoseCharsManager> ChoseCharsScreen_CCM;
  engine::Ref<CharacterStatsManager> InGame_CSM;

  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Label> title, description;

  // Buying and choosing
  engine::Ref<engine::Label> upgrade;  // names the building needed for the next level
  engine::Ref<engine::Button> BuyButton, SelectButton, btn_replaceSkill;
  engine::Ref<engine::Label> buyButText, buyButText_price;
  engine::Ref<engine::Label> buyButText_customSkill;  // for skills that grow with an attribute
  engine::Ref<engine::Image> buyButtom_pointsIcon, selectButIcon;
  engine::Ref<engine::Picture> skillSelect_on, skillSelect_off;
  engine::Colour skillColor_selected, skillColor_def;

  // Effects. The parent of each `label_skillState` label is a fixed row.
  engine::Ref<engine::ScrollView> scrollView;
  engine::Ref<engine::SceneObject> upgradesRoot, upgradeStatTemplate, skillState_powerAttack;
  engine::Ref<engine::Label> label_skillState_mp, label_skillState_speed, label_skillState_damage;
  engine::Ref<engine::Label> manaCaption;
  engine::Ref<engine::Image> img_skillState_damage_1, img_skillState_damage_2;
  engine::Ref<engine::Button> btnChargeToggle;
  engine::Ref<engine::Image> chargeFrame, chargeIcon;

  // State
  SkillHolder* skillHolder = nullptr;  // belongs to the screen
  bool showCharge = false;             // shows the charged attacks instead of the normal one
  bool showFullDescription = true;

  // maxLvl: level of the class's building.
  void Initialize(engine::Ref<Character> character, SkillHolder* holder, int availablePoints,
                  int maxLvl);
  void UpdateReplaceSkillBtn(bool showBtn);
  int PriceValue() const;
  void UpgradeSkill();
  void Toggle_ShowFullDescription();
  void Toggle_ShowCharge();
  void Btn_ChangeLvl(bool up);
  void Save() const;

  void created() override;
  void frame() override;

 private:
  engine::Ref<Character> heroInRun() const;
  void redraw();
  void drawHeader(int lvl);
  void drawSelectButton();
  void drawPurchase(int availablePoints, int maxLvl);
  void offer(const char* captionTerm, int availablePoints);
  void requireBuilding(int lvl);
  void SetCantUpgradeState();
  void SetCustomSkill();
  void drawChargeToggle(int lvl);

  void drawLines(const Character& hero, int lvl);
  CraftingForgeUI_SkillStat& addLine();
  void drawStates(const Character& hero, int lvl);
  void drawPrice(const Character& hero, int lvl);
  void drawDamage(const Character& hero, int lvl);
  void drawCharges(int lvl, bool& powerAttack);
  void drawOnActivate(const SkillDamageInjectContainer& injector, int lvl);
  void DrawSkillLvl(const SkillLvl& skillLvl, int lvl, bool& powerAttack, int summonLvl);
};
