/*
 * Defines the methods of CharacterStatsUI and registers its members with COMPONENT. Each method
 * body consists of UNBUILT(), so no call here reads or changes the bars, buttons or overlays.
 */
#include "game/ui/character_stats_ui.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

// The list holds methods as well as fields: Btn_HealMe, Btn_CreatePortal and Btn_UseObject are
// defined below, so renaming one means changing it here too. Names that differ only in case, such
// as btn_useObject and Btn_UseObject, are separate entries.
COMPONENT(CharacterStatsUI, img_classIcon, img_classIconBgColors, HpBar, MpBar, XpBar, SpecialBar,
          BleedBar, PoisonBar, PertificationBar, txt_hasNewItem, txt_skillPoints, _buffsRoot,
          color_resetHP, btn_useObject, txt_useObject, txt_useObjectTip, img_fill_useObjPress,
          chargeIndicator, chargeFill, chargePreview, charge_1, charge_2, charge_3, btn_healFull,
          btn_createPortal, img_healFullBtnFill, img_createPortalBtnFill, img_screenOverlay_1,
          img_screenOverlay_2, img_redScreen, Btn_HealMe, Btn_CreatePortal, Btn_UseObject)

CharacterStatsUI::CharacterStatsUI() = default;

// Defaulted here and not inside the class, so the code that destroys the members is generated in
// this file.
CharacterStatsUI::~CharacterStatsUI() = default;

void CharacterStatsUI::SetCharacter(engine::Ref<Character> hero, int player,
                                    engine::Ref<engine::Picture> classIcon) {
  UNBUILT();
}

void CharacterStatsUI::UpdateStats() { UNBUILT(); }

void CharacterStatsUI::UpdateActiveButtons() { UNBUILT(); }

void CharacterStatsUI::RecalculateBarSizes() { UNBUILT(); }

void CharacterStatsUI::SetColorSpecialBar() { UNBUILT(); }

// An overload with three colours. A call without arguments goes to the one above.
void CharacterStatsUI::SetColorSpecialBar(engine::Colour previous, engine::Colour current,
                                          engine::Colour indicator) {
  UNBUILT();
}

void CharacterStatsUI::UpdateSpecialBar() { UNBUILT(); }

void CharacterStatsUI::DisableXPbar() { UNBUILT(); }

void CharacterStatsUI::MoveStatusBars(int offset) { UNBUILT(); }

void CharacterStatsUI::ActivateInvNew(bool show) { UNBUILT(); }

void CharacterStatsUI::ActivateButton_Heal(bool show) { UNBUILT(); }

void CharacterStatsUI::ActivateButton_Portal(bool show) { UNBUILT(); }

// The value of UNBUILT() is passed on as the answer, so it has to convert to bool.
bool CharacterStatsUI::IsHealActive() { return UNBUILT(); }

bool CharacterStatsUI::IsPortalActive() { return UNBUILT(); }

void CharacterStatsUI::Btn_HealMe() { UNBUILT(); }

void CharacterStatsUI::Btn_CreatePortal() { UNBUILT(); }

void CharacterStatsUI::ActivateUseObjectButton(engine::Ref<UsableObject> uo,
                                               const std::string& tip) {
  UNBUILT();
}

void CharacterStatsUI::ActivateGetItem(engine::Ref<ItemDrop> drop, const std::string& tip) {
  UNBUILT();
}

void CharacterStatsUI::Btn_UseObject(bool active) { UNBUILT(); }

void CharacterStatsUI::ResetUsableObject() { UNBUILT(); }

bool CharacterStatsUI::CanUseObject() { return UNBUILT(); }

bool CharacterStatsUI::CanGetItem() { return UNBUILT(); }

void CharacterStatsUI::UpdateChargeIndicator(float progress,
                                             engine::Ref<engine::Picture> skillPreview,
                                             int maxChargeSegments) {
  UNBUILT();
}

bool CharacterStatsUI::needMoveChargePosition() { return UNBUILT(); }

void CharacterStatsUI::UpdateChargePosition() { UNBUILT(); }

void CharacterStatsUI::ShakeChargeIndicator(float power, bool shakeIcon) { UNBUILT(); }

void CharacterStatsUI::ActivateRedScreen(bool crit) { UNBUILT(); }

// Here the same expression has to convert to a Routine.
engine::Routine CharacterStatsUI::ActivateRedScreenAnimation(bool powerMod) { return UNBUILT(); }

void CharacterStatsUI::SetRedScreenSprite(engine::Ref<engine::Picture> sprite) { UNBUILT(); }

void CharacterStatsUI::ShowScreenOverlay(engine::Ref<engine::Picture> overlay_1,
                                         engine::Ref<engine::Picture> overlay_2, float inDuration,
                                         float outDuration, float alpha_1, float alpha_2) {
  UNBUILT();
}
