#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/camp/forward.h"
#include "game/flow/forward.h"
#include "game/items/forward.h"
#include "game/monsters/forward.h"
#include "game/ui/kinds.h"
#include "game/ui/result/unlock_data.h"

// The look of the unlock screen for one type of unlock.
struct UnlockParams {
  engine::Colour32 color_imgHeader;
  engine::Colour32 color_imgBody;
  engine::Colour32 color_imgIconBG;
  int size_particlesBG_1 = 1000;
  engine::Vec3 size_particlesBG_2{900, 100, 100};
  engine::Colour32 color_particlesBG_1;
  engine::Colour32 color_particlesBG_2;
  engine::Colour32 color_particlesIcon;
  bool showEmitter = false;
  std::vector<engine::Colour> color_emitter;  // over the lifetime of a particle
  engine::Ref<engine::Picture> texture_emitter;
  engine::Ref<engine::Sound> sfx_onShow;

  void Activate(engine::Ref<engine::Particles> background1,
                engine::Ref<engine::Particles> background2,
                engine::Ref<engine::Particles> underIcon, engine::Ref<engine::Particles> emitter,
                engine::Ref<engine::Image> header, engine::Ref<engine::Image> body,
                engine::Ref<engine::Image> iconBackground) const;
  void SetColors(engine::Colour header, engine::Colour body, engine::Colour iconBackground);
};

// Shows what the player has just unlocked.
class UnlockSkillScreen : public engine::Component {
 public:
  using UnlocksTypes = ::UnlocksTypes;

  engine::Ref<engine::Particles> pi_backgroundEffect_1;
  engine::Ref<engine::Particles> pi_backgroundEffect_2;
  engine::Ref<engine::Particles> pi_underIconEffect;
  engine::Ref<engine::Particles> pi_emitter;
  engine::Ref<engine::Label> txt_mainHeader;
  engine::Ref<engine::Label> txt_objTitle;
  engine::Ref<engine::Label> txt_objDescription;
  engine::Ref<engine::Image> img_header;
  engine::Ref<engine::Image> img_body;
  engine::Ref<engine::Image> img_iconBG;
  engine::Ref<engine::Image> img_icon;
  engine::Ref<engine::Sound> sfx_onClick;
  UnlockParams unlockParams_newShopRecipe;
  UnlockParams unlockParams_towerMod;
  UnlockParams unlockParams_petSkill;
  UnlockParams unlockParams_newPetFounded;

  void ShowUnlock(engine::Ref<IUnlockData> unlock);
  void ShowUnlock(engine::Ref<SO_Item> newBlueprint);
  void ShowUnlock(engine::Ref<::PetSkill> newPetSkill);
  void ShowUnlock(engine::Ref<TowerMod> newTowerMod);
  void ShowUnlock(engine::Ref<MobPet> newPetUnlocked);
  void ShowUnlock(engine::Ref<engine::Picture> icon, const std::string& title,
                  const std::string& description, UnlocksTypes type);
  void StopParticles();
  void EnableParticles();
  void PlaySFX_OnClick();
};

class SetChildIndex : public engine::Component {
 public:
  bool setAsLast = false;

  void started() override;
};

// Returns what keys such as "ir^Items/Weapons/mace" refer to, without duplicates or invalid keys.
std::vector<engine::Ref<IUnlockData>> findUnlocks(const std::vector<std::string>& keys);
