#pragma once

#include "engine/core/maths.h"
#include "engine/core/ref.h"
#include "engine/ui/double_press.h"
#include "game/dungeon/forward.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"

class IUOPress;

// What a player can do at the current place, and what each press means. The HUD only shows these
// offers. All presses of keys, buttons and clicks for them are handled here.
//
// The "use" key uses an object, takes an item, or votes for the next floor. On a cleared floor,
// holding it heals the hero, so the other actions wait until it is released. Objects for which the
// key must be held, such as a fallen friend, come first, then closed doors.
class Offers {
 public:
  explicit Offers(int player) : player_(player) {}

  // A cleared floor offers each of these once.
  bool mayHeal = false, mayOpenPortal = false;

  // At most one of these three is offered.
  const engine::Ref<UsableObject>& thing() const { return thing_; }
  const engine::Ref<ItemDrop>& drop() const { return find_; }
  bool isVoteOffered() const { return votes_; }
  bool canTake() const { return find_ && canTake_; }  // false if the bag is full
  bool isReady() const;  // false right after another offer, which the player may have meant
  bool heals() const;    // possible in addition to the above
  bool needsHealing() const;
  bool opensPortal() const;
  float healProgress() const { return share(healHeld_); }  // how long the key was held, 0 to 1
  float portalProgress() const { return std::max(0.f, share(portalHeld_)); }

  void step();                  // called in each physics step: updates the offers and the times
  void pressKey(bool pressed);  // the "use" key
  void use(bool pressed);       // the HUD's button for this offer
  void heal();
  void openPortal();

  // Whether a click is an attack, although there is a button: during a fight, or if there is
  // something to attack behind it. Touch screens have their own buttons for attacks.
  bool isBlow(engine::Vec2 screen) const;

 private:
  static float share(float seconds);
  engine::Ref<Character> hero() const;
  bool hasHandsFree() const;
  void lookForOffers(Character& hero);
  const void* keyTarget() const;  // identifies the offer; null: none
  void noteKeyTarget();
  void holdKeys();

  int player_;
  engine::Ref<UsableObject> thing_;
  engine::Ref<ItemDrop> find_;
  bool canTake_ = false, votes_ = false;

  // What the "use" key last stood for. All times are real.
  const void* meaning_ = nullptr;
  double meantUntil_ = 0, replacedAt_ = -engine::infinity;
  engine::DoublePress presses_;

  engine::Ref<IUOPress> held_;  // until the key is released
  bool waits_ = false;          // the key is pressed, but only its release shows what it means
  const void* waitsFor_ = nullptr;
  float healHeld_ = 0, portalHeld_ = 0;
  double foughtAt_ = -engine::infinity;  // in game time
};
