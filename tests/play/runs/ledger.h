#pragma once

#include <map>
#include <optional>
#include <string>

// Everything that a player owns, with its place.
struct Ledger {
  using Lines = std::map<std::string, int>;  // numbers by "WARRIOR carries Items/…"

  std::string place;   // "home", or a scene with its depth
  bool isKept = true;  // the game returns to this place if it ends here
  Lines owned;
  Lines here;  // items on the floor here, and companions

  bool operator==(const Ledger&) const = default;

  // Empty while moving from one place to the next, or after the run's end.
  static std::optional<Ledger> now();
  static Lines around();  // like `here`, but also while leaving
  // Returns the items of each hero by "WARRIOR Items/…", wherever they are. `how`: only those that
  // he "wears", for example.
  static Lines ofHeroes(const std::string& how = "");
};

// Returns each line that differs, with both numbers.
std::string difference(const Ledger::Lines& before, const Ledger::Lines& after);
std::string missing(const Ledger::Lines& before, const Ledger::Lines& after);  // only decreases
