#include "game/heroes/chosen_class.h"

#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/input/key_binding.h"

int classOfPlayer(int player) {
  return FileBasedPrefs::GetInt(player == 0 ? keys::curChar : keys::curCharAlt);
}

std::vector<int> localClasses() {
  std::vector<int> all{classOfPlayer(0)};
  if (KeyBinding::isSplitScreen()) all.push_back(classOfPlayer(1));
  return all;
}

int classOfLeader() { return classOfPlayer(0); }

void startWithClass(int heroClass) {
  constexpr const char *buildings[firstClasses] = {"bld_war", "bld_arch", "bld_wzrd"};
  const char *const own = buildings[heroClass], *const warriors = buildings[0];
  // All new players start as a warrior.
  if (own != warriors && FileBasedPrefs::GetInt(warriors) == 1) FileBasedPrefs::SetInt(warriors, 0);
  if (FileBasedPrefs::GetInt(own) < 1) FileBasedPrefs::SetInt(own, 1);
  FileBasedPrefs::SetInt(keys::curChar, heroClass);  // only one player so far
}
