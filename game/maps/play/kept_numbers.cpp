#include "game/maps/play/kept_numbers.h"

#include "engine/assets/resources.h"
#include "engine/core/types/enums.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/run_end.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/statistics.h"
#include "game/skills/character_skill.h"
#include "game/skills/skills_data_base.h"
#include "game/ui/sheet/attributes.h"

using Statistics = CharacterStatisticDatabase;

namespace {

template <class Function>
void forEach(Function function) {
  for (const auto& member : engine::enumTable<Statistics::StatisticTypes>().members)
    function(Statistics::StatisticTypes(member.value));
  for (const auto& member : engine::enumTable<Statistics::StatisticTypesChilds>().members)
    function(Statistics::StatisticTypesChilds(member.value));
}

// Skill points, and what they were spent on.
std::vector<std::string> keysOfPoints(CharacterClasses hero) {
  const std::string number = std::to_string(int(hero));
  std::vector<std::string> all{keys::curPoints + number, keys::realLvl_ + number};
  for (const AttributeKind& kind : attributeKinds) all.push_back(kind.key(hero));
  for (const auto& skill : engine::resources::find<SkillsDataBase>("SkillsDB")->GetAllSkills())
    if (skill && skill->serializedVariable) all.push_back(skill->GetID());
  return all;
}

}  // namespace

KeptRaidNumbers::KeptRaidNumbers(CharacterClasses hero) : hero_(hero) {
  forEach([&](auto type) { numbers_.push_back(Statistics::GetValue_CurrentRaid(type, hero)); });
  if (!run_end::isTestPlay(*GameManager::Instance)) return;
  for (const std::string& key : keysOfPoints(hero)) points_[key] = FileBasedPrefs::GetInt(key);
}

KeptRaidNumbers::~KeptRaidNumbers() {
  auto number = numbers_.begin();
  forEach([&](auto type) { Statistics::UpdateValue_CurrentRaid(type, hero_, *number++, false); });
  for (const auto& [key, value] : points_)
    if (FileBasedPrefs::GetInt(key) != value) FileBasedPrefs::SetInt(key, value);
}
