/*
 * Looks up perks and bonuses, whose ids are their positions in the lists. Both kinds share one
 * template, Shelf, and the static functions of the database pass their calls to its instances,
 * perks and bonuses. A shelf reads the wrapped list, with its switches, once the migration is done
 * and that list has entries; otherwise it wraps the plain list on the fly with everything enabled.
 * Callers get copies, so switches change only through the functions that set them.
 */
#include "game/heroes/perks/perk_db.h"

#include <algorithm>
#include <set>
#include <string>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/storage/texts.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk.h"

RECORD(PassiveSkillWrapper, skill, enabled)

RECORD(OneTimeBonusWrapper, bonus, enabled)

ASSET(PassiveSkillsDatabase, skillsDB, savingBonusesDB, skillsDBWrapped, savingBonusesDBWrapped,
      migrationCompleted)

namespace {

using engine::Ref;
using Database = PassiveSkillsDatabase;

bool isIndexOf(int id, const auto& list) { return id >= 0 && id < std::ssize(list); }

// Access to one of the two lists, in the form that is currently used. Empty without a database.
template <class Card, class Wrapper>
struct Shelf {
  // Pointers to members let one template serve both kinds: they name the lists and the field for
  // the card, and the database is supplied at each use.
  std::vector<Ref<Card>> Database::*plain;
  std::vector<Wrapper> Database::*wrapped;
  Ref<Card> Wrapper::*card;
  const char* kind;  // for the log; also the next one
  const char* listName;

  std::vector<Wrapper> wrap(const Database& database) const {
    std::vector<Wrapper> all;
    // Only the card is given, so enabled keeps its default, true. The order is kept as well, and
    // with it the ids.
    for (const auto& each : database.*plain) all.push_back({each});
    return all;
  }

  // Returns null if the plain list is used.
  std::vector<Wrapper>* switches() const {
    // Gives the real list, not a copy, so that enable() can write to it. An empty wrapped list
    // counts as unused even after the migration, and readers fall back to the plain one.
    const auto database = Database::Instance();
    if (!database || !database->migrationCompleted) return nullptr;
    std::vector<Wrapper>& list = (*database).*wrapped;
    return list.empty() ? nullptr : &list;
  }

  // Returns a copy; changing it has no effect on the database.
  std::vector<Wrapper> wrappers() const {
    if (const auto* list = switches()) return *list;
    const auto database = Database::Instance();
    return database ? wrap(*database) : std::vector<Wrapper>();
  }

  std::optional<Wrapper> wrapper(int id) const {
    const auto all = wrappers();
    return isIndexOf(id, all) ? std::optional(all[std::size_t(id)]) : std::nullopt;
  }

  // Leaves nothing out, so a position in the result is also the id.
  std::vector<Ref<Card>> cards() const {
    std::vector<Ref<Card>> all;
    for (const Wrapper& each : wrappers()) all.push_back(each.*card);
    return all;
  }

  // Positions here are not ids: if id 1 of three is disabled, id 2 lands at position 1.
  std::vector<Ref<Card>> enabledCards() const {
    std::vector<Ref<Card>> all;
    for (const Wrapper& each : wrappers())
      if (each.enabled) all.push_back(each.*card);
    return all;
  }

  Ref<Card> at(int id) const {
    // A bad id is logged and gives an empty reference, which callers must expect.
    if (const auto found = wrapper(id)) return (*found).*card;
    engine::log::info("<color=red>ID [" + std::to_string(id) + "] out of range " + listName +
                      "!</color>");
    return {};
  }

  int idOf(const Card& wanted) const {
    const auto all = cards();
    // Compares types rather than objects, so a clone with a raised level still finds its id. No
    // entry may be empty, since each one is dereferenced.
    const auto found =
        std::ranges::find_if(all, [&](const auto& each) { return each->type == wanted.type; });
    if (found != all.end()) return int(found - all.begin());
    // The parentheses matter: kind is a plain character pointer and can only be joined to a
    // string, not to another literal.
    engine::log::error(kind + (" not founded! [" + engine::enumName(wanted.type) + "]"));
    return -1;
  }

  // An id that doesn't exist counts as enabled, because the default wrapper is. Use wrapper() to
  // learn whether it exists.
  bool isEnabled(int id) const { return wrapper(id).value_or(Wrapper{}).enabled; }

  void enable(int id, bool enabled) const {
    // The plain list has no place for a switch, so before the migration this does nothing. Ids out
    // of range are ignored without a log entry.
    if (auto* list = switches(); list && isIndexOf(id, *list))
      (*list)[std::size_t(id)].enabled = enabled;
  }

  void migrate(Database& database, const char* report) const {
    // An empty plain list must not wipe wrapped entries that are already there.
    if ((database.*plain).empty()) return;
    database.*wrapped = wrap(database);
    engine::log::info(engine::texts::format(report, {int((database.*plain).size())}));
  }
};

constexpr Shelf<PassiveSkill, PassiveSkillWrapper> perks{
    &Database::skillsDB, &Database::skillsDBWrapped, &PassiveSkillWrapper::skill, "Skill",
    "skillsDB"};
constexpr Shelf<OneTimeBonus, OneTimeBonusWrapper> bonuses{
    &Database::savingBonusesDB, &Database::savingBonusesDBWrapped, &OneTimeBonusWrapper::bonus,
    "Bonus", "savingBonusesDB"};

}  // namespace

Ref<Database> Database::Instance() {
  static Ref<Database> _instance;
  // Tried again at each call until the asset is found, then kept for the rest of the program.
  if (!_instance) _instance = engine::resources::find<Database>("PassiveSkillsDatabase");
  return _instance;
}

// --- Lists ---

std::vector<Ref<PassiveSkill>> Database::GetSkillsArray() { return perks.cards(); }

std::vector<Ref<OneTimeBonus>> Database::GetBonusesArray() { return bonuses.cards(); }

std::vector<Ref<PassiveSkill>> Database::GetEnabledSkillsArray() { return perks.enabledCards(); }

std::vector<Ref<OneTimeBonus>> Database::GetEnabledBonusesArray() { return bonuses.enabledCards(); }

std::vector<PassiveSkillWrapper> Database::GetAllSkillWrappers() { return perks.wrappers(); }

std::vector<OneTimeBonusWrapper> Database::GetAllBonusWrappers() { return bonuses.wrappers(); }

// Gives the enabled perks that the character may newly take. Perks already held are left out, and
// upgrades of those are found elsewhere.
std::vector<Ref<PassiveSkill>> Database::GetAvailablePerksList(const Character& character) {
  std::set<PassiveSkillTypes> barred;
  for (const auto& held : character.PassiveSkills().skills()) {
    barred.insert(held->type);
    // Only the lists of held perks are consulted. If A names B as incompatible but B doesn't name
    // A, holding A bars B, while holding B leaves A available.
    for (const auto& rival : held->incompatibleSkills) barred.insert(rival->type);
  }
  auto available = GetEnabledSkillsArray();
  std::erase_if(available, [&](const auto& skill) {
    return !skill->perkRequirements.IsValid(character) || barred.contains(skill->type);
  });
  return available;
}

// --- By id ---

Ref<PassiveSkill> Database::GetPassiveSkill(int id) { return perks.at(id); }

Ref<OneTimeBonus> Database::GetOneTimeBonus(int id) { return bonuses.at(id); }

std::optional<PassiveSkillWrapper> Database::GetSkillWrapper(int id) { return perks.wrapper(id); }

std::optional<OneTimeBonusWrapper> Database::GetBonusWrapper(int id) { return bonuses.wrapper(id); }

int Database::GetSkillID(const PassiveSkill& skill) { return perks.idOf(skill); }

int Database::GetOneTimeBonusID(const OneTimeBonus& bonus) { return bonuses.idOf(bonus); }

// --- Switches ---

void Database::SetSkillEnabled(int id, bool enabled) { perks.enable(id, enabled); }

void Database::SetBonusEnabled(int id, bool enabled) { bonuses.enable(id, enabled); }

bool Database::IsSkillEnabled(int id) { return perks.isEnabled(id); }

bool Database::IsBonusEnabled(int id) { return bonuses.isEnabled(id); }

// --- For developers ---

void Database::MigrateToWrappedArrays() {
  // A second run would replace the wrapped lists and turn every disabled card on again.
  if (migrationCompleted) return engine::log::info("Миграция уже выполнена!");
  perks.migrate(*this, "Мигрировано {0} пассивных навыков");
  bonuses.migrate(*this, "Мигрировано {0} одноразовых бонусов");
  // Set after both lists are filled, because from here on the shelves read the wrapped ones.
  migrationCompleted = true;
  engine::log::info("Миграция завершена успешно!");
}

void Database::CheckMigrationStatus() const {
  // Generic, because the plain and wrapped lists have different element types.
  const auto report = [](const char* text, const auto& perkList, const auto& bonusList) {
    engine::log::info(engine::texts::format(text, {int(perkList.size()), int(bonusList.size())}));
  };
  if (migrationCompleted)
    report("Миграция выполнена. Навыков: {0}, Бонусов: {1}", skillsDBWrapped,
           savingBonusesDBWrapped);
  else
    report("Миграция не выполнена. Навыков: {0}, Бонусов: {1}", skillsDB, savingBonusesDB);
}

void Database::ResetMigration() {
  engine::log::warning("Сброс миграции доступен только в редакторе!");
}
