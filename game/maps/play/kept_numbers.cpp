#include "game/maps/play/kept_numbers.h"

#include "engine/core/types/enums.h"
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

}  // namespace

KeptRaidNumbers::KeptRaidNumbers(CharacterClasses hero) : hero_(hero) {
  forEach([&](auto type) { numbers_.push_back(Statistics::GetValue_CurrentRaid(type, hero)); });
}

KeptRaidNumbers::~KeptRaidNumbers() {
  auto number = numbers_.begin();
  forEach([&](auto type) { Statistics::UpdateValue_CurrentRaid(type, hero_, *number++, false); });
}
