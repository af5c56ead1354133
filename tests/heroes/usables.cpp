#include "usables.h"

#include "game/combat/effects/effect_asset.h"
#include "game/items/equipment.h"
#include "measures.h"

using engine::Ref;
using engine::resources::find;

void Usables::use() {
  if (!uses_) return;
  const auto item = find<SO_ItemUsable>(item_);
  if (item->effect->Passive)
    hero->AddItem(item, {}, false, false);  // works while it is carried
  else
    drink(item_);
}

void Usables::check(const Row& row) {
  SCOPED_TRACE(row.item);
  item_ = row.item;
  float measured[2];
  for (const bool uses : {false, true}) {
    uses_ = uses;
    newHero("CharacterWarrior");
    hero->HP = hero->ST = 500;
    measured[uses] = row.measure();
  }
  const std::string card = find<SO_ItemUsable>(item_)->GetEffectDescription();
  expect(row.says, measured[0], measured[1], row.promised != 0 ? row.promised : firstNumberOf(card),
         row.scatter);
}

float Usables::wound(const DamageStruct& damage) {
  return measures::lossOf(*hero, damage, {.critical = -100, .source = foe().ctrl});
}

std::vector<Usables::Row> Usables::rows() {
  using enum Says;
  const auto health = [this] { return use(), hero->HP; };
  const auto mana = [this] { return use(), hero->ST; };
  const auto after = [this](float Creature::*what) {
    return [=, this] {
      use();
      run.mobsAI = {foe({0, 9}).get<AIController>()};  // health comes back faster outside fights
      frames(500);
      return (*hero).*what / 10;  // per second
    };
  };
  const auto blow = [this] {
    use();
    Mob& victim = foe();
    victim.Armor = 0;  // oil damage would be reduced
    return strike(victim);
  };
  const auto experience = [this] { return use(), learns(); };
  const auto guards = [this] { return use(), hero->ArmorDefence().GetPhys(); };
  const auto ails = [this] {
    const auto slowness = engine::clone(find<Debuff>("eff_d_onAttack_slowdown"));
    slowness->time(30);
    hero->AddEffect(slowness, {.pop = false});
    use();
    const auto left = hero->BuffsGet(DebuffTypes::Slowly);
    return left ? left->timeReal() : 0;
  };
  const auto servants = [this] {
    use();
    frames(5);
    return float(player->Pets.size());
  };
  return {
      {"bread", Plus, health},
      {"cheese", Plus, health},
      {"chicken", Plus, health},
      {"healthPotion", Plus, health},
      {"greatHealth", Plus, health},
      {"elixir", OnlyThatItRises, health},
      {"elixir", OnlyThatItRises, mana},
      {"fruit", Plus, mana},
      {"manaPotion", Plus, mana},
      {"meat", Plus, after(&Creature::HP)},
      {"roast", Plus, after(&Creature::HP)},
      {"regenPotion", Plus, after(&Creature::HP)},
      {"honey", Plus, after(&Creature::ST)},
      {"antidote", Plus, ails, -30},
      {"bitterRoot", Plus, ails, -10},
      {"snakeOil", Plus, [this] { return use(), hero->PoisonMaxFull(); }},
      {"softSalve", Plus, [this] { return use(), hero->PertificationMaxFull(); }},
      {"ragePotion", PercentMore, [this] { return use(), wound(), strike(foe()); }},
      {"ironPotion", PercentLess,
       [this] {
         hero->HP = hero->HP_max();
         return use(), wound(900);
       },
       98},
      {"holyWater", PercentLess, [this] { return use(), strike(deafTo({&ResistStruct::light})); }},
      {"fireOil", PercentMore, blow},
      {"frostOil", PercentMore, blow},
      {"stormOil", PercentMore, blow},
      {"bloodWine", PercentMore, blow},
      {"bloodWine", Plus, [this] { return use(), hero->ST_max(); }, 10},
      {"bloodWine", Plus, [this] { return use(), hero->HP_max(); }, -10},
      {"wisdomPotion", PercentMore, experience},
      {"veteransAle", PercentMore, experience},
      {"veteransAle", Plus, guards, 30},
      {"fireBottle", Plus,
       [this] {
         Mob& victim = foe({2, 0});
         victim.Armor = 0;
         victim.ResistStruct.fire = 100;  // or the flames would burn the hero, too
         tellFriend();
         player->object().angle(0);
         use();
         frames(60);
         return lostBy(victim);
       }},
      {"wolfTotem", Plus, servants, 1},
      {"slimeJar", Plus, servants, 1},
      {"tome", PercentMore, experience},
      {"herbPouch", PercentMore,
       [this] {
         use();
         const float before = hero->HP;
         drink("bread");
         return hero->HP - before;
       }},
      {"luckyCoin", PercentMore, [this] { return use(), picksUp("Drop_Coins", 100); }},
      {"bootsCharm", PercentMore, [this] { return use(), pace(); }, 0, 0.3f},
      {"swiftFeather", PercentMore, [this] { return use(), hero->AttackSpeed(1, true); }},
  };
}
