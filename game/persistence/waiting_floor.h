#pragma once

// The saved floor that the player can continue. Its content is handled by DungeonSaving.
struct WaitingFloor {
  enum class Save {
    Left,       // by leaving through the menu or a gate
    Automatic,  // when the window was closed or lost the focus
    Reserve,    // saved on arrival, on leaving and with each trade, but only used after a crash
  };

  static bool isWaiting();          // offered at the next start
  static bool isForTwo();           // on a split screen
  static bool isInCamp();           // heroes can go home alive from there
  static void noteBags(int worth);  // what the heroes' items are worth with their perks
  static void giveUp();             // has the same effects as leaving from there
  static void forget();             // except the reserve
  static void forgetAll();

  static bool has(Save save);
  static void keep(Save save);
  static void forget(Save save);

  // Marks the reserve as belonging to the current floor.
  static void keepReserveOfHere();
  // After a crash, replaces the save by the reserve. Returns false if there is none.
  static bool recoverFromReserve();
};
