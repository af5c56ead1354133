/*
 * Defines the part of PlayerInputManager that receives input: engine callbacks, attacks, blocking,
 * rolling, targets, interaction and the bar at the top right. It also defines Instance, the static
 * reference shared by users of the class. Apart from the defaulted constructor and destructor,
 * each body is just UNBUILT(), so no state passes between the methods here.
 */
#include "game/input/player_input_manager.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

// The names must match those in the class, so renaming a member means changing this list as well.
COMPONENT(PlayerInputManager, characterStatsUI, itemTitleText, pointBg, pointBgWar, pointBgArch,
          pointBgWiz, pointBgHunt, pointBgBers, pointBgNecr, playerQuickSlots, targetStatsUI,
          mobNameColor, bossHp1, bossHp2, bossNameText, gameUI_anim, redScreen_SplitScreen,
          SpeedAttack, StrengthAttack, SpecialAttack, SpeedAttackMin_PC, StrengthAttackMin_PC,
          SpecialAttackMin_PC, SpeedAttackMin_Gamepad, StrengthAttackMin_Gamepad,
          SpecialAttackMin_Gamepad, DushButton, Buff, warCol, arhcCol, wizCol, huntCol, bersCol,
          necrCol, RightTopBar, SpdAttackPress, StrAttackPress, SpecAttackPress)

engine::Ref<PlayerInputManager> PlayerInputManager::Instance;

// Defaulted here and not in the class, so the code that sets up the members is generated in this
// source file.
PlayerInputManager::PlayerInputManager() = default;

// Likewise, the members are destroyed by code generated here.
PlayerInputManager::~PlayerInputManager() = default;

void PlayerInputManager::created() { UNBUILT(); }

void PlayerInputManager::frame() { UNBUILT(); }

void PlayerInputManager::lateFrame() { UNBUILT(); }

void PlayerInputManager::physicsStep() { UNBUILT(); }

void PlayerInputManager::destroyed() { UNBUILT(); }

// The two overloads differ in whether the hero is passed in. Both carry fromNetwork, so a caller
// can mark a press that came from another machine.
void PlayerInputManager::Attack(engine::Ref<Character> hero, bool press, bool fromNetwork) {
  UNBUILT();
}

void PlayerInputManager::Attack(bool press, bool fromNetwork) { UNBUILT(); }

// Has no fromNetwork parameter. AttackStrChar is the variant that takes one together with the
// hero.
void PlayerInputManager::AttackStr(engine::Ref<Character> hero, bool press) { UNBUILT(); }

void PlayerInputManager::AttackStr(bool press) { UNBUILT(); }

void PlayerInputManager::AttackStrChar(engine::Ref<Character> hero, bool press, bool fromNetwork) {
  UNBUILT();
}

void PlayerInputManager::Block(engine::Ref<Character> hero, bool press, bool fromNetwork) {
  UNBUILT();
}

void PlayerInputManager::Block(bool press, bool fromNetwork) { UNBUILT(); }

void PlayerInputManager::BlockCharacter(engine::Ref<Character> hero, bool press, bool fromNetwork) {
  UNBUILT();
}

void PlayerInputManager::SpdAttackPress(bool press) { UNBUILT(); }

void PlayerInputManager::StrAttackPress(bool press) { UNBUILT(); }

void PlayerInputManager::SpecAttackPress(bool press) { UNBUILT(); }

void PlayerInputManager::Roll(engine::Ref<Character> hero) { UNBUILT(); }

void PlayerInputManager::Roll() { UNBUILT(); }

void PlayerInputManager::UpdateTarget(engine::Ref<Character> hero) { UNBUILT(); }

void PlayerInputManager::UpdateTarget() { UNBUILT(); }

// Told apart from the other overloads by its argument type, a Vec2 in place of a hero.
void PlayerInputManager::UpdateTarget(engine::Vec2 offset) { UNBUILT(); }

void PlayerInputManager::InteractObject(int playerIndex) { UNBUILT(); }

void PlayerInputManager::InteractObjectFinish(int playerIndex) { UNBUILT(); }

void PlayerInputManager::UseSlotButton(int playerIndex, int slotIndex) { UNBUILT(); }

// Shares its name with Character::SaveCurUsableIndex, which is the method that writes one hero's
// selection to the preferences.
void PlayerInputManager::SaveCurUsableIndex() { UNBUILT(); }

void PlayerInputManager::RightTopBarPrev(int playerIndex) { UNBUILT(); }

void PlayerInputManager::RightTopBarNext(int playerIndex) { UNBUILT(); }

void PlayerInputManager::UI_RightTopBar_RT_Pets(int playerIndex) { UNBUILT(); }

void PlayerInputManager::Gamepad_ChangeAttackTips(bool rotated) { UNBUILT(); }

void PlayerInputManager::ChangeSkillsMobileInteractable(bool visible) { UNBUILT(); }
