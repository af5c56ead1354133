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

// Turns the input of each local player into actions of the hero, and updates the HUD.
class PlayerInputManager : public engine::Component {
 public:
  static constexpr int frameOrder = 2;  // so that heroes react in the frame of the press
  static engine::Ref<PlayerInputManager> Instance;

  PlayerInputManager();
  ~PlayerInputManager() override;

  // The HUD, by player
  std::vector<engine::Ref<CharacterStatsUI>> characterStatsUI;
  engine::Ref<engine::Label> itemTitleText;  // name of the item under the pointer
  engine::Ref<engine::Image> pointBg;        // badge of the hero class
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
  engine::Ref<engine::ClipPlayer> gameUI_anim;  // played after a level-up
  engine::Ref<engine::Picture> redScreen_SplitScreen;
  engine::Ref<engine::Label> floorTitle;
  engine::Ref<engine::SceneObject> hudSingle;  // for one player
  engine::Ref<engine::SceneObject> hudSplit;   // for two players

  // Skill buttons: on touch screens, with a keyboard, with a gamepad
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
  engine::Ref<engine::SceneObject> Buff;  // template for the icon of an effect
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
  const engine::Colour* classColour(CharacterClasses heroClass) const;  // null: no such class
  engine::Ref<UI_RightTopBar> RightTopBar;
  bool rt_activate_wasPressed = false;
  float sleepTime = 0;
  bool isPlayerSleeped = false;
  // Whether the player has been inactive for a while. Online, the hero then gets no share of gold,
  // gems and experience.
  static bool isAway();

  void created() override;
  void frame() override;
  void lateFrame() override;
  void physicsStep() override;

  // Attacks. press: false releases the button. Without a hero: the first local player's.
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
  static InputTypes inputTypeOf(int playerIndex);  // two local players use different devices
  static bool autoLockOn(int playerIndex);
  static bool inversesLockOn(int playerIndex);  // while the player holds the lock-on button
  void Roll(engine::Ref<Character> hero);
  void Roll();
  void UpdateTarget(engine::Ref<Character> hero);
  void UpdateTarget();
  void UpdateTarget(engine::Vec2 offset);

  // What each player can currently do with the "use" key and on a cleared floor
  std::array<Offers, 2> offers{Offers{0}, Offers{1}};
  static bool isTypingOrChoosing();  // other things need the players' keys
  // Whether a click here is for buttons. Otherwise, the mouse attacks, or it is the other player's.
  static bool isForButtons(int player, engine::Vec2 screen);

  // Quick slots, and the bar at the upper right
  void UseSlotButton(int playerIndex, int slotIndex);
  void SaveCurUsableIndex();
  void RightTopBarPrev(int playerIndex);
  void RightTopBarNext(int playerIndex);
  void UI_RightTopBar_RT_Pets(int playerIndex);
  void Gamepad_ChangeAttackTips(bool rotated);
  void ChangeSkillsMobileInteractable(bool visible);

  // HUD: skills, effects, slots
  void Init();
  void UpdateHud();  // called in each physics step
  void UpdateSkillsIcons();
  void UpdateBuffsList(int playerIndex);
  void TryAddEquipmentEffect(engine::Ref<engine::SceneObject> iconRoot,
                             engine::Ref<ItemEffect> effect, std::vector<std::string>& shownIds);
  void UpdateSlots(engine::Ref<Character> hero);
  void UpdateSlots(int playerIndex);

  // HUD: the rest
  void CharacterStats_ShowHeal(bool show);
  void CharacterStats_ShowPortal(bool show);
  void GetDamageScreen(int playerIndex, float lostShare);  // lostShare: of the maximum health
  void UpdatePlayersState();
  void UpdateBarsSize() {}
  engine::Ref<engine::Picture> GetCharacterIcon(int classIndex) const;

 private:
  void Dispatch(int playerIndex);
  void DispatchSkills(Character& hero, int playerIndex);  // starts and ends attacks
  void NoteSkillKeys(int playerIndex);  // notes which attack buttons are meant for something else
  void DispatchTouchSkills(Character& hero);
  void DispatchBarKey(int playerIndex);
  void ChangeRightTopBar(int playerIndex, int step);
  void SteerMinimap(int playerIndex);
  void DispatchQuickSlots(Character& hero, int playerIndex);
  void NoticeAbsence();
  void TellWhoTeachesRolling();  // once per floor

  engine::Routine WaitLocalPlayer(int player);
  void PlaceForOne();
  void PlaceForTwo();
  void ShowTargets();
  void ShowSkills(engine::Ref<Character> hero, std::vector<engine::Ref<engine::Image>> icons);
  void ShowItemTitle();

  // A press that begins in a window or on a button of the screen is never an attack, even if the
  // window closes before the key is released.
  struct SkillKeys {
    std::array<bool, 3> down{}, taken{};
    bool wasBusy = false;
  };
  std::array<SkillKeys, 2> skillKeys_;                   // by player
  std::array<engine::DoublePress, 2> quickSlotPresses_;  // uses of the selected quick slot
  int doingBeforeRest_ = 0;  // state shown to other players before the inactivity
  bool toldWhoTeachesRolling_ = false;
};
