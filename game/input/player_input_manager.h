#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/combat/forward.h"
#include "game/heroes/forward.h"
#include "game/input/forward.h"
#include "game/input/offers.h"
#include "game/items/forward.h"
#include "game/ui/forward.h"

enum class CharacterClasses : int;
enum class InputTypes : int;
class EffectIcon;
class PlayerQuickSlotsUI;
class PlayerTargetStatsUI;

// Turns each local player's input into actions of his hero, and keeps his part of the HUD.
class PlayerInputManager : public engine::Component {
 public:
  static constexpr int frameOrder = 2;  // heroes act on a press in its own frame
  static engine::Ref<PlayerInputManager> Instance;

  PlayerInputManager();
  ~PlayerInputManager() override;

  // Panels, by player
  std::vector<engine::Ref<CharacterStatsUI>> characterStatsUI;
  engine::Ref<engine::Label> itemTitleText;  // the drop under the pointer
  engine::Ref<engine::Image> pointBg;        // badge of the class
  engine::Ref<engine::Picture> pointBgWar;
  engine::Ref<engine::Picture> pointBgArch;
  engine::Ref<engine::Picture> pointBgWiz;
  engine::Ref<engine::Picture> pointBgHunt;
  engine::Ref<engine::Picture> pointBgBers;
  engine::Ref<engine::Picture> pointBgNecr;
  std::vector<engine::Ref<PlayerQuickSlotsUI>> playerQuickSlots;
  std::vector<engine::Ref<PlayerTargetStatsUI>> targetStatsUI;
  std::vector<engine::Colour> mobNameColor;  // by rank
  engine::Ref<engine::Image> bossHp1;
  engine::Ref<engine::Image> bossHp2;
  engine::Ref<engine::Label> bossNameText;
  engine::Ref<engine::ClipPlayer> gameUI_anim;  // played at a new level
  engine::Ref<engine::Picture> redScreen_SplitScreen;
  engine::Ref<engine::Label> floorTitle;
  engine::Ref<engine::SceneObject> hudSingle;  // shown while one plays, and while two do
  engine::Ref<engine::SceneObject> hudSplit;

  // Skill buttons: on screen, with a keyboard, with a gamepad
  engine::Ref<engine::Image> SpeedAttack;
  engine::Ref<engine::Image> StrengthAttack;
  engine::Ref<engine::Image> SpecialAttack;
  engine::Ref<engine::Image> SpeedAttackMin_PC;
  engine::Ref<engine::Image> StrengthAttackMin_PC;
  engine::Ref<engine::Image> SpecialAttackMin_PC;
  engine::Ref<engine::Image> SpeedAttackMin_Gamepad;
  engine::Ref<engine::Image> StrengthAttackMin_Gamepad;
  engine::Ref<engine::Image> SpecialAttackMin_Gamepad;
  engine::Ref<engine::Button> DushButton;
  std::vector<engine::Ref<engine::Image>> secondPlayerAttacks;  // speed, strength, special

  // State
  engine::Ref<engine::SceneObject> Buff;  // template of an effect's icon
  std::vector<engine::Ref<EffectIcon>> buffsObjects;
  bool initialized = false;
  std::array<bool, 2> tempInverseLockOn{};  // by player
  bool normalAttackWasUsed = false;
  engine::Colour warCol;
  engine::Colour arhcCol;
  engine::Colour wizCol;
  engine::Colour huntCol;
  engine::Colour bersCol;
  engine::Colour necrCol;
  const engine::Colour* classColour(CharacterClasses heroClass) const;  // none: no such class
  engine::Ref<UI_RightTopBar> RightTopBar;
  bool rt_activate_wasPressed = false;
  float sleepTime = 0;
  bool isPlayerSleeped = false;
  // Who has left his device gets nothing from a shared game.
  static bool isAway();

  void created() override;
  void frame() override;
  void lateFrame() override;
  void physicsStep() override;

  // Attacks. press: false lets the button go. Without a hero: the first local one.
  void Attack(engine::Ref<Character> hero, bool press, bool fromNetwork);
  void Attack(bool press, bool fromNetwork);
  void AttackStr(engine::Ref<Character> hero, bool press);
  void AttackStr(bool press);
  void AttackStrChar(engine::Ref<Character> hero, bool press, bool fromNetwork);
  void Block(engine::Ref<Character> hero, bool press, bool fromNetwork);
  void Block(bool press, bool fromNetwork);
  void BlockCharacter(engine::Ref<Character> hero, bool press, bool fromNetwork);
  void SpdAttackPress(bool press);
  void StrAttackPress(bool press);
  void SpecAttackPress(bool press);
  static InputTypes inputTypeOf(int playerIndex);  // two players use different devices
  static bool autoLockOn(int playerIndex);
  static bool inversesLockOn(int playerIndex);  // while he holds the button for that
  void Roll(engine::Ref<Character> hero);
  void Roll();
  void UpdateTarget(engine::Ref<Character> hero);
  void UpdateTarget();
  void UpdateTarget(engine::Vec2 offset);

  // What each player can use, take or be granted
  std::array<Offers, 2> offers{Offers{0}, Offers{1}};
  static bool isTypingOrChoosing();  // whatever else wants the players' keys
  // A player's mouse fights, and a friend's buttons are none of his.
  static bool isForButtons(int player, engine::Vec2 screen);

  // Quick slots, the bar at the top right
  void UseSlotButton(int playerIndex, int slotIndex);
  void SaveCurUsableIndex();
  void RightTopBarPrev(int playerIndex);
  void RightTopBarNext(int playerIndex);
  void UI_RightTopBar_RT_Pets(int playerIndex);
  void Gamepad_ChangeAttackTips(bool rotated);
  void ChangeSkillsMobileInteractable(bool visible);

  // HUD: skills, effects, slots
  void Init();
  void UpdateHud();  // each physics step
  void UpdateSkillsIcons();
  void UpdateBuffsList(int playerIndex);
  void TryAddEquipmentEffect(engine::Ref<engine::SceneObject> iconRoot,
                             engine::Ref<ItemEffect> effect, std::vector<std::string>& shownIds);
  void UpdateSlots(engine::Ref<Character> hero);
  void UpdateSlots(int playerIndex);

  // HUD: the rest
  void CharacterStats_ShowHeal(bool show);
  void CharacterStats_ShowPortal(bool show);
  void GetDamageScreen(int playerIndex, float lostShare);  // of all his health
  void UpdatePlayersState();
  void UpdateBarsSize() {}
  engine::Ref<engine::Picture> GetCharacterIcon(int classIndex) const;

 private:
  void Dispatch(int playerIndex);
  void DispatchSkills(Character& hero, int playerIndex);
  void NoteSkillKeys(int playerIndex);
  void DispatchTouchSkills(Character& hero);
  void DispatchBarKey(int playerIndex);
  void ChangeRightTopBar(int playerIndex, int step);
  void SteerMinimap(int playerIndex);
  void DispatchQuickSlots(Character& hero, int playerIndex);
  void NoticeAbsence();
  void TellWhoTeachesRolling();  // once a floor

  engine::Routine WaitLocalPlayer(int player);
  void PlaceForOne();
  void PlaceForTwo();
  void ShowTargets();
  void ShowSkills(engine::Ref<Character> hero, std::vector<engine::Ref<engine::Image>> icons);
  void ShowItemTitle();

  // What goes down in a window, or on a button of the screen, is no blow, also when that is gone
  // before the key goes up.
  struct SkillKeys {
    std::array<bool, 3> down{}, taken{};
    bool wasBusy = false;
  };
  std::array<SkillKeys, 2> skillKeys_;         // by player
  std::array<engine::DoublePress, 2> drinks_;  // from the chosen quick slot
  int doingBeforeRest_ = 0;                    // as his friends see it
  bool toldWhoTeachesRolling_ = false;
};
