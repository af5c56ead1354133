/*
 * Lets a developer edit the numbers of a save one page at a time. LoadFunction reads the file,
 * resets the colours and builds the rows for the page chosen in the dropdown. Each row remembers
 * its store key, so SaveFunction can write the rows back without knowing which page they came
 * from. After a successful save the screen loads again and thus shows what the file now holds. A
 * row reports an edit through the static Instance, which turns the buttons to their unsaved
 * colours.
 */
#include "game/flow/save_generator.h"

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/scene/children.h"
#include "engine/storage/texts.h"
#include "engine/storage/whole_number.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/camp/fortress/building.h"
#include "game/items/item.h"
#include "game/persistence/snapshot.h"
#include "game/persistence/snapshot_keys.h"
#include "game/skills/character_skill.h"
#include "game/skills/skills_data_base.h"

COMPONENT(SaveGenerator_Item, title, textField, key, OnChangeValue)
COMPONENT(SaveGenerator_Manager, Save, ItemPrefab, ItemParent, dropdown, dropdownLang, BtnSave,
          BtnLoad, coinsField, gemsField, message, LoadFunction, SaveFunction, ResetAllFuntion,
          SetLanguage, SetAsNotSaved)

using engine::Ref;
using engine::texts::wholeNumber;

// Set in created(), before any row exists. Rows have no reference to the screen, so OnChangeValue
// depends on it.
Ref<SaveGenerator_Manager> SaveGenerator_Manager::Instance;

namespace {

constexpr engine::Colour white{1, 1, 1, 1}, green{0, 1, 0, 1}, red{1, 0, 0, 1};

void paint(const Ref<engine::Control>& control, engine::Colour colour) {
  control->get<engine::Image>()->colour = colour;
}

// Returns the building's name for players, or an empty text.
std::string nameOfBuilding(const std::string& key) {
  const auto camp = engine::resources::find<engine::SceneObject>("ui/camp/fortress");
  // Inactive buildings are searched too, so a hidden building still gets its name.
  for (const auto& building :
       camp->getAllInChildren<Building>(engine::SceneObject::Inactive::Include))
    if ("bld_" + building->nameID == key) return building->GetLocalizedTitle();
  return "";
}

std::string nameOfSkill(const std::string& key) {
  const auto skill = engine::resources::find<SkillsDataBase>("SkillsDB")->GetSkill(key);
  return skill ? skill->Title() : "";
}

std::string nameOfPlace(const std::string& key) {
  return engine::texts::tryTranslate("Locations/Titles/" + key).value_or("");
}

std::string nameOfItem(const std::string& key) {
  const auto item = engine::resources::find<SO_Item>(key);
  return item ? item->InGameTitle() : "";
}

// Pages with named levels. The prefix and the key are the term of a text.
constexpr struct {
  // The position in this array is the dropdown's value, so page 3 shows levels[4] and page 4 shows
  // levels[3]. The list holds member pointers: names are read from Save, values from its DATA().
  const snapshot::NamedList& list;
  const char* prefix;
  // Gives a better title than the prefix can. An empty result keeps the title that UpdateItem
  // made.
  std::string (*nameOf)(const std::string& key);
} namedPages[] = {{snapshot::levels[0], "", nameOfBuilding},
                  {snapshot::levels[1], "", nameOfSkill},
                  {snapshot::levels[2], "locations_", nameOfPlace},
                  {snapshot::levels[4], "trash_", nameOfItem},
                  {snapshot::levels[3], "item_", nameOfItem}};
// These follow the five entries of namedPages, 0 to 4. LoadFunction uses other dropdown values as
// an index into that array, so a new named page has to move these numbers up.
constexpr int attributePage = 5, petPage = 6;
constexpr Pets shownPets[] = {Pets::dog, Pets::lynx, Pets::golem};

}  // namespace

// --- A row ---

void SaveGenerator_Item::UpdateItem(const std::string& newKey, int value,
                                    const std::string& prefix) {
  // Without a translation the prefix itself becomes the title. The attribute and pet rows use this
  // to pass a finished title, such as the hero's name with " STR:", as the prefix.
  UpdateItem_CustomTitle(newKey, value,
                         engine::texts::tryTranslate(prefix + newKey).value_or(prefix));
}

void SaveGenerator_Item::UpdateItem_CustomTitle(const std::string& newKey, int value,
                                                const std::string& text) {
  key = newKey;
  // The key tells apart rows whose titles are equal or empty.
  title->text(text + " (" + key + ")");
  textField->setSilent(std::to_string(value));
  // White marks a loaded value, green an edited one and red one that SaveFunction refused.
  paint(textField, white);
}

void SaveGenerator_Item::OnChangeValue() {
  paint(textField, green);
  SaveGenerator_Manager::Instance->SetAsNotSaved();
}

// --- The screen ---

void SaveGenerator_Manager::created() { Instance = this; }

// Titles are translated while rows are built, so LoadFunction calls this first. Rows that already
// exist keep their old titles until the next load.
void SaveGenerator_Manager::SetLanguage() {
  engine::texts::language(dropdownLang->value() == 0 ? "ru" : "en");
}

// Loading destroys the rows together with their edits, hence the red warning there and the green
// on the button that keeps them.
void SaveGenerator_Manager::SetAsNotSaved() {
  paint(dropdown, red);
  paint(BtnLoad, red);
  paint(BtnSave, green);
}

// Affects the rows of the current page; coins and gems keep their values. The store stays
// unchanged until SaveFunction runs.
void SaveGenerator_Manager::ResetAllFuntion() {
  for (const auto& item : items) item->textField->text("0");
}

bool SaveGenerator_Manager::readFile() try {
  // May throw on a broken file. The handler of the whole function then reports it and returns
  // false, as for a missing file.
  Save->LoadSavingDataClas();
  message->text(Save->DATA() ? "" : "There is no save file yet. Saving makes one.");
  return Save->DATA().has_value();
} catch (const std::exception& broken) {
  Save->SetData({});
  message->text("The save file is broken; saving replaces it.");
  engine::log::warning(std::string(SavingData::path) + ": " + broken.what());
  return false;
}

void SaveGenerator_Manager::LoadFunction() {
  SetLanguage();
  Save = engine::resources::find<SavingData>(SavingData::resource);
  const bool hasFile = readFile();
  // Dropped before destroyChildren, so that the list does not keep references to destroyed rows.
  items.clear();
  for (const Ref<engine::Control>& control : {Ref<engine::Control>(BtnLoad), {BtnSave}, {dropdown}})
    paint(control, white);
  // Coins and gems come from the store, not from the file, so they can be edited even when there
  // is no file.
  coinsField->setSilent(std::to_string(FileBasedPrefs::GetInt(keys::money)));
  gemsField->setSilent(std::to_string(FileBasedPrefs::GetInt(keys::gems)));
  engine::destroyChildren(*ItemParent);
  // The functions that add rows dereference Save->DATA(), so they must not run without it.
  if (!hasFile) return;
  if (dropdown->value() == attributePage)
    addAttributeRows();
  else if (dropdown->value() == petPage)
    addPetRows();
  else
    addNamedRows();
}

void SaveGenerator_Manager::addRow(const std::string& key, int value, const std::string& prefix) {
  // The new row goes to the end of the list first, which lets addNamedRows reach it through
  // items.back().
  items.push_back(engine::spawn(ItemPrefab, ItemParent)->get<SaveGenerator_Item>());
  items.back()->UpdateItem(key, value, prefix);
}

void SaveGenerator_Manager::addNamedRows() {
  const auto& [list, prefix, nameOf] = namedPages[dropdown->value()];
  const auto& names = (*Save).*list.names;
  const auto& values = (*Save->DATA()).*list.values;
  // A file from another version may have more values than names.
  for (std::size_t i = 0; i < std::min(names.size(), values.size()); ++i) {
    addRow(names[i], values[i], prefix);
    // Replaces the title from the prefix when the game has a proper name for the key.
    if (const std::string name = nameOf(names[i]); !name.empty())
      items.back()->UpdateItem_CustomTitle(names[i], values[i], name);
  }
}

void SaveGenerator_Manager::addAttributeRows() {
  // In the order of snapshot::attributes, which is read with the same index.
  constexpr const char* titles[] = {" END:", " STR:", " AGL:", " INT:"};
  for (int hero = 0; hero < snapshot::classes; ++hero)
    for (std::size_t i = 0; i < std::size(titles); ++i) {
      const auto& [field, end] = snapshot::attributes[i];
      const auto& values = (*Save->DATA()).*field;
      // A hero missing from the file is shown with 0, and saving then stores that 0.
      addRow(snapshot::attributeKey(hero, end),
             std::size_t(hero) < values.size() ? values[std::size_t(hero)] : 0,
             engine::enumName(CharacterClasses(hero)) + titles[i]);
    }
}

void SaveGenerator_Manager::addPetRows() {
  // In the order of snapshot::petNumbers. The titles name the hero but not the pet, which can be
  // told from the key in brackets.
  constexpr const char* titles[] = {"", " hp", " dmg", " def"};
  const auto& heroes = Save->DATA()->allPets;
  for (int hero = 0; hero < snapshot::classes; ++hero)
    for (const Pets pet : shownPets) {
      const bool isHeld = std::size_t(hero) < heroes.size() &&
                          std::size_t(pet) < heroes[std::size_t(hero)].pets.size();
      // A pet that the file lacks gets the default numbers of PetData, which are stored on the
      // next save.
      const PetData data = isHeld ? heroes[std::size_t(hero)].pets[std::size_t(pet)] : PetData();
      for (std::size_t i = 0; i < std::size(titles); ++i) {
        const auto& [field, end] = snapshot::petNumbers[i];
        addRow(snapshot::petNumberKey(hero, int(pet), end), data.*field,
               engine::enumName(CharacterClasses(hero)) + titles[i]);
      }
    }
}

// If any field is not a number, nothing is saved.
void SaveGenerator_Manager::SaveFunction() {
  // Puts the rows and the two currency fields in one list, so that the same check and the same
  // writing apply to both.
  std::vector<std::pair<std::string, Ref<engine::TextInput>>> fields;
  for (const auto& item : items) fields.emplace_back(item->key, item->textField);
  fields.emplace_back(keys::money, coinsField);
  fields.emplace_back(keys::gems, gemsField);
  // All fields are checked before the first SetInt, so a mistake in the last one cannot leave the
  // store half changed.
  for (const auto& [key, field] : fields)
    if (!wholeNumber(field->text())) {
      paint(field, red);
      return message->text("Nothing was saved: " + key + " needs a whole number.");
    }
  // The loop above found a number in each field, so the result can be dereferenced.
  for (const auto& [key, field] : fields) FileBasedPrefs::SetInt(key, *wholeNumber(field->text()));
  FileBasedPrefs::ManualySave();
  // On failure the store already has the new values, but the screen is not reloaded and keeps its
  // unsaved colours.
  if (!Save->CreateSave()) return message->text("The save file could not be written.");
  LoadFunction();
}
