/*
 * Checks the templates in the two folders of monsters, in two passes. The first measures the
 * figure's pictures and compares their top with the height of the life bar; the second looks for a
 * bestiary text. Faults go to the engine's list of reports, and nothing is changed.
 */
#include "creatures.h"

#include <fmt/format.h>

#include "engine/assets/folder.h"
#include "engine/render/figure.h"
#include "engine/render/picture.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/monsters/mob.h"
#include "game/monsters/wound_bar.h"

namespace {

// Returns the height of the top of a creature's head, in cells.
float heightOf(const Mob& mob) {
  float top = 0;
  for (const auto& part : mob.object().getAllInChildren<engine::FigurePart>()) {
    const auto sprite = part->get<engine::Sprite>();
    const bool isHead = part->kind == engine::FigurePart::Kind::Head;
    if (!sprite || !sprite->picture || (!isHead && part->kind != engine::FigurePart::Kind::Whole))
      continue;
    // A size of 0 means the picture's own. With a pivot at 0.5 and a drawn part that ends at 0.9,
    // a picture of size 2 reaches 0.8 above its pivot; a head adds 0.5 to that. Without a suitable
    // part the result stays 0.
    const engine::Picture& picture = *sprite->picture;
    const float size = sprite->size.y > 0 ? sprite->size.y : picture.size.y;
    const float above = picture.drawn.y + picture.drawn.height - picture.pivot.y;
    top = std::max(top, (isHead ? 0.5f : 0) + above * size);
  }
  return top;
}

void checkLifeBars() {
  for (const char* folder : {"Mobs/", "Bosses/"})
    for (const auto& mob : engine::resources::allIn<Mob>(folder)) {
      const auto bar = mob->get<WoundBar>();
      const float height = heightOf(*mob);
      if (bar && bar->height < height)
        engine::resources::report(
            {"content/" + engine::resources::pathOf(*mob) + ".json", 0, "WoundBar",
             "its height must be above the head, which ends at " + fmt::format("{:.2f}", height)});
    }
}

}  // namespace

void checkCreatures() {
  checkLifeBars();
  for (const char* folder : {"Mobs/", "Bosses/"})
    for (const auto& mob : engine::resources::allIn<Mob>(folder)) {
      // A creature counts as met if it has a location or at least the priority of a hero. Others
      // may lack a text, as may humans and creatures without an ID.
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
