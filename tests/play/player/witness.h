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

// Watches a Player, and notes faults: errors in the log, monsters out of reach, items that
// disappear between floor and inventory, wrong amounts of gold, and long times without progress.
class Witness {
 public:
  std::vector<std::string> faults;

  void look(const Player& player);          // must be called after each frame on a floor
  void checkResult(const Character& hero);  // when the result's buttons are visible

 private:
  // Returns one place in each part of the floor that he can reach by opening doors.
  static std::vector<engine::Vec2> placesPastDoors(engine::Vec2 hero);
  static bool leadsTo(const std::vector<engine::Vec2>& places, engine::Vec2 goal);

  using Things = std::map<std::string, int>;  // number by name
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
  int stands_ = 0;               // stands with a torch
  bool wereEatersHere_ = false;  // a monster that eats items may have died since the last look
  struct Gold {
    int purse = 0, found = 0, spent = 0;
  };
  engine::Ref<GameManager> goldPlace_;
  std::optional<Gold> gold_;  // in the last frame
  Things carried_, lying_;
  engine::Ref<GameManager> bagPlace_;
  std::optional<Things> bag_;  // in the last frame
  struct Counter {
    Things things;  // of both the hero and the merchant
    int purse = 0, offer = 0;
  };
  std::optional<Counter> counter_;  // in the last frame, while trading

  // What the result screen must show.
  struct Deeds {
    int gemsAtFirst = 0, levelAtFirst = 0, deaths = 0;
    bool earnedMore = false;
    std::set<int> cleared;  // floors
    engine::Ref<GameManager> place;
    std::set<engine::Ref<Mob>> alive;
  };
  std::optional<Deeds> deeds_;

  // What a container has rolled, but not dropped yet.
  struct Held {
    engine::Ref<ItemDrop> drop;
    std::string name;
    int value = 0;
  };
  struct Hoard {
    std::vector<Held> things;
    // For tombs, whose loot is lost if they are smashed or had somebody inside.
    bool mayLose = false;
    int framesOpen = 0;
  };
  engine::Ref<GameManager> hoardPlace_;
  std::map<engine::Ref<Container>, Hoard> hoards_;
};
