#include "usables.h"

#include <set>

#include "game/items/equipment.h"
#include "game/items/items_data_base.h"

TEST_F(Usables, areWhatTheirCardsSay) {
  for (const Row& row : rows()) check(row);
}

// Usables without a row give light, show the way, or cannot be tested in an open field.
TEST_F(Usables, haveARowEach) {
  std::set<std::string> known = {"torch",         "lantern",   "RuneReturn",   "RunePortal_Camp",
                                 "petWhistle",    "lifeCross", "bag",          "oblivion",
                                 "oblivionGreat", "xpScroll",  "xpScrollGreat"};
  for (const Row& row : rows()) known.insert(row.item);
  const auto& shelves = *engine::resources::find<ItemsDataBase>("ItemsDB");
  for (const auto* shelf : {&shelves.usableItems, &shelves.passiveItems})
    for (const auto& item : *shelf) EXPECT_TRUE(known.contains(item->Name)) << item->Name;
}
