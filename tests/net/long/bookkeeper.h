#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/ref.h"
#include "game/items/forward.h"

class Partner;

namespace engine {
class Asset;
}

// Counts items: those with ids one by one, and the others by kind.
struct Goods {
  static constexpr std::array kinds{"manaPotion", "cryptEndless"};
  std::vector<int> things;
  std::array<int, kinds.size()> amounts{};

  void add(const engine::Ref<SO_Item>& item);
  void add(const Goods& others);
};

// What one player owns, and what he has found for the others.
struct Account {
  Goods owned;
  Goods asked;  // touched, but not yet known to be his
  int coinsAsked = 0, gemsAsked = 0;
  int taught = 0;                     // experience for each player
  int coinsFound = 0, gemsFound = 0;  // by any player, according to the host's game

  std::string text() const;
  static Account read(const std::string& text);
};
using Accounts = std::map<int, Account>;  // by the number of the player

// Keeps the account of one player from the start of a shared run.
class Bookkeeper {
 public:
  explicit Bookkeeper(int player);  // gives the player items that he can throw away

  // Everything on the floor that can be picked up, or that gives experience when read.
  static std::vector<engine::Ref<ItemDrop>> lying();
  static std::vector<std::pair<const char*, engine::Ref<engine::Asset>>> lessons();
  static bool isCounted(const engine::Ref<SO_Item>& item);
  static std::string experience();

  void earn(int experience);
  void watch();  // must be called after each frame

  Account account() const;
  void leaveRun(Partner& partner);  // ends the run for this player, whose items are sold

  // Compares all accounts. `lost`: the player who has gone. `before`: the accounts at that moment.
  void compare(Partner& partner, int players, int lost, const Accounts& before);

 private:
  void compareThings(const Accounts& now, const Goods& floor, int players, int lost,
                     const Accounts& before) const;
  void compareEarnings(const Accounts& now, int lost, const Accounts& before) const;

  int coins_, gems_, taught_ = 0;
  std::map<std::uint64_t, int> coinsSeen_, gemsSeen_;  // by entity
  bool isHome_ = false;
  Goods broughtHome_;
};
