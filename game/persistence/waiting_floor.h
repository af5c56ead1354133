#pragma once

// The saved floor that waits to be gone on with. What it holds is up to DungeonSaving.
struct WaitingFloor {
  enum class Save {
    Left,       // by a player who saved and left, or whose hero stands behind a gate
    Automatic,  // as the window was closed, or lost the focus
    Reserve,    // on arriving, on leaving and at each deal: it counts only after a crash
  };

  static bool isWaiting();          // the next start offers it
  static bool isForTwo();           // on one screen
  static bool isInCamp();           // from there one comes home alive
  static void noteBags(int worth);  // in the camp, where the heroes' perks still bargain
  static void giveUp();             // the heroes leave it as they would have done there
  static void forget();             // but for the reserve
  static void forgetAll();

  static bool has(Save save);
  static void keep(Save save);
  static void forget(Save save);

  // The reserve belongs to the floor where the heroes are now.
  static void keepReserveOfHere();
  // After a crash it takes the place of the save, with all counters. False: there was none.
  static bool recoverFromReserve();
};
