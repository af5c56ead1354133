#include "game/monsters/affix_names.h"

#include "engine/core/types/type.h"
#include "engine/storage/texts.h"
#include "game/monsters/mob.h"

namespace {

// One that ends in a hyphen is written together with the name.
std::string wordFor(MobUppers affix, const Mob& mob) {
  return engine::texts::translate("Bestiary/MobsUppers/" + engine::enumName(affix) +
                                  (mob.IsFemale() ? "_fem" : ""));
}

}  // namespace

std::string nameWith(MobUppers affix, const Mob& mob) {
  const std::string name = mob.creatureLocalizedName.text();
  if (affix == MobUppers::normal) return name;
  const std::string title = wordFor(affix, mob);
  return title + (title.ends_with('-') ? "" : " ") + name;
}

std::string titleOf(MobUppers affix, const Mob& mob) {
  std::string title = wordFor(affix, mob);
  if (title.ends_with('-')) title.pop_back();
  return title;
}
