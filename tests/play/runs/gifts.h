#pragma once

class SavedRun;

// A player with an account, to whom somebody gives totems and hoods.
namespace gifts {

constexpr int given = 3, givenHoods = 40;

// Between which a killed game could lose or double them.
enum class Moment { None, Fetched, Staged, Forgotten, Announced, InTheBag, Saved };

// From the start of the game over the fortress, where the account is made or known, down to a
// floor. The notice is read on the way. Some frames after the moment the power is cut.
void raid(SavedRun& saved, Moment cut = Moment::None, int frames = 0);
void give(const SavedRun& saved);  // to the account, while the game runs or not
int totems();                      // that the hero has
int hoods();                       // those that lie about too

}  // namespace gifts
