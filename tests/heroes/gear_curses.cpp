// GearPowers: how cursed items harm their wearer.
#include "engine/scene/scene.h"
#include "game/combat/effects/effect_asset.h"
#include "gear_powers.h"
#include "measures.h"

using engine::Ref;

// Each closure runs later, when check() calls it once on an uncursed hero and once on a cursed
// one. Harm is negated so that a curse raises the number: strength falling from 20 to 17 reads as
// -20, then -17, a rise of 3.
std::vector<GearPowers::Power> GearPowers::ofCurses() {
  using enum Says;
  return {{"Weakness", Plus, [this] { return -float(hero->Att_Strength()); }},
          {"Clumsiness", Plus, [this] { return -float(hero->Att_Agility()); }},
          {"Frailty", Plus, [this] { return -float(hero->Att_Endurance()); }},
          {"Confusion", Plus, [this] { return -float(hero->Att_Intelegence()); }},
          {"Blindness", Plus,
           [this] {
             // Made outside the trial closure, so all the rolls are against the same enemy.
             const Ref<Creature> enemy = &foe();
             return measures::percentOf([&] { return player->CheckAttackMiss(enemy); });
           }},
          {"Daze", Plus,
           [this] {
             return measures::percentOf([&] {
               taken();
               const bool isStunned = hero->BuffsContainsType(DebuffTypes::Stun);
               // Without this, a stun from one trial would still be found in the next and counted
               // again.
               hero->RemoveEffect(DebuffTypes::Stun);
               return isStunned;
             });
           }},
          {"Exposure", Plus,
           [this] { return measures::percentOf([&] { return taken(100, 0) > 120; }); }},
          {"Exhaustion", PercentMore, [this] { return priceOf("skill_strAtck"); }},
          {"Poverty", Plus, [this] { return -picksUp("Drop_Coins", 10); }},
          {"Thirst", Plus, [this] { return -gainsFrom("Drop_EatHP", &Character::HP); }},
          {"Haunting", Plus,
           [this] {
             return measures::percentOf([this] {
               // The killed foe has to be gone before the search, or findFirst could return it in
               // place of the risen one.
               slay(foe());
               sendAway();
               frames(10);
               const auto risen = engine::findFirst<Mob>();
               if (!risen) return false;
               // The risen mob was not made by foe(), so it is listed by hand before sendAway()
               // clears up for the next trial.
               others.push_back(&risen->object());
               sendAway();
               return true;
             });
           }},
          {"Open Wounds", OnlyThatItRises, [this] {
             taken();
             EXPECT_LT(hero->BleedCur(), hero->BleedMaxFull()) << "one wound alone is not enough";
             return hero->BleedCur();
           }}};
}
