#pragma once

#include <string>

#include "game/persistence/forward.h"

// A hero's raid that can be resumed from the fortress. The hero is the same in all places, but
// floor, score and cleared floors are those of one place.
struct KeptRaid {
  int heroClass = 0;
  std::string hero;       // a Dung as JSON; blank: no raid to resume
  std::string bag;        // the items in the bag, also as JSON
  bool isShared = false;  // played online, where it can also be resumed

  int place = 0;   // index of the world map's entry
  int floor = -1;  // 0 or less: not visited in this raid
  int clearedFloors = 0;
  int score = 0;

  static KeptRaid of(int heroClass);  // in the hero's current place
  static KeptRaid of(int heroClass, int place);
  static KeptRaid deepestHere(int place);  // local players resume the deepest raid

  bool isWaiting() const;
  // Whether this raid is not the one being played, and must not be changed by it. This is so on
  // player maps, and online if the hero has another raid to resume.
  bool isSetAside() const;

  // Number of floors that count as cleared because the hero started below them.
  int skippedFloors() const;
  // Call it when the hero starts at this depth. Only floors up to the record count as skipped.
  void skipFloors(int depth, int record) const;

  // Includes the score from before the run.
  static int scoreOf(const Dung& hero, int player);
  // Stores the raid of a hero who comes home. Returns false if another raid must be kept instead.
  static bool keep(int player);
  // Stores the raid of one player's hero from a saved place, without the other player's.
  static void keepSaved(const Dung& place, int player, const std::string& bag);

  void spendExperience() const;  // removes the stored experience, which a level-up has used
  void store() const;
  void forget() const;                     // also deletes the progress in this place
  static void forgetAllOf(int heroClass);  // also deletes the progress in all places

  // Returns the place where the hero is, or went last, or the one last selected on the map.
  static int placeOf(int heroClass);
  static void choosePlace(int heroClass, int place);
};
