#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/foundation/constants.h"
#include "game/skills/skills_data_base.h"

class BaseScreenUnlock;
class CharacterStats_CharsScreen;
class CharSkillDetails;
class MoneyGemsPanel;
class PetUI_controller;
class Skill;

// The screen where each player chooses a hero, spends points and selects skills.
class ChoseCharsManager : public engine::Component {
 public:
  static constexpr int CHARACTERS_COUNT = 6;
  static constexpr int noSkill = -100;

  // By class, below "Fortress/Buildings/"
  static constexpr const char* buildingNames[] = {"ClassWarrior",   "ClassArcher",
                                                  "ClassWizard",    "ClassHunter",
                                                  "ClassBerserker", "ClassNecromancer"};

  // The selected skill of each group, 0 to 2.
  struct Selection {
    int speed = 0, strength = 0, special = 0;
  };

  // Parts
  engine::Ref<engine::SceneObject> CameraTemplate;  // used if the last scene left no camera
  engine::Ref<PetUI_controller> PetsUI;
  engine::Ref<SkillsDataBase> SkillsDB;
  engine::Ref<CharacterStats_CharsScreen> CharacterStats;
  engine::Ref<CharSkillDetails> skillDetails;
  engine::Ref<engine::SceneObject> UI_DeatilsSkills;  // parent of the details
  engine::Ref<MoneyGemsPanel> moneyPanel;
  engine::Ref<BaseScreenUnlock> popupUnlockScreen;
  engine::Ref<engine::SceneObject> WarningWindow;
  engine::Ref<engine::Button> BuyButton, SelectButton, BackButton, NextButton;

  // By class
  std::vector<engine::Ref<engine::Button>> characterButtons;
  std::vector<engine::Ref<engine::Image>> character_restIcons;
  std::vector<engine::Ref<engine::Label>> pointsLabels;  // the image of each parent gets the colour
  std::vector<engine::Colour> classEnabled{{0.9f, 0.1f, 0.1f, 1},  {0.1f, 0.9f, 0.1f, 1},
                                           {0.1f, 0.1f, 0.9f, 1},  {0.5f, 0.25f, 0.05f, 1},
                                           {0.6f, 0.45f, 0.1f, 1}, {0.1f, 0.6f, 0.5f, 1}};
  std::vector<engine::Colour> classDisabled{{0.2f, 0.1f, 0.1f, 1},   {0.1f, 0.2f, 0.1f, 1},
                                            {0.1f, 0.1f, 0.2f, 1},   {0.3f, 0.15f, 0.05f, 1},
                                            {0.4f, 0.25f, 0.05f, 1}, {0.1f, 0.25f, 0.22f, 1}};
  engine::Ref<engine::Picture> ui_classBg_def, ui_classBg_Sel;
  // For heroes who are still on a run
  engine::Ref<engine::Picture> ui_classBg_def_hasChar, ui_classBg_Sel_hasChar;
  engine::Ref<engine::Material> mat_uiGrayscale;

  // Skills: three slots each for the groups speed, strength and special
  std::vector<engine::Ref<Skill>> skillsUI;
  std::vector<engine::Colour> skillsColors;  // by class
  engine::Ref<engine::Picture> skillBG_def, skillBG_selected, lockIcon;

  // Attributes: endurance, strength, agility and intelligence
  engine::Ref<engine::SceneObject> atr_grid;
  std::vector<engine::Ref<engine::Label>> atr_Titles, atr_Values, atr_SliderValues,
      atr_warningTexts;
  std::vector<engine::Ref<engine::Slider>> atr_Sliders;
  std::vector<engine::Ref<engine::Button>> atr_buttons;

  // The second player
  engine::Ref<engine::SceneObject> splitScreenActiveGo;
  engine::Ref<engine::Label> splitScreenActiveText;
  engine::Ref<engine::Image> splitScreenActiveFillImage;

  // Sounds
  engine::Ref<engine::Sound> UI_effect, sfx_selectClass, sfx_upgradeAttribute, sfx_upgradeSkill,
      sfx_changeCurrentSkill, sfx_nextBase, sfx_nextWorld;

  // State
  int classIndex = 0;
  int _skillIndex = noSkill;  // slot whose details are shown
  std::array<int, CHARACTERS_COUNT> curPoints{};
  std::array<Selection, CHARACTERS_COUNT> selections{};
  int maxLvl = 0;  // maximum skill level: that of the class's building
  bool initialized = false;
  engine::Event<> OnSelectSkill, OnCharacterSelected;

  ChoseCharsManager();
  ~ChoseCharsManager() override;
  static constexpr int createdOrder = 5;  // after everything that it uses
  void created() override;
  void started() override;
  void frame() override;
  void quitting() override;

  // Classes, and leaving the screen
  void SelectClass(int index);
  void DrawDetails();  // of an item, a skill, or the hero
  void SaveAll();
  void ButBack();
  void ButNext() { LoadNext(); }
  void LoadNext();
  void SetGamepadAsSecondPlayer();
  void WarningCancel();
  void UpdateRestTimers(int idx);
  int Skill_Index() const { return _skillIndex; }
  engine::Ref<engine::SceneObject> GetSplitScreenCoop() const { return splitScreenActiveGo; }
  engine::Ref<engine::Button> GetCharacterButton() const;

  // Attributes
  void UpgradeAttribute(int index);
  void UpdateAttributes();
  void UpdateColorsForMainAtr(int index);

  // Skills
  void LoadCurrentSkills();
  void RedrawSkills();
  void SetSkills(SkillsDataBase::CharacterSkillsData& skillsDB);
  void ChoseSkillButton(int index);
  void SelectSkill();
  void BuySkillButton();
  bool IsSkillSelected(int index) const;
  bool IsSkillSelected() const { return IsSkillSelected(_skillIndex); }
  void CreateLockIcon(engine::Ref<engine::SceneObject> parent);
  void Btn_ChargeToggle();

  // Points
  void UpdateSkillPoints();
  void UpdatePetsPoints();
  void ResetSkills(engine::Ref<engine::Sound> AudioPotion, bool returnPoints);
  void AddLvl(engine::Ref<engine::Sound> AudioLvlUp);
  void AddLvlGreat(engine::Ref<engine::Sound> AudioLvlUp);
  void SaveRealLvl();
  static int GetSkillPointsSum(int lvl) { return lvl * (lvl + 1) / 2; }  // for all levels up to lvl
  void CheckSkillPoints_137();

  // For the player whose turn it is
  static const char* activeClassKey();

 private:
  void AwakeLoad();
  void LoadDefault();
  engine::Routine ShowRestIcons();
  void drawClassButtons();
  void drawSkill();
  void drawSlot(int index);
  void drawAttribute(std::size_t index, int cap);
  void beginTurn(int player);
  void goOnAlone();
  void showPlayers();
  void leave(const char* scene, bool useLoadingScreen);
  void addPoints(int count, const engine::Ref<engine::Sound>& clip);
  void showBuilding();
  void play(const engine::Ref<engine::Sound>& clip) const;
  Skill& shownSkill() const;

  engine::RoutineHandle restIcons_;
  bool offersSplitScreen_ = false;  // a gamepad for a second player is connected
  bool showsSecondPlayer_ = false;  // the second player is choosing a hero
};
