#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "game/combat/forward.h"
#include "game/dungeon/kinds.h"
#include "game/dungeon/places/location_script.h"
#include "game/items/forward.h"
#include "game/monsters/forward.h"

class AutoLocationTilemap;
class Container;
class GenerationManager;
class TutorialNew;
class UIArrowToTarget;
class UO_Dialogue;
class UO_Door;

// Leads new players through their first dungeon, state by state. The mentor's answers and the
// scene's triggers call its operations by name.
class LocationManager_TutorialLight : public ScriptManager {
 public:
  using Thing = engine::Ref<engine::SceneObject>;
  NESTED_ENUM(States, Initialize = 0, MoveToMe = 1, FightLightStrike = 2,
              ReturnAfterLightStrike = 3, GiveAxe = 4, EquipAxeShowInventory = 5,
              EquipAxeSelectAxe = 6, EquipAxeEquip = 7, KillMobs = 8, KillThisRats = 9,
              KillRatsDONE = 10, KillThemAll2 = 11, TalkWithMentor2 = 12,
              TalkWithMentorRunSuccess = 13, KillBossStart = 14, KillBossProcess = 15, RUN = 16,
              END = 17, _default = 18)
  NESTED_ENUM(QuestEventTypes, GetQuest = 0, DoneQuest = 1, Other = 2)
  static constexpr int createdOrder = 3;  // the class must be set before the hero is created

  // Attacks that the player has learned.
  static inline bool CanUse_AttackSpd = true;
  static inline bool CanUse_AttackSpec = true;
  static inline bool CanUse_AttackStr = true;

  // Scene
  engine::Ref<GenerationManager> _genManager;
  engine::Ref<AutoLocationTilemap> _wallsAutotile;
  engine::Ref<engine::Tilemap> tilemap_walls;
  engine::Int2 wallTilesRemove_min, wallTilesRemove_max;  // removed when the boss appears
  engine::Ref<UO_Door> door, door2, door3, door4, door5;
  engine::Ref<UIArrowToTarget> arrow;
  engine::Ref<TutorialNew> tutorial;
  engine::Ref<engine::Sound> sfx_bossSpawned;
  engine::Ref<engine::Sound> ShowQuestNameSound_Get, ShowQuestNameSound_Done;

  // HUD: the buttons of the three attacks in all layouts, covers, and the goal
  Thing Stick;
  Thing AtckSpd, AtckStr, AtckSpec, AtckSpd2, AtckStr2, AtckSpec2, AtckSpd3, AtckStr3, AtckSpec3;
  Thing StatsAndInv;
  Thing StickMask, SkillsMask, StatsAndInvMask, RightUpMask, knobMask;
  Thing RightPanelHand;
  std::array<Thing, 3> knobObjects;  // marks on the bag, the axe and the button to equip it
  Thing BossStats;
  std::vector<engine::Ref<engine::Image>> BossStatesHPs;
  engine::Ref<engine::Label> BossStatesName;
  engine::Ref<engine::Label> QuestText;
  engine::Ref<engine::RectTransform> StatsHeader;
  std::vector<Thing> DISABLE_ME;

  // People, monsters and things
  engine::Ref<NPC> Mentor;
  Thing MentorHelpTable;
  engine::Ref<Creature> Dummy;
  engine::Ref<Container> chestWithShield;
  engine::Ref<SO_ItemEquip> DefaultSword;
  Thing AxeDrop;
  engine::Ref<SO_Item> AxeItem;
  std::vector<Thing> Rats, Rats2;
  engine::Ref<Mob> Boss;
  std::vector<Thing> BossSquad;
  Thing EnableBoss, DisableBoss;  // shown in the boss's hall during the fight, and before it
  Thing Spawners;

  // State
  float defSpeed = 7.5f;
  States state = States::_default;
  Thing stairs;  // found when first needed
  bool wsad = false;
  bool wasTryHitMentorsChest = false;
  bool canMeRun = false;     // running ends the hint
  bool RunTutorial = false;  // running ends the message
  engine::Ref<UO_Dialogue> UO;

  void created() override;
  void started() override;
  void frame() override;
  void physicsStep() override;
  void ChangeState(States s);
  void EndOfTutorial() override { ChangeState(States(int(state) + 1)); }

  // Called by answers, triggers and things
  void MentorMoveToMe();
  void ChangeStateToAttackSpeed();
  void MentorDropAxe();
  void KillRats();
  void TeleportMentor_1();
  void YouCanRoll();
  void MentorOpenDoorRats_2();
  void YouCanRUN();
  void TalkWithMentorBeforeBattle();
  void ShowBoss();
  void StartBattle();
  void EndBattle();
  void OnTryHitMentorsChest();

 private:
  // What happens at the start of each state: tutorial_steps.cpp
  void begin();
  void sendToMentor();
  void teachStriking();
  void praiseStrike();
  void showAxe();
  void teachBag();
  void teachChoosing();
  void teachWearing();
  void endBagLesson();
  void openRatRoom();
  void sendToMentorAgain();
  void openSecondRatRoom();
  void openWayToBoss();
  void presentBoss();
  void beginBattle();
  void winBattle();
  void letWallFall();

  // What ends the states
  engine::Routine prepare();
  engine::Routine revealBoss();
  void watchBag();
  void showGoal();
  void watchRun();
  void endRunLesson();
  void watchBoss();
  void watchRats(std::vector<Thing>& rats, States next);
  void watchAxe();
  void followHero();
  void leaveByStairs();
  const char* dueLesson() const;
  void teachGear();

  // Helpers
  void NewAim(const char* term, QuestEventTypes type);
  void ShowTutorialKnob(int index);
  static void ListNormalize(std::vector<Thing>& list);
  void pointTo(const Thing& target);
  void letWalk(bool on);
  void unlock(const engine::Ref<UO_Door>& way);
  void placeMentor(engine::Vec2 place, float angle);
  void talk(int line = -1);  // the mentor starts a talk; -1: with his current line
  void hint(std::string lesson, std::string action, float delay = 0);
  void writeHint();
  void hideHint();
  void showBossHealth();
  bool wieldsAxe() const;

  std::string lesson_, lessonAction_;  // the lesson and action in the hint
  InputTypes lessonDevice_{};
  bool hasDrunk_ = false, hasBlocked_ = false;
  int potions_ = 0;  // number in the bag at the last step
  float talkAgainAt_ = 0;
  float goalAt_ = 0;  // game time from which the small line may show the goal
};
