// GearPowers: the powers of rings.
#include "gear_powers.h"

using engine::resources::find;
using Kind = MobClassess;

// Rings that give and take have one row for each side, such as Caution with more armour and less
// damage. The helpers are copied into the closures, since these run after this function has
// returned.
std::vector<GearPowers::Power> GearPowers::ofRings() {
  using enum Says;
  const auto damage = [this] { return strike(foe()); };
  const auto health = [this] { return hero->HP_max(); };
  const auto mana = [this] { return hero->ST_max(); };
  // Wraps a measure so that the attributes are its main source. If half of 200 health came from
  // elsewhere, 10 percent more from the attribute would give 210, which is only 5 percent more.
  // The values are set after the ring is put on, so its effect stays in force.
  const auto skilled = [this](auto measure) {
    return [=, this] {
      hero->_attStrength = hero->_attEndurance = hero->_attIntelegence = hero->_attAgility = 20;
      hero->hpMax = hero->stMax = 0;
      hero->attackDamage = 0;
      hero->Weapon = {};
      return measure();
    };
  };
  const auto armoured = [this] {
    hero->Body = engine::clone(find<SO_ItemBody>("breastplate"));
    return hero->ArmorDefence().GetPhys();
  };
  // With dice, the flag that holds weapon damage steady is cleared, so that the hammer's damage
  // varies from roll to roll.
  const auto armed = [this](bool dice) {
    hero->Weapon = engine::clone(find<SO_ItemWeapon>("warHammer"));
    if (dice) hero->ringEff_disableMinMaxWeapDamage = false;
  };
  // Takes the highest of 3000 rolls for the weapon's maximum. It may fall slightly short, hence
  // the tolerance of 3.
  const auto best = [=, this] {
    armed(true);
    float most = 0;
    for (int i = 0; i < 3000; ++i) most = std::max(most, float(hero->WeaponDamage()));
    return most;
  };
  // A number after the measure replaces the one on the card, as for the second side of Caution and
  // Ballast.
  return {{"Might", PercentMore, skilled(damage)},
          {"Hardiness", PercentMore, skilled(health)},
          {"Insight", PercentMore, skilled(mana)},
          {"Giant", PercentMore, health},
          {"Spring", PercentMore, mana},
          {"Ferocity", PercentMore, damage},
          {"Harmony", PercentMore, health},
          {"Harmony", PercentMore, mana},
          {"Recklessness", PercentMore, damage},
          {"Recklessness", PercentLess, armoured},
          {"Caution", PercentMore, armoured},
          {"Caution", PercentLess, damage, 9},
          {"Ballast", PercentMore, armoured},
          {"Ballast", PercentLess,
           [=, this] {
             // Called to put on the breastplate, whose weight the pace depends on; the result is
             // not needed.
             armoured();
             return pace();
           },
           3, 0.5f},
          {"Purity", OnlyThatItRises,
           skilled([this] { return hero->PoisonMaxFull() + hero->PertificationMaxFull(); })},
          {"Ram", OnlyThatItRises,
           [this] {
             Mob& enemy = foe({0.7f, 0});
             enemy.get<engine::Body>()->kind(engine::Body::Kind::Dynamic);
             // With its own will switched off, the enemy's change of place comes from the push
             // alone.
             enemy.get<AIController>()->_enableAI = false;
             player->_direction = {-1, 0};
             player->Roll();
             frames(15);
             return enemy.object().position().x;
           }},
          {"Gamble", PercentMore, best, 0, 3},
          {"Precision", OnlyThatItRises,
           [=, this] {
             // The sum of 300 rolls evens out chance, so that a better average shows.
             armed(true);
             float sum = 0;
             for (int i = 0; i < 300; ++i) sum += float(hero->WeaponDamage());
             return sum;
           }},
          {"Evenness", PercentLess,
           [=, this] {
             // The dice are freed just for the ring without its effect; with the effect, the flag
             // stays as the ring left it. The spread then falls to 0, which is the promised 100
             // percent less.
             armed(hero->Ring1->RingResultEffects.empty());
             float least = 1000, most = 0;
             for (int i = 0; i < 100; ++i) {
               const float damage = float(hero->WeaponDamage());
               least = std::min(least, damage);
               most = std::max(most, damage);
             }
             return most - least;
           },
           100},
          {"Veteran", OnlyThatItRises,
           [=, this] {
             // Puts the hero 15 levels above the dungeon. Old Guard uses the same two numbers.
             hero->realLvl = 20;
             run.curDungLvl = 5;
             return float(hero->DamageMiddle());
           }},
          {"Old Guard", Plus,
           [this] {
             hero->realLvl = 20;
             run.curDungLvl = 5;
             return hero->ArmorDefence().GetPhys();
           },
           8}};
}
