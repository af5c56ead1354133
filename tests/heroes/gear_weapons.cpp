// GearPowers: the powers of weapons.
#include "engine/scene/scene.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/objects/container.h"
#include "game/items/drop.h"
#include "gear_powers.h"
#include "measures.h"

using engine::Ref;
using engine::resources::find;
using Kind = MobClassess;

// Both are used in the game that has the monster's loot.
static float spilt;
// A plain function, since friends_game::measure() is given a pointer to one and a closure with
// captures would not fit. The result therefore travels through the static spilt, and the 0 serves
// the signature alone.
static float fillWithCoins() {
  Mob& rich = *engine::findFirst<Mob>();
  // With a hundred coins, the monster's own loot hardly sways the percentage.
  for (int i = 0; i < 100; ++i) {
    const auto coins = engine::spawn(find<engine::SceneObject>("Drop_Coins"));
    ItemDrop::KeepPrivate(coins);
    coins->setActive(false);
    rich.dropedGo.push_back(coins);
  }
  // Counts the loot at the moment of death, when a weapon that devours it has had its say.
  rich.OnDieEvent.add(&rich, std::function([&rich] { spilt = float(rich.dropedGo.size()); }));
  return 0;
}

std::vector<GearPowers::Power> GearPowers::ofWeapons() {
  using enum Says;
  // Changes the foe after it is made and before the blow, so that a bonus against its kind
  // applies. makeHim is copied because the closure outlives this function.
  const auto against = [this](auto makeHim) {
    return [=, this] {
      Mob& enemy = foe();
      makeHim(enemy);
      return strike(enemy);
    };
  };
  const auto experience = [this] {
    Mob& enemy = foe();
    enemy.HP = enemy.hpMax = 50;
    // A round price makes the percentage easy to read: 40 percent more leaves 1400 on the slain
    // enemy.
    enemy.XP_price = 1000;
    slay(enemy);
    return float(enemy.XP_price);
  };
  return {
      {"Demons", PercentMore, against([](Mob& enemy) { enemy.mobClass = Kind::demon; })},
      {"Kings", PercentMore, against([](Mob& enemy) { enemy.mobPriority = MobPriority::boss; })},
      {"Trophies", PercentMore,
       against([](Mob& enemy) { enemy.mobPriority = MobPriority::elite; })},
      {"Banishment", PercentMore, against([](Mob& enemy) { enemy.isSummoned = true; })},
      {"Reaper", Plus,
       [this] {
         return measures::percentOf([this] {
           Mob& enemy = foe();
           enemy.HP = 0.1f * enemy.HP_max();
           const float health = enemy.HP;
           enemy.ArmorType = c::ArmorTypes::Heavy;
           enemy.Armor = 100;
           // Heavy armour keeps a usual blow weak, so a loss of over nine tenths of what is left
           // means an execution. With 200 health at most, the enemy has 20 and must lose more than
           // 18.
           const bool slain = strike(enemy) > 0.9f * health;
           sendAway();
           return slain;
         });
       },
       30},
      {"Clean Kill", PercentMore, experience, 40},
      {"Gluttony", PercentMore, experience},
      {"Gluttony", PercentLess,
       [this] {
         // Among friends the monster's loot lives in the other game, so both functions have to run
         // there. The coins go in before the kill and the count is read after it.
         const auto there = [this](float (*ask)()) {
           return isAmongFriends ? friends_game::measure(ask) : ask();
         };
         Mob& enemy = foe();
         there(fillWithCoins);
         slay(enemy);
         return there([] { return spilt; });
       },
       50, 20},
      {"Mana Thief", Plus,
       [this] {
         hero->ST = 500;
         slay(foe());
         return hero->ST;
       }},
      {"Chisel", Plus,
       [this] {
         Mob& enemy = foe();
         enemy.Armor = 20;
         strike(enemy);
         // Counts the armour chipped off: 20 falling to 17 gives 3.
         return float(20 - enemy.Armor);
       }},
      {"Wrecker", PercentMore,
       [this] {
         const Container& target = chest();
         press();
         // The promise of 200 percent more means three times the damage, such as 30 in place of
         // 10.
         return 100 - target.hp;
       },
       200},
      {"Chase", Plus,
       [this] {
         slay(foe());
         frames(2);
         return hero->moveSpeedMod;
       },
       20},
      {"Long Reach", OnlyThatItRises, [this] { return reach(); }},
      {"Sharpness", Plus, [this] { return points(); }},
      {"Parry", Plus, [this] { return measures::armourOf(*hero).GetPhys(); }},
      {"Blood Price", PercentMore, [this] { return strike(foe()); }},
      {"Powder Keg", OnlyThatItRises,
       [this] {
         // Held by a Ref because the neighbour may be removed during the 60 frames. A null one
         // then counts as killed, just like one that is no longer alive.
         const Ref<Mob> beside = thing("Mobs/Rat", {1.6f, 0.4f}).get<Mob>();
         slay(foe());
         frames(60);
         return float(!beside || !beside->alive);
       }},
      {"Paralysis", Plus,
       [this] {
         Mob& enemy = foe();
         return measures::percentOf([&] {
           strike(enemy);
           const bool stunned = enemy.BuffsContainsType(DebuffTypes::Stun);
           // Stun and wounds are undone after each blow, as all trials share one enemy. A stun
           // left over would count twice, and a dead enemy could not be stunned.
           enemy.RemoveEffect(DebuffTypes::Stun);
           enemy.HP = enemy.HP_max();
           return stunned;
         });
       },
       40, 0, "CharacterHunter"},
      {"Wild Elements", PercentMore, [this] { return strike(deafTo({&ResistStruct::magic})); }, 0,
       0, "CharacterWizard"},
      {"Arcana", PercentMore,
       [this] {
         return strike(foe({2, 0}));
       },
       0, 0, "CharacterNecromancer"},
      {"Swift Flight", PercentMore,
       [this] {
         player->characterSkillHolder_Spd.Activate(1, player, true);
         const auto arrow = engine::findFirst<ArrowController>();
         // A copy of the position, so that it stays put while the arrow flies on for five frames.
         const engine::Vec2 from = arrow->object().position();
         frames(5);
         return (engine::Vec2(arrow->object().position()) - from).length();
       },
       0, 3, "CharacterArcher"}};
}
