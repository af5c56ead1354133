#pragma once

// The saved floor that waits to be gone on with. What it holds is up to DungeonSaving.
struct WaitingFloor {
  enum class Save {
    Left,       // by a player who saved and left, or whose hero stands behind a gate
    Automatic,  // as the window was closed, or lost the focus
    Reserve,    // on arriving, on leaving and at each deal: it counts only after a crash
  };

  static bool isWaiting();  // the next start offers it
  static bool isForTwo();   // on one screen
  static void forget();     // but for the reserve
  static void forgetAll();

  static bool has(Save save);
  static void keep(Save save);
  static void forget(Save save);

  // The reserve belongs to the floor where the heroes are now.
  static void keepReserveOfHere();
  // After a crash it takes the place of the save. False: there was none.
  static bool recoverFromReserve();
};
