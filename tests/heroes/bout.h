#pragma once

#include <optional>

#include "game/ui/inventory/inventory_manager.h"
#include "tests/heroes/friends_game.h"
#include "tests/input/duel.h"

class Container;
class TrapObject;

float firstNumberOf(const std::string& text);

// A hero in the usual gear of his class meets living monsters in armour. He fights as a player
// does: the button goes down, the clip strikes, the button goes up.
class Bout : public Duel {
 protected:
  InventoryManager& bag = service<InventoryManager>();
  const engine::Vec2 start = isAmongFriends ? friends_game::centre : engine::Vec2();
  engine::Ref<PlayerController> player;
  engine::Ref<Character> hero;
  std::optional<int> pad;  // his, when he is the second player's and the first one's stands aside

  // What the number on a card is, between a measure without its line and one with it.
  enum class Says { Plus, PercentMore, PercentLess, Times, Itself, OnlyThatItRises };
  static void expect(Says says, float without, float with, float promised, float scatter);

  Bout();
  void sitDownSecond();            // from now on all is about the second player's hero
  void newHero(const char* name);  // alone on the field
  void putOn(const engine::Ref<SO_Item>& item);
  void learn(SkillType slot, const char* skill, int lvl = 1);
  void drink(const char* usable);  // from a quick slot; also eats

  // Armed and awake, but he bides his time: who strikes first is not what we measure.
  Mob& foe(engine::Vec2 at = {0.9f, 0}, MobClassess kind = MobClassess::humanoid);
  Mob& foe(MobClassess kind) { return foe({0.9f, 0}, kind); }

  Mob& deafTo(std::initializer_list<int ResistStruct::*> kinds);  // to damage of these kinds
  TrapObject& trap();
  engine::SceneObject& thing(const char* name, engine::Vec2 at);
  Container& chest();                                    // before him, and too hard to break
  std::vector<engine::Ref<engine::SceneObject>> others;  // gone before the next hero
  void sendAway();                                       // whoever came last

  void aim(engine::Vec2 at) const;  // with the pointer; else he looks to the right
  void hold(SkillType slot, bool down) const;
  void walk(bool on, bool sprinting = false) const;  // to the right
  void tellFriend() const;                           // what a test has changed in monsters of his
  // Until the skill is over and what it threw has arrived.
  void press(SkillType slot = SkillType::SpeedAttack, int steps = 2);
  float healthOf(Mob& mob) const;
  float lostBy(Mob& mob);  // since it was whole, by what has just been done
  float strike(Mob& victim, SkillType slot = SkillType::SpeedAttack, int steps = 2);  // his loss
  float pace();  // of a few steps
  float learns();
  // What a drop on the floor adds to a value of his; none: to his coins.
  float picksUp(const char* drop, int value, float Character::*what = nullptr);

 private:
  void clear();
};
