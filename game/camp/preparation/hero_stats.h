#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/heroes/forward.h"

class CharacterStatisticDatabase;
class CharacterStatisticLine;
class ChoseCharsManager;
struct Dung;

// Shows the hero who is being prepared: the hero itself, description, rest, values and statistics.
class CharacterStats_CharsScreen : public engine::Component {
 public:
  NESTED_ENUM(Tabs, Description = 0, Attributes = 1, Stats = 2)

  std::vector<engine::Ref<Character>> characters;  // templates, by class
  engine::Ref<Character> character;                // the hero shown
  engine::Ref<ChoseCharsManager> CCM;
  engine::Ref<engine::SceneObject> UI;
  std::vector<engine::Ref<engine::Button>> tabs_btns;
  std::vector<engine::Ref<engine::SceneObject>> tabs_bodies;

  engine::Ref<engine::Image> classIcon, xpProgress;
  engine::Ref<engine::Label> txt_ClassTitle, txt_xpValue;
  engine::Ref<engine::SceneObject> experienceHint;  // for unspent points

  // Description, and the rest bonus from the tavern
  engine::Ref<engine::Label> description_text, xpMod_label, xpMod_timer;
  engine::Ref<engine::Image> xpMod_progress;
  engine::Ref<engine::Picture> xpMod_progress_active, xpMod_progress_inactive;

  // Attributes
  engine::Ref<engine::Label> txt_lvlValue, txt_hpValue, txt_mpValue, txt_damageValue,
      txt_defenceValue, txt_resPoisonValue, txt_resPertValue, txt_resBleedValue, txt_speedMove,
      txt_speedAttack;

  // Stats
  engine::Ref<CharacterStatisticLine> statsLine_Template;
  engine::Ref<engine::SceneObject> statsRoot, statsHeader_current;
  engine::Ref<engine::Toggle> stats_toggle_allCharacters;
  engine::Ref<CharacterStatisticDatabase> _StatsDatabase;

  engine::Ref<engine::SceneObject> stand;  // where the hero stands; empty: at the ChoseCharsManager

  Tabs currentTab = Tabs::Description;

  void created() override;
  void destroyed() override;
  void resized() override;

  void Show(bool show);
  void UpdateStats(int characterIndex, bool changeTab, bool forcedUpdate);
  void ChangeTab(int newTabIndex);
  void Toggle_StatsAllCharacters();
  static std::optional<Dung> GetDungeonData(int characterIndex);  // of a resumable run
  void OnCharacterSelected(int characterIndex);
  engine::Ref<engine::Picture> GetCharacterIcon(int index) const;

  void ShowLoadingState();
  void ShowOfflineState();
  void ShowCooldownState();
  static std::string FormatTime(double seconds);

 private:
  void showTab(int index);
  void removeHero();
  void createHero(int hero);
  void drawExperience(int hero, const std::optional<Dung>& run);
  void drawDescription(int hero);
  void drawAttributes(const std::optional<Dung>& run);
  void drawStatistics(bool isOnRun);

  enum class RestLabel { Alone, WithTimer };
  engine::Routine ShowRest(int idx);
  engine::Routine UpdateRestUI(int idx);
  engine::Routine CountDown(double seconds);
  void showRest(const std::string& text, RestLabel label);
  void showInUse(double minutes, double share);
  void RestLabelState(bool active);

  engine::RoutineHandle _restCoroutine;
};
