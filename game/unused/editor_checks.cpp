/*
 * Compares the object databases of the editor with the category lists of InEditor_Manager and logs
 * each difference as a coloured line. Each public check fetches the manager, runs
 * RunObjectsDbCheck on its lists and, for decorations, also compares names and indices with the
 * PrefabsDatabase. Problems are counted in Report objects, and the Run methods return these
 * counts, so that CheckDecorationsObjectsDB can choose between a success line and a summary.
 * InEditorTools_Manager extends the decoration check with a comparison slot by slot. The lists and
 * the database are only read.
 */
#include "game/unused/editor_checks.h"

#include <algorithm>
#include <array>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/editor/core/editor_manager.h"
#include "game/foundation/lists.h"
#include "game/maps/lists/prefabs.h"

COMPONENT(InEditorTools, allObjectsDB, allObjectsDB_Creatures, allObjectsDB_Decorations,
          prefabsDatabase, CheckAllObjectsDB, CheckCreaturesObjectsDB, CheckDecorationsObjectsDB)
COMPONENT(InEditorTools_Manager)

using engine::texts::format;
using Tools = InEditorTools;
using Type = Tools::CheckMessageType;
using Template = Tools::Template;

namespace {

// The log of a check, which counts its warnings.
class Report {
 public:
  explicit Report(std::string tag) : tag_(std::move(tag)) {}

  // Logs a warning without counting it. It serves for summaries and for entries that should not
  // raise the returned total.
  void note(Type type, const std::string& text) const {
    engine::log::warning(Tools::FormatLog(tag_, type, text));
  }
  void add(Type type, const std::string& text) {
    note(type, text);
    ++found;
  }
  void reportSuccess(Type type, const std::string& text) const {
    engine::log::info(Tools::FormatLog(tag_, type, text));
  }

  int found = 0;

 private:
  std::string tag_;
};

// Joins strings or whole numbers with commas: the indices 3 and 7 become "3, 7".
std::string joined(const auto& parts) {
  std::string text;
  for (const auto& part : parts) {
    if (!text.empty()) text += ", ";
    // Both branches cannot share one plain if: std::to_string takes no string, and += with an int
    // would append a single character instead of its digits. The decay is needed because part is a
    // const reference, which is never integral.
    if constexpr (std::is_integral_v<std::decay_t<decltype(part)>>)
      text += std::to_string(part);
    else
      text += part;
  }
  return text;
}

// Returns the index that saving a map would use, or -1.
int firstOfName(const Tools::Templates& prefabs, const std::string& name) {
  // Empty slots are passed over, and of several prefabs with the same name the lowest index wins.
  // The decoration checks below rely on this to predict the saved index.
  for (int i = 0; i < std::ssize(prefabs); ++i)
    if (const Template& entry = prefabs[std::size_t(i)]; entry && entry->name == name) return i;
  return -1;
}

}  // namespace

std::string Tools::FormatLog(const std::string& logTag, CheckMessageType type,
                             const std::string& message) {
  static constexpr std::array colours = {"#44DD66", "#FFAA00", "#44AAFF", "#FF66CC", "#FF4444",
                                         "#AAAAAA", "#AAAAAA", "#FFCC44", "#FF5500", "#FF2266",
                                         "#CC44FF", "#FFCC44", "#88CCFF", "#FF9900", "#FF3333",
                                         "#FF00AA", "#FF8800"};
  // The colour is picked by the numeric value of the type, so the table must follow the order of
  // CheckMessageType. It has 17 entries, for 0 to 16; a value beyond them gets white.
  const auto place = std::size_t(type);
  return std::string("<color=") + (place < colours.size() ? colours[place] : "#FFFFFF") + ">[" +
         logTag + "]</color> " + message;
}

std::string Tools::GetObjectLabel(const Template& object) { return object ? object->name : "null"; }

// --- Lists ---

engine::Ref<InEditor_Manager> Tools::manager(const std::string& logTag) const {
  const auto found = get<InEditor_Manager>();
  // The error is logged here, so the checks can simply return when they get nothing.
  if (!found) engine::log::error(FormatLog(logTag, Type::NullEntry, "InEditor_Manager not found"));
  return found;
}

void Tools::CheckAllObjectsDB() {
  const auto own = manager(LogTagObjects);
  if (!own) return;
  RunObjectsDbCheck(LogTagObjects, allObjectsDB, "allObjectsDB",
                    {{"ObjectsContainers", &own->ObjectsContainers},
                     {"ObjectsEnvironment", &own->ObjectsEnvironment},
                     {"ObjectsTraps", &own->ObjectsTraps},
                     {"ObjectsInteractive", &own->ObjectsInteractive},
                     {"ObjectsLighting", &own->ObjectsLighting},
                     {"ObjectsSpecial", &own->ObjectsSpecial},
                     {"ObjectsOther", &own->ObjectsOther}});
}

void Tools::CheckCreaturesObjectsDB() {
  if (const auto own = manager(LogTagCreatures))
    RunObjectsDbCheck(LogTagCreatures, allObjectsDB_Creatures, "allObjectsDB_Creatures",
                      {{"AllMobsList", &own->AllMobsList}});
}

void Tools::CheckDecorationsObjectsDB() {
  const auto own = manager(LogTagDecorations);
  if (!own) return;
  const int lists =
      RunObjectsDbCheck(LogTagDecorations, allObjectsDB_Decorations, "allObjectsDB_Decorations",
                        {{"ObjectsDecorations", &own->ObjectsDecorations}});
  // Runs even if the lists had problems, so one call logs the findings of both parts.
  const int prefabs = RunDecorationsPrefabsDatabaseCheck(own->ObjectsDecorations);
  // Used just for its tag; its own count stays 0, and the totals come from the two results above.
  const Report report(LogTagDecorations);
  if (lists == 0 && prefabs == 0) return report.reportSuccess(Type::Success, successMessage());
  report.note(Type::Summary,
              format("Итог (декорации): проблемы в списках — {0}, проблемы PrefabsDatabase — {1}.",
                     {lists, prefabs}));
}

const char* Tools::successMessage() const {
  return "Полная проверка декораций пройдена (списки + PrefabsDatabase).";
}
const char* InEditorTools_Manager::successMessage() const {
  return "Полная проверка декораций пройдена (списки, PrefabsDatabase, выравнивание индексов).";
}

// Works in two passes. The first collects each object with the categories that hold it and finds
// duplicates; the second compares this collection with db in both directions. Returns the number
// of counted problems, or 1 for an empty db.
int Tools::RunObjectsDbCheck(const std::string& logTag, const Templates& db,
                             const std::string& dbFieldName, const Categories& categoryLists) {
  // Four reports with the same tag, so that the summary can name each kind of problem separately.
  Report missing(logTag), extra(logTag), intra(logTag), cross(logTag);
  // A vector rather than a map keeps the log in the order of the lists, at the price of a linear
  // search for each object.
  std::vector<std::pair<Template, std::vector<std::string>>> listed;  // in category order
  const auto known = [&](const Template& one) {
    return std::ranges::find(listed, one, [](const auto& entry) { return entry.first; });
  };
  for (const auto& [category, list] : categoryLists) {
    if (!list) {
      // Logged but not counted; the other categories are still examined.
      intra.note(Type::NullList, "Список '" + category + "' не назначен (null).");
      continue;
    }
    for (int i = 0; i < std::ssize(*list); ++i) {
      const Template& one = (*list)[std::size_t(i)];
      if (!one) continue;
      auto entry = known(one);
      // An insertion may move the elements, so the iterator is replaced by the one that insert
      // returns.
      if (entry == listed.end()) entry = listed.insert(entry, {one, {}});
      // Each repetition counts: an object three times in one list gives two duplicates. Its
      // category is stored once, so repetitions within a list do not look like membership in
      // several categories.
      if (contains(entry->second, category))
        intra.add(Type::DuplicateIntraList,
                  format("Дубликат в категории '{0}': '{1}' (индекс {2}).",
                         {category, GetObjectLabel(one), i}));
      else
        entry->second.push_back(category);
    }
  }
  for (const auto& [one, categories] : listed)
    if (categories.size() > 1)
      cross.add(Type::DuplicateCrossCategory, "Объект присутствует в нескольких категориях: '" +
                                                  GetObjectLabel(one) + "' — " +
                                                  joined(categories) + ".");
  // Comes after the duplicate checks, so their findings are logged even without a db. They do not
  // enter the result, which is then 1.
  if (db.empty()) {
    missing.note(Type::EmptyDb, dbFieldName + " пуст или не назначен.");
    return 1;
  }
  for (int i = 0; i < std::ssize(db); ++i) {
    const Template& one = db[std::size_t(i)];
    // An empty slot is logged but left out of the count.
    if (!one)
      missing.note(Type::NullEntry, format("{0}[{1}] — null.", {dbFieldName, i}));
    else if (known(one) == listed.end())
      missing.add(Type::MissingInCategories,
                  format("Объект из {0} не найден ни в одной категории: '{1}' (индекс {2}).",
                         {dbFieldName, GetObjectLabel(one), i}));
  }
  // The opposite direction: objects that a category offers but db lacks. Each counts once, with
  // all its categories in the message.
  for (const auto& [one, categories] : listed)
    if (!contains(db, one))
      extra.add(Type::ExtraInCategories, "Объект найден в категориях, но отсутствует в " +
                                             dbFieldName + ": '" + GetObjectLabel(one) + "' — " +
                                             joined(categories) + ".");
  // With 2 missing, 1 extra, 0 repeated within a list and 1 shared between categories, the result
  // is 4.
  const int all = missing.found + extra.found + intra.found + cross.found;
  if (all > 0)
    missing.note(Type::Summary,
                 format("Итог (списки): отсутствуют в категориях — {0}, лишние в категориях (нет в "
                        "DB) — {1}, дубликаты внутри списка — {2}, дубликаты между категориями — "
                        "{3}.",
                        {missing.found, extra.found, intra.found, cross.found}));
  else
    missing.reportSuccess(
        Type::Success,
        format("Проверка списков пройдена: {0} объект(ов), расхождений и дубликатов нет.",
               {int(db.size())}));
  return all;
}

// --- Decorations in the database ---

engine::Ref<PrefabsDatabase> Tools::database(bool tells) const {
  // A database assigned to the component takes precedence over the shared instance. The result can
  // still be empty, which callers must test.
  if (prefabsDatabase) return prefabsDatabase;
  const auto shared = PrefabsDatabase::Instance();
  // The flag keeps a second lookup in the same check from logging the notice again.
  if (shared && tells)
    Report(LogTagDecorations)
        .reportSuccess(
            Type::PrefabsDatabaseFallback,
            "Используется PrefabsDatabase из Resources. Для явной проверки назначьте ссылку в "
            "поле prefabsDatabase.");
  return shared;
}

Tools::Templates Tools::CollectDecorationPrefabs(const Templates& objectsDecorations) const {
  Templates all;
  // Joins both sources without empty slots or repetitions, the entries of the database first.
  // Callers may therefore use each result without a null test.
  for (const Templates* list : {&allObjectsDB_Decorations, &objectsDecorations})
    for (const Template& one : *list)
      if (one && !contains(all, one)) all.push_back(one);
  return all;
}

int Tools::RunDecorationsPrefabsDatabaseCheck(const Templates& objectsDecorations) {
  Report report(LogTagDecorations);
  const auto shared = database(true);
  // A missing database becomes an empty list, so both cases end in the same branch, which tells
  // them apart in its message and returns 1.
  const Templates prefabs = shared ? shared->GetPrefabs() : Templates();
  if (prefabs.empty()) {
    report.add(Type::PrefabsDatabaseEmpty,
               shared ? "PrefabsDatabase.GetPrefabs пуст или не назначен."
                      : "PrefabsDatabase не назначен в инспекторе и не найден в Resources "
                        "(PrefabsDatabase).");
    return report.found;
  }
  std::vector<std::pair<std::string, std::vector<int>>> places;  // by name
  for (int i = 0; i < std::ssize(prefabs); ++i) {
    const Template& one = prefabs[std::size_t(i)];
    if (!one) {
      report.add(Type::NullEntry, format("PrefabsDatabase: null в слоте [{0}] — при загрузке карты "
                                         "индекс {0} не сработает.",
                                         {i}));
      // An empty slot has no name to group by.
      continue;
    }
    auto entry = std::ranges::find(places, one->name, [](const auto& p) { return p.first; });
    if (entry == places.end()) entry = places.insert(entry, {one->name, {}});
    entry->second.push_back(i);
  }
  // Counts once per name, not per slot: one name at indices 2, 5 and 9 is a single problem listing
  // all three.
  for (const auto& [name, indices] : places)
    if (indices.size() > 1)
      report.add(Type::DuplicateNameInPrefabsDatabase,
                 "Дубликат имени в PrefabsDatabase: '" + name + "' — индексы " + joined(indices) +
                     ". При сохранении карты будет использован первый индекс.");
  // Checks what saving by name would do to each decoration: not found at all, found as another
  // prefab, or found at another index.
  for (const Template& one : CollectDecorationPrefabs(objectsDecorations)) {
    const int byName = firstOfName(prefabs, one->name);
    if (byName < 0) {
      report.add(Type::MissingInPrefabsDatabase,
                 "Декорация не найдена в PrefabsDatabase по имени '" + one->name +
                     "' — не сохранится в prefabsData карты.");
      // The comparisons below use byName as an index and so need a match.
      continue;
    }
    const Template& named = prefabs[std::size_t(byName)];
    // Take two prefabs named "crate" at indices 0 and 1. For the second one the name leads to
    // index 0, which holds the first, so a mismatch is reported.
    if (named != one)
      report.add(
          Type::PrefabNameMismatch,
          format("Имя '{0}' в PrefabsDatabase [{1}] указывает на другой префаб ('{2}'), а не "
                 "на '{3}'.",
                 {one->name, byName, GetObjectLabel(named), GetObjectLabel(one)}));
    // Looks for the object itself instead of its name. In the example it stands at index 1 while
    // the name gives 0, so a second problem is counted for the same decoration. A prefab absent
    // from the array gets just the first report.
    const auto itself = std::ranges::find(prefabs, one);
    if (itself != prefabs.end() && itself - prefabs.begin() != byName)
      report.add(Type::PrefabNameMismatch,
                 format("Декорация '{0}': ссылка в массиве на индексе {1}, но по имени совпадает "
                        "индекс {2} — при сохранении будет индекс {2}.",
                        {GetObjectLabel(one), int(itself - prefabs.begin()), byName}));
  }
  return report.found;
}

int InEditorTools_Manager::RunDecorationsPrefabsDatabaseCheck(const Templates& objectsDecorations) {
  // The qualified call runs the check of the base class, whose count is kept and added to.
  const int found = Tools::RunDecorationsPrefabsDatabaseCheck(objectsDecorations);
  const auto shared = database(false);
  // The base check has already counted a missing or empty database, so alignment is not tested
  // against nothing.
  if (!shared || shared->GetPrefabs().empty()) return found;
  return found + RunDecorationsIndexAlignmentCheck(&objectsDecorations, shared->GetPrefabs());
}

// Requires both lists to hold the same prefab at the same index, and each name to lead back to its
// own index. Returns the number of deviations; one slot can contribute two.
int InEditorTools_Manager::RunDecorationsIndexAlignmentCheck(const Templates* decorations,
                                                             const Templates& prefabs) {
  Report report(LogTagDecorations);
  if (!decorations) {
    report.add(Type::NullList, "ObjectsDecorations не назначен (null).");
    return report.found;
  }
  const int listed = int(decorations->size()), stored = int(prefabs.size());
  if (listed != stored)
    report.add(Type::DecorationListLengthMismatch,
               format("Разная длина: ObjectsDecorations = {0}, PrefabsDatabase = {1}. Индекс в "
                      "палитре и prefabId в .qdm перестанут соответствовать друг другу.",
                      {listed, stored}));
  // Runs to the end of the longer list, so each surplus slot is reported too. With 2 decorations
  // and 1 matching prefab, the result is 2: one for the length, one for index 1.
  for (int i = 0; i < std::max(listed, stored); ++i) {
    const Template one = i < listed ? (*decorations)[std::size_t(i)] : Template();
    const Template prefab = i < stored ? prefabs[std::size_t(i)] : Template();
    // The index is tested before the objects, because an empty object can mean either a slot past
    // the end or an empty slot within the list.
    if (i >= listed) {
      report.add(Type::DecorationIndexMismatch,
                 format("[{0}] есть в PrefabsDatabase ('{1}'), но нет в ObjectsDecorations.",
                        {i, GetObjectLabel(prefab)}));
    } else if (i >= stored) {
      report.add(Type::DecorationIndexMismatch,
                 format("[{0}] есть в ObjectsDecorations ('{1}'), но нет слота в PrefabsDatabase.",
                        {i, GetObjectLabel(one)}));
    } else if (!one) {
      report.add(Type::NullEntry, format("[{0}] ObjectsDecorations — null.", {i}));
    } else if (prefab) {
      if (one != prefab)
        report.add(Type::DecorationIndexMismatch,
                   format("[{0}] разные префабы: ObjectsDecorations = '{1}', PrefabsDatabase = "
                          "'{2}'.",
                          {i, GetObjectLabel(one), GetObjectLabel(prefab)}));
      // Tests the name even when both objects agree. If indices 0 and 1 hold prefabs of the same
      // name, slot 1 matches its object but would be saved as 0, and this is reported.
      if (const int saved = firstOfName(prefabs, one->name); saved != i)
        report.add(Type::DecorationSaveIndexMismatch,
                   format("[{0}] '{1}': {2}.",
                          {i, GetObjectLabel(one),
                           saved < 0 ? std::string("при сохранении в карту не попадёт")
                                     : format("при сохранении в карту запишется prefabId = {0}, а "
                                              "не {1}",
                                              {saved, i})}));
    }
  }
  return report.found;
}
