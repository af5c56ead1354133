#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/kinds.h"
#include "game/foundation/dictionary.h"

// The bestiary's page of one creature. UNBUILT: so far only what its cards are drawn with.
class BestiaryDetailsManager : public engine::Component {
 public:
  static inline engine::Ref<BestiaryDetailsManager> Instance;

  std::vector<engine::Ref<engine::Picture>> ranksIcons;  // five
  SerializedDictionary<Locations, engine::Ref<engine::Picture>> mainLocationTiles;
  engine::Ref<engine::Picture> mainLocation_default;
};
