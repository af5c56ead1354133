/*
 * Keeps the chosen difficulty, 0 to 2, in the preferences and shows it as a coloured title with a
 * tooltip. The buttons step from the stored value, and everything passes through
 * SelectDifficulty(), which clamps, shows and stores it, then rebuilds the tooltip and refreshes
 * the world map. There is no copy of the value in the component.
 */
#include "game/ui/pages/difficulty_levels_select.h"

#include <fmt/format.h>

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/combat/difficulty.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/ui/kit/tooltip.h"
#include "game/ui/pages/world_map_tabs.h"

COMPONENT(DifficultyLevelsSelect, txt_title, btn_prev, btn_next, titleColor_normal,
          titleColor_nightmare, titleColor_inferno, Btn_Prev, Btn_Next)

namespace {

int stored() { return FileBasedPrefs::GetInt(keys::difficulty); }

std::string term(const std::string& name) {
  return engine::texts::translate("UI/Difficulty/" + name);
}

std::string levelName(int difficulty) {
  // The enum's name serves as the text key, so renaming a level also requires a new key.
  return engine::texts::upper(term(engine::enumName(DifficultySettings::Levels(difficulty))));
}

}  // namespace

// Also repairs the preference: a stored 5 is shown and written back as 2.
void DifficultyLevelsSelect::started() { SelectDifficulty(stored()); }

void DifficultyLevelsSelect::Btn_Prev() { choose(stored() - 1); }

void DifficultyLevelsSelect::Btn_Next() { choose(stored() + 1); }

// Shows the tooltip for the new difficulty at once.
void DifficultyLevelsSelect::choose(int difficulty) {
  show::click();
  SelectDifficulty(difficulty);
  // Comes after the selection, which has just written the new text into this tooltip.
  txt_title->object().parent()->get<TipOnSelect>()->pointerEntered({});
}

void DifficultyLevelsSelect::SelectDifficulty(int difficulty) {
  // The buttons rely on this at both ends: going on from 2 asks for 3 and stays at 2.
  difficulty = std::clamp(difficulty, 0, 2);
  txt_title->colour = difficulty == 0   ? titleColor_normal
                      : difficulty == 1 ? titleColor_nightmare
                                        : titleColor_inferno;
  txt_title->text(levelName(difficulty));
  // Stored before the map is refreshed, since its screen depends on the difficulty.
  FileBasedPrefs::SetInt(keys::difficulty, difficulty);
  UpdateDesciprtion(difficulty);
  if (const auto map = WorldManager::Instance; map && map->worldMap_Tabs)
    map->worldMap_Tabs->UpdateScreen();  // the start button depends on the difficulty
}

void DifficultyLevelsSelect::UpdateDesciprtion(int difficulty) {
  const auto data = DifficultySettings::GetDifficultyData(difficulty);
  const auto line = [](const char* what, const char* colour, int percent) {
    // A modifier of 150 is shown as "x150%". Below, red marks the handicaps and green the gains.
    return fmt::format("{}: <color={}>x{}%</color>\n", term(what), colour, percent);
  };
  txt_title->object().parent()->get<TipOnSelect>()->customText =
      "<color=yellow>" + levelName(difficulty) + "</color>\n" + "\n" +
      line("EnemyLevel", "red", data.enemyLevelModifier) +
      line("EnemyHp", "red", data.enemyHpModifier) +
      line("PlayerArmor", "red", data.playerArmorModifier) + "\n" +
      line("LootGold", "green", data.lootGoldCountModifier) +
      line("LootQuality", "green", data.lootQualityModifier) +
      line("Xp", "green", data.xpModifier) + line("PerkPoints", "green", data.perkPointsModifier);
}
