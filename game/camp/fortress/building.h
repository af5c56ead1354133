#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/animation/tween.h"
#include "engine/core/component.h"

class DialogueGraph;

// A building of the camp, on its tile. The rest of the game reads its level under "bld_" + nameID.
class Building : public engine::Component {
 public:
  // How levels are priced and described. Those of `character` belong to the classes of heroes.
  NESTED_ENUM(UpdTypes, auto_ = 0, manual = 1, character = 2)
  struct BuildingLvl {  // the step to the next level
    int price = 0;
    std::string upgradeValue;  // shown in the text of that level
  };

  // Authored
  std::string nameID;
  std::string _localizationID;
  engine::Ref<engine::Picture> icon;
  std::vector<BuildingLvl> levels{1};
  std::vector<engine::Ref<engine::SceneObject>> corridor;  // shown once it stands
  engine::Colour canUpgradeColor{1, 0.4f, 0, 0.6f}, fullUpgradeColor{0, 0.3f, 1, 0.6f}, defColor;
  UpdTypes updType = UpdTypes::manual;
  engine::Ref<Building> Parent;  // none: it is never built here
  int maxAutoLvl = 100;
  int autoLvl_defPrice = 500;
  int autoLvl_priceStep = 300;
  float autoLvl_lvlBonusStep = 3;
  std::string upgd_prev, upgd_post;  // around the value
  engine::Ref<engine::Picture> unlock_preview, unlock_preview_RU, unlock_preview_UK;
  engine::LocalText unlock_title, unlock_description;
  engine::Event<> event_onPressDialogueButton;  // of a building without dialogues
  engine::Ref<DialogueGraph> dialogue_onBuild;  // once
  int dialogueOnBuild_targetLvl = 0;
  engine::Ref<DialogueGraph> dialogue_main;
  engine::Ref<engine::Sound> sfx_build, sfx_upgrade;
  float defScale = 1;

  // Parts of the tile
  engine::Ref<engine::Image> iconImage, colorMod;  // the picture, and the tinted frame
  engine::Ref<engine::SceneObject> badge;          // with the level
  engine::Ref<engine::Label> txt;
  engine::Ref<engine::SceneObject> PlusIcon, padlock, chosen, DialogueIcon;

  // State
  int lvl = 0;  // 0: not built

  void created() override;
  void destroyed() override;

  int highestLevel() const;
  bool isComplete() const { return lvl >= highestLevel(); }
  bool canBeBuilt() const { return lvl == 0 && Parent && Parent->lvl > 0; }
  int price() const;  // of the next level; 0: there is none
  bool isAffordable() const;

  void LoadBuildingPrefs();
  void SaveBuildingPrefs();
  void LoadBuilding();  // draws the tile
  void UpBuilding();
  void TryShowUnlock();
  std::string GetLocalizedTitle() const;
  std::string GetLocalizedDescription() const;
  std::string GetLocalizedUpgrade(int level, const std::string& altUpgradeValue) const;

  bool HasAvailableDialogue(bool onlyImportant) const;
  bool hasBuildDialogue() const;  // which nobody has heard yet
  void UpdateDialogueIcon();
  void StartDialogueBtnAnimation();
  void StopDialogueBtnAnimation();
  void SizeOfIcon();

  // For developers: without price or limit
  void TestLvl_Minus();
  void TestLvl_Plus();

 private:
  void drawStanding();
  void drawBuildable();
  void drawLocked();
  void grantAchievements() const;
  engine::Routine pulse(engine::Ref<engine::SceneObject> part, float speed);

  engine::Tween dialogueBtnTween_;
};
