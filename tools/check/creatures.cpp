#include "creatures.h"

#include "engine/assets/folder.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/monsters/mob.h"

void checkCreatures() {
  for (const char* folder : {"Mobs/", "Bosses/"})
    for (const auto& mob : engine::resources::allIn<Mob>(folder)) {
      const bool isMet = !mob->locations.empty() || mob->mobPriority >= MobPriority::hero;
      const std::string term = "Bestiary/MobsDescriptions/dscr_" + mob->creatureID;
      if (mob->creatureID.empty() || mob->faction == c::Factions::Human || !isMet ||
          engine::texts::isKnown(term))
        continue;
      const std::string path = engine::resources::pathOf(*mob);
      engine::resources::report(
          {"content/" + path + ".json", 0, "creatureID", "the bestiary has no text " + term});
    }
}
