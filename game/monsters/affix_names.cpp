#include "game/monsters/affix_names.h"

#include "engine/core/types/type.h"
#include "engine/storage/texts.h"
#include "game/foundation/nouns.h"
#include "game/monsters/mob.h"

namespace {

// Returns the translated adjective. One that ends in a hyphen is joined to the name; one in small
// letters follows it, as in Portuguese.
std::string translatedAffix(MobUppers affix, const Mob& mob) {
  return engine::texts::translate("Bestiary/MobsUppers/" + engine::enumName(affix) +
                                  (mob.IsFemale() ? "_fem" : ""));
}

std::string capitalised(const std::string& word) {
  const std::string first =
      engine::texts::fromCharacters(engine::texts::characters(word).substr(0, 1));
  return engine::texts::upper(first) + word.substr(first.size());
}

}  // namespace

std::string fullName(MobUppers affix, const Mob& mob) {
  const std::string name = mob.creatureLocalizedName.text();
  if (affix == MobUppers::normal) return name;
  const std::string title = translatedAffix(affix, mob);
  if (title != capitalised(title)) return name + " " + title;
  return title + (title.ends_with('-') ? "" : " ") + nameInside(name);
}

std::string titleOf(MobUppers affix, const Mob& mob) {
  std::string title = capitalised(translatedAffix(affix, mob));
  if (title.ends_with('-')) title.pop_back();
  return title;
}
