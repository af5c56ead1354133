#include "game/input/player_input_manager.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/net/session.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"
#include "engine/ui/selection.h"
#include "game/camp/people/dialogue_system.h"
#include "game/dungeon/camera/minimap_camera.h"
#include "game/dungeon/places/tutorial_light.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/key_binding.h"
#include "game/items/item.h"
#include "game/net/character_net_controller.h"
#include "game/net/chat.h"
#include "game/ui/companions/companion_bar.h"
#include "game/ui/hud/character_stats_ui.h"
#include "game/ui/hud/top_bar.h"
#include "game/ui/kit/key_icon_object.h"
#include "game/ui/popups/notifications_manager.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/result/death_screen.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;
using Learned = LocationManager_TutorialLight;

COMPONENT(PlayerInputManager, characterStatsUI, itemTitleText, pointBg, pointBgWar, pointBgArch,
          pointBgWiz, pointBgHunt, pointBgBers, pointBgNecr, playerQuickSlots, targetStatsUI,
          mobNameColor, bossHp1, bossHp2, bossNameText, gameUI_anim, redScreen_SplitScreen,
          floorTitle, hudSingle, hudSplit, SpeedAttack, StrengthAttack, SpecialAttack,
          SpeedAttackMin_PC, StrengthAttackMin_PC, SpecialAttackMin_PC, SpeedAttackMin_Gamepad,
          StrengthAttackMin_Gamepad, SpecialAttackMin_Gamepad, DushButton, secondPlayerAttacks,
          Buff, warCol, arhcCol, wizCol, huntCol, bersCol, necrCol, RightTopBar, SpdAttackPress,
          StrAttackPress, SpecAttackPress)

engine::Ref<PlayerInputManager> PlayerInputManager::Instance;

PlayerInputManager::PlayerInputManager() = default;

PlayerInputManager::~PlayerInputManager() = default;

namespace {

Ref<PlayerController> controllerOf(const Ref<Character>& hero) {
  return hero ? as<PlayerController>(hero->ctrl) : nullptr;
}

bool isInTutorial() {
  return GameManager::Instance && GameManager::Instance->location == Locations::tutorial;
}

bool canAct(const Ref<Character>& hero) { return hero && hero->alive && GameManager::Instance; }

bool usesGamepad(int playerIndex) {
  return KeyBinding::Instance && KeyBinding::Instance->UsesGamepad(playerIndex);
}

}  // namespace

bool PlayerInputManager::isTypingOrChoosing() {
  const auto run = GameManager::Instance;
  return ChatSystem::IsFocused() || PassiveSkillsUI::isActive() ||
         (run && run->WarningPopup && run->WarningPopup->IsActive());
}

bool PlayerInputManager::isForButtons(int player, engine::Vec2 screen) {
  if (inputTypeOf(0) != InputTypes::PC || !engine::input::touches().empty() || !Instance)
    return true;
  return player == 0 && !Instance->offers[0].isBlow(screen);
}

void PlayerInputManager::created() {
  Instance = this;
  normalAttackWasUsed = false;
  Init();
}

void PlayerInputManager::physicsStep() {
  NoticeAbsence();
  for (Offers& one : offers) one.step();
  UpdateHud();
}

// --- Skills: presses are ignored while something else uses the buttons, releases never are ---

void PlayerInputManager::Attack(Ref<Character> hero, bool press, bool fromNetwork) {
  if (!canAct(hero)) return;
  if (press && hero->NetConfirm() && (!GameManager::isInGame() || isTypingOrChoosing())) return;
  if (press && hero->NetConfirm()) normalAttackWasUsed = true;
  const auto controller = controllerOf(hero);
  controller->UseSkill(SkillType::SpeedAttack, press, fromNetwork);
  controller->spdPress = press;
}

// Without a hero, this is for touch buttons, which only the first player has.
void PlayerInputManager::Attack(bool press, bool fromNetwork) {
  Attack(GameManager::localHero(0), press, fromNetwork);
}

void PlayerInputManager::AttackStr(Ref<Character> hero, bool press) {
  if (isInTutorial() && !Learned::CanUse_AttackStr) return;
  if (!canAct(hero)) return;
  if (press && (!GameManager::isInGame() || engine::time::scale() == 0)) return;
  if (press && hero->NetConfirm() && isTypingOrChoosing()) return;
  AttackStrChar(hero, press, false);
}

void PlayerInputManager::AttackStr(bool press) { AttackStr(GameManager::localHero(0), press); }

void PlayerInputManager::AttackStrChar(Ref<Character> hero, bool press, bool fromNetwork) {
  if (!canAct(hero)) return;
  const auto controller = controllerOf(hero);
  controller->UseSkill(SkillType::StrengthSkill, press, fromNetwork);
  controller->strPress = press;
}

void PlayerInputManager::Block(Ref<Character> hero, bool press, bool fromNetwork) {
  if (isInTutorial() && !Learned::CanUse_AttackSpec) return;
  if (!canAct(hero)) return;
  if (press && (!GameManager::isInGame() || (hero->NetConfirm() && isTypingOrChoosing()))) return;
  const auto controller = controllerOf(hero);
  // With a gamepad, each press only blocks once, as soon as the hero is free to do it.
  const bool isRepeated = press && controller->blockWasPressed && !controller->isSpecPressPending;
  if (isRepeated && usesGamepad(controller->playerID())) return;
  controller->blockWasPressed = press;
  BlockCharacter(hero, press, fromNetwork);
  controller->isSpecPressPending = press && !controller->IsSkillActive(SkillType::SpecialSkill);
}

void PlayerInputManager::Block(bool press, bool fromNetwork) {
  Block(GameManager::localHero(0), press, fromNetwork);
}

void PlayerInputManager::BlockCharacter(Ref<Character> hero, bool press, bool fromNetwork) {
  if (!canAct(hero)) return;
  const auto controller = controllerOf(hero);
  controller->UseSkill(SkillType::SpecialSkill, press, fromNetwork);
  controller->specPress = press;
}

void PlayerInputManager::SpdAttackPress(bool press) { Attack(press, false); }

void PlayerInputManager::StrAttackPress(bool press) { AttackStr(press); }

void PlayerInputManager::SpecAttackPress(bool press) { Block(press, false); }

// --- Devices and locking on ---

InputTypes PlayerInputManager::inputTypeOf(int playerIndex) {
  return KeyBinding::Instance ? KeyBinding::Instance->InputType(playerIndex)
                              : SettingsManager::input_type();
}

bool PlayerInputManager::autoLockOn(int playerIndex) {
  return SettingsManager::main_autoTarget() ||
         (inputTypeOf(playerIndex) == InputTypes::GAMEPAD && SettingsManager::inp_forcedLockOn());
}

bool PlayerInputManager::inversesLockOn(int playerIndex) {
  return Instance && Instance->tempInverseLockOn.at(std::size_t(playerIndex));
}

// --- Moves ---

void PlayerInputManager::Roll(Ref<Character> hero) {
  const auto controller = controllerOf(hero);
  if (!GameManager::isInGame() || isTypingOrChoosing()) return;
  if (GameManager::Instance->veterans <= 0) return TellWhoTeachesRolling();
  if (controller && controller->object().isActiveInHierarchy()) controller->Roll();
}

// Tells players once that rolling must be learnt: in the first dungeon, heroes could already do it.
void PlayerInputManager::TellWhoTeachesRolling() {
  if (isInTutorial() || std::exchange(toldWhoTeachesRolling_, true)) return;
  if (const auto messages = NotificationsManager::Instance)
    messages->ShowMessage(NotificationsManager::PenMessages::other,
                          engine::texts::translate("Tips/PopupMessages/RollIsTaughtAtHome"), 4);
}

void PlayerInputManager::Roll() { Roll(GameManager::localHero(0)); }

void PlayerInputManager::UpdateTarget(Ref<Character> hero) {
  if (GameManager::isInGame() && !isTypingOrChoosing() && hero && hero->ctrl)
    hero->ctrl->UpdTarget();
}

void PlayerInputManager::UpdateTarget() { UpdateTarget(engine::Vec2{}); }

void PlayerInputManager::UpdateTarget(engine::Vec2 offset) {
  if (const auto hero = GameManager::localHero(0); hero && hero->ctrl)
    hero->ctrl->UpdTarget(offset);
}

// --- Quick slots ---

void PlayerInputManager::UseSlotButton(int playerIndex, int slotIndex) {
  if (!GameManager::isInGame() || isTypingOrChoosing() || DialogueSystem::isOpenFor(playerIndex))
    return;
  if (DeathScreenNew::isOpen()) return;
  const Ref<Character> hero = GameManager::localHero(playerIndex);
  if (!hero || !hero->alive) return;  // healing orbs would also work for ghosts
  hero->UseQuickSlot(slotIndex);
  if (hero) UpdateSlots(hero);
}

void PlayerInputManager::SaveCurUsableIndex() {
  if (const auto run = GameManager::Instance)
    for (const Ref<Character>& hero : run->Player_Local()) hero->SaveCurUsableIndex();
}

// --- Passing on held buttons, in each frame ---

void PlayerInputManager::frame() {
  const int players = KeyBinding::Instance ? KeyBinding::Instance->activePlayersCount() : 0;
  for (int i = 0; i < players; ++i) NoteSkillKeys(i);
  if (!GameManager::isInGame() || engine::time::scale() == 0 || engine::time::now() <= 0 ||
      !hasHero())
    return;
  for (int i = 0; i < players; ++i) Dispatch(i);
}

void PlayerInputManager::Dispatch(int playerIndex) {
  const Ref<Character> hero = GameManager::localHero(playerIndex);
  if (!hero || (GameManager::Instance->IsConnected() && !hero->NetConfirm())) return;
  if (hero->alive) DispatchSkills(*hero, playerIndex);
  DispatchBarKey(playerIndex);
  if (hero) DispatchQuickSlots(*hero, playerIndex);

  // This button is for touch screens, which only the first player uses.
  if (!DushButton) return;
  const bool canRoll = GameManager::Instance->veterans > 0 &&
                       KeyBinding::Instance->InputData(0).movementDirection != engine::Vec2{};
  if (DushButton->object().isActive() != canRoll) DushButton->object().setActive(canRoll);
}

void PlayerInputManager::NoteSkillKeys(int playerIndex) {
  const bool isClicking =
      !usesGamepad(playerIndex) && engine::pointer::isOverInterface() &&
      (engine::input::mouseHeld(0) || engine::input::mouseHeld(1) || engine::input::mouseHeld(2));
  const bool isBusy = isClicking || !GameManager::isInGame() || engine::time::scale() == 0 ||
                      isTypingOrChoosing() || DialogueSystem::isOpenFor(playerIndex);
  SkillKeys& keys = skillKeys_.at(std::size_t(playerIndex));
  const bool isTaken = std::exchange(keys.wasBusy, isBusy) || isBusy;  // it may just have closed
  const InputData& in = KeyBinding::Instance->InputData(playerIndex);
  const std::array down{in.attackMainPressed, in.attackStrPressed, in.attackSpecialPressed};
  for (std::size_t i = 0; i < down.size(); ++i)
    keys.taken[i] = down[i] && (keys.down[i] ? keys.taken[i] : isTaken);
  keys.down = down;
}

void PlayerInputManager::DispatchSkills(Character& hero, int playerIndex) {
  const InputTypes type = inputTypeOf(playerIndex);
  if (type == InputTypes::STICK || type == InputTypes::ARROWS) return DispatchTouchSkills(hero);
  if (isInTutorial() && !Learned::CanUse_AttackSpd) return;
  PlayerController& c = *controllerOf(&hero);
  const SkillKeys& keys = skillKeys_.at(std::size_t(playerIndex));
  const auto isOn = [&](std::size_t skill) { return keys.down[skill] && !keys.taken[skill]; };
  if (isOn(0) || c.spdPress) Attack(&hero, isOn(0), false);
  if (isOn(1) || c.strPress) AttackStr(&hero, isOn(1));
  if (isOn(2) || c.specPress) Block(&hero, isOn(2), false);
}

// The touch buttons have already set the `Press` fields.
void PlayerInputManager::DispatchTouchSkills(Character& hero) {
  PlayerController& c = *controllerOf(&hero);
  if (c.spdPress || c.spdPressPrev) Attack(&hero, c.spdPress, false);
  c.spdPressPrev = c.spdPress;
  if (c.strPress || c.strPressPrev) AttackStr(&hero, c.strPress);
  c.strPressPrev = c.strPress;
  if (c.specPress || c.specPressPrev) Block(&hero, c.specPress, false);
  c.specPressPrev = c.specPress;
}

void PlayerInputManager::DispatchQuickSlots(Character& hero, int playerIndex) {
  const InputData& in = KeyBinding::Instance->InputData(playerIndex);
  if (inputTypeOf(playerIndex) != InputTypes::GAMEPAD || in.RT_pressed) return;
  if (!hero.isQuickSlotFilled(hero.curUsableIndex)) {  // used up or sold
    const auto full = std::find_if(hero.usables.begin(), hero.usables.end(),
                                   [](const auto& item) { return bool(item); });
    if (full != hero.usables.end()) {
      hero.curUsableIndex = int(full - hero.usables.begin());
      UpdateSlots(&hero);
    }
  }
  if (hero.curUsableIndex != -1 && !in.RStickActive &&
      in.WasPressed.Btn_GamepadUseSlot.triggered() &&
      quickSlotPresses_.at(std::size_t(playerIndex))
          .tryPress(hero.usables.at(std::size_t(hero.curUsableIndex)).get())) {
    UseSlotButton(controllerOf(&hero)->playerID(), hero.curUsableIndex);
    hero.UsableFoundNeighbour(hero.curUsableIndex);
    UpdateSlots(&hero);
  }
  if (hero.usables.empty()) return;
  for (const bool right : {false, true}) {
    const IDTrigger& key =
        right ? in.WasPressed.Btn_GamepadSlotNext : in.WasPressed.Btn_GamepadSlotPrev;
    if (!key.triggered()) continue;
    quickSlotPresses_.at(std::size_t(playerIndex)).forget();
    hero.UsableMoveSelection(right);
    UpdateSlots(&hero);
  }
}

// --- The bar at the upper right ---

void PlayerInputManager::RightTopBarPrev(int playerIndex) { ChangeRightTopBar(playerIndex, -1); }

void PlayerInputManager::RightTopBarNext(int playerIndex) { ChangeRightTopBar(playerIndex, 1); }

void PlayerInputManager::ChangeRightTopBar(int playerIndex, int step) {
  if (!RightTopBar || !GameManager::isInGame() || isTypingOrChoosing()) return;
  if (KeyBinding::Instance && KeyBinding::Instance->InputData(playerIndex).RT_pressed) return;
  RightTopBar->ChangeTab(int(RightTopBar->cur_state) + step);
}

// Without a hero, shows the first player's.
static void showOnMinimap(const Ref<engine::SceneObject>& hero) {
  if (MinimapController::Instance && MinimapController::Instance->_ffc)
    MinimapController::Instance->_ffc->SetTarget(hero, 0);
}

void PlayerInputManager::DispatchBarKey(int playerIndex) {
  if (!RightTopBar) return;
  KeyBinding& keys = *KeyBinding::Instance;
  if (keys.InputData(playerIndex).RT_pressed) {
    RightTopBar->UpdateRT(true);
    if (RightTopBar->cur_state == UI_RightTopBar::States::pets) UI_RightTopBar_RT_Pets(playerIndex);
    if (RightTopBar->cur_state == UI_RightTopBar::States::minimap) SteerMinimap(playerIndex);
    return;
  }
  const bool isSplit = KeyBinding::isSplitScreen();
  if (isSplit && keys.InputData(1 - playerIndex).RT_pressed) return;  // the other player uses it
  if (std::exchange(rt_activate_wasPressed, false) && GameManager::Instance->PetUI)
    GameManager::Instance->PetUI->GamepadEndPressPet();
  RightTopBar->UpdateRT(false);
  if (!isSplit) return;
  showOnMinimap({});
  keys.ActivatePlayersAll(true);
}

void PlayerInputManager::SteerMinimap(int playerIndex) {
  const InputData& in = KeyBinding::Instance->InputData(playerIndex);
  if (const Ref<Character> hero = GameManager::localHero(playerIndex))
    showOnMinimap(&hero->object());

  if (in.WasPressed.Btn_X.triggered()) {
    KeyBinding::Instance->ActivatePlayerOnly(playerIndex);
    RightTopBar->ShowMapScreen(true);
  } else if (in.WasPressed.Btn_Up.triggered() || in.WasPressed.Btn_Down.triggered()) {
    RightTopBar->MinimapZoom(in.WasPressed.Btn_Up.triggered());
  } else if (in.rotateDirection != engine::Vec2{}) {
    if (RightTopBar->resizeMinimapComponent)
      RightTopBar->resizeMinimapComponent->Resize(
          2 * std::min(in.rotateDirection.x, in.rotateDirection.y));
  } else if (SettingsManager::main_showMapAndPets() !=
             SettingsManager::ShowMapAndPetsState::Disabled) {
    UI_RightTopBar_RT_Pets(playerIndex);
  }
}

void PlayerInputManager::UI_RightTopBar_RT_Pets(int playerIndex) {
  const Ref<PetUI_container> pets = GameManager::Instance->PetUI;
  if (!pets) return;
  const InputData& in = KeyBinding::Instance->InputData(playerIndex);
  if (!rt_activate_wasPressed && in.WasPressed.Btn_A.triggered()) {
    rt_activate_wasPressed = true;
    return pets->GamepadBeginPressPet();
  }
  if (rt_activate_wasPressed && !in.A_pressed) {
    rt_activate_wasPressed = false;
    return pets->GamepadEndPressPet();
  }
  if (in.WasPressed.Btn_B.triggered()) return pets->ShowPetBehaviourSettings({});
  if (in.WasPressed.Btn_Left.triggered())
    pets->GamepadSelectPet(1);
  else if (in.WasPressed.Btn_Right.triggered())
    pets->GamepadSelectPet(-1);
}

// --- Skill buttons on the screen ---

void PlayerInputManager::Gamepad_ChangeAttackTips(bool rotated) {
  if (isInTutorial() || !SpeedAttackMin_Gamepad ||
      !SpeedAttackMin_Gamepad->object().isActiveInHierarchy())
    return;
  if (KeyBinding::isSplitScreen()) return;
  using enum KeyIconData::KeyID;
  // Buttons: normally, and while the right stick aims
  const struct {
    const Ref<engine::Image>& icon;
    KeyIconData::KeyID resting, aiming;
  } tips[] = {{SpeedAttackMin_Gamepad, Btn_X, R2},
              {StrengthAttackMin_Gamepad, Btn_Y, L2},
              {SpecialAttackMin_Gamepad, Btn_B, L1}};
  for (const auto& [icon, resting, aiming] : tips) {
    if (!icon || !icon->object().parent()) continue;
    if (const auto glyph = icon->object().parent()->getInChildren<KeyIconObject>())
      glyph->ManualChange(rotated ? aiming : resting);
  }
}

void PlayerInputManager::ChangeSkillsMobileInteractable(bool visible) {
  for (const Ref<engine::Image>& icon : {SpeedAttack, StrengthAttack, SpecialAttack})
    if (icon && icon->object().parent()) icon->object().parent()->setActive(visible);
}

// --- Inactive players ---

bool PlayerInputManager::isAway() {
  return GameManager::isOnline() && Instance && Instance->isPlayerSleeped &&
         !engine::input::anyInputSinceStep();  // the first press already counts
}

void PlayerInputManager::NoticeAbsence() {
  constexpr float patience = 35;  // seconds
  constexpr int away = 6;
  if (!GameManager::isOnline()) return;
  const Ref<Character> hero = soleHero();
  const auto shown = hero ? hero->get<CharacterNetController>() : nullptr;
  // Nobody waits for a player whose friends have all left, nor for a ghost, who can only wait.
  const bool isAwaited = engine::net::peerCount() > 0 && hero && hero->alive;
  if (engine::input::anyInputSinceStep() || !isAwaited) {
    sleepTime = 0;
    const bool wasAway = std::exchange(isPlayerSleeped, false);
    // That press may have started something else.
    if (wasAway && shown && shown->GameState() == away) shown->ChangeGameState(doingBeforeRest_);
    return;
  }
  sleepTime += engine::time::step();
  if (sleepTime <= patience || isPlayerSleeped) return;
  isPlayerSleeped = true;
  if (!shown) return;
  doingBeforeRest_ = shown->GameState();
  shown->ChangeGameState(away);
}
