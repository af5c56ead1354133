#pragma once

#include <string>

#include "game/foundation/keys/account.h"

// Knows whether this game's progress continues the save in the file, account or platform. Only then
// is that save replaced automatically. Any other is from another device, game or player, so the
// player is asked once.
struct KnownSave {
  const char *continued, *kept;  // keys; the second is for the save that the player was asked about

  void continueFrom(const std::string& save) const;
  bool isContinued(const std::string& save) const;  // also true if there is no save
  void noteQuestion(const std::string& save) const;
  bool wasAskedAbout(const std::string& save) const;
};

namespace saves {

inline constexpr KnownSave account{keys::accountSave, keys::accountSaveKept},
    file{keys::fileSave, keys::fileSaveKept}, platform{keys::platformSave, keys::platformSaveKept};

}  // namespace saves

bool isInFortress();
bool isFreeForQuestion();  // not while another question about a save is open
