#pragma once

#include "engine/core/maths.h"
#include "engine/core/ref.h"
#include "engine/ui/double_press.h"
#include "game/dungeon/forward.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"

class IUOPress;

// What one player is offered where he stands, and what his presses mean. His panel draws it, and
// keys, gamepads, fingers and clicks are answered here: nothing else decides what one of them does.
//
// One key serves the thing or the find before him, or his vote for the next floor, and heals him on
// a cleared floor when it is held. While it could heal him, all else waits until he lets go. What
// asks to be held itself, such as a fallen friend, has the key alone.
class Offers {
 public:
  explicit Offers(int player) : player_(player) {}

  // A cleared floor grants each of them once.
  bool mayHeal = false, mayOpenPortal = false;

  // At most one of these is offered.
  const engine::Ref<UsableObject>& thing() const { return thing_; }
  const engine::Ref<ItemDrop>& find() const { return find_; }
  bool vote() const { return votes_; }
  bool canTake() const { return find_ && canTake_; }  // or his bag is full
  bool isReady() const;                               // or he could mean what was there before
  bool heals() const;                                 // beside that
  bool needsHealing() const;
  bool opensPortal() const;
  float healing() const { return share(healHeld_); }  // how long its key was held, 0 to 1
  float opening() const { return std::max(0.f, share(portalHeld_)); }

  void step();                  // each physics step: looks around, and counts what is held
  void pressKey(bool pressed);  // that of things and finds
  void use(bool pressed);       // the button on the screen that names them
  void heal();
  void openPortal();

  // Whether a click there is a blow, although a button lies there: he fights, or could strike
  // something behind it. Fingers have buttons of their own for that.
  bool isBlow(engine::Vec2 screen) const;

 private:
  static float share(float seconds);
  engine::Ref<Character> hero() const;
  bool hasHandsFree() const;
  void look(Character& hero);
  const void* meaning() const;  // of his key; none: nothing is offered
  void noteMeaning();
  void holdKeys();

  int player_;
  engine::Ref<UsableObject> thing_;
  engine::Ref<ItemDrop> find_;
  bool canTake_ = false, votes_ = false;

  // What the key stood for last, in real time
  const void* meaning_ = nullptr;
  double meantUntil_ = 0, replacedAt_ = -engine::infinity;
  engine::DoublePress presses_;

  engine::Ref<IUOPress> held_;  // until the key goes up
  bool waits_ = false;          // the key is down, and what it means shows when it goes up
  const void* waitsFor_ = nullptr;
  float healHeld_ = 0, portalHeld_ = 0;
  double foughtAt_ = -engine::infinity;  // game time
};
