#pragma once

#include <optional>

#include "game/ui/inventory/inventory_manager.h"
#include "tests/heroes/friends_game.h"
#include "tests/input/duel.h"

class Container;
class TrapObject;

float firstNumberOf(const std::string& text);

// A fight of a hero with his class's usual equipment against living monsters in armour. Skills are
// used like by a player: by pressing and releasing buttons.
class Bout : public Duel {
 protected:
  InventoryManager& bag = service<InventoryManager>();
  const engine::Vec2 start = isAmongFriends ? friends_game::centre : engine::Vec2();
  engine::Ref<PlayerController> player;
  engine::Ref<Character> hero;
  std::optional<int> pad;  // if set, the second player's hero is tested with it, not the first's

  // How the number on a card relates to the values measured without and with its effect.
  enum class Says { Plus, PercentMore, PercentLess, Times, Itself, OnlyThatItRises };
  static void expect(Says says, float without, float with, float promised, float scatter);

  Bout();
  void sitDownSecond();            // from here on, the second player's hero is tested
  void newHero(const char* name);  // replaces all heroes and monsters
  void putOn(const engine::Ref<SO_Item>& item);
  void learn(SkillType slot, const char* skill, int lvl = 1);
  void drink(const char* usable);  // from a quick slot; also for food

  // Active, but doesn't attack, so that the hero always strikes first.
  Mob& foe(engine::Vec2 at = {0.9f, 0}, MobClassess kind = MobClassess::humanoid);
  Mob& foe(MobClassess kind) { return foe({0.9f, 0}, kind); }

  Mob& deafTo(std::initializer_list<int ResistStruct::*> kinds);  // resistant to this damage
  TrapObject& trap();
  engine::SceneObject& thing(const char* name, engine::Vec2 at);
  Container& chest();                                    // within reach and unbreakable
  std::vector<engine::Ref<engine::SceneObject>> others;  // removed before the next hero
  void sendAway();                                       // removes the last of `others`

  void aim(engine::Vec2 at) const;  // by mouse; heroes look right at first
  void hold(SkillType slot, bool down) const;
  void walk(bool on, bool sprinting = false) const;  // to the right
  void tellFriend() const;  // sends changes to monsters to the friend's game
  // Uses a skill, and waits until it has ended and its projectiles have arrived.
  void press(SkillType slot = SkillType::SpeedAttack, int steps = 2);
  float healthOf(Mob& mob) const;
  float lostBy(Mob& mob);  // health lost since the monster was last healed
  // Returns the victim's lost health.
  float strike(Mob& victim, SkillType slot = SkillType::SpeedAttack, int steps = 2);
  float pace();  // the distance of a few steps
  float learns();
  // Returns how much a drop adds to one of the hero's values; null: to the coins.
  float picksUp(const char* drop, int value, float Character::*what = nullptr);

 private:
  void clear();
};
