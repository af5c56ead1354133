#pragma once

#include <array>
#include <vector>

#include "engine/core/component.h"
#include "game/heroes/forward.h"

class CharSkillDetails;
class SkillHolder;
class SkillPreviewInGame;

// The character sheet, next to the bag. Spent points only become permanent when they are applied.
// Hiding the sheet returns them.
class CharacterStatsManager : public engine::Component {
 public:
  using Text = engine::Ref<engine::Label>;
  using Part = engine::Ref<engine::SceneObject>;
  NESTED_ENUM(Tabs, _none = -1, Main = 0, Passives = 1, Effects = 2, Companions = 3)
  // By hero class. A building's level is the maximum for the class's skills.
  static constexpr const char* CharactersBuidings[] = {"bld_war",  "bld_arch", "bld_wzrd",
                                                       "bld_hunt", "bld_bers", "bld_necr"};

  CharacterStatsManager();
  ~CharacterStatsManager() override;

  std::vector<Part> tabsBodies;
  std::vector<engine::Ref<engine::Button>> tabsButtons;
  Part defSelected;  // gets the focus if the selected control becomes disabled

  // Header
  engine::Ref<engine::Image> classIcon, xpProgress;
  Text txt_ClassTitle, txt_PointsValue, txt_lvlValue, txt_xpValue;

  // Values. For damage and defence types, the parent of each label is its line.
  Text txt_hpValue, txt_hpRegValue, txt_mpValue, txt_mpRegValue, txt_speedMove, txt_speedAttack;
  Text txt_resPoisonValue, txt_resPertValue, txt_resBleedValue;
  Text txt_damageValue, txt_damageValue_phys_slash, txt_damageValue_phys_pierce,
      txt_damageValue_phys_bludge, txt_damageValue_magic_main, txt_damageValue_magic_light,
      txt_damageValue_magic_dark, txt_damageValue_elem_fire, txt_damageValue_elem_ice,
      txt_damageValue_elem_electro;
  Text txt_defenceValue, txt_defenceValue_phys_light, txt_defenceValue_phys_medium,
      txt_defenceValue_phys_heavy, txt_defenceValue_phys_magic, txt_defenceValue_phys_elemental;
  engine::Ref<engine::Image> img_canExpand_damage, img_canExpand_defence;
  engine::Ref<engine::Picture> expandIcon_plus, expandIcon_minus;

  // Attributes. The parent of each button is its row, which has the slider and gets the focus.
  Part lockscreen_stats;
  Text stats_EndText, stats_EndValue, stats_EndPrice, stats_StrText, stats_StrValue, stats_StrPrice,
      stats_AglText, stats_AglValue, stats_AglPrice, stats_IntText, stats_IntValue, stats_IntPrice;
  engine::Ref<engine::Button> stats_EndButton, stats_StrButton, stats_AglButton, stats_IntButton;
  engine::Ref<engine::Button> ButtonApply, ButtonReset;

  // Skills
  engine::Ref<CharSkillDetails> charSkill_selected;
  engine::Ref<SkillPreviewInGame> charSkillPreview_long_1, charSkillPreview_long_2,
      charSkillPreview_long_3;
  Part selectSkillTemplate, selectSkillRoot;

  // Perks and effects
  Part PassiveSlot_Template, passivesContainer_main, passivesContainer_other;
  Text txt_valorLvl;
  Part companionTemplate, companionsContainer;
  Part EffectTemplate, effectsContainer_equipment, effectsContainer_active;

  engine::Ref<engine::Sound> sfx_upgradeSkill, sfx_upgradeAttribute, sfx_applyUpgrades,
      sfx_resetUpgrades, sfx_changeTab;

  // State
  Tabs currentTab = Tabs::_none;
  bool expandAllTypes_damage = false, expandAllTypes_defence = false;

  void SetCharacter(engine::Ref<Character> hero);
  engine::Ref<Character> GetCharacter() const { return character; }
  void Initialize();
  void ChangeTab(int index);
  bool goBack();  // false: only the sheet itself could be closed

  // Spending
  bool canReset() const { return _canReset; }  // points were spent, but not applied
  // Whether the hero has unapplied points. If so, only the store has them all, not `hero.lvl`.
  static bool hasOpenPoints(const Character& hero);
  // Whether the hero's points are enough for anything that the fortress allows.
  static bool canSpendPoints(const Character& hero);
  void UpgradeAttribute(int index);  // endurance, strength, agility, intelligence
  void UpgradeSkill();               // after a level was bought
  void ApplyUpgrades();
  void ResetUpgrades();

  // Values
  void UpdateStats();
  void UpdateAttributes();
  void ResetAttributeSelection(bool selectState);  // shows the gamepad's hint on the selected row
  void Btn_ExpandStatLine(int index);              // 0: damage, 1: defence

  // Skills
  void UpdateSkills();
  void ShowDetails(SkillHolder* holder);  // null: closes them
  void ResetSkillDetails() { ShowDetails(nullptr); }
  engine::Ref<CharSkillDetails> GetActiveDetails() const { return charSkill_selected; }
  int GetActiveSkillType(const SkillHolder* holder) const;
  void ShowReplaceSkills();
  void ReplaceSkill(const SkillHolder& newSkill, int skillType);

  // Perks and effects
  void FillPassivesContainer();
  void ResetPassivesContainer();
  void FillEffectsContainer();
  void ResetEffectsContainer();
  void ListCompanions();

  void created() override;
  void frame() override;
  void disabled() override;

 private:
  bool hasHero() const;
  std::array<engine::Ref<SkillPreviewInGame>, 3> skillLines() const;
  int highestSkillLevel() const;
  int storeHeroLevel();
  void giveBackPoints();
  void refresh();
  void keepFocusUsable(const Part& fallback);
  void play(const engine::Ref<engine::Sound>& clip) const;
  void UpdateStatsLines();
  void writeDamage();
  void writeDefence();

  engine::Ref<Character> character;
  bool _canReset = false;
  bool initialized = false;
};
