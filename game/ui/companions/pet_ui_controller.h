#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/camp/kinds.h"
#include "game/monsters/forward.h"

class ChoseCharsManager;
class PetSkillPreview;
class PetSkillsShop;

// The screen on which a hero's companion gets stronger and learns: on the hero screen, and in the
// trapper's window.
class PetUI_controller : public engine::Component {
 public:
  NESTED_ENUM(Stats, hp = 0, dmg = 1, def = 2)
  static inline engine::Ref<PetUI_controller> Instance;  // the last one

  // Who he is
  engine::Ref<engine::Image> icon;  // its parent gets the focus
  engine::Ref<engine::Label> lvl, Title;

  // By Stats
  std::vector<engine::Ref<engine::Label>> stats_value, stats_percent, stats_price, stats_plus;
  std::vector<engine::Ref<engine::Slider>> stats_slider;
  std::vector<engine::Ref<engine::Button>> upd_buttons;

  // What he has learnt
  std::vector<engine::Ref<PetSkillPreview>> petSkillPreviews;  // by slot
  engine::Colour petSkillTextColor_lvl, petSkillTextColor_locked{0.65f, 0.62f, 0.6f, 1};
  engine::Ref<engine::SceneObject> container_skills, container_lvlProgress;
  engine::Ref<engine::Image> img_lvlFill;
  std::vector<engine::Ref<engine::Image>> img_lvlsArray;  // a mark every ten levels
  engine::Colour imgLvlColor_unlocked, imgLvlColor_locked{0.35f, 0.32f, 0.4f, 1};
  engine::Ref<engine::Label> txt_skillsRequiredBuilding;

  engine::Ref<ChoseCharsManager> CCManager;  // none in the camp
  engine::Ref<PetSkillsShop> PPShop;
  engine::Ref<engine::Sound> sfx_onUpgradeLvl;

  // State
  Pets curPet = Pets::dog;
  engine::Ref<MobPet> loadedPet;  // none: nobody comes along

  void created() override { Instance = this; }
  engine::Ref<MobPet> GetLoadedPet() const { return loadedPet; }
  const std::vector<engine::Ref<PetSkillPreview>>& GetPetSkillsBtns() const {
    return petSkillPreviews;
  }
  int classIndex() const;

  void CheckMyPet();  // shows the companion of the hero who is being prepared
  void SelectPet(int pet);
  void SelectPet();  // nobody
  void DrawPetSkills();
  void CheckUPD();  // what his points can buy
  void UpdatePetSkills_CanUpgradeStatus();
  void Upd(int index);
  void ResetCurrentPet();
  void Btn_PetSkillShop(int index);

  static void ReduceStatLvl(int index, int curPet, int classIndex, bool showPopup, int value);
  // Whoever shows a hero's free points reads them again. Without a screen he is in the camp.
  static void refreshPoints(const engine::Ref<ChoseCharsManager>& screen, int heroClass);

 private:
  void drawStats();
  void drawSlot(std::size_t slot, int building);
};
