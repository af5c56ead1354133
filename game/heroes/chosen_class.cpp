#include "game/heroes/chosen_class.h"

#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/input/key_binding.h"

int classOfPlayer(int player) {
  return FileBasedPrefs::GetInt(player == 0 ? keys::curChar : keys::curCharAlt);
}

std::vector<int> classesHere() {
  std::vector<int> all{classOfPlayer(0)};
  if (KeyBinding::isSplitScreen()) all.push_back(classOfPlayer(1));
  return all;
}

int classOfLeader() { return classOfPlayer(0); }
