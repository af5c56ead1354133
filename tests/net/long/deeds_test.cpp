// Everything that heroes can do, first by the host's hero and then by the guest's. Both games must
// show the same, and agree on the result.
// Set ONLY='skill_wiz' to run only actions whose names match.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <map>
#include <set>
#include <sstream>

#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/net/entity.h"
#include "engine/scene/scene.h"
#include "game/camp/kinds.h"
#include "game/camp/people/pet_skills.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/effects/effect_ends.h"
#include "game/combat/effects/effect_kinds.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk.h"
#include "game/items/equipment.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/companion.h"
#include "game/monsters/mob.h"
#include "game/net/custom_network.h"
#include "game/ui/inventory/inventory_manager.h"
#include "tests/meeting.h"
#include "tests/net/long/eyes.h"
#include "tests/party.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using engine::resources::find;
namespace fake = engine::input::fake;

namespace {

const engine::GameOptions options{
    .content = "content", .baked = "baked", .headless = true, .frameSeconds = eyesFrame};

// Each entry holds a pattern for the turn's name, a pattern for the difference and the reason.
// Both patterns must be found, anywhere unless anchored, and an empty one fits everything.
constexpr Exception exceptions[] = {
    {"", "decal_|corpse_|_wreck", "what lies about may be older than a turn"},
    {"", "particles Sparks", "splashes are drawn by lot"},
    {"", "particles Steal", "what a hero gains is shown to his player"},
    {"", "has tumble_", "it shows nothing, and changes nobody's shots but its owner's"},
    {"^companion", "pet_(halo|plate|collar)", "a companion is marked for its master"},
    {"necrSpec|Spawner|^companion", "^harm$", "when they strike is up to themselves"},
    {"huntSpec", "particles (MarkPulse|KnivesGleam|gleams)", "only his own game strikes this blow"},
    {"AutoBlock", "particles (sparks|ring|flash)",
     "whether it guards him is known only where it is reckoned"},
    {"", "^caster_", "a hand keeps it till the next skill, or the end of its own turn"},
    {"ArchHide", "in state Hide", "his friends see him vanish, without the gesture"},
    {"rescuer", "particles HeroDeath", "he is up again at once: his friends read of it"},
};

Character& mine() { return *GameManager::localHero(); }
PlayerController& player() { return *mine().get<PlayerController>(); }

// The rats are active, but do nothing.
void holdStill() {
  // Called before each frame of a turn, so the next attack is pushed 9 seconds ahead again and
  // again and does not come due, also for rats that have just appeared.
  for (const auto& mind : engine::findAll<AIController>())
    if (mind->object().templateName() == "Rat") {
      mind->speed_move = 0;
      mind->nextAttack = engine::time::nowSeconds() + 9;
    }
}

// --- Actions ---

struct Turn {
  Partner& partner;
  const bool isActor;
  // Made anew with each Turn, so the times it tells count from the start of the deed and leave out
  // the preparations.
  Eyes eyes{true, true};

  // The actor and the onlooker must both call this with the same durations, or their games fall
  // out of step. Deeds therefore keep run() outside their isActor conditions. A remaining fraction
  // of a frame is dropped.
  void run(double seconds) {
    for (int frames = int(seconds / eyesFrame); frames > 0; --frames) {
      holdStill();
      partner.frame();
      eyes.look();
    }
  }
};

using Deed = std::function<void(Turn&)>;

// Presses the skill's button shortly, then holds it. Presses it again if it must be switched off.
void useSkill(Turn& turn, const Ref<CharacterSkill>& skill, int level) {
  // The number of the skill's slot serves as the number of the mouse button.
  const int button = int(skill->mainSkillSlot);
  if (turn.isActor) player().SetSkill(skill->mainSkillSlot, skill, level, CharacterStats::_null);
  turn.run(0.3);
  // One short press and one long one, each with 1.5 seconds for the results to show. With the
  // waits around them, a turn takes 0.3 + 1.6 + 4 + 0.7 = 6.6 seconds.
  for (const double held : {0.1, 2.5}) {
    if (turn.isActor) fake::mouseButton(button, true);
    turn.run(held);
    if (turn.isActor) fake::mouseButton(button, false);
    turn.run(1.5);
  }
  // Ends skills that are still going, so they don't run on into the next turn.
  if (turn.isActor) player().StopAllSkills(true, false);
  turn.run(0.7);
}

// The direction key is held before and during the call of Roll(), so that the hero is already
// moving to one side when he rolls.
void roll(Turn& turn) {
  if (turn.isActor) fake::key("D", true);
  turn.run(0.1);
  if (turn.isActor) player().Roll();
  turn.run(0.1);
  if (turn.isActor) fake::key("D", false);
  turn.run(1.5);
}

void useItem(Turn& turn, const Ref<SO_ItemUsable>& model) {
  Character& hero = mine();
  if (turn.isActor) {
    // The count is set on a copy, not on the model, which comes from the shared resources.
    const auto item = SO_ItemUsable::Copy(model);
    item->count = 1;
    hero.inventory.push_back(item);
    // Quick slot 0 must exist before it is filled, even for a hero who has no slots yet.
    hero.usablesSize = std::max(hero.usablesSize, 1);
    hero.usables.resize(std::size_t(hero.usablesSize));
    hero.usables[0] = item;
  }
  turn.run(0.2);
  if (turn.isActor) hero.UseQuickSlot(0);
  turn.run(4);
}

// Shows what a perk looks like and does while the hero attacks, rolls and is hit.
void showPerk(Turn& turn, const Ref<PassiveSkill>& perk) {
  // Kept so that the perk can be taken away at the end and does not colour the turns that follow.
  const auto before = mine().PassiveSkills();
  if (turn.isActor) {
    // The level and the chances are changed on a clone, because the perk itself is a shared
    // resource that is used again when the turn is repeated.
    const auto card = engine::clone(perk);
    card->SetLvl(card->maxLvl());
    for (PassiveSkillEffect& effect : card->skillLvls.back().effects)  // even rare ones
      if (engine::enumName(effect.type).find("hance") != std::string::npos) effect.value = 100;
    mine().AddPassiveSkill(card);
  }
  turn.run(0.3);
  // For each button in turn, the hero presses it and then takes a blow of 60. That is 180 in all,
  // against the 500 health that prepare() gives him.
  for (const int button : {0, 1, 2}) {
    if (turn.isActor) fake::mouseButton(button, true);
    turn.run(0.2);
    if (turn.isActor) {
      fake::mouseButton(button, false);
      mine().SetDamage(60);
    }
    turn.run(0.8);
  }
  roll(turn);
  if (turn.isActor) mine().PassiveSkills(before);
}

// Goes through the inventory window's own way of equipping, which needs to know the hero first.
// The hero's inventory is emptied afterwards, so nothing piles up from one piece of gear to the
// next.
void putOn(const Ref<SO_ItemEquip>& gear) {
  InventoryManager& bag = *GameManager::Instance->Inventory;
  bag.SetCharacter(&mine());
  bag.EquipItem(gear);
  mine().inventory.clear();
}

// The 0.6 seconds before the blow give the other game time to show the weapon in his hand.
void strikeWith(Turn& turn, const Ref<SO_ItemWeapon>& weapon) {
  if (turn.isActor) putOn(weapon);
  turn.run(0.6);
  if (turn.isActor) fake::mouseButton(0, true);
  turn.run(0.1);
  if (turn.isActor) fake::mouseButton(0, false);
  turn.run(1.5);
}

// Each item is worn so long that the other player must see it.
void changeClothes(Turn& turn) {
  for (const auto& gear : engine::resources::all<SO_ItemEquip>()) {
    // Both games skip the same gear here, before the wait, and so spend the same number of frames.
    if (!engine::is<SO_ItemHead>(gear) && !engine::is<SO_ItemBody>(gear)) continue;
    if (turn.isActor) putOn(gear);
    turn.run(0.6);
  }
}

void leadCompanion(Turn& turn, Pets kind) {
  if (turn.isActor) player().BringPet(kind);
  turn.run(6);
}

// The companion fights, is hit by a rat, and dies of a blow to itself or its hero.
void teachCompanion(Turn& turn, const Ref<PetSkill>& skill) {
  // Stays null in the onlooker's game, so the final blow below is struck by the actor alone.
  Ref<MobPet> dog;
  if (turn.isActor) {
    player().BringPet(Pets::dog);
    dog = player().Pets.back()->get<MobPet>();
    dog->SetPetSkill(0, skill, skill->MaxLvl());
  }
  turn.run(3);
  // Eight rounds, in each of which every rat hits every companion for 1. With two rats, that is up
  // to 16 for a companion. The host deals these blows even when the guest is acting.
  for (int blows = 0; blows < 8; ++blows) {
    if (turn.partner.number == 0)  // whose game controls the rats
      for (const auto& mind : engine::findAll<AIController>())
        if (mind->object().templateName() == "Rat")
          for (const auto& pet : engine::findAll<MobPet>()) pet->SetDamage(1, {.source = mind});
    turn.run(0.3);
  }
  if (dog) {
    // A skill with a saving distance can only show itself when the hero is about to die, so then
    // he is the victim instead of the dog.
    const bool isRescuer = dog->PetSkills()->GetValue(PetBonusTypes::SaveChar_Distance) > 0;
    Creature& victim = isRescuer ? static_cast<Creature&>(mine()) : *dog;
    // With 1 health left, the blow of 60 is deadly however healthy the victim was.
    victim.HP = 1;
    victim.SetDamage(60);
  }
  turn.run(12);
}

// --- Results ---

std::string nameOf(const IEffect& effect) {
  // Keeps what follows the last slash. Without a slash, rfind() gives npos, and adding 1 makes it
  // 0, so the whole name remains.
  const std::string asset = effect_ends::assetOf(effect.name);
  return asset.substr(asset.rfind('/') + 1);
}

// Returns a line for each creature: its number, name, health and effects.
std::string outcome() {
  std::string all;
  for (const auto& one : engine::findAll<Creature>()) {
    const auto entity = one->get<engine::net::Entity>();
    // Creatures that are not attached to the network have no number by which the other game could
    // know them.
    if (!entity || !entity->isAttached()) continue;
    // The set sorts the names and drops repeats, so neither the order nor the stacking of effects
    // counts as a difference.
    std::set<std::string> known;
    for (const auto& effect : one->buffsList) {
      const auto buff = engine::as<Buff>(effect);  // others only get the results of some effects
      if (!buff || effects::isSentToPeers(buff->buffType)) known.insert(nameOf(*effect));
    }
    // A line may read "12 Rat 940 Burn". unlike() takes it apart at the spaces, so the names must
    // not contain any.
    all += fmt::format("{} {} {:.0f}", entity->id(), one->object().templateName(), one->HP);
    for (const std::string& effect : known) all += " " + effect;
    all += "\n";
  }
  return all;
}

// Matches creatures by number and name, but reports them by name alone. Two rats with the same
// trouble thus share one entry, and the entry keeps its name when the turn is repeated with new
// rats, which repeat() relies on.
Differences unlike(const std::string& host, const std::string& guest) {
  struct Fate {
    float health = 0;
    std::set<std::string> effects;
  };
  const auto read = [](const std::string& told) {
    std::map<std::string, Fate> fates;
    std::istringstream lines(told);
    for (std::string line; std::getline(lines, line);) {
      std::istringstream words(line);
      std::string id, name;
      Fate fate;
      words >> id >> name >> fate.health;
      for (std::string effect; words >> effect;) fate.effects.insert(effect);
      fates[id + " " + name] = fate;
    }
    return fates;
  };
  const auto his = read(host), theirs = read(guest);
  Differences all;
  for (const auto& [who, fate] : his) {
    const std::string name = who.substr(who.find(' ') + 1);
    const auto other = theirs.find(who);
    if (other == theirs.end()) {
      all[name + " is there"] = "for the host only";
      continue;
    }
    // The margin is 2 plus 2% of the host's value. For 940 at the host that is 20.8, so 920 at the
    // guest passes and 919 is reported.
    if (std::abs(fate.health - other->second.health) > 2 + 0.02f * fate.health)
      all[name + "'s health"] = fmt::format("host {}, guest {}", fate.health, other->second.health);
    for (const std::string& effect : fate.effects)
      if (!other->second.effects.contains(effect))
        all[name + " has " + effect] = "for the host only";
    for (const std::string& effect : other->second.effects)
      if (!fate.effects.contains(effect)) all[name + " has " + effect] = "for the guest only";
  }
  // The loop above starts from the host's creatures, so those known only to the guest have to be
  // looked for separately.
  for (const auto& [who, fate] : theirs)
    if (!his.contains(who)) all[who.substr(who.find(' ') + 1) + " is there"] = "for the guest only";
  return all;
}

// --- Tests ---

class Show : public SharedShow {
 public:
  // Brings both players into the arena once, and all turns of the show take place there. The
  // immortality set here lasts until the first prepare() ends it.
  Show(Partner& partner, CharacterClasses hero) : SharedShow(partner, exceptions) {
    meetInRoom(partner, 2, {.hero = hero});
    partner.pause = 1;
    goDownTogether(partner, arena, 5);
    mine().Immortal = true;  // until the boss of this place is gone
    partner_.run(1);
  }

  void play(const std::string& name, const Deed& deed) {
    if (!isWanted(name)) return;
    // These live outside the repeated function, so they add up over all tries. The longer a turn
    // is repeated, the less luck weighs in the comparison of the two heroes.
    float harm[2] = {}, good[2] = {};  // for the host's hero and the guest's
    repeat(name, [&](int) {
      Differences found;
      for (const int actor : {0, 1}) {
        prepare(actor);
        Turn turn{partner_, partner_.number == actor};
        deed(turn);
        const auto saw = partner_.exchange(name, turn.eyes.told());
        const auto came = partner_.exchange(name + "'s outcome", outcome());
        // Both games call damage() and exchange the result, but only the host's figure counts,
        // since only his game keeps a list of the rats.
        harm[actor] += std::stof(partner_.exchange("harm", std::to_string(damage())).at(0));
        // The friend's own game tells his health. He starts at 500, so if he ends at 620, the deed
        // did him 120 good; a loss counts as negative.
        good[actor] +=
            std::stof(partner_.exchange("good", std::to_string(mine().HP)).at(1 - actor)) -
            health / 2;
        // From here on both games work on the same exchanged texts, and so come to the same
        // differences.
        auto all = differences(saw.at(0), saw.at(1));
        all.merge(unlike(came.at(0), came.at(1)));
        // The suffix tells the two turns apart. The totals below are entered without one, so a
        // pattern like "^harm$" fits the total alone.
        for (const auto& [what, how] : all)
          found[what + (actor ? " (the guest's)" : " (the host's)")] = how;
      }
      compare("harm", harm, found);
      compare("good for the friend", good, found);
      return found;
    });
  }

 private:
  static constexpr float health = 1000;

  static void compare(const char* what, const float (&by)[2], Differences& found) {
    const float more = std::max(by[0], by[1]);
    // Small totals are left to chance. Of 300 and 170, the lesser is below 60% of the greater,
    // 180, and is reported; 300 and 190 pass, and so do 10 and 0.
    if (more > 12 && std::min(by[0], by[1]) < 0.6f * more)
      found[what] = fmt::format("{:.0f} by the host's hero, {:.0f} by the guest's", by[0], by[1]);
  }

  // Puts two motionless rats in front of the acting hero, and his friend behind him.
  void prepare(int actor) {
    // Each game removes only what it owns, so both have to call this to empty the arena.
    clear();
    const bool isActor = partner_.number == actor;
    Character& hero = mine();
    // Loops over a copy, because RemoveEffect() changes the list. tell() comes first, while the
    // hero still has the effect.
    for (const auto& effect : std::vector(hero.buffsList)) {
      effect_ends::tell(hero, effect);
      hero.RemoveEffect(effect);
    }
    // He must be mortal again for blows to count, and at half health so that healing has room to
    // show. The critical chance of -100 keeps lucky hits out of the totals. ST is filled after its
    // maximum has been raised.
    hero.Immortal = false;
    hero.hpMax = hero.stMax = health;
    hero.criticalChance = -100;
    hero.ringEff_disableMinMaxWeapDamage = true;
    hero.HP = health / 2;
    hero.ST = hero.ST_max();
    // The actor stands at the centre, his friend 1.2 behind, and the rats 1.1 and 2.6 ahead.
    hero.object().position(centre - Vec2{isActor ? 0 : 1.2f, 0});
    fake::mouseMove({1200, 360});
    partner_.run(0.3);
    // The host alone creates the rats; the pause after it lets them reach the guest's game. Their
    // health is then raised to 1000, enough to measure strong blows.
    if (partner_.number == 0)
      for (const float ahead : {1.1f, 2.6f})
        rats_.push_back(CustomNetwork::Instantiate("Rat", centre + Vec2{ahead, 0})->get<Mob>());
    holdStill();
    partner_.run(0.2);
    for (const auto& rat : rats_)
      if (rat) rat->HP = rat->hpMax = health;
    partner_.run(0.3);
    // A rat that is already gone must leave the list before the deed, because damage() would count
    // it as 1000 harm.
    std::erase(rats_, nullptr);
    partner_.meet("the rats are there");
  }

  // Returns the damage to the rats in the host's game.
  float damage() {
    // The list is emptied as it is read, ready for the next turn. A rat left with 940 adds 60, and
    // one that is gone adds the full 1000, so together they give 1060.
    float all = 0;
    for (const auto& rat : std::exchange(rats_, {}))
      all += rat ? health - std::max(rat->HP, 0.f) : health;  // flames continue to hurt dead ones
    return all;
  }

  // Filled in the host's game only, and empty between turns.
  std::vector<Ref<Mob>> rats_;
};

// The condition is a plain function pointer, so the lambdas passed here cannot capture anything.
void showPerks(Show& show, bool (*isMeant)(const PerkRequirements&)) {
  for (const auto& perk : engine::resources::all<PassiveSkill>())
    if (isMeant(perk->perkRequirements))
      show.play("perk " + perk->name, [&](Turn& turn) { showPerk(turn, perk); });
}

void useSkills(Partner& partner, CharacterClasses hero) {
  Show show(partner, hero);
  for (const auto& skill : engine::resources::all<CharacterSkill>())
    if (skill->mainClass == hero)
      for (const int level : {1, 25})
        show.play(fmt::format("{} at level {}", skill->name, level),
                  [&](Turn& turn) { useSkill(turn, skill, level); });
  show.play("a roll", roll);
  // Perks for all classes are left out here, or they would be shown again for each hero;
  // showCommonPerks() covers them once.
  showPerks(show, [](const PerkRequirements& required) {
    return !required.universalClass &&
           std::ranges::count(required.characterClasses, mine().charClass) > 0;
  });
  // One weapon stands for all with the same type and grip. The class is tested before emplace(),
  // so a weapon of another class cannot take the place of its family.
  std::set<std::pair<WeaponTypesAdditional, WeaponGrip>> families;
  for (const auto& weapon : engine::resources::all<SO_ItemWeapon>())
    if (weapon->characterClass == hero &&
        families.emplace(weapon->weaponTypeAdditional, weapon->gripType).second)
      show.play("a blow with " + weapon->Name, [&](Turn& turn) { strikeWith(turn, weapon); });
  show.end();
}

void useThings(Partner& partner) {
  Show show(partner, CharacterClasses::WARRIOR);
  // The effect is tested first, because the last condition reads its type and some items have
  // none.
  for (const auto& item : engine::resources::all<SO_ItemUsable>())
    if (item->effect && !item->passive && item->effect->buffType != BuffTypes::TeleportStartPoint)
      show.play("using " + item->name, [&](Turn& turn) { useItem(turn, item); });
  for (int kind = 0; kind < int(Pets::_MAX); ++kind)
    show.play("companion " + engine::enumName(Pets(kind)),
              [&](Turn& turn) { leadCompanion(turn, Pets(kind)); });
  show.end();
}

void teachCompanions(Partner& partner) {
  Show show(partner, CharacterClasses::WARRIOR);
  show.play("a change of clothes", changeClothes);
  for (const auto& skill : engine::resources::all<PetSkill>())
    show.play("companion with " + skill->identifier,
              [&](Turn& turn) { teachCompanion(turn, skill); });
  show.end();
}

void showCommonPerks(Partner& partner) {
  Show show(partner, CharacterClasses::WARRIOR);
  showPerks(show, [](const PerkRequirements& required) { return required.universalClass; });
  show.end();
}

}  // namespace

class DeedsLookTheSame : public testing::TestWithParam<CharacterClasses> {};

// playInStep() must return an empty text, which stands for a run without complaints in either
// game.
TEST(ThingsLookTheSame, used) { EXPECT_EQ(playInStep(options, {useThings, useThings}), ""); }
TEST(CompanionsLookTheSame, skills) {
  EXPECT_EQ(playInStep(options, {teachCompanions, teachCompanions}), "");
}
TEST(PerksLookTheSame, ofAllClasses) {
  EXPECT_EQ(playInStep(options, {showCommonPerks, showCommonPerks}), "");
}

TEST_P(DeedsLookTheSame, skills) {
  const auto play = [](Partner& partner) { useSkills(partner, GetParam()); };
  EXPECT_EQ(playInStep(options, {play, play}), "");
}

// The prefix is empty and the class gives the suffix, so a single hero can be chosen as
// DeedsLookTheSame.skills/WARRIOR.
INSTANTIATE_TEST_SUITE_P(, DeedsLookTheSame,
                         testing::Values(CharacterClasses::WARRIOR, CharacterClasses::ARCHER,
                                         CharacterClasses::WIZARD, CharacterClasses::HUNTER,
                                         CharacterClasses::BERSERKER, CharacterClasses::NECROM),
                         [](const auto& hero) { return engine::enumName(hero.param); });
