#pragma once

#include <string>

#include "game/persistence/forward.h"

// A hero's raid that waits at home until he goes on with it. He is the same one wherever he goes
// next, but his floor, score and cleared floors are those of one place.
struct KeptRaid {
  int heroClass = 0;
  std::string hero;       // a Dung as JSON; blank: no raid waits
  std::string bag;        // what he carries, as JSON too
  bool isShared = false;  // played with others, with whom it can go on too

  int place = 0;   // an entry of the world map
  int floor = -1;  // below 1: he has not been there on this raid
  int clearedFloors = 0;
  int score = 0;

  static KeptRaid of(int heroClass);  // in his own place
  static KeptRaid of(int heroClass, int place);
  static KeptRaid deepestHere(int place);  // of all who play on this screen: they go on from there

  bool isWaiting() const;
  // It is not the raid that is played now, and this one leaves it alone: players' maps do, and
  // whoever joins others while a raid of his own waits.
  bool staysHome() const;

  // Floors that he did not clear there, but that count because he began deeper.
  int skippedFloors() const;
  // With friends he can begin deeper than he has ever come himself: the record tells.
  void skipFloors(int depth, int record) const;

  // With what he had when the run began.
  static int scoreOf(const Dung& hero, int player);
  // A hero comes home, and can go on from there one day. False: another raid of his stays there.
  static bool keep(int player);
  // The same for one of the heroes of a saved place, without his friend.
  static void keepSaved(const Dung& place, int player, const std::string& bag);

  void spendExperience() const;  // he has gained a level since he set out with it
  void store() const;
  void forget() const;                     // with his progress in this place
  static void forgetAllOf(int heroClass);  // and everywhere else

  // A hero's own place is where he is, or went last, or where the map was left.
  static int placeOf(int heroClass);
  static void choosePlace(int heroClass, int place);
};
