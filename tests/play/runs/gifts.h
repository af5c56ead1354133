#pragma once

class SavedRun;

// A player with an account that gets totems and hoods as gifts.
namespace gifts {

constexpr int given = 3, givenHoods = 40;

// Moments between which a killed game could lose or duplicate the gifts.
enum class Moment { None, Fetched, Staged, Forgotten, Announced, InTheBag, Saved };

// Starts the game, signs in or creates the account in the fortress, and goes to a floor. Reads the
// notice on the way. The power fails some frames after `cut`.
void raid(SavedRun& saved, Moment cut = Moment::None, int frames = 0);
void give(const SavedRun& saved);  // to the account, whether the game runs or not
int totems();                      // in the hero's possession
int hoods();                       // includes those on the floor

}  // namespace gifts
