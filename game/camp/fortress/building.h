#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/animation/tween.h"
#include "engine/core/component.h"

class DialogueGraph;

// A building of the fortress, on its tile. Other code reads its level from the key "bld_" + nameID.
class Building : public engine::Component {
 public:
  // Determines prices and descriptions. `character` is for the buildings of hero classes.
  NESTED_ENUM(UpdTypes, auto_ = 0, manual = 1, character = 2)
  struct BuildingLvl {  // upgrade to the next level
    int price = 0;
    std::string upgradeValue;  // shown in the text of that level
  };

  std::string nameID;
  std::string _localizationID;
  engine::Ref<engine::Picture> icon;
  std::vector<BuildingLvl> levels{1};
  std::vector<engine::Ref<engine::SceneObject>> corridor;  // shown once the building exists
  engine::Colour canUpgradeColor{1, 0.4f, 0, 0.6f}, fullUpgradeColor{0, 0.3f, 1, 0.6f}, defColor;
  UpdTypes updType = UpdTypes::manual;
  engine::Ref<Building> Parent;  // must be built first; empty: cannot be built here
  int maxAutoLvl = 100;
  int autoLvl_defPrice = 500;
  int autoLvl_priceStep = 300;
  float autoLvl_lvlBonusStep = 3;
  std::string upgd_prev, upgd_post;  // before and after the value
  engine::Ref<engine::Picture> unlock_preview, unlock_preview_RU, unlock_preview_UK;
  engine::LocalText unlock_title, unlock_description;
  engine::Event<> event_onPressDialogueButton;  // for a building without dialogues
  engine::Ref<DialogueGraph> dialogue_onBuild;  // played only once
  int dialogueOnBuild_targetLvl = 0;
  engine::Ref<DialogueGraph> dialogue_main;
  engine::Ref<engine::Sound> sfx_build, sfx_upgrade;
  float defScale = 1;

  // Parts of the tile
  engine::Ref<engine::Image> iconImage, colorMod;  // picture, and coloured frame
  engine::Ref<engine::SceneObject> badge;          // contains the level
  engine::Ref<engine::Label> txt;
  engine::Ref<engine::SceneObject> PlusIcon, padlock, chosen, DialogueIcon;

  int lvl = 0;  // 0: not built

  void created() override;
  void destroyed() override;

  int highestLevel() const;
  bool isComplete() const { return lvl >= highestLevel(); }
  bool canBeBuilt() const { return lvl == 0 && Parent && Parent->lvl > 0; }
  int price() const;  // price of the next level; 0 if there is none
  bool isAffordable() const;

  void LoadBuildingPrefs();
  void SaveBuildingPrefs();
  void LoadBuilding();  // updates the tile
  void UpBuilding();
  void TryShowUnlock();
  std::string GetLocalizedTitle() const;
  std::string GetLocalizedDescription() const;
  std::string GetLocalizedUpgrade(int level, const std::string& altUpgradeValue) const;

  bool HasAvailableDialogue(bool onlyImportant) const;
  bool hasBuildDialogue() const;  // that the player has not heard yet
  void UpdateDialogueIcon();
  void StartDialogueBtnAnimation();
  void StopDialogueBtnAnimation();
  void SizeOfIcon();

  // For developers: ignore price and limit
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
