// GearPowers: the powers of artifacts.
#include "engine/scene/scene.h"
#include "game/dungeon/traps/trap.h"
#include "game/items/drop.h"
#include "game/monsters/companion.h"
#include "game/skills/character_skill.h"
#include "gear_powers.h"
#include "measures.h"

using engine::as;
using engine::resources::find;

// Returns how many of 100 deaths leave a useful item. Rolled by the host's game.
static float usefulLoot() {
  Mob& enemy = *engine::findFirst<Mob>();
  enemy.Coins = {};
  enemy.dropHeals.clear();
  const auto items = enemy.dropItems;
  int useful = 0;
  for (int deaths = 0; deaths < 100; ++deaths) {
    enemy.dropItems = items;
    enemy.RegenerateRuntimeDeathLoot();
    for (const auto& drop : enemy.dropedGo)
      useful += !as<SO_ItemTrash>(drop->get<ItemDrop>()->item);
  }
  enemy.ClearRuntimeDeathLootDrops();
  enemy.dropItems = items;
  return float(useful);
}

std::vector<GearPowers::Power> GearPowers::ofArtifacts() {
  using enum Says;
  const auto attribute = [this](int (Character::*value)() const) {
    return [=, this] { return float((*hero.*value)()); };
  };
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
             return pace();
           }},
          {"Thorns", Plus,
           [this] {
             Mob& enemy = foe();
             hit(*hero, 100, {.critical = -100, .source = enemy.ctrl});
             return enemy.HP_max() - enemy.HP;
           },
           0, 4},
          {"Pack", Plus, [this] { return companion().HP_max(); }},
          {"Clear View", OnlyThatItRises,
           [this] {
             hero->Head = engine::clone(find<SO_ItemHead>("visoredHelm"));
             return hero->FOV_normal();
           }},
          {"Taxes", Plus, [this] { return picksUp("Drop_Coins", 10); }},
          {"Two Faces", PercentMore, [this] { return taken(); }},
          {"Two Faces", PercentMore, [this] { return strike(foe()); }},
          {"Contrary", Plus,
           [this] {
             hero->HP = 500;
             foe();
             return measures::percentOf([this] { return taken() < 0; });
           }},
          {"Traps", PercentLess,
           [this] { return hit(*hero, 100, {.critical = -100, .source = &trap()}); }},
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
             learn(SkillType::StrengthSkill, "skill_strAtck");
             hold(SkillType::StrengthSkill, true);
             frames(200);
             const float lost = enemy.HP_max() - enemy.HP;
             hold(SkillType::StrengthSkill, false);
             frames(20);
             return lost;
           }},
          {"Tempo", OnlyThatItRises,
           [this] {
             learn(SkillType::StrengthSkill, "skill_strAtck");
             hold(SkillType::StrengthSkill, true);
             int charging = 0;
             while (player->characterSkillHolder_Str.chargeCounter != -1 && charging < 400)
               frames(), ++charging;
             hold(SkillType::StrengthSkill, false);
             frames(20);
             return -float(charging);
           }},
          // The card has no number, so this is approximate. With friends, the other hero's nearly
          // empty bag brings luck, too, so the artefact adds less.
          {"Luck", PercentMore,
           [this] {
             foe();
             float useful = 0;
             for (int times = 0; times < 30; ++times) {
               useful += isAmongFriends ? friends_game::measure(usefulLoot) : usefulLoot();
               frames();
             }
             return useful;
           },
           isAmongFriends ? 40.f : 150.f, isAmongFriends ? 20.f : 70.f},
          {"Reach", OnlyThatItRises, [this] { return reach(); }}};
}
