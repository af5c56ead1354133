#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "game/dungeon/forward.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"
#include "game/monsters/forward.h"

class Player;

// Looks over a player's shoulder, and notes what nobody should meet: errors in the log, monsters
// that no way leads to, things that vanish between floor and bag, gold that does not add up, and
// time in which nothing happens.
class Witness {
 public:
  std::vector<std::string> faults;

  void look(const Player& player);          // after each frame on a floor
  void checkResult(const Character& hero);  // when its buttons have come

 private:
  // One place in each part of the floor that he comes to by opening doors.
  static std::vector<engine::Vec2> placesPastDoors(engine::Vec2 hero);
  static bool leadsTo(const std::vector<engine::Vec2>& places, engine::Vec2 goal);

  using Things = std::map<std::string, int>;  // how many of each name
  void note(const std::string& fault);
  void compareThings(const Things& carried, const Things& lying, int coins, bool hasDrunk);
  void countGold(engine::Ref<GameManager> run);
  void countDeeds(const Character& hero);
  void watchStairs(const Character& hero, bool hasDrunk);
  void watchTrade(const Character& hero);
  void watchContainers();
  void watchProgress(int monsters, const std::string& doing);

  engine::Ref<GameManager> place_;
  long frame_ = 0, arrivedAt_ = 0, progressAt_ = 0;
  int floor_ = 0, errors_ = 0, coins_ = 0, monsters_ = 0, potions_ = 0;
  int stands_ = 0;               // with a torch in them
  bool wereEatersHere_ = false;  // who ate may have fallen since
  struct Gold {
    int purse = 0, found = 0, spent = 0;
  };
  engine::Ref<GameManager> goldPlace_;
  std::optional<Gold> gold_;  // a frame ago
  Things carried_, lying_;
  engine::Ref<GameManager> bagPlace_;
  std::optional<Things> bag_;  // a frame ago
  struct Counter {
    Things things;  // the hero's and the trader's
    int purse = 0, offer = 0;
  };
  std::optional<Counter> counter_;  // a frame ago, at a trader

  // What the result must tell
  struct Deeds {
    int gemsAtFirst = 0, levelAtFirst = 0, deaths = 0;
    bool earnedMore = false;
    std::set<int> cleared;  // floors
    engine::Ref<GameManager> place;
    std::set<engine::Ref<Mob>> alive;
  };
  std::optional<Deeds> deeds_;

  // What a container has rolled and not yet put on the floor
  struct Held {
    engine::Ref<ItemDrop> drop;
    std::string name;
    int value = 0;
  };
  struct Hoard {
    std::vector<Held> things;
    bool mayLose =
        false;  // a tomb: its loot is gone when it is smashed, or when somebody lay in it
    int framesOpen = 0;
  };
  engine::Ref<GameManager> hoardPlace_;
  std::map<engine::Ref<Container>, Hoard> hoards_;
};
