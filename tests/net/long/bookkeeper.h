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

// Things that can be told apart are counted one by one, all others by their number.
struct Goods {
  static constexpr std::array kinds{"manaPotion", "cryptEndless"};
  std::vector<int> things;
  std::array<int, kinds.size()> amounts{};

  void add(const engine::Ref<SO_Item>& item);
  void add(const Goods& others);
};

// What one player owns, and what he has brought the others.
struct Account {
  Goods owned;
  Goods asked;  // he has touched it, and does not know yet whether it is his
  int coinsAsked = 0, gemsAsked = 0;
  int taught = 0;                     // experience for each
  int coinsFound = 0, gemsFound = 0;  // by anybody, as the host's game knows it

  std::string text() const;
  static Account read(const std::string& text);
};
using Accounts = std::map<int, Account>;  // by the number of the player

// Keeps one player's books in a shared run, from its beginning on.
class Bookkeeper {
 public:
  explicit Bookkeeper(int player);  // who gets what he shall throw away

  // What lies there for everybody, and what can be learnt from it.
  static std::vector<engine::Ref<ItemDrop>> lying();
  static std::vector<std::pair<const char*, engine::Ref<engine::Asset>>> lessons();
  static bool isCounted(const engine::Ref<SO_Item>& item);
  static std::string experience();

  void earn(int experience);
  void watch();  // after each frame

  Account account() const;
  void leaveRun(Partner& partner);  // it ends for him, and he sells what he has

  // All count together. `before`: when one was lost, if that has happened.
  void compare(Partner& partner, int players, int lost, const Accounts& before);

 private:
  void compareThings(const Accounts& now, const Goods& floor, int players, int lost,
                     const Accounts& before) const;
  void compareEarnings(const Accounts& now, int lost, const Accounts& before) const;

  int coins_, gems_, taught_ = 0;
  std::map<std::uint64_t, int> coinsSeen_, gemsSeen_;  // by the entity
  bool isHome_ = false;
  Goods broughtHome_;
};
