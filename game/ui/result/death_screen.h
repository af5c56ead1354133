#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"
#include "game/foundation/dictionary.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"

class KillerPortrait;
class UnlockSkillScreen;

struct DeathResultLineData {
  engine::LocalText baseString;
  engine::Ref<engine::Picture> icon;
};

struct DeathResultPopupData {
  engine::LocalText baseString;
  engine::Ref<engine::Picture> icon;
};

class DeathResultPopup : public engine::Component {
 public:
  NESTED_ENUM(PopupTypes, killedMobs_upper = 0, killedMobs_elite = 1, killedMobs_champions = 2,
              killedMobs_bosses = 3)

  engine::Ref<engine::Label> text;
  engine::Ref<engine::Image> icon;
};

// A line of the run's results. Its popup slides out below it, and rests at a y of 49 or more.
class DeathResultLine : public engine::Component {
 public:
  // In the order in which they are shown
  NESTED_ENUM(ResultType, SkillPoints = 0, KilledMonsters = 1, CollectedCoins = 2,
              CollectedGems = 3, ItemsSell = 4, FloorsCleared = 5, Score = 6)
  static constexpr float DEF_SIZE = 50;

  engine::Ref<engine::RectTransform> rect;
  engine::Ref<engine::Label> text_title;
  engine::Ref<engine::Label> text_result;
  engine::Ref<engine::Label> text_popup;
  engine::Ref<engine::Image> icon_main;
  engine::Ref<engine::Image> icon_result;
  engine::Ref<engine::Image> icon_popup;
  engine::Ref<engine::SceneObject> mainPopupGo;
  engine::Ref<engine::Animator> anim;
  engine::Ref<engine::RectTransform> popupAnimGo;
  engine::Ref<engine::SceneObject> popupsRoot;
  engine::Ref<engine::SceneObject> popupTemplate;

  engine::Ref<engine::SceneObject> _prevPopup;
  bool popupIsShowed = false;
  std::string mainResultValue;
  ResultType _resultType = ResultType::SkillPoints;

  ResultType GetResultType() const { return _resultType; }
  void Init(const std::string& text, engine::Ref<engine::Picture> icon,
            engine::Ref<engine::Picture> iconSecond);
  void Show(ResultType type, const std::string& newResultValue);
  void HidePopup();
  void AnimUpdateMainResult();
  void ChangeTitle(const std::string& newTitle);
  void UpdateValues(const std::string& popupText, engine::Ref<engine::Picture> popupIcon,
                    const std::string& newResultValue, bool longPopup);
  void ShowPopupScore();
  bool IsPopupShowed();
};

using DeathResultLinesDictionary =
    SerializedDictionary<DeathResultLine::ResultType, DeathResultLineData>;
using DeathResultPopupsDictionary =
    SerializedDictionary<DeathResultPopup::PopupTypes, DeathResultPopupData>;

// Shows how a run ended, and its results.
class DeathScreenNew : public engine::Component, public engine::PointerListener {
 public:
  // RaidDeath and RaidEnd are for online games
  NESTED_ENUM(GameOverType, Death = 0, Finish = 1, ReturnToTheFortress = 2, RaidDeath = 3,
              RaidEnd = 4)
  static engine::Ref<DeathScreenNew> Instance;

  engine::Ref<engine::Image> icon_headerClass;
  engine::Ref<engine::Label> title_headerClass;
  engine::Colour32 titleColor_Death;
  engine::Colour32 titleColor_Finish;
  engine::Colour32 titleColor_ReturnToTheFortress;
  engine::Ref<engine::SceneObject> resultsLine_Template;
  engine::Ref<engine::SceneObject> resultsRoot;
  engine::Ref<engine::ScrollBar> scroll;
  engine::Ref<engine::Label> text_locationNameDeath;
  engine::Ref<engine::Label> text_killerName;
  engine::Ref<engine::Label> notes;
  engine::Ref<engine::Label> aboutOtherTry;
  engine::Ref<engine::Image> image_killerPriorityBG;
  engine::Ref<engine::Image> image_killerIcon_creature;
  engine::Ref<engine::Image> image_killerIcon_effect;
  DeathResultPopupsDictionary PopupsDatabase;
  DeathResultLinesDictionary LinesDatabase;
  engine::Ref<engine::Sound> sfx_Death;
  engine::Ref<engine::Sound> sfx_ReturnToTheFortress;
  engine::Ref<engine::Sound> sfx_ShowResults_Main;
  engine::Ref<engine::Sound> sfx_ShowResults_Killed;
  engine::Ref<engine::Sound> sfx_ShowResults_Coins;
  engine::Ref<engine::Sound> sfx_ShowResults_Score;
  engine::Ref<engine::Sound> sfx_showButtons;
  engine::Ref<UnlockSkillScreen> UnlockProgress;
  engine::Ref<engine::Picture> icon_raidHeader;
  std::vector<engine::Ref<engine::Sound>> sfx_Dead_1April;

  std::vector<engine::Ref<DeathResultLine>> resultsArray;
  GameOverType gameOverType = GameOverType::Death;
  bool _pressButton = false;  // the player wants to skip ahead
  bool _isShowed = false;
  bool _isFinished = false;
  std::vector<engine::Ref<SO_Item>> soldItems;
  engine::Ref<engine::Animator> anim;

  void created() override;
  void frame() override;
  bool pointerClicked(const engine::PointerEvent&) override;
  static int worthOfBag();  // value of the items if the run ended now
  static bool isOpen() { return Instance && Instance->IsShowed(); }
  bool IsShowed() const { return _isShowed; }
  bool IsFinished() const { return _isFinished; }
  void ShowDeathScreen(const std::vector<engine::Ref<Character>>& allPlayers, GameOverType type);
  void note(const std::string& text);  // adds a line of information
  void ShowResult(DeathResultLine::ResultType type, const std::string& defValue);
  void UpdateResultValue(DeathResultLine::ResultType type, DeathResultPopup::PopupTypes popup,
                         int mainValue, int popupValue, bool longPopup, bool plus);
  engine::Ref<DeathResultLine> GetResult(DeathResultLine::ResultType type);
  void SFX_Main();
  void SFX_Killed();
  void SFX_Coins();
  void SFX_Score();
  void PlayResultSfx(engine::Ref<engine::Sound> clip);
  void PlayResultSfx(const std::vector<engine::Ref<engine::Sound>>& clips);
  engine::Routine WaitFor(float time);  // real seconds; any press ends it early

  // Sells the bags of heroes who came home, and empties them. This happens at once, before the
  // player sees it, so that nothing is lost if the game is closed meanwhile.
  void sellBag();

 private:
  void showHeader(const std::vector<engine::Ref<Character>>& heroes);
  void showKiller();
  void showKillerIcon(const KillerPortrait& killer);
  engine::Routine showResults();
  engine::Routine open();
  engine::Routine showUnlocks();
  engine::Routine showButtons();

  engine::Ref<Character> hero_;  // the hero whose results are shown
};
