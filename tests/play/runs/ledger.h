#pragma once

#include <map>
#include <optional>
#include <string>

// All that a player has, each thing under the place where it is.
struct Ledger {
  using Lines = std::map<std::string, int>;  // how many, by "WARRIOR carries Items/…"

  std::string place;   // "home", or a scene with its depth
  bool isKept = true;  // whoever ends the program here comes back to this place
  Lines owned;
  Lines here;  // what lies on the floor of this place, and who follows him

  bool operator==(const Ledger&) const = default;

  // None: he is on the way from one place to the next, or his run has ended.
  static std::optional<Ledger> now();
  static Lines around();  // like here, but also while he leaves
  // What each hero has, by "WARRIOR Items/…", wherever it is; or only what he "wears", for example.
  static Lines ofHeroes(const std::string& how = "");
};

// Each line in which they differ, with both numbers.
std::string difference(const Ledger::Lines& before, const Ledger::Lines& after);
std::string missing(const Ledger::Lines& before, const Ledger::Lines& after);  // only what is less
