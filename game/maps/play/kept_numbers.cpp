#include "game/maps/play/kept_numbers.h"

#include <algorithm>

#include "engine/core/types/enums.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/run_end.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/statistics.h"

using Statistics = CharacterStatisticDatabase;

namespace {

template <class Function>
void forEach(Function function) {
  for (const auto& member : engine::enumTable<Statistics::StatisticTypes>().members)
    function(Statistics::StatisticTypes(member.value));
  for (const auto& member : engine::enumTable<Statistics::StatisticTypesChilds>().members)
    function(Statistics::StatisticTypesChilds(member.value));
}

std::string pointsOf(CharacterClasses hero) { return keys::curPoints + std::to_string(int(hero)); }

}  // namespace

KeptRaidNumbers::KeptRaidNumbers(CharacterClasses hero) : hero_(hero) {
  forEach([&](auto type) { numbers_.push_back(Statistics::GetValue_CurrentRaid(type, hero)); });
  if (run_end::isTestPlay(*GameManager::Instance)) points_ = FileBasedPrefs::GetInt(pointsOf(hero));
}

KeptRaidNumbers::~KeptRaidNumbers() {
  auto number = numbers_.begin();
  forEach([&](auto type) { Statistics::UpdateValue_CurrentRaid(type, hero_, *number++, false); });
  if (points_)
    FileBasedPrefs::SetInt(pointsOf(hero_),
                           std::min(*points_, FileBasedPrefs::GetInt(pointsOf(hero_))));
}
