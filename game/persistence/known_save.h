#pragma once

#include <string>

#include "game/foundation/keys/account.h"

// What the progress here has to do with the save in the file, the account or the platform. By
// itself the game replaces only the one that this progress continues, and asks once about any
// other: it is of another device, an earlier game, or another player.
struct KnownSave {
  const char *continued, *kept;  // Keys. The second is of the one that he was asked about.

  void continueFrom(const std::string& save) const;
  bool isContinued(const std::string& save) const;  // or there is none
  void noteQuestion(const std::string& save) const;
  bool wasAskedAbout(const std::string& save) const;
};

namespace saves {

inline constexpr KnownSave account{keys::accountSave, keys::accountSaveKept},
    file{keys::fileSave, keys::fileSaveKept}, platform{keys::platformSave, keys::platformSaveKept};

}  // namespace saves

bool isInFortress();
bool isFreeForQuestion();  // and is not reading another one about a save
