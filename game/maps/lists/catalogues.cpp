/*
 * Builds the lists from which a map's author picks items, creatures and other objects, and turns
 * stored names and paths back into entries of these lists. The entries come from the editor
 * manager: empty references are dropped, repeats removed where lists may overlap, and the rest
 * sorted. Labels of creatures and objects go through readableName, which compares a thing's
 * current name with the one it started with to decide between the author's name and a translated
 * title. Both path lookups end in findStored, so they treat old or differently written paths
 * alike.
 */
#include "game/maps/lists/catalogues.h"

#include <algorithm>
#include <set>

#include "engine/assets/resources.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "engine/storage/alphabet.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "game/dungeon/traps/trap.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/object_setup.h"
#include "game/flow/places.h"
#include "game/foundation/lists.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/mob.h"

using engine::Ref;
using engine::SceneObject;
using engine::texts::trimmed;
using Inactive = SceneObject::Inactive;
using Editor = Ref<InEditor_Manager>;
using Template = Ref<SceneObject>;
using Templates = std::vector<Template>;
using Items = InEditor_EditorItemCatalog;
using Creatures = InEditor_ScenarioCreatureCatalog;
using Objects = InEditor_ScenarioObjectCatalog;

namespace {

// The editor's lists, in the order of their categories.
constexpr std::vector<Ref<SO_Item>> InEditor_Manager::*itemLists[] = {
    &InEditor_Manager::ItemsHead,     &InEditor_Manager::ItemsBody,
    &InEditor_Manager::ItemsWeapon,   &InEditor_Manager::ItemsSecondHand,
    &InEditor_Manager::ItemsRing,     &InEditor_Manager::ItemsUsable,
    &InEditor_Manager::ItemsArtifact, &InEditor_Manager::ItemsPassive,
    &InEditor_Manager::ItemsKey,      &InEditor_Manager::ItemsOther};
// Both tables are indexed by the number of a category, so the order here must match the enum:
// Traps = 3 picks the fourth entry, ObjectsTraps. A category inserted in the middle needs its list
// at the same place.
constexpr Templates InEditor_Manager::*objectLists[] = {
    &InEditor_Manager::ObjectsSystem,      &InEditor_Manager::ObjectsContainers,
    &InEditor_Manager::ObjectsEnvironment, &InEditor_Manager::ObjectsTraps,
    &InEditor_Manager::ObjectsInteractive, &InEditor_Manager::ObjectsLighting,
    &InEditor_Manager::ObjectsSpecial,     &InEditor_Manager::ObjectsOther,
    &InEditor_Manager::ObjectsDecorations};

// Returns the items of one category, or of all.
template <class Thing, class Category>
std::vector<Thing> listed(const InEditor_Manager& editor, const auto& lists, Category category) {
  // All is one past the last list (10 for items, 9 for objects), so it has to be exempted from the
  // range check. A negative number becomes huge in the cast and is rejected too.
  if (category != Category::All && std::size_t(category) >= std::size(lists)) return {};
  std::vector<Thing> found;
  for (std::size_t i = 0; i < std::size(lists); ++i)
    if (category == Category::All || i == std::size_t(category))
      std::ranges::copy_if(editor.*lists[i], std::back_inserter(found),
                           [](const Thing& thing) { return bool(thing); });
  return found;
}

// Keeps only the first of equal items.
template <class Thing>
void removeRepeats(std::vector<Thing>& things) {
  // insert reports false for a thing that is already in the set, so A, B, A becomes A, B. The set
  // is captured by reference because the algorithm may copy the predicate, and the copies must
  // share it.
  std::set<Thing> seen;
  std::erase_if(things, [&](const Thing& thing) { return !seen.insert(thing).second; });
}

// Things with equal keys keep the order they had in the editor's lists. The key is computed anew
// during comparisons, so nameOf must give the same text for a thing throughout the sort.
void sortByName(auto& things, auto nameOf) {
  std::ranges::stable_sort(
      things, {}, [&](const auto& thing) { return engine::texts::sortingKey(nameOf(thing)); });
}

// Returns the category of the creature's main location, or "All" if that location has none.
QD_ScenarioCreatureCategory homeOf(const Mob& mob) {
  using enum QD_ScenarioCreatureCategory;
  // The world's own places decide first; the switch handles locations that WorldPlace doesn't
  // find.
  if (const WorldPlace* place = WorldPlace::find(mob.mainLocation)) return place->creatureHeading;
  switch (mob.mainLocation) {
    case Locations::subloc_undeadTomb:
      return UndeadTomb;
    case Locations::subloc_beastLair:
      return BeastLair;
    case Locations::CUSTOM_MAP:
      return Special;
    default:
      // Stands for "no category": MatchesCategory rejects All, so such a mob appears in the full
      // list but under no location.
      return All;
  }
}

// "mobs/rat" gives "rat". A path that has no slash or ends in one is returned whole, so the result
// is empty only for an empty path.
std::string fileName(const std::string& path) {
  const std::size_t slash = path.rfind('/');
  return slash == path.npos || slash + 1 == path.size() ? path : path.substr(slash + 1);
}

// Returns the template with this path, or else the first with the same name.
Template findStored(const Templates& models, const std::string& storedPath) {
  // The stored path and the paths of the templates must pass through the same normalization, or
  // equal paths in different spellings would not meet.
  const std::string path = Creatures::NormalizeStoredPrefabPath(storedPath);
  if (path.empty()) return {};
  const std::string name = fileName(path);
  Template sameName;
  for (const Template& model : models) {
    if (!model) continue;
    // An equal path wins even if a template with the same name came earlier, which is why the loop
    // goes on after a match by name.
    if (Creatures::NormalizeStoredPrefabPath(Creatures::GetResourcesPath(model)) == path)
      return model;
    // Helps when a template has moved to another folder: "old/rat" still finds "mobs/rat" if that
    // template is named "rat".
    if (!sameName && model->name == name) sameName = model;
  }
  return sameName;
}

// Reads the members from the enum's own table, so a new category gets its label without a second
// list to maintain.
template <class Category>
std::vector<std::string> labelsOf(std::string (*label)(Category)) {
  std::vector<std::string> labels;
  for (const auto& member : engine::enumTable<Category>().members)
    labels.push_back(label(Category(member.value)));
  return labels;
}

}  // namespace

// --- Names of categories ---

std::string QD_EditorItemCategoryUi::GetLabel(QD_EditorItemCategory category) {
  if (category == QD_EditorItemCategory::SecondHand) return "Second Hand";
  if (category == QD_EditorItemCategory::All) return "All Items";
  return engine::enumName(category);
}

// Categories without a case show the name of their enumerator, so renaming one in the header also
// changes what authors read.
std::string QD_ScenarioCreatureCategoryUi::GetLabel(QD_ScenarioCreatureCategory category) {
  switch (category) {
    case QD_ScenarioCreatureCategory::Grotto:
      return "Sunken Grotto";
    case QD_ScenarioCreatureCategory::UndeadTomb:
      return "Lost Tomb (subloc)";
    case QD_ScenarioCreatureCategory::BeastLair:
      return "Predatory Lair (subloc)";
    case QD_ScenarioCreatureCategory::Special:
      return "Special (CUSTOM_MAP)";
    case QD_ScenarioCreatureCategory::All:
      return "All Creatures";
    default:
      return engine::enumName(category);
  }
}

std::string QD_ScenarioObjectCategoryUi::GetLabel(QD_ScenarioObjectCategory category) {
  return category == QD_ScenarioObjectCategory::All ? "All Objects" : engine::enumName(category);
}

// Within each of these methods GetLabel means the one of the same struct, and its parameter type
// tells labelsOf which enum to walk through.
std::vector<std::string> QD_EditorItemCategoryUi::GetDropdownLabels() { return labelsOf(GetLabel); }
std::vector<std::string> QD_ScenarioCreatureCategoryUi::GetDropdownLabels() {
  return labelsOf(GetLabel);
}
std::vector<std::string> QD_ScenarioObjectCategoryUi::GetDropdownLabels() {
  return labelsOf(GetLabel);
}

// --- Items ---

Items::Items Items::GetItems(const Editor& editor, QD_EditorItemCategory category) {
  // Repeats are removed just for All, where ten lists are joined and may share an item. A single
  // category is shown as the editor holds it.
  if (!editor) return {};
  Items items = listed<Ref<SO_Item>>(*editor, itemLists, category);
  if (category == QD_EditorItemCategory::All) removeRepeats(items);
  sortByName(items, GetDisplayName);
  return items;
}

// An item whose title is blank in the current language is shown by its internal name, so that its
// row isn't empty.
std::string Items::GetDisplayName(const Ref<SO_Item>& item) {
  if (!item) return {};
  const std::string title = item->titleLocalized.text();
  return engine::texts::isBlank(title) ? item->Name : title;
}

// The editor's own lists take precedence; the search in the resources follows if there is no
// editor or it doesn't have the item. The name is trimmed first, but otherwise has to match
// exactly. The items can be used without a check because listed has dropped empty references.
Ref<SO_Item> Items::TryGetItemByName(const std::string& itemName) {
  const std::string name(trimmed(itemName));
  if (name.empty()) return {};
  if (const Editor editor = InEditor_Manager::Instance)
    for (const auto& item : listed<Ref<SO_Item>>(*editor, itemLists, QD_EditorItemCategory::All))
      if (item->Name == name) return item;
  return engine::resources::find<SO_Item>(name);
}

// --- Names ---

std::string titleOf(const Template& model) {
  // A text written for the palette wins over the names of the components: for a template "Barrel"
  // the term is "Tips/OnSelect/Palette/Barrel". The model must not be null.
  const std::string term = "Tips/OnSelect/Palette/" + model->templateName();
  if (const auto own = engine::texts::tryTranslate(term)) return *own;
  if (const auto creature = model->get<Creature>()) return creature->creatureLocalizedName.text();
  if (const auto drop = model->get<ItemDrop>()) return Items::GetDisplayName(drop->item);
  if (const auto use = model->get<IUO>()) return use->titleLocalized.text();
  // Unlike the components above, a trap is also looked for in child objects, including inactive
  // ones.
  const auto trap = model->getInChildren<TrapObject>(Inactive::Include);
  return trap ? engine::texts::translate("Objects/Traps/" + trap->TrapID) : "";
}

// A template is its own result, because no path is looked up for it. For a placed thing the path
// in its SavingObject is loaded, and if that yields nothing, the thing itself is returned. The
// argument must not be null; readableName checks this first.
Template templateOf(const Template& thing) {
  const auto saving = thing->isTemplate() ? Ref<SavingObject>() : thing->get<SavingObject>();
  const Template model = saving ? SavingObject::LoadPrefabFromStoredPath(saving->path) : thing;
  return model ? model : thing;
}

// Returns the name that a thing has before its author renames it. All items have the same template.
static std::string firstName(const Template& thing, const Template& model) {
  // If a placed drop comes back from templateOf as its own model, no other template was found for
  // it, so its first name is derived from the item it holds.
  const auto drop = thing->get<ItemDrop>();
  const bool isItem = model == thing && !thing->isTemplate() && drop && drop->item;
  return isItem ? ItemDrop::nameFor(*drop->item) : model->templateName();
}

// A thing counts as renamed if its name, without copy marks, differs from its first name. "Barrel
// (Copy) (Copy)" made from the template "Barrel" therefore gets the translated title, whereas "My
// barrel (Copy)" is returned as it is, mark included.
std::string readableName(const Template& thing) {
  if (!thing) return {};
  const Template model = templateOf(thing);
  const std::string name(trimmed(thing->templateName()));
  // This view points into name, which must stay unchanged while the marks are cut off.
  std::string_view original = name;
  while (original.ends_with(copyMark)) original.remove_suffix(copyMark.size());
  if (original != firstName(thing, model)) return name;
  const std::string title = titleOf(model);
  // Cuts off the explanation: "Lever: opens a door" becomes "Lever". Without a colon, find returns
  // npos and the whole title is kept.
  if (!engine::texts::isBlank(title)) return title.substr(0, title.find(": "));
  const auto creature = model->get<SavingCreature>();
  return creature && !creature->customName.empty() ? std::string(trimmed(creature->customName))
                                                   : name;
}

// If no template can be loaded, the last part of the path still gives the author something to
// recognize.
std::string readableNameAt(const std::string& storedPath) {
  const std::string path(trimmed(storedPath));
  const Template model = SavingObject::LoadPrefabFromStoredPath(path);
  return model ? readableName(model) : fileName(path);
}

std::string withPlace(const std::string& name, const SceneObject& thing) {
  const auto whole = [](float place) { return std::to_string(int(place * 100) / 100); };
  const engine::Vec3 at = thing.position();
  return name + " [" + whole(at.x) + ":" + whole(at.y) + "]";
}

// --- Creatures ---

Templates Creatures::GetTemplates(const Editor& editor, QD_ScenarioCreatureCategory category) {
  if (!editor) return {};
  // Works on a copy, so that filtering and sorting leave the editor's own list alone.
  Templates models = editor->AllMobsList;
  // The test for an empty reference must come first, since MatchesCategory dereferences the model.
  // All bypasses MatchesCategory, which would reject it.
  std::erase_if(models, [&](const Template& model) {
    return !model ||
           (category != QD_ScenarioCreatureCategory::All && !MatchesCategory(category, model));
  });
  removeRepeats(models);
  sortByName(models, GetDisplayName);
  return models;
}

// Being a person or a boss takes precedence over the location: a human creature from the crypt is
// listed under NPCs and not under Crypt. A human boss appears under both NPCs and Champions.
bool Creatures::MatchesCategory(QD_ScenarioCreatureCategory category, const Template& model) {
  const auto creature = model->get<Creature>();
  const bool isPerson = creature && creature->faction == c::Factions::Human;
  const bool isBoss = bool(model->get<BossAI>());
  if (category == QD_ScenarioCreatureCategory::NPCs) return isPerson;
  if (category == QD_ScenarioCreatureCategory::Champions) return isBoss;
  const auto mob = engine::as<Mob>(creature);
  return mob && !isPerson && !isBoss && category != QD_ScenarioCreatureCategory::All &&
         homeOf(*mob) == category;
}

std::string Creatures::GetDisplayName(const Template& model) { return readableName(model); }

// A template without a stored path is identified by its name, which findStored then compares like
// a path.
std::string Creatures::GetResourcesPath(const Template& model) {
  if (!model) return {};
  const auto saving = model->get<SavingObject>();
  return saving && !saving->path.empty() ? std::string(trimmed(saving->path)) : model->name;
}

// Reduces a path to the part below the resources folder, without the ending:
// "Assets\Resources\Mobs\Rat.prefab" becomes "Mobs/Rat". Folder and ending are recognized in any
// case, but the letters that remain keep theirs, so later comparisons are case-sensitive.
std::string Creatures::NormalizeStoredPrefabPath(const std::string& path) {
  constexpr std::string_view folder = "/resources/", ending = ".prefab";
  std::string normal(trimmed(path));
  std::ranges::replace(normal, '\\', '/');
  normal.erase(0, std::min(normal.find_first_not_of('/'), normal.size()));
  // The position is found in the lowered text but used in the original one, so lower must not
  // change the length.
  if (const auto at = engine::texts::lower(normal).find(folder); at != normal.npos)
    normal.erase(0, at + folder.size());
  if (engine::texts::lower(normal).ends_with(ending)) normal.resize(normal.size() - ending.size());
  return normal;
}

Template Creatures::TryGetTemplateByStoredPath(const Editor& editor,
                                               const std::string& storedPath) {
  return editor ? findStored(editor->AllMobsList, storedPath) : Template();
}

// --- Other objects ---

Templates Objects::GetTemplates(const Editor& editor, QD_ScenarioObjectCategory category) {
  if (!editor) return {};
  Templates models = listed<Template>(*editor, objectLists, category);
  // Done for single categories as well, unlike for items.
  removeRepeats(models);
  // Sorted by internal name, because related things have similar ones in all languages.
  sortByName(models, [](const Template& model) { return model->name; });
  return models;
}

std::string Objects::GetDisplayName(const Template& model) { return readableName(model); }

std::string Objects::GetResourcesPath(const Template& model) {
  return Creatures::GetResourcesPath(model);
}

// Tries the most deliberate choice first: the preview set for the editor, then the icon of a
// usable object, then the first sprite in the hierarchy that has a picture.
Ref<engine::Picture> Objects::TryGetSpriteFromTemplate(const Template& model) {
  if (!model) return {};
  if (const auto own = model->get<InEditor_ObjCustomProps>(); own && own->customPreview)
    return own->customPreview;
  // For doors, altars and the like, whose sprites only show parts.
  if (const auto usable = model->get<UsableObject>(); usable && usable->Icon) return usable->Icon;
  // The shadow may come before the real sprite and would make a useless preview. If its picture
  // can't be found, no sprite is skipped on its account.
  const auto shadow = engine::resources::find<engine::Picture>("art/fx_shadow");
  for (const auto& sprite : model->getAllInChildren<engine::Sprite>(Inactive::Include))
    if (sprite->picture && sprite->picture != shadow) return sprite->picture;
  return {};
}

// Objects are spread over several lists, so they are joined before the search. As the joined list
// is sorted by internal name, that order also decides between templates with the same name.
// Without an editor the list is empty, and so is the result.
Template Objects::TryGetTemplateByStoredPath(const Editor& editor, const std::string& storedPath) {
  return findStored(GetTemplates(editor, QD_ScenarioObjectCategory::All), storedPath);
}
