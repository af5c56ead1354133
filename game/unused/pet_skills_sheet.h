#pragma once

#include <string>
#include <vector>

#include "engine/core/ref.h"
#include "game/camp/forward.h"

// Not used by the game. For developers: a row of the table that balances companions' skills.
struct PetSkillsDB_Parser {
  using Sheet = std::vector<std::vector<std::string>>;  // rows of cells

  std::string id;
  std::string icon;
  engine::Ref<PetSkill> skill;
  std::string available;
  int price_points = 0;
  int price_gems = 0;

  void ReadCell(const std::string& text);  // "revive,icon": its id
  std::string State() const;
  // Titles and texts go into the third and fourth column.
  static void ParseTo(Sheet& sheet, const std::vector<engine::Ref<PetSkill>>& skills);
};
