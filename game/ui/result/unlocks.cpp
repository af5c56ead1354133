#include "game/ui/result/unlocks.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(UnlockParams, color_imgHeader, color_imgBody, color_imgIconBG, size_particlesBG_1,
       size_particlesBG_2, color_particlesBG_1, color_particlesBG_2, color_particlesIcon,
       showEmitter, color_emitter, texture_emitter, sfx_onShow)
COMPONENT(UnlockSkillScreen, pi_backgroundEffect_1, pi_backgroundEffect_2, pi_underIconEffect,
          pi_emitter, txt_mainHeader, txt_objTitle, txt_objDescription, img_header, img_body,
          img_iconBG, img_icon, sfx_onClick, unlockParams_newShopRecipe, unlockParams_towerMod,
          unlockParams_petSkill, unlockParams_newPetFounded, StopParticles, EnableParticles,
          PlaySFX_OnClick)

void UnlockParams::Activate(engine::Ref<engine::Particles> background1,
                            engine::Ref<engine::Particles> background2,
                            engine::Ref<engine::Particles> underIcon,
                            engine::Ref<engine::Particles> emitter,
                            engine::Ref<engine::Image> header, engine::Ref<engine::Image> body,
                            engine::Ref<engine::Image> iconBackground) const {
  UNBUILT();
}

void UnlockParams::SetColors(engine::Colour header, engine::Colour body,
                             engine::Colour iconBackground) {
  UNBUILT();
}

void UnlockSkillScreen::ShowUnlock(engine::Ref<IUnlockData> unlock) { UNBUILT(); }

void UnlockSkillScreen::ShowUnlock(engine::Ref<SO_Item> newBlueprint) { UNBUILT(); }

void UnlockSkillScreen::ShowUnlock(engine::Ref<::PetSkill> newPetSkill) { UNBUILT(); }

void UnlockSkillScreen::ShowUnlock(engine::Ref<TowerMod> newTowerMod) { UNBUILT(); }

void UnlockSkillScreen::ShowUnlock(engine::Ref<MobPet> newPetUnlocked) { UNBUILT(); }

void UnlockSkillScreen::ShowUnlock(engine::Ref<engine::Picture> icon, const std::string& title,
                                   const std::string& description, UnlocksTypes type) {
  UNBUILT();
}

void UnlockSkillScreen::StopParticles() { UNBUILT(); }

void UnlockSkillScreen::EnableParticles() { UNBUILT(); }

void UnlockSkillScreen::PlaySFX_OnClick() { UNBUILT(); }
