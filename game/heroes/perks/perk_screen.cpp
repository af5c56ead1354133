#include "game/heroes/perks/perk_screen.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

ASSET(PassiveSkillsUI_Data, spriteCard_common, spriteCard_rare, spriteCard_bonus,
      spriteCard_synergy, spriteCard_class_Warrior, spriteCard_class_Archer,
      spriteCard_class_Wizard, spriteCard_class_Hunter, spriteCard_class_Berserker,
      spriteCard_class_Necromancer, glowMaterial_1, glowMaterial_2, glowMaterial_synergy,
      particleColor_lvl4_main, particleColor_lvl4_secondary, particleColor_lvl5_main,
      particleColor_lvl5_secondary, particleColor_synergy_main, particleColor_synergy_secondary,
      sfx_OnShowed, sfx_OnHide, sfx_OnSelect, sfx_OnSelect_synergy, sfx_OnSelect_lvl4,
      sfx_OnSelect_lvl5, sfx_OnSelect_bonus, sfx_OnActivate_normal, sfx_OnActivate_lvl4,
      sfx_OnActivate_lvl5, sfx_OnActivate_synergy, sfx_OnActivate_bonus, sfx_ChangeLvl)

COMPONENT(PassiveSkillsUI, Content, img_bg, txt_header, txt_header2, skillsUI, DefaultSelection,
          useIconAnimations, actualSkillsPreview, actualCard_BG, actualSkillCard, data,
          customCards_characters, _warningPopup, _btn_skipSelection, _btn_refreshSkillsList,
          OnSelectSkill, DeselectAll, ActivateSkill, Button_RefreshSkillsList, Button_SkipSelection,
          HideSkillPreview)

engine::Ref<PassiveSkillsUI> PassiveSkillsUI::Instance;

void PassiveSkillsUI::created() { UNBUILT(); }

void PassiveSkillsUI::frame() { UNBUILT(); }

void PassiveSkillsUI::Initialize() { UNBUILT(); }

bool PassiveSkillsUI::isActive() { return UNBUILT(); }

void PassiveSkillsUI::SetData(engine::Ref<Character> character,
                              std::vector<engine::Ref<Perk>> perks) {
  UNBUILT();
}

void PassiveSkillsUI::SetData(engine::Ref<Character> character,
                              std::vector<engine::Ref<CustomCardData>> skills,
                              const std::string& headerMain, const std::string& headerSecond) {
  UNBUILT();
}

void PassiveSkillsUI::ResetUI() { UNBUILT(); }

void PassiveSkillsUI::ShowUI() { UNBUILT(); }

std::vector<int> PassiveSkillsUI::GetShowedPerks() const { return UNBUILT(); }

int PassiveSkillsUI::GetAvailableSlotsCount() const { return UNBUILT(); }

void PassiveSkillsUI::OnSelectSkill(int index) { UNBUILT(); }

void PassiveSkillsUI::DeselectAll() { UNBUILT(); }

void PassiveSkillsUI::ActivateSkill(int index) { UNBUILT(); }

void PassiveSkillsUI::SelectRandomSkill() { UNBUILT(); }

void PassiveSkillsUI::HideScreenUI(int index) { UNBUILT(); }

void PassiveSkillsUI::HideScreenUI_Cards(int index, std::function<void()> onComplete,
                                         bool resetTimeScale) {
  UNBUILT();
}

void PassiveSkillsUI::Button_RefreshSkillsList() { UNBUILT(); }

void PassiveSkillsUI::Button_SkipSelection() { UNBUILT(); }

void PassiveSkillsUI::ShowSkillPreview(int j, bool ignoreShowed, bool permanentBonus) { UNBUILT(); }

void PassiveSkillsUI::HideSkillPreview() { UNBUILT(); }

void PassiveSkillsUI::DrawSkillsPreview(bool show) { UNBUILT(); }
