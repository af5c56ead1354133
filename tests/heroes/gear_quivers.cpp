// GearPowers: the powers of quivers.
#include "engine/core/loaded_dice.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "gear_powers.h"

using engine::resources::find;

// A 0 after the measure stands for the card's number and a second 0 for the usual tolerance. They
// are written out here just to reach the wearer, who has to be of a class that can use the quiver.
std::vector<GearPowers::Power> GearPowers::ofQuivers() {
  using enum Says;
  // Counts arrows per hundred shots, so that a chance of a second arrow reads as a percentage: 150
  // shots with 180 arrows give 120, which is 20 more than the usual 100. No frames pass between
  // the shots, so the arrows do not fly off before the count.
  const auto arrows = [this] {
    constexpr int shots = 150;
    for (int i = 0; i < shots; ++i) {
      hero->ST = 1000;
      player->characterSkillHolder_Spd.Activate(1, player, true);
    }
    return 100.f * float(engine::findAll<ArrowController>().size()) / shots;
  };
  // The weapon's name is captured by copy because the returned closure runs long after this call.
  // The weapon is exchanged after the quiver is put on, so both runs measure the same one.
  const auto weaponDamage = [this](const char* weapon) {
    return [=, this] {
      hero->Weapon = engine::clone(find<SO_ItemWeapon>(weapon));
      return float(hero->WeaponDamage());
    };
  };
  return {{"Twins", Plus, arrows, 0, 9, "CharacterArcher"},
          {"Ricochet", OnlyThatItRises,
           [this] {
             Mob& beside = foe({2.5f, 1.2f});
             Mob& first = foe({2.5f, 0});
             // Lives until the closure ends and so also covers the frames in which the arrow flies
             // on.
             const engine::LoadedDice lucky;
             strike(first);
             frames(30);
             return beside.HP_max() - beside.HP;
           },
           0, 0, "CharacterArcher"},
          {"Skewer", OnlyThatItRises,
           [this] {
             // Stands in line with the first, 1.7 behind it, so an arrow has to pass through to do
             // harm.
             Mob& behind = foe({4.2f, 0});
             Mob& first = foe({2.5f, 0});
             const engine::LoadedDice lucky;
             strike(first);
             frames(30);
             return behind.HP_max() - behind.HP;
           },
           0, 0, "CharacterArcher"},
          {"Hawk", OnlyThatItRises,
           [this] {
             // The target stands aside while the hero faces straight ahead. An arrow that does not
             // turn keeps its y, so a higher y shows that it bends towards the target.
             player->playerTarget = &foe({5, 2});
             player->object().angle(0);
             player->characterSkillHolder_Spd.Activate(1, player, true);
             frames(10);
             return engine::findFirst<ArrowController>()->object().position().y;
           },
           0, 0, "CharacterArcher"},
          {"Fire Shots", PercentMore,
           [this] {
             Mob& enemy = foe({3, 0});
             enemy.Armor = 0;  // or it would reduce the fire's damage
             return strike(enemy);
           },
           0, 0, "CharacterArcher"},
          {"Bowman", PercentMore, weaponDamage("longBow"), 0, 0, "CharacterArcher"},
          {"Cutthroat", PercentMore, weaponDamage("stiletto"), 0, 0, "CharacterHunter"},
          {"Staff Master", PercentMore, weaponDamage("crescentStaff"), 0, 0, "CharacterWizard"},
          {"Wand Master", PercentMore, weaponDamage("sickle"), 0, 0, "CharacterNecromancer"},
          {"Kinship", PercentLess, [this] { return priceOf("skill_wizFireball"); }, 0, 0,
           "CharacterWizard"},
          {"Formula", PercentLess, [this] { return priceOf("skill_wizLightblade"); }, 0, 0,
           "CharacterWizard"}};
}
