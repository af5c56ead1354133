#include "game/maps/play/crowds.h"

#include <map>

#include "engine/core/log.h"
#include "game/maps/model/map_model.h"

namespace {

constexpr int mostOnOneCell = 20;

// Returns the number of removed things. Positions are in hundredths of a cell.
template <class Things, class PlaceOf>
std::size_t thinOut(Things& things, int most, PlaceOf placeOf) {
  std::map<engine::Int2, int> standing;
  int all = 0;
  return std::erase_if(things, [&](const auto& thing) {
    const engine::Int2 at = placeOf(thing);
    int& here = standing[{at.x / 100, at.y / 100}];
    const bool fits = all < most && here < mostOnOneCell;
    if (fits) ++here, ++all;
    return !fits;
  });
}

}  // namespace

void leaveOutCrowds(QuarrydeepMap& map) {
  constexpr int mostThings = 8000, mostCreatures = 2000;
  const auto place = [](const auto& record) { return record.posInt; };
  const std::size_t gone = thinOut(map.savingObjects, mostThings, place) +
                           thinOut(map.savingMobs, mostCreatures, place) +
                           thinOut(map.prefabsData.objects, mostThings, [](const auto& placement) {
                             return engine::Int2{placement.x, placement.y};
                           });
  if (gone > 0)
    engine::log::warning("[CustomMapManager] The map is overcrowded. Left out: " +
                         std::to_string(gone));
}
