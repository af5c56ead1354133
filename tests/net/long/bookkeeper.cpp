/*
 * Keeps accounts of a shared run, to show that no thing, coin, gem or experience is lost or
 * doubled, even when a player drops out. At the start each player gets numbered things; during the
 * run the host notes the riches that appear, and each player can sum up what he holds and has
 * asked for. To compare, the games exchange these accounts as text, and each checks all of them by
 * itself. The host's watch() must see riches before they are picked up, or the sums come out too
 * small. A player whose run ends calls leaveRun() before the next comparison.
 */
#include "tests/net/long/bookkeeper.h"

#include <fmt/format.h>

#include <algorithm>
#include <sstream>

#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/scene/scene.h"
#include "game/camp/people/pet_skills.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/lids.h"
#include "game/flow/notes.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/items/lesson.h"
#include "game/net/drop_net_controller.h"
#include "game/ui/result/death_screen.h"
#include "tests/expect.h"
#include "tests/net/census.h"
#include "tests/party.h"

using engine::as, engine::Ref;
using engine::resources::find;

namespace {

// Numbers run on from player to player: with four things each, player 0 has the things 0 to 3 and
// player 1 has 4 to 7, stored as the IDs 500004 to 500007.
constexpr int thingsOfEach = 4, firstThing = 500000, potionsOfEach = 3;
constexpr const char* diary = "Notes/MasonsDiary";

GameManager& run() { return *GameManager::Instance; }
Character& mine() { return *GameManager::localHero(); }
int coins() { return run().curMoney + run().moneyMod; }
int gems() { return FileBasedPrefs::GetInt(keys::gems); }

int sum(const std::map<std::uint64_t, int>& all) {
  int total = 0;
  for (const auto& [entity, value] : all) total += value;
  return total;
}

// Whatever is neither a pet's skill nor a tower's mod is taken for a note, so a new kind of lesson
// needs its own line here.
bool isLearnt(const Ref<engine::Asset>& lesson) {
  if (const auto skill = as<PetSkill>(lesson)) return skill->IsAvailable();
  if (const auto mod = as<TowerMod>(lesson)) return mod->IsOpened();
  return as<Note>(lesson)->WasFounded();
}

Goods floor() {
  Goods all;
  for (const auto& drop : Bookkeeper::lying()) all.add(drop->item);
  return all;
}

// What one player sees of the floor and of the containers, sorted so that the order of objects
// does not matter.
std::string view() {
  std::vector<std::string> lines;
  for (const auto& drop : Bookkeeper::lying())
    lines.push_back((drop->isPlayerDrop ? "thrown " : "") +
                    (drop->item
                         ? drop->item->Name + " " + std::to_string(drop->item->uniqueID)
                         : drop->object().templateName() + " " + std::to_string(drop->Value)));
  for (const auto& lid : engine::findAll<UO_OpenContainer>())
    lines.push_back(lid->used ? "open" : "closed");
  return sortedLines(lines);
}

}  // namespace

// --- Goods and accounts ---

void Goods::add(const Ref<SO_Item>& item) {
  if (!item) return;
  // Only pieces with a number from the constructor count, so a gladius found in the dungeon is
  // left out. The ID 500006 gives thing 6.
  if (const int thing = item->uniqueID - firstThing;
      (item->Name == "gladius" || item->Name == "silver") && thing >= 0 && thing < 100)
    things.push_back(thing);
  // Unlike the numbered things, these are only counted, and a stack counts with all its pieces.
  const auto stack = as<SO_ItemUsable>(item);
  for (std::size_t i = 0; i < kinds.size(); ++i)
    if (item->Name == kinds[i]) amounts[i] += stack ? stack->count : 1;
}

void Goods::add(const Goods& others) {
  things.insert(things.end(), others.things.begin(), others.things.end());
  for (std::size_t i = 0; i < kinds.size(); ++i) amounts[i] += others.amounts[i];
}

// The number of things stands before them, so that read() knows where they end. Both functions
// must name the fields in the same order, since the text holds nothing but numbers.
std::string Account::text() const {
  std::ostringstream out;
  for (const Goods* goods : {&owned, &asked}) {
    out << goods->things.size() << ' ';
    for (const int thing : goods->things) out << thing << ' ';
    for (const int amount : goods->amounts) out << amount << ' ';
  }
  for (const int number : {coinsAsked, gemsAsked, taught, coinsFound, gemsFound})
    out << number << ' ';
  return out.str();
}

Account Account::read(const std::string& text) {
  std::istringstream in(text);
  Account all;
  for (Goods* goods : {&all.owned, &all.asked}) {
    std::size_t count = 0;
    in >> count;
    goods->things.resize(count);
    for (int& thing : goods->things) in >> thing;
    for (int& amount : goods->amounts) in >> amount;
  }
  for (int* number :
       {&all.coinsAsked, &all.gemsAsked, &all.taught, &all.coinsFound, &all.gemsFound})
    in >> *number;
  return all;
}

// --- During a run ---

Bookkeeper::Bookkeeper(int player) : coins_(coins()), gems_(gems()) {
  mine().inventory.clear();
  for (int i = 0; i < thingsOfEach; ++i) {
    const auto thing = Character::ItemCopy(find<SO_Item>(i % 2 ? "silver" : "gladius"));
    thing->uniqueID = firstThing + player * thingsOfEach + i;
    mine().inventory.push_back(thing);
  }
  const auto potions = as<SO_ItemUsable>(Character::ItemCopy(find<SO_Item>("manaPotion")));
  potions->count = potionsOfEach;
  potions->CreateUniqueID();
  mine().inventory.push_back(potions);
  find<Note>(diary)->_onReadXP = 1;  // each player gets all of it, however many share it
}

std::vector<Ref<ItemDrop>> Bookkeeper::lying() {
  auto all = engine::findAll<ItemDrop>();
  // A drop that is taken or no longer attached may still exist as an object. If it counted as
  // lying, it would be there twice: on the floor and with its new owner.
  std::erase_if(all, [](const auto& drop) {
    return !drop->NetEntity || !drop->NetEntity->isAttached() || drop->NetEntity->isTaken();
  });
  return all;
}

std::vector<std::pair<const char*, Ref<engine::Asset>>> Bookkeeper::lessons() {
  return {{"_DropItemPetSkill", find<PetSkill>("DB/PetSkills/guardian")},
          {"_DropItemTowerMod", find<TowerMod>("TowerMods/Ambushes")},
          {"_DropItemNote", find<Note>(diary)}};
}

// Asks Goods itself, so the rule for what counts stands in one place.
bool Bookkeeper::isCounted(const Ref<SO_Item>& item) {
  Goods one;
  one.add(item);
  return one.things.size() + std::size_t(one.amounts[0] + one.amounts[1]) > 0;
}

std::string Bookkeeper::experience() {
  // The experience lies in two parts, which are added first and then rounded to the nearest whole
  // number.
  return std::to_string(int(mine().xp_cur + mine().xp_localCounter + 0.5f));
}

void Bookkeeper::earn(int experience) {
  // Notes the share that every player should get from this: 10 among three give 3 each, and 2
  // among three would give 0, so it becomes 1. compareEarnings adds up the shares that all players
  // have caused.
  taught_ += std::max(experience / (engine::net::peerCount() + 1), 1);
  mine().AddXP(experience, false, {}, false);
}

void Bookkeeper::watch() {
  // Only the host keeps this list. It is kept by entity, so looking at the same heap many times
  // counts it once, with its latest value.
  if (!engine::net::isHost()) return;
  for (const auto& drop : engine::findAll<ItemDrop>()) {
    if (!drop->NetEntity || !drop->NetEntity->isAttached()) continue;
    const auto entity = drop->NetEntity->entity()->id();
    if (drop->effect == DropEffect::ADD_GOLD) coinsSeen_[entity] = drop->Value;
    if (drop->effect == DropEffect::ADD_CRYSTALL) gemsSeen_[entity] = 1;
  }
}

Account Bookkeeper::account() const {
  Account all;
  all.taught = taught_;
  all.owned = broughtHome_;
  // At home, the things noted by leaveRun are all he has; hero and floor are not asked any more.
  if (isHome_) return all;
  for (const auto& item : mine().inventory) all.owned.add(item);
  all.owned.add(mine().Weapon);
  for (const auto& drop : engine::findAll<ItemDrop>()) {
    // A drop with onOwned set has been asked for, but is not yet his. It is kept apart, since
    // nobody can say where it ends up if he drops out now.
    if (!drop->NetEntity || !drop->NetEntity->onOwned) continue;
    all.asked.add(drop->item);
    if (drop->effect == DropEffect::ADD_GOLD) all.coinsAsked += drop->Value;
    if (drop->effect == DropEffect::ADD_CRYSTALL) ++all.gemsAsked;
  }
  all.coinsFound = sum(coinsSeen_);
  all.gemsFound = sum(gemsSeen_);
  // What was seen and no longer lies there has been picked up: of 30 coins seen with 10 still
  // lying, 20 were found.
  for (const auto& drop : lying()) {
    if (drop->effect == DropEffect::ADD_GOLD) all.coinsFound -= drop->Value;
    if (drop->effect == DropEffect::ADD_CRYSTALL) --all.gemsFound;
  }
  return all;
}

// Must run while the death screen is open, since the things from the bag are read from its list.
// The weapon is not taken from there and is added by itself.
void Bookkeeper::leaveRun(Partner& partner) {
  partner.until("his run ends", [] { return DeathScreenNew::isOpen(); });
  for (const auto& item : DeathScreenNew::Instance->soldItems) broughtHome_.add(item);
  broughtHome_.add(mine().Weapon);
  isHome_ = true;
}

// --- Comparing accounts ---

void Bookkeeper::compare(Partner& partner, int players, int lost, const Accounts& before) {
  partner.run(1);
  std::string seen;
  // Up to 15 looks with a pause between them. All players judge the same exchanged texts, so they
  // leave the loop together. One who is at home sends an empty text, which is passed over.
  for (int tries = 15; tries > 0; --tries) {  // until all messages have arrived
    seen.clear();
    bool isSame = true;
    for (const auto& [player, text] : partner.exchange("the floor", isHome_ ? "" : view())) {
      isSame = isSame && (text.empty() || seen.empty() || text == seen);
      if (!text.empty()) seen = text;
    }
    if (isSame) break;
    expect(tries > 1, "they do not see the same floor:\n" + seen);
    partner.run(0.4);
  }
  Accounts now;
  for (const auto& [player, text] : partner.exchange("all count", account().text()))
    now[player] = Account::read(text);
  // The floor is counted once, by the host. If he is gone, there is no entry for 0 and the floor
  // counts as empty.
  const auto floors = partner.exchange("what is left", [] {
    Account left;
    if (GameManager::Instance && engine::net::isHost()) left.owned = floor();
    return left.text();
  }());
  Goods left;
  if (floors.contains(0)) left = Account::read(floors.at(0)).owned;
  compareThings(now, left, players, lost, before);
  if (!isHome_ && mine().alive) compareEarnings(now, lost, before);
  partner.meet("all have counted");
}

// `before` holds the accounts from before player `lost` dropped out; a negative `lost` means that
// nobody did. What he owned must be gone with him, and what he had asked for may be gone or still
// there.
void Bookkeeper::compareThings(const Accounts& now, const Goods& floor, int players, int lost,
                               const Accounts& before) const {
  Goods all = floor, gone, perhapsGone;
  for (const auto& [player, account] : now) all.add(account.owned);
  if (lost >= 0) {
    perhapsGone = before.at(lost).asked;
    if (!now.contains(lost)) gone = before.at(lost).owned;
  }
  if (lost == 0) {  // the floor is gone together with the host
    // Requests of the others were still with the host and may have vanished too. But what they
    // already held must remain, each thing once.
    for (const auto& [player, account] : before)
      if (player != 0) perhapsGone.add(account.asked);
    for (const auto& [player, account] : now)
      for (const int thing : before.at(player).owned.things)
        expect(std::ranges::count(account.owned.things, thing) == 1,
               fmt::format("player {} has lost thing {}", player + 1, thing));
  }
  // Each thing must be there exactly once, or not at all if its owner took it along. Where its
  // fate is open, none is allowed as well, but never two. Without the host this holds for every
  // thing, as it may have lain on the floor.
  for (int thing = 0; thing < players * thingsOfEach; ++thing) {
    const auto found = std::ranges::count(all.things, thing);
    const bool isGone = std::ranges::count(gone.things, thing) > 0;
    const bool mayBeGone = lost == 0 || std::ranges::count(perhapsGone.things, thing) > 0;
    expect(found == (isGone ? 0 : 1) || (mayBeGone && found == 0),
           fmt::format("thing {} is there {} times", thing, found));
  }
  const std::array total{players * potionsOfEach, 1};
  for (std::size_t i = 0; i < total.size(); ++i) {
    // Upper and lower limit: of 9 potions among three players, if the lost one held 3 and had
    // asked for 1 more, there must be 5 or 6.
    const int most = total[i] - gone.amounts[i], found = all.amounts[i];
    const int least = lost == 0 ? 0 : most - perhapsGone.amounts[i];
    expect(found >= least && found <= most,
           fmt::format("{} is there {} times, not {}", Goods::kinds[i], found, most));
  }
}

void Bookkeeper::compareEarnings(const Accounts& now, int lost, const Accounts& before) const {
  // The diary gives one point to each player, so it counts once here and not by the number of
  // players.
  int taught = isLearnt(find<Note>(diary)) ? 1 : 0;
  for (const auto& [player, account] : now) taught += account.taught;
  // What the lost player had earned for all stays with them, though his account is missing now.
  if (lost >= 0 && !now.contains(lost)) taught += before.at(lost).taught;
  expect(experience() == std::to_string(taught),
         "he has " + experience() + " experience of " + std::to_string(taught));

  // Needs the host's account. If the host is the one who is lost, the others must have gone
  // through leaveRun first, so that this is not called.
  const Account none, &host = now.at(0), &his = lost >= 0 ? before.at(lost) : none;
  const int gold = coins() - coins_, stones = gems() - gems_;
  // Riches belong to all, so each player must have the whole sum found. It may fall short only by
  // what the lost player had asked for: taken from the floor, but perhaps never shared out.
  expect(gold <= host.coinsFound && gold >= host.coinsFound - his.coinsAsked,
         fmt::format("he has {} gold of {}", gold, host.coinsFound));
  expect(stones <= host.gemsFound && stones >= host.gemsFound - his.gemsAsked,
         fmt::format("he has {} gems of {}", stones, host.gemsFound));
  for (const auto& [model, lesson] : lessons()) {
    // A lesson either still lies there or is known, never both and never neither.
    const bool lies =
        std::ranges::any_of(lying(), [&](const auto& drop) { return lesson::of(*drop) == lesson; });
    expect(isLearnt(lesson) != lies, std::string("he knows too much or too little of ") + model);
  }
}
