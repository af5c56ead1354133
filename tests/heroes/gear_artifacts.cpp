// GearPowers: the powers of artifacts.
#include "gear_powers.h"

#include "game/dungeon/traps/trap.h"
#include "game/items/drop.h"
#include "game/monsters/companion.h"
#include "game/skills/character_skill.h"

using engine::as;
using engine::resources::find;

std::vector<GearPowers::Power> GearPowers::ofArtifacts() {
  using enum Says;
  const auto attribute = [this](int (Character::*value)() const) {
    return [=, this] { return float((*hero.*value)()); };
  };
  const auto blow = [this] { return hit(*hero, 100, {.critical = -100, .source = foe().ctrl}); };
  return {{"Strength", Plus, attribute(&Character::Att_Strength)},
          {"Agility", Plus, attribute(&Character::Att_Agility)},
          {"Endurance", Plus, attribute(&Character::Att_Endurance)},
          {"Intelligence", Plus, attribute(&Character::Att_Intelegence)},
          {"Mending", Plus,
           [this] {
             hero->HP = 500;
             frames(500);
             return hero->HP - 500;
           },
           8, 0.2f},
          {"Tide", Plus,
           [this] {
             hero->ST = 500;
             frames(400);
             return hero->ST - 500;
           },
           10, 0.2f},
          {"Oil", OnlyThatItRises,
           [this] {
             hero->Body = engine::clone(find<SO_ItemBody>("spikedArmor"));
             return paceOf(false);
           }},
          {"Thorns", Plus,
           [this] {
             Mob& enemy = foe();
             hit(*hero, 100, {.critical = -100, .source = enemy.ctrl});
             return enemy.HP_max() - enemy.HP;
           },
           0, 4},
          {"Pack", Plus,
           [this] {
             const auto object = engine::createObject("companion");
             object->setActive(false);
             MobPet& pet = object->add<MobPet>();
             pet.ctrl = &object->add<AIController>();
             pet.hpMax = 100;
             others.push_back(object);
             for (const auto& effect : hero->effectsForAllPets) pet.AddEffect(effect);
             return pet.HP_max();
           }},
          {"Clear View", OnlyThatItRises,
           [this] {
             hero->Head = engine::clone(find<SO_ItemHead>("visoredHelm"));
             return hero->FOV_normal();
           }},
          {"Taxes", Plus,
           [this] {
             const int before = run.coinsCounter;
             others.push_back(
                 engine::spawn(find<engine::SceneObject>("Drop_Coins"), engine::Place{{0.3f, 0}}));
             others.back()->get<ItemDrop>()->Value = 10;
             frames(150);
             return float(run.coinsCounter - before);
           }},
          {"Two Faces", PercentMore, blow},
          {"Two Faces", PercentMore, [this] { return strike(foe()); }},
          {"Contrary", Plus,
           [this] {
             hero->HP = 500;
             const auto enemy = foe().ctrl;
             return percentOf(
                 600, [&] { return hit(*hero, 100, {.critical = -100, .source = enemy}) < 0; });
           },
           0, 4},
          {"Traps", PercentLess,
           [this] {
             const auto trap = engine::createObject("trap");
             others.push_back(trap);
             return hit(*hero, 100, {.critical = -100, .source = &trap->add<TrapObject>()});
           }},
          {"Embers", OnlyThatItRises,
           [this] {
             hero->_attEndurance = 20;
             hero->hasTorchWeapon = true;
             hero->HP = 500;
             frames(100);
             return hero->HP;
           }},
          {"Empty Bowl", OnlyThatItRises,
           [this] {
             Mob& enemy = foe();
             for (int i = 0; i < 6; ++i) hit(*hero, 10, {.critical = -100, .source = enemy.ctrl});
             frames(30);
             return enemy.HP_max() - enemy.HP;
           }},
          {"Impatience", OnlyThatItRises,
           [this] {
             Mob& enemy = foe();
             player->characterSkillHolder_Str = {find<CharacterSkill>("skill_strAtck"), 1,
                                                 CharacterStats::_null};
             fake::mouseButton(1, true);
             frames(200);
             const float lost = enemy.HP_max() - enemy.HP;
             fake::mouseButton(1, false);
             frames(20);
             return lost;
           }},
          {"Tempo", OnlyThatItRises,
           [this] {
             player->characterSkillHolder_Str = {find<CharacterSkill>("skill_strAtck"), 1,
                                                 CharacterStats::_null};
             fake::mouseButton(1, true);
             int charging = 0;
             while (player->characterSkillHolder_Str.chargeCounter != -1 && charging < 400)
               frames(), ++charging;
             fake::mouseButton(1, false);
             frames(20);
             return -float(charging);
           }},
          {"Luck", PercentMore,  // the card names no number: by about that much
           [this] {
             Mob& enemy = foe();
             enemy.Coins = {};
             enemy.dropHeals.clear();
             const auto items = enemy.dropItems;
             int useful = 0;
             for (int deaths = 0; deaths < 3000; ++deaths) {
               enemy.dropItems = items;
               enemy.RegenerateRuntimeDeathLoot();
               for (const auto& drop : enemy.dropedGo)
                 useful += !as<SO_ItemTrash>(drop->get<ItemDrop>()->item);
               if (deaths % 100 == 0) frames();
             }
             enemy.ClearRuntimeDeathLootDrops();
             return float(useful);
           },
           150, 70},
          {"Reach", OnlyThatItRises, [this] {
             float reach = 0;
             for (float at = 0.8f; at < 2.5f; at += 0.04f) {
               if (strike(foe({at, 0})) > 0) reach = at;
               engine::destroy(others.back());
               frames();
             }
             return reach;
           }}};
}
