#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/camp/kinds.h"
#include "game/monsters/forward.h"

class ChoseCharsManager;
class PetSkillPreview;
class PetSkillsShop;

// For upgrading a hero's companion. Part of the hero screen and of the trapper's window.
class PetUI_controller : public engine::Component {
 public:
  NESTED_ENUM(Stats, hp = 0, dmg = 1, def = 2)
  static inline engine::Ref<PetUI_controller> Instance;  // the one created last

  // The companion
  engine::Ref<engine::Image> icon;  // its parent gets the focus
  engine::Ref<engine::Label> lvl, Title;

  // By Stats
  std::vector<engine::Ref<engine::Label>> stats_value, stats_percent, stats_price, stats_plus;
  std::vector<engine::Ref<engine::Slider>> stats_slider;
  std::vector<engine::Ref<engine::Button>> upd_buttons;

  // Skills
  std::vector<engine::Ref<PetSkillPreview>> petSkillPreviews;  // by slot
  engine::Colour petSkillTextColor_lvl, petSkillTextColor_locked{0.65f, 0.62f, 0.6f, 1};
  engine::Ref<engine::SceneObject> container_skills, container_lvlProgress;
  engine::Ref<engine::Image> img_lvlFill;
  std::vector<engine::Ref<engine::Image>> img_lvlsArray;  // one for every ten levels
  engine::Colour imgLvlColor_unlocked, imgLvlColor_locked{0.35f, 0.32f, 0.4f, 1};
  engine::Ref<engine::Label> txt_skillsRequiredBuilding;

  engine::Ref<ChoseCharsManager> CCManager;  // empty in the camp
  engine::Ref<PetSkillsShop> PPShop;
  engine::Ref<engine::Sound> sfx_onUpgradeLvl;

  // State
  Pets curPet = Pets::dog;
  engine::Ref<MobPet> loadedPet;  // empty: no companion

  void created() override { Instance = this; }
  engine::Ref<MobPet> GetLoadedPet() const { return loadedPet; }
  const std::vector<engine::Ref<PetSkillPreview>>& GetPetSkillsBtns() const {
    return petSkillPreviews;
  }
  int classIndex() const;

  void CheckMyPet();  // shows the current hero's companion
  void SelectPet(int pet);
  void SelectPet();  // shows that there is no companion
  void DrawPetSkills();
  void CheckUPD();  // updates what the hero's points can buy
  void UpdatePetSkills_CanUpgradeStatus();
  void Upd(int index);
  void ResetCurrentPet();
  void Btn_PetSkillShop(int index);

  static void ReduceStatLvl(int index, int curPet, int classIndex, bool showPopup, int value);
  // Updates the free points on the hero screen. In the camp, `screen` is empty: updates the hero.
  static void refreshPoints(const engine::Ref<ChoseCharsManager>& screen, int heroClass);

 private:
  void drawStats();
  void drawSlot(std::size_t slot, int building);
};
