#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/component.h"
#include "game/heroes/forward.h"
#include "game/ui/forward.h"

class CustomCardData;
class GameManager;
class PassiveSkillCard;
class UI_PassiveSkillPreview;
struct InputData;

// Pictures, colours and sounds for the choice of perks.
class PassiveSkillsUI_Data : public engine::Asset {
 public:
  // Frames
  engine::Ref<engine::Picture> spriteCard_common;
  engine::Ref<engine::Picture> spriteCard_rare;
  engine::Ref<engine::Picture> spriteCard_bonus;
  engine::Ref<engine::Picture> spriteCard_synergy;
  engine::Ref<engine::Picture> spriteCard_class_Warrior;
  engine::Ref<engine::Picture> spriteCard_class_Archer;
  engine::Ref<engine::Picture> spriteCard_class_Wizard;
  engine::Ref<engine::Picture> spriteCard_class_Hunter;
  engine::Ref<engine::Picture> spriteCard_class_Berserker;
  engine::Ref<engine::Picture> spriteCard_class_Necromancer;

  // Glow colours: the main one also tints the halo
  engine::Colour particleColor_lvl4_main;
  engine::Colour particleColor_lvl4_secondary;
  engine::Colour particleColor_lvl5_main;
  engine::Colour particleColor_lvl5_secondary;
  engine::Colour particleColor_synergy_main;
  engine::Colour particleColor_synergy_secondary;
  engine::Colour particleColor_bonus;
  std::vector<engine::Colour> coopCharsColors;  // for the title on a split screen, by class

  // Sounds; one of each list is chosen at random
  engine::Ref<engine::Sound> sfx_OnShowed;
  engine::Ref<engine::Sound> sfx_OnHide;
  std::vector<engine::Ref<engine::Sound>> sfx_OnSelect;
  std::vector<engine::Ref<engine::Sound>> sfx_OnSelect_synergy;
  std::vector<engine::Ref<engine::Sound>> sfx_OnSelect_lvl4;
  std::vector<engine::Ref<engine::Sound>> sfx_OnSelect_lvl5;
  std::vector<engine::Ref<engine::Sound>> sfx_OnSelect_bonus;
  engine::Ref<engine::Sound> sfx_OnActivate_normal;
  engine::Ref<engine::Sound> sfx_OnActivate_lvl4;
  engine::Ref<engine::Sound> sfx_OnActivate_lvl5;
  engine::Ref<engine::Sound> sfx_OnActivate_synergy;
  engine::Ref<engine::Sound> sfx_OnActivate_bonus;
  std::vector<engine::Ref<engine::Sound>> sfx_ChangeLvl;
};

// The screen for choosing a perk or, in the tutorial, a class.
class PassiveSkillsUI : public engine::Component {
 public:
  static engine::Ref<PassiveSkillsUI> Instance;

  // Set in the template
  std::vector<engine::Ref<engine::SceneObject>> Content;  // shown and hidden together
  engine::Ref<engine::Image> img_bg;
  float backdropAlpha = 0.5f;
  std::vector<engine::Ref<engine::CanvasGroup>> hudBehind;  // fades out as the backdrop appears
  engine::Ref<engine::Label> txt_gems;                      // replaces the gems in the HUD
  engine::Ref<engine::Label> txt_header;
  engine::Ref<engine::Label> txt_header2;
  std::vector<engine::Ref<PassiveSkillCard>> skillsUI;
  engine::Ref<engine::Button> DefaultSelection;
  bool useIconAnimations = true;
  std::vector<engine::Ref<UI_PassiveSkillPreview>> actualSkillsPreview;
  engine::Ref<engine::Image> actualCard_BG;
  engine::Ref<PassiveSkillCard> actualSkillCard;
  engine::Ref<PassiveSkillsUI_Data> data;

  // State
  engine::Ref<Character> _character;
  std::vector<engine::Ref<Perk>> _skillsArray;
  std::vector<engine::Ref<CustomCardData>> _customCards;
  float selectionDelay = 0;
  bool _isActive = false;
  bool _isShowed = false;
  int _selected = -1;
  std::vector<engine::Ref<CustomCardData>> customCards_characters;
  engine::Ref<WarningPopup> _warningPopup;
  engine::Ref<engine::Button> _btn_skipSelection;
  engine::Ref<engine::Button> _btn_refreshSkillsList;
  bool hideProcessActive = false;
  engine::RoutineHandle DisableTemp;

  void created() override;
  void frame() override;
  void lateFrame() override;
  void Initialize();
  static bool isActive();  // whether the screen exists and is open
  bool IsActive() const { return _isActive; }
  void SetCharacter(engine::Ref<Character> character) { _character = character; }

  // Offers
  void SetData(engine::Ref<Character> character, std::vector<engine::Ref<Perk>> perks);
  void SetData(engine::Ref<Character> character, std::vector<engine::Ref<CustomCardData>> skills,
               const std::string& headerMain, const std::string& headerSecond);
  void ResetUI();
  void ShowUI();
  std::vector<int> GetShowedPerks() const;
  int GetAvailableSlotsCount() const;

  // Choice
  void OnSelectSkill(int index);
  void DeselectAll();
  void ActivateSkill(int index);
  void SelectRandomSkill();
  void DecideAtRandom();  // when the time for choosing is over
  void HideScreenUI(int index);
  void HideScreenUI_Cards(int index, std::function<void()> onComplete, bool resetTimeScale);
  void Button_RefreshSkillsList();
  void Button_SkipSelection();

  // Perks that the hero already has
  void ShowSkillPreview(int j, bool ignoreShowed, bool permanentBonus);
  void HideSkillPreview();
  void DrawSkillsPreview(bool show);

 private:
  void ignoreDoublePress();
  void showContent(bool on);
  void showButtons(bool on);
  void fadeIn();
  void dropCards();
  void selectDefault();
  void firstCardLanded();
  void secondCardLanded();
  void offerReroll();
  std::vector<engine::Ref<Perk>> otherCards() const;
  void readPreviewButtons();
  bool readButtons(const InputData& input);  // true: the dialog was opened
  void ask(const std::string& question, std::function<void()> onConfirm);
  void reroll(int price);
  void skip();
  bool takesChoice() const { return _isActive && !cardsAreLeaving_; }
  engine::Routine closeAfterTimeout();

  std::vector<engine::Ref<Perk>> nextCards_;  // for a reroll; empty: there are no others
  bool cardsAreLeaving_ = false;
  bool showsPurse_ = false;  // gold and gems are only shown for this screen
  float headerY_ = 0, header2Y_ = 0;
};

// After loading: offers perks again if the player closed the game before choosing.
engine::Routine offerMissedPerks(engine::Ref<GameManager> run);
// Tells the other players of a shared run, who wait, whether this player has chosen a perk.
void tellPerkChoice(const GameManager& run, const engine::Ref<Character>& hero, bool done);
