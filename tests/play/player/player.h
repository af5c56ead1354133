#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "game/dungeon/forward.h"
#include "game/foundation/constants.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"
#include "game/monsters/forward.h"
#include "tests/play/player/hands.h"
#include "tests/play/player/style.h"
#include "tests/play/player/traps.h"

class Altar;
class IUO;
class UO_ActivatedCrystal;
class UO_Door;

// An automatic player. He sees the world as the screen shows it, and plays with `hands_`.
class Player {
 public:
  explicit Player(int seat = 0, int gamepad = -1);

  Style style = styles::veteran;
  double patience = 1e9;  // seconds on a floor before he goes to the stairs

  // On maps with a scenario: his next goal when there is nothing else to do.
  struct Errand {
    engine::Vec2 at;
    bool uses = false;  // whether he uses the object there
  };
  std::function<std::optional<Errand>()> errand = {};
  std::function<std::string()> choice = {};  // returns the button to press in the scenario's menus

  // Must be called before each frame of the game.
  void play();
  void letGo() { hands_.letGo(); }  // must be called before another player uses the same devices

  engine::Ref<Character> hero() const;
  int potionsDrunk() const { return potions_; }
  const std::string& doing() const { return doing_; }  // for reports

 private:
  struct Foe {
    engine::Ref<Mob> mob;
    engine::Vec2 at;
    float distance;  // between the bodies
  };
  void look();
  void drink();
  // Each returns whether it had something to do.
  bool readResult();
  bool choosePerk();
  bool fight();
  bool workInBag();
  bool openBag();
  bool visitTrader();
  bool fetchLoot();
  bool plunder();
  bool clearWay(engine::Vec2 direction);
  bool rest();
  bool drinkFromWell();
  bool hunt();
  bool openDoor();
  bool goDown();
  bool solveRiddle();
  bool runErrand();
  bool answerMenu();
  bool searchForKeys();
  bool matchCrystals();
  bool pullLever();
  bool stepThroughPortal();
  void useThere(const engine::Ref<IUO>& thing, const char* purpose);

  bool isWorthFetching(const engine::Ref<ItemDrop>& drop) const;
  bool hasBreath() const;
  int betterFind() const;  // in the inventory; -1: none
  std::string nextInBag();
  void fightHandToHand(const Foe& foe);
  void shoot(const Foe& foe);
  void shootAndStab(const Foe& foe);
  void castSpells(const Foe& foe);
  void holdAttack(const Foe& foe);
  void noteHarm(const Foe& foe);
  float range(const Foe& foe);
  engine::Vec2 escapeDirection() const;
  void smash(Container& container);
  void backOff();
  void watchWindUps();
  bool isInDanger(const Mob& foe);
  void answer(const Mob& foe);
  bool dodge();
  bool stepOut();
  bool rollFlamesOut();
  void roll();
  void walkTo(engine::Vec2 goal, const char* purpose);
  void walkAlong(engine::Vec2 direction);
  void stand();

  int seat_;
  Hands hands_;
  std::string doing_;

  // What the player sees
  engine::Ref<Character> hero_;
  engine::Vec2 here_;
  std::vector<Foe> foes_;  // nearest first
  TrapSense traps_;

  // Memories and plans
  engine::Ref<GameManager> place_;
  double arrivedAt_ = 0;
  int frames_ = 0, potions_ = 0;
  double nextDrink_ = 0, nextSpell_ = 0, chargingSince_ = -1, engagedUntil_ = 0;
  engine::Vec2 lastFoe_;
  engine::Ref<Mob> aimedAt_, quarry_;
  float health_ = 0;        // of `aimedAt_`
  double harmedSince_ = 0;  // or since he started to aim at it
  struct Warning {
    double answerAt;
    bool isAnswered;
  };
  std::map<engine::Ref<Mob>, Warning> warnings_;  // of monsters that are about to attack
  int windUps_ = 0, rollFrame_ = 0;
  double blockUntil_ = 0, rollUntil_ = 0;
  double burningSince_ = 0, burningUntil_ = 0;
  std::vector<engine::Vec2> path_;
  engine::Vec2 goal_;
  engine::Ref<UO_Door> door_;  // the next goal
  double pathUntil_ = 0;
  engine::Vec2 lastPlace_;
  bool isRunning_ = false, isResting_ = false;
  double movedAt_ = 0, wriggleUntil_ = 0;
  int clicks_ = 0;         // since he opened the inventory
  std::set<int> triedOn_;  // ids of items
  engine::Ref<UO_Shop> visited_;
  engine::Ref<ItemDrop> wanted_;
  double wantedSince_ = 0;
  std::set<engine::Ref<ItemDrop>> left_;  // impossible to get
  engine::Ref<Container> prize_, struck_;
  double prizeSince_ = 0, struckSince_ = 0;
  std::set<engine::Ref<Container>> spared_;  // impossible to reach
  std::set<engine::Ref<Container>> firm_;    // didn't break after many blows
  std::set<engine::Ref<Altar>> dry_;         // didn't heal
  engine::Ref<Altar> well_;                  // the one he is going to
  int sips_ = 0;
  std::map<engine::Ref<UO_ActivatedCrystal>, engine::Ref<engine::Picture>> signs_;
};
