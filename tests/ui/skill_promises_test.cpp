// Checks in fights what the sheet promises besides damage, at each skill's first and last level.
#include <regex>

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/dungeon/traps/zones.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/skills/levels.h"
#include "tests/ui/class_panels.h"

using engine::Ref;
using engine::Vec2;

namespace {

// Victims have to outlast up to 200 casts in effect(), and stand() also uses this value as the
// limit for bleeding and poison, so that the built-up amounts can be read while they still grow.
constexpr float enough = 100000;  // health of a victim

}  // namespace

// Sets the text of the skill sheet against what happens in the running game. A test puts a hero at
// start, places a victim beside him with stand(), reads the sheet through told() or promised(),
// and then measures one effect by casting. The measuring methods share skill, lvl, victim and hero
// and leave their marks on them, so clear() has to come before each new measurement and a new
// victim after it.
class SkillPromises : public ClassPanels {
 protected:
  Ref<CharacterSkill> skill;
  // Read by cast(), told() and the measuring methods at the moment they run, so a test changes the
  // level simply by writing here.
  int lvl = 1;
  // Written by told() as a side effect, and left at its old value if the sheet shows no damage.
  float toldDamage = 0;
  Ref<Mob> victim;
  // The hero's place in each measurement. Victims are placed relative to it, so it must be set
  // before clear() or stand() is called.
  Vec2 start;

  // Places a monster that neither moves nor thinks, so that distances and health change only
  // through the skill under test. The offset counts from start: {1, 0} is one unit to the hero's
  // right.
  Ref<Mob> stand(Vec2 offset, float health = enough) {
    const auto object = engine::createObject("victim");
    object->position(start + offset);
    object->angle(180);
    object->layer = engine::layers::number("Mobs");
    object->add<engine::Body>().kind(engine::Body::Kind::Static);
    object->add<engine::CircleCollider>().radius(0.25f);
    AIController& mind = object->add<AIController>();
    Mob& mob = object->add<Mob>();
    mind._enableAI = false;
    mind._creature = &mob;
    mob.faction = c::Factions::Monster;
    mob.hpMax = health;
    game.run(0.05);
    // Written again after the first frames, so that the values below hold whatever the monster's
    // start-up did with them.
    mob.HP = mob.hpMax = health;
    mob.BleedMax = mob.PoisonMax = enough;
    mob.Armor = 1000;
    mob.ArmorType = c::ArmorTypes::Elemental;
    return &mob;
  }
  // Brings the hero back to the same state before each measurement. Old monsters, arrows and zones
  // would otherwise be counted or would go on hurting the next victim. The loop over the effects
  // ends only because RemoveEffect() shortens the list.
  void clear() {
    for (const Ref<Mob>& mob : engine::findAll<Mob>()) destroy(Ref(&mob->object()));
    for (const auto& arrow : engine::findAll<ArrowController>()) destroy(Ref(&arrow->object()));
    for (const auto& seal : engine::findAll<EffectZone>()) destroy(Ref(&seal->object()));
    while (!hero->buffsList.empty()) hero->RemoveEffect(hero->buffsList.back());
    hero->object().position(start);
    hero->hpMax = 1000;
    // Half of the maximum leaves room in both directions: healed() could not see a gain on a hero
    // with full health. Tests that need full health set it after this call.
    hero->HP = 500;
    hero->ST = hero->stMax = 500;
    game.run(0.05);
  }
  void cast(double seconds = 0.2) {
    use(skill, lvl);
    game.run(seconds);
  }

  // --- Measuring a skill ---

  template <class Kind>
  Ref<IEffect> effect(Creature& creature, Kind kind) {
    // Casts again and again because an effect may not come with the first use. The attempts end
    // after 200 casts, about 10 seconds of game time. An effect that is already there is returned
    // without any cast, so the creature must start without it.
    for (int i = 0; i < 200 && !creature.BuffsContainsType(kind); ++i) cast(0.05);
    return engine::as<IEffect>(creature.BuffsGet(kind));
  }
  float seconds(DebuffTypes kind) { return effect(*victim, kind)->time(); }
  float seconds(BuffTypes kind) { return effect(*hero, kind)->time(); }
  float strength(DebuffTypes kind) { return effect(*victim, kind)->value(); }
  float strength(BuffTypes kind) { return effect(*hero, kind)->value(); }
  // The comma runs the cast first and then returns the reading; half a second gives the blow time
  // to land.
  float bleeding() { return cast(0.5), victim->BleedCur(); }
  float poison() { return cast(0.5), victim->PoisonCur(); }
  float wornArmour() { return cast(0.5), float(victim->armorDamage); }
  // Works only while the hero is below his maximum, which clear() sees to with 500 of 1000.
  float healed() {
    const float before = hero->HP;
    cast(0.5);
    return hero->HP - before;
  }
  float projectilesMore() {
    // Without a target the arrows fly on and are not used up before they are counted.
    destroy(Ref(&victim->object()));
    use(skill, lvl);
    // The same arrow is found in many frames, so a set of addresses counts it once. Arrows that
    // appear later within the 40 frames count too. Four different arrows give 3, because the first
    // is no extra one.
    std::set<const ArrowController*> seen;
    for (int i = 0; i < 40; ++i, game.frame())
      for (const auto& arrow : engine::findAll<ArrowController>()) seen.insert(arrow.get());
    return float(seen.size()) - 1;
  }
  // Returns the hits after the first on several enemies in a row. Some may be hit twice.
  float hitsMore() {
    // Each enemy is kept with its health in the last frame. The victim stands at 1 and eleven more
    // follow every 0.9 units, from 1.9 to 10.9, so a long chain of hits does not run out of
    // targets early.
    std::vector<std::pair<Ref<Mob>, float>> row{{victim, enough}};
    for (int i = 1; i < 12; ++i) row.emplace_back(stand({1 + 0.9f * float(i), 0}), enough);
    use(skill, lvl);
    // Starts at -1 so that the first hit is not counted as an extra one: four hits give 3, and a
    // skill that misses gives -1.
    int hits = -1;
    for (int i = 0; i < 240; ++i, game.frame())
      for (auto& [one, health] : row) hits += std::exchange(health, one->HP) > one->HP;
    return float(hits);
  }
  // Returns by how much a blow's damage rises after the skill was used, in percent.
  float vulnerability(Creature& who) {
    // Both blows start from this health and carry the same damage, so the armour and other fixed
    // reductions weigh on both.
    const float health = who.HP_max();
    // Heroes always lose at least 1 % of their health, so the shielded damage must be higher.
    const float damage = health * (&who == hero.get() ? 0.51f : 0.1f);
    // Restores the health before it strikes, so the second blow does not depend on the first. The
    // protection that follows a blow is switched off, and critical hits and shields are left out,
    // since each would change the ratio.
    const auto blow = [&] {
      who.HP = health;
      who._defenceAfterDamage = false;
      who.SetDamage({c::DamageTypes::Magic, damage}, {.critical = 0, .ignoreShield = true});
      return health - who.HP;
    };
    const float before = blow();
    cast();
    // Blows of 10000 before and 12000 after give 20. A skill that halves the damage gives -50,
    // which is why the shield's case turns the sign round.
    return (blow() / before - 1) * 100;
  }
  float risen() {
    // One cast may raise fewer than the skill allows at once, so eight are made to reach the
    // limit. The list is refreshed before it is counted.
    for (int i = 0; i < 8; ++i) cast(0.3);
    player->UpdateSpawnedMobsList();
    return float(player->SpawnedMobs.size());
  }

  // Expects a pattern whose first group is the number. The group may also catch the full stop of a
  // sentence, which does no harm: stof reads "12." as 12. If the words are missing, the test fails
  // and -1 is returned. As it calls told(), it also renews toldDamage.
  float promised(const char* words) {
    const std::string text = told();
    std::smatch found;
    EXPECT_TRUE(std::regex_search(text, found, std::regex(words))) << skill->name << "\n" << text;
    return found.empty() ? -1 : std::stof(found[1]);
  }
  // The order matters: enterAs() comes before the hero is read, and start is set before clear()
  // moves him there.
  void learn(CharacterClasses kind, const char* name, int level) {
    enterAs(kind);
    start = Vec2{4, hero->object().position().y};
    clear();
    // Removes the spread of weapon damage and, with the next line, critical hits, so that two
    // blows can be compared as a ratio.
    hero->ringEff_disableMinMaxWeapDamage = true;
    hero->criticalChance = -1000;
    hero->HP = hero->hpMax;
    skill = engine::resources::find<CharacterSkill>(name);
    lvl = level;
    player->SetSkill(skill->mainSkillSlot, skill, lvl, CharacterStats::_null);
  }

  // Builds the real details panel on a canvas of its own and joins the text of the rows that are
  // active, one per line. Hidden rows are skipped, since a player would not see them. The text is
  // copied before the canvas is destroyed.
  std::string told() {
    const auto canvas = engine::createObject("canvas");
    canvas->add<engine::RectTransform>();
    canvas->add<engine::Canvas>();
    const auto details =
        engine::spawn(engine::resources::find<engine::SceneObject>("ui/sheet/skill_details"),
                      canvas)
            ->get<CharSkillDetails>();
    SkillHolder holder{skill, lvl, CharacterStats::_null};
    details->Initialize(hero, &holder, 0, lastSkillLevel);
    if (const std::string damage = details->label_skillState_damage->text(); !damage.empty())
      toldDamage = std::stof(damage);
    std::string all;
    for (const auto* row : details->upgradesRoot->children())
      if (row->isActive()) all += read(*row) + "\n";
    destroy(canvas);
    return all;
  }
};

TEST_F(SkillPromises, areKeptInAFight) {
  using Measure = std::function<float()>;
  using enum DebuffTypes;
  // These lambdas hold references, so each reads the skill, level and victim of the case that is
  // running when it is called.
  const Measure stun = [&] { return seconds(Stun); }, bleed = [&] { return bleeding(); },
                armour = [&] { return wornArmour(); }, more = [&] { return projectilesMore(); },
                again = [&] { return hitsMore(); };
  const char *stunned = "effect for ([0-9.]+).*STUNNED", *bleeds = "bleeding: ([0-9.]+)",
             *wears = "armour down by ([0-9.]+)", *extra = "Extra projectiles: ([0-9.]+)",
             *leaps = "Leaps on to more enemies: ([0-9.]+)",
             *pierces = "Pierces more enemies: ([0-9.]+)";
  // Cases of one class stand together, because the loop below enters the game anew whenever the
  // class changes.
  const struct {
    CharacterClasses kind;
    const char *skill, *words;
    Measure measure;
  } cases[] = {
      {CharacterClasses::WARRIOR, "skill_spdAtckStun", stunned, stun},
      {CharacterClasses::WARRIOR, "skill_spdAtckDmg", bleeds, bleed},
      {CharacterClasses::WARRIOR, "skill_strAtck360", stunned, stun},
      {CharacterClasses::WARRIOR, "skill_strAtckRange", leaps, again},
      {CharacterClasses::ARCHER, "skill_spdArchMulti", extra, more},
      {CharacterClasses::ARCHER, "skill_strArchThrough", pierces, again},
      {CharacterClasses::WIZARD, "skill_wizLightball", leaps, again},
      {CharacterClasses::WIZARD, "skill_wizLightblade", pierces, again},
      {CharacterClasses::WIZARD, "skill_wizPoison", "poison: ([0-9.]+)", [&] { return poison(); }},
      {CharacterClasses::WIZARD, "skill_wizHeal", "given back: ([0-9.]+)",
       [&] { return healed(); }},
      {CharacterClasses::WIZARD, "skill_wizShield", "effect for ([0-9.]+)",
       [&] { return seconds(BuffTypes::FullDefence); }},
      {CharacterClasses::WIZARD, "skill_wizShield", "Takes ([0-9.]+)% off",
       [&] { return -vulnerability(*hero); }},
      {CharacterClasses::WIZARD, "skill_wizControl", "effect for ([0-9.]+)",
       [&] { return seconds(BuffTypes::Control); }},
      {CharacterClasses::WIZARD, "skill_wizInferno", "burns for ([0-9.]+)",
       [&] {
         // Counts the frames in which a burning area exists and divides by 60 frames a second: 180
         // frames give 3 seconds. The 300 frames watched can show at most 5 seconds.
         use(skill, lvl);
         int frames = 0;
         for (int i = 0; i < 300; ++i, game.frame())
           frames += !engine::findAll<TrapDamageContinus>().empty();
         return float(frames) / 60;
       }},
      {CharacterClasses::HUNTER, "skill_huntAtckBlood", bleeds, bleed},
      {CharacterClasses::HUNTER, "skill_huntSpecStep", bleeds, bleed},
      {CharacterClasses::HUNTER, "skill_huntSpecThrow", bleeds,
       [&] {
         victim->object().position(start + Vec2{3, 0});  // where the ring has opened
         return bleeding();
       }},
      {CharacterClasses::HUNTER, "skill_huntSpecThrow", extra, more},
      {CharacterClasses::HUNTER, "skill_huntArchMain", wears, armour},
      {CharacterClasses::HUNTER, "skill_huntArchMulti", extra, more},
      {CharacterClasses::HUNTER, "skill_huntArchStun", stunned, stun},
      {CharacterClasses::HUNTER, "skill_huntSpecSign", "effect for ([0-9.]+)",
       [&] { return seconds(HunterSign); }},
      {CharacterClasses::HUNTER, "skill_huntSpecSign", "Takes ([0-9.]+).*more damage",
       [&] { return vulnerability(*victim); }},
      {CharacterClasses::BERSERKER, "skill_bersAtckStun", stunned, stun},
      {CharacterClasses::BERSERKER, "skill_bersAtckDefence", wears, armour},
      {CharacterClasses::BERSERKER, "skill_bersStrRandom", stunned, stun},
      {CharacterClasses::BERSERKER, "skill_bersAtckBloodMP", "each enemy hit: ([0-9.]+)",
       [&] {
         // With regeneration off, the difference after the cast comes from the skill and not from
         // the time that passes.
         hero->ST = 100;
         hero->st_reg = 0;
         cast(0.5);
         return hero->ST - 100;
       }},
      {CharacterClasses::BERSERKER, "skill_bersSpecAngry", "effect for ([0-9.]+).*RAGE",
       [&] { return seconds(BuffTypes::Rage); }},
      {CharacterClasses::BERSERKER, "skill_bersSpecAngry", "come ([0-9.]+).*faster",
       [&] {
         const float before = hero->AttackSpeed(1, true);
         cast();
         return (hero->AttackSpeed(1, true) / before - 1) * 100;
       }},
      {CharacterClasses::BERSERKER, "skill_bersSpecMad", "takes ([0-9.]+).*more",
       [&] { return vulnerability(*hero); }},
      {CharacterClasses::BERSERKER, "skill_bersSpecBloodHP", "close: ([0-9.]+).* health every",
       [&] {
         // Regeneration must not mix with the skill's own healing. The reading starts after the
         // cast, and two seconds are averaged to give the health for one.
         hero->hp_reg = 0;
         cast();
         const float before = hero->HP;
         game.run(2);
         return (hero->HP - before) / 2;
       }},
      {CharacterClasses::NECROM, "skill_necrSpd_DarkSphere", pierces, again},
      {CharacterClasses::NECROM, "skill_necrSpd_DarkSphere", "effect for ([0-9.]+)",
       [&] { return seconds(WeaknessReduceDmg); }},
      {CharacterClasses::NECROM, "skill_necrSpd_DarkSphere", "Deals ([0-9.]+).*less",
       [&] { return strength(WeaknessReduceDmg); }},
      {CharacterClasses::NECROM, "skill_necrSpd_Flame", "steals health: ([0-9.]+)",
       [&] { return healed(); }},
      {CharacterClasses::NECROM, "skill_necrSpd_Soul", extra, more},
      {CharacterClasses::NECROM, "skill_necrStr_Blood", "Loses ([0-9.]+).*health every",
       [&] {
         // The victim is ticked by hand: once to settle what is due before the first reading, and
         // once more after 1.1 seconds, slightly over one second, so that the next loss has fallen
         // due.
         cast(0.5);
         victim->initialed = true;
         victim->FixedUpdateTick();
         const float before = victim->HP;
         game.run(1.1);
         victim->FixedUpdateTick();
         return before - victim->HP;
       }},
      {CharacterClasses::NECROM, "skill_necrStr_Ress", "Moves ([0-9.]+).*slowly",
       [&] { return strength(Slowly); }},
      {CharacterClasses::NECROM, "skill_necrSpec_Skeletons", "at once", [&] { return risen(); }},
      {CharacterClasses::NECROM, "skill_necrSpec_Archers", "at once", [&] { return risen(); }},
      {CharacterClasses::NECROM, "skill_necrSpec_Zombies", "at once", [&] { return risen(); }},
  };
  // Matches no class in the table, so the first case also enters the game.
  auto now = CharacterClasses(-1);
  for (const auto& [kind, name, words, measure] : cases) {
    if (std::exchange(now, kind) != kind) {
      enterAs(kind);
      start = Vec2{4, hero->object().position().y};
    }
    // The step jumps straight from the first level to the last: with 25 levels, lvl is 1, then 25,
    // then 49, which ends the loop. It needs more than one level, or the step would be 0.
    for (lvl = 1; lvl <= lastSkillLevel; lvl += lastSkillLevel - 1) {
      clear();
      skill = engine::resources::find<CharacterSkill>(name);
      player->SetSkill(skill->mainSkillSlot, skill, lvl, CharacterStats::_null);
      victim = stand({1, 0});
      // Read before the measuring, which changes the hero that the panel is built for.
      const std::string text = told();
      // Stays 0 if the sheet does not have the words at this level. That is no failure here: the
      // skill must then give nothing, such as no extra projectile.
      float promised = 0;
      std::smatch found;
      if (words == std::string("at once")) {
        // A skill may raise several kinds, each with its own limit, so they are added up: "(2 at
        // once)" and "(1 at once)" promise 3, which risen() must reach.
        const std::regex one(R"(\((\d+) at once\))");
        for (std::sregex_iterator at(text.begin(), text.end(), one), end; at != end; ++at)
          promised += std::stof((*at)[1]);
      } else if (std::regex_search(text, found, std::regex(words))) {
        promised = std::stof(found[1]);
      }
      const float given = measure();
      // Leaves room for rounding on the sheet and for whole frames: a promise of 20 may be missed
      // by 0.26, a promise of 0 by 0.06. Small counts must therefore match exactly.
      EXPECT_NEAR(given, promised, 0.06f + promised * 0.01f)
          << name << " at level " << lvl << ", " << words << "\n"
          << text;
    }
  }
}

// Strikes twice with the same skill, first at an ordinary target and then with the condition met,
// and compares the two damages with the bonus on the sheet.
TEST_F(SkillPromises, hurtTheirKindOfEnemyMore) {
  const struct {
    CharacterClasses kind;
    const char *skill, *words;
    std::function<void()> suits;
  } cases[] = {
      {CharacterClasses::HUNTER, "skill_huntAtckRange", "Extra damage .*animal.*: ([0-9.]+)",
       [&] { victim->mobClass = MobClassess::animal; }},
      {CharacterClasses::HUNTER, "skill_huntAtckSpd", "Extra damage, if the target .*: ([0-9.]+)",
       [&] { victim->HP = enough * 0.3f; }},
      {CharacterClasses::BERSERKER, "skill_bersAtckStun", "Extra damage, if you .*: ([0-9.]+)",
       [&] { hero->HP = hero->HP_max() * 0.3f; }},
  };
  for (const auto& [kind, name, words, suits] : cases) {
    learn(kind, name, 25);
    const float more = promised(words);
    float dealt[2];
    for (const bool isSuited : {false, true}) {
      clear();
      // clear() leaves the hero at half health, which could already count as badly hurt and spoil
      // the blow without the bonus.
      hero->HP = hero->hpMax;
      victim = stand({1, 0});
      // Undoes the armour type from stand(); the neutral kind below keeps the bonus against
      // animals out of the first blow.
      victim->ArmorType = c::ArmorTypes::None;
      victim->mobClass = MobClassess::humanoid;
      if (isSuited) suits();
      // Taken after suits(), which may itself lower the victim's health.
      const float before = victim->HP;
      use(skill, lvl);
      // Stops at the first loss of health, so later hits or bleeding are not added to the blow.
      for (int i = 0; i < 40 && victim->HP == before; ++i) game.frame();
      dealt[isSuited] = before - victim->HP;
    }
    // The bonus is an amount, not a percentage: with 200 damage and 50 extra on the sheet, the
    // second blow must be 1.25 times the first.
    EXPECT_NEAR(dealt[1] / dealt[0], 1 + more / toldDamage, 0.01f) << name << "\n" << told();
  }
}

// Kills one enemy of the named kind and one of another kind. Only the difference is compared, so
// what both casts have in common, such as a cost or a gain for each hit, cancels out.
TEST_F(SkillPromises, countOnlyTheKillsThatTheyName) {
  const struct {
    CharacterClasses kind;
    const char *skill, *words;
    MobClassess prey, other;
    std::function<float()> has;
  } cases[] = {
      {CharacterClasses::BERSERKER, "skill_bersAtckBloodMP", "steals health: ([0-9.]+).*living",
       MobClassess::animal, MobClassess::undead, [&] { return hero->HP; }},
      {CharacterClasses::HUNTER, "skill_huntAtckRange", "steals mana: ([0-9.]+).*kill .*animal",
       MobClassess::animal, MobClassess::humanoid, [&] { return hero->ST; }},
  };
  for (const auto& [kind, name, words, prey, other, has] : cases) {
    learn(kind, name, 25);
    const float gift = promised(words);
    float given[2];
    for (const bool isPrey : {false, true}) {
      clear();
      // Set after clear(), which fills both values again. Without regeneration both runs start and
      // stay comparable.
      hero->hp_reg = hero->st_reg = 0;
      hero->HP = hero->ST = 100;
      // One point of health makes the first hit a kill.
      victim = stand({1, 0}, 1);
      victim->mobClass = isPrey ? prey : other;
      cast(0.5);
      given[isPrey] = has();
    }
    EXPECT_NEAR(given[1] - given[0], gift, 0.1f) << name << "\n" << told();
  }
}

// Tries both sides of the 15 % limit. The victim keeps 14000 of 100000 health, far more than an
// ordinary blow should take, so the surviving hero rank shows that the other deaths come from the
// skill's rule.
TEST_F(SkillPromises, theBadlyHurtAreKilledAtOnceUnlessTheyAreOfRank) {
  const struct {
    float health;
    MobPriority rank;
    bool dies;
  } cases[] = {{0.14f, MobPriority::normal, true},
               {0.14f, MobPriority::elite, true},
               {0.14f, MobPriority::hero, false},
               {0.2f, MobPriority::normal, false}};
  learn(CharacterClasses::BERSERKER, "skill_bersStrRangeOnce", 25);
  EXPECT_EQ(promised("Kills at once, if the target is below ([0-9.]+)"), 15);
  for (const auto& [health, rank, dies] : cases) {
    clear();
    victim = stand({1, 0});
    victim->mobPriority = rank;
    victim->HP = enough * health;
    cast(0.5);
    // A dead monster may already have been removed, which leaves the reference empty, so that
    // counts as dead too.
    EXPECT_EQ(!victim || !victim->alive, dies) << health << " " << engine::enumName(rank);
  }
}
