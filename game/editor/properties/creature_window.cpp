/*
 * Shows the settings of one or several creatures in a form and writes edits to the whole group.
 * Show stores the group in creatureProperties, fills the controls from it and then hands the
 * creatures to visit_, which records their present values. Callbacks write through set, or through
 * a loop of their own, and report with changed(), which makes edits on the map undoable. Where the
 * creatures differ, common returns an empty optional and the control shows a placeholder instead
 * of a value.
 */
#include "game/editor/properties/creature_window.h"

#include <algorithm>
#include <set>

#include "engine/core/log.h"
#include "engine/core/routine.h"
#include "engine/core/types/type.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "engine/ui/widgets/combo_box.h"
#include "game/editor/actions/previews.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/forms/form_numbers.h"
#include "game/editor/forms/in_use.h"
#include "game/editor/forms/pick_colour.h"
#include "game/editor/loot/loot_table.h"
#include "game/editor/properties/object_window.h"
#include "game/editor/rows/value_rows.h"
#include "game/editor/spawns/spawn_previews.h"
#include "game/foundation/players_language.h"
#include "game/maps/placed/creature_override.h"
#include "game/maps/placed/placed_settings.h"
#include "game/monsters/mob.h"
#include "game/scenario/model/creature_tags.h"

COMPONENT(InEditor_UI_CreatureProperties, _lbl_WindowTitle, _lbl_CreatureNamePreview, dd_faction,
          dd_levelType, go_lvls, input_lvl_autoMod, input_lvl_fixed, input_lvl_range_1,
          input_lvl_range_2, input_creatureGroupKey, _customColorRow, _customColorMixedHintRoot,
          go_priorityType, dd_priorityType, go_upperType, dd_upperType, toggle_autoSize,
          img_toggleUnknown_autoSize, _deathLootMobOnlyRowRoots, _deathLootOverrideRow,
          _deathLootPickModeRow, _deathLootFixedCountRow, _deathLootPanel, _itemPickerPrefab,
          _itemPickerParent, _spawnEntryIdentityRowsRoot, _btnCopyProperties, _btnPasteProperties,
          CopyPropertiesToClipboard, PastePropertiesFromClipboard)

using engine::Ref;
using Properties = InEditor_UI_CreatureProperties;
using Props = EditorProperties_Creature;
using Levels = Props::LevelingTypes;
using Snapshots = QD_CreatureScenarioPropertiesSnapshotUtility;
using Inactive = engine::SceneObject::Inactive;

namespace {

constexpr const char* mixed = "---";
std::optional<QD_CreatureScenarioPropertiesSnapshot> clipboard;  // shared by all windows

// Returns the members that can be chosen, in the order of the enum.
template <class Enum>
std::vector<engine::EnumTable::Member> members() {
  auto all = engine::enumTable<Enum>().members;
  std::erase_if(all, [](const auto& member) { return member.name == "_endValue"; });
  return all;
}

// Option numbers are positions in members(), not enum values. chosen and show convert by the same
// list, so all three must keep to its order.
template <class Enum>
void offerMembers(const Properties::Choice& choice) {
  std::vector<std::string> names;
  for (const auto& member : members<Enum>()) names.push_back(inPlayersLanguage(member.name));
  choice->placeholder = mixed;
  choice->setOptions(names, engine::ComboBox::none);
}

template <class Enum>
Enum chosen(int option) {
  // With members valued 0, 5 and 7, option 1 gives 5. A negative option turns into a huge index,
  // for which at() throws.
  return Enum(members<Enum>().at(std::size_t(option)).value);
}

// Returns nothing if the values differ.
template <class Value>
std::optional<Value> common(const Properties::Group& group, Value Props::*field) {
  const Value first = *group.front().*field;
  const bool isSame =
      std::ranges::all_of(group, [&](const auto& one) { return (*one).*field == first; });
  return isSame ? std::optional(first) : std::nullopt;
}

template <class Enum>
void show(const Properties::Choice& choice, std::optional<Enum> value) {
  const auto all = members<Enum>();
  const auto found =
      value ? std::ranges::find(all, int(*value), &engine::EnumTable::Member::value) : all.end();
  found == all.end() ? choice->clear() : choice->setSilent(int(found - all.begin()));
}

// Replaces unset levels by valid ones.
void checkLevel(Props& one) {
  if (one.levelingType == Levels::Auto) one.CheckAutoLvl();
  if (one.levelingType == Levels::Fixed) one.CheckFixedLvl();
  if (one.levelingType == Levels::RandomRange) one.CheckRandomLvl();
}

// Four zeros stand for no colour of its own. Opaque black has a non-zero alpha and therefore
// counts as set.
bool isUnset(engine::Colour colour) {
  return colour.r == 0 && colour.g == 0 && colour.b == 0 && colour.a == 0;
}

}  // namespace

// --- Start ---

void Properties::created() {
  if (!_paramRowPrefab && InEditor_System::Instance)
    CopyRowPrefabRefsFrom(InEditor_System::Instance->Window_ObjectPreferences);
  offerMembers<c::Factions>(dd_faction);
  offerMembers<MobPriority>(dd_priorityType);
  offerMembers<MobUppers>(dd_upperType);
  dd_levelType->placeholder = mixed;
  // These options are authored, not built from the enum. Their order must match the numbers of
  // LevelingTypes, because the option is cast straight to it.
  for (std::string& option : dd_levelType->options) option = engine::texts::translate(option);
  listen();
}

void Properties::listen() {
  const auto choose = [this](const Choice& choice, void (Properties::*handler)(int)) {
    choice->onChosen.add(
        this, [this, handler](int option, const std::string&) { (this->*handler)(option); });
  };
  choose(dd_faction, &Properties::DD_UpdateFaction);
  choose(dd_levelType, &Properties::DD_UpdateLevelType);
  choose(dd_priorityType, &Properties::DD_UpdateMobPriority);
  choose(dd_upperType, &Properties::DD_UpdateUpperType);
  toggle_autoSize->onChanged.add(this, &Properties::Toggle_UpdateAutoSize);
  for (const Field& field :
       {input_lvl_autoMod, input_lvl_fixed, input_lvl_range_1, input_lvl_range_2})
    field->onEndEdit.add(
        this, [this, field](const std::string& text) { OnUpdateInputField(field, text); });
  // Both events lead to the same handler. Where ending an edit repeats text already handled while
  // typing, shownGroupKey_ makes the second call return early.
  input_creatureGroupKey->onEdited.add(this, &Properties::OnUpdateCreatureGroupKey);
  input_creatureGroupKey->onEndEdit.add(this, &Properties::OnUpdateCreatureGroupKey);
}

// --- Showing creatures ---

void Properties::Show(const Settings& creature) {
  creature ? Show(Group{creature}) : object().setActive(false);
}

void Properties::Show(const Group& group) {
  using Spawned = QD_ScenarioSpawnCreatureEntryPreviewSession;
  using Edited = QD_ScenarioEditCreaturePropertiesPreviewSession;
  const Settings single = group.size() == 1 ? group.front() : Settings();
  Spawned::CloseAndSyncIfNotTarget(single);
  Edited::CloseAndSyncIfNotTarget(single);
  stop(refresh_);
  // Must be compared before creatureProperties is overwritten. A refresh of the same open group
  // keeps its inner windows and the state of the identity form.
  const bool isNew = !object().isActive() || group != creatureProperties;
  if (isNew) {
    _spawnEntryIdentityFormState = {};
    closeInnerWindows();  // for the previous creature
    InEditor_UI_Window::Show();
  }
  creatureProperties = group;
  // The code below reads group.front() and calls common, which need at least one creature.
  if (group.empty()) return;
  // If the only creature cannot be resolved, the group is emptied as well as hidden, so that set
  // finds nothing to change.
  if (single && !single->EnsureCreatureResolved()) {
    engine::log::warning("[CreatureProperties] Cannot show: no Creature component on target.");
    creatureProperties.clear();
    return object().setActive(false);
  }
  showHead();
  show(dd_faction, common(group, &Props::faction));
  const auto levelType = common(group, &Props::levelingType);
  levelType ? dd_levelType->setSilent(int(*levelType)) : dd_levelType->clear();
  UpdateInputFields();
  showPriority();
  showAutoSize();
  // The group of spawned creatures is set by their action.
  input_creatureGroupKey->object().parent()->setActive(!group.front()->object().isIsolated());
  const auto key = common(group, &Props::scenarioCreatureGroupKey);
  // Tells two empty-looking cases apart: a shared empty key leaves the placeholder blank,
  // differing keys show it as mixed.
  input_creatureGroupKey->placeholder->text(key ? "" : mixed);
  // Remembers the shown text so that an untouched field changes nothing. With keys "a" and "b",
  // the field and shownGroupKey_ are both empty; leaving the field sends "" and the handler
  // returns before it could clear both keys.
  input_creatureGroupKey->setSilent(shownGroupKey_ = key.value_or(""));
  RefreshDeathLootUi();
  RefreshSpawnEntryIdentitySection();

  std::vector<Thing> things;
  for (const auto& one : group) things.push_back(&one->object());
  // Comes after the fields are filled, so anything the steps above adjust belongs to the recorded
  // starting values and not to the author's next edit.
  visit_.show(things);
  RefreshPropertiesClipboardButtons();
  UpdateLinesColor();
}

void Properties::RefreshIfOpen() {
  // Passes a copy, since Show takes a reference and itself assigns, and may clear,
  // creatureProperties.
  if (object().isActiveInHierarchy()) Show(Group(creatureProperties));
}

void Properties::frame() {
  if (visit_.isOver()) CloseUnconditionally();
}

// Forgets the creatures, so opening the window again for the same ones starts a new visit and a
// separate undo step.
void Properties::disabled() { visit_.end(); }

void Properties::showHead() {
  const Group& group = creatureProperties;
  std::string name;
  for (const auto& one : group) {
    const auto creature = one->EnsureCreatureResolved();
    const std::string own = creature ? creature->creatureLocalizedName.text() : "";
    // Creatures without a name are passed over: "Wolf", "" and "Wolf" give "Wolf", while "Wolf"
    // and "Bear" give the mixed text, which no later name replaces.
    if (name.empty())
      name = own;
    else if (!own.empty() && own != name)
      name = mixed;
  }
  _lbl_CreatureNamePreview->text(name);
  _lbl_WindowTitle->text(inPlayersLanguage(
      group.size() == 1
          ? "[" + engine::texts::upper(group.front()->creature()->creatureID) + "] PROPERTIES"
          : "CREATURES PROPERTIES [x" + std::to_string(group.size()) + "]"));
}

bool Properties::areMobs() const {
  return std::ranges::all_of(creatureProperties, [](const Settings& one) {
    return bool(engine::as<Mob>(one->EnsureCreatureResolved()));
  });
}

void Properties::showPriority() {
  go_priorityType->setActive(areMobs());
  show(dd_priorityType, common(creatureProperties, &Props::mobPriority));
  showAffix();
}

void Properties::showAffix() {
  const auto priority = common(creatureProperties, &Props::mobPriority);
  // With differing priorities the optional is empty and unequal to upper, so the affix row stays
  // hidden unless the whole group has that priority.
  go_upperType->setActive(areMobs() && priority == MobPriority::upper);
  show(dd_upperType, common(creatureProperties, &Props::customUpper));
}

void Properties::showAutoSize() {
  const auto value = common(creatureProperties, &Props::useAutoSize);
  // A toggle has no third state. Differing values show it as off, and the extra image marks them
  // as unknown.
  toggle_autoSize->setSilent(value.value_or(false));
  img_toggleUnknown_autoSize->setEnabled(!value);
}

// --- Changing values ---

template <class Value>
void Properties::set(Value Props::*field, Value value) {
  // Skips writes that change nothing, which would otherwise be reported as edits. Fixed levels 5
  // and 5 with a new 5 return here; 5 and 7 have no common value, so both become 5.
  if (creatureProperties.empty() || common(creatureProperties, field) == value) return;
  for (const auto& one : creatureProperties) {
    (*one).*field = value;
    // Runs after a write to any field, as a new leveling type may find levels that were unset
    // until now.
    checkLevel(*one);
  }
  changed();
}

void Properties::DD_UpdateFaction(int option) { set(&Props::faction, chosen<c::Factions>(option)); }

void Properties::DD_UpdateLevelType(int option) {
  set(&Props::levelingType, Levels(option));
  UpdateInputFields();
  UpdateLinesColor();
}

void Properties::DD_UpdateMobPriority(int option) {
  const auto priority = chosen<MobPriority>(option);
  // Repeats the test in set, because choosing the present priority again must not reach the affix
  // reset below.
  if (creatureProperties.empty() || common(creatureProperties, &Props::mobPriority) == priority)
    return;
  set(&Props::mobPriority, priority);
  // Otherwise, the affix would restore its own priority in the game.
  if (priority != MobPriority::upper) set(&Props::customUpper, MobUppers::normal);
  showAffix();
  UpdateLinesColor();
}

void Properties::DD_UpdateUpperType(int option) {
  set(&Props::customUpper, chosen<MobUppers>(option));
}

void Properties::Toggle_UpdateAutoSize(bool on) {
  img_toggleUnknown_autoSize->setEnabled(false);
  set(&Props::useAutoSize, on);
}

// --- Levels ---

void Properties::UpdateInputFields() {
  const auto type = common(creatureProperties, &Props::levelingType);
  // The position in go_lvls is the number of the level type. Differing types match none, and all
  // rows are hidden.
  for (std::size_t i = 0; i < go_lvls.size(); ++i) go_lvls[i]->setActive(type == Levels(int(i)));
  const auto write = [this](const Field& field, int Props::*value) {
    const auto level = common(creatureProperties, value);
    field->setSilent(level ? std::to_string(*level) : "-");
  };
  write(input_lvl_fixed, &Props::level_variable_fixed);
  write(input_lvl_range_1, &Props::level_variable_random_1);
  write(input_lvl_range_2, &Props::level_variable_random_2);
  // 0 means 100. It is only shown as 100, because viewing must not change anything.
  std::set<int> shares;
  // Collected by hand because common would call 0 and 100 different. Here they give {100} and show
  // "100%"; 0 and 50 give {50, 100} and show "-".
  for (const auto& one : creatureProperties)
    shares.insert(one->level_variable_auto == 0 ? 100 : one->level_variable_auto);
  input_lvl_autoMod->setSilent(shares.size() == 1 ? std::to_string(*shares.begin()) + "%" : "-");
}

void Properties::OnUpdateInputField(const Field& field, const std::string& text) {
  std::string typed = text;
  std::erase(typed, '%');
  double level = 0;
  if (InEditor_DynamicFormNumberUtil::TryParse(typed, true, level))
    set(field == input_lvl_autoMod   ? &Props::level_variable_auto
        : field == input_lvl_fixed   ? &Props::level_variable_fixed
        : field == input_lvl_range_1 ? &Props::level_variable_random_1
                                     : &Props::level_variable_random_2,
        int(level));
  // Runs after a failed parse too, replacing the rejected text by the stored value.
  UpdateInputFields();
}

// --- Group ---

void Properties::OnUpdateCreatureGroupKey(std::string text) {
  if (text == shownGroupKey_ || creatureProperties.empty()) return;
  shownGroupKey_ = text;
  std::string key(engine::texts::trimmed(text));
  if (key == mixed) key.clear();
  for (const auto& one : creatureProperties) {
    one->scenarioCreatureGroupKey = key;
    using Marker = QD_ScenarioCreatureGroupMarker;
    // The marker may sit on an inactive child. Without one, it is added to the creature itself,
    // even for an empty key.
    const auto known = one->object().getInChildren<Marker>(Inactive::Include);
    (known ? *known : one->object().add<Marker>()).GroupKey(key);
  }
  changed();
}

// --- Colour ---

void Properties::EmbedCustomColorRow() {
  _displayCustomColor = {0, 0, 0, 0};
  _displayCustomColorMixed = false;
  for (const auto& one : creatureProperties) {
    if (isUnset(_displayCustomColor))
      _displayCustomColor = one->customColor;
    else
      _displayCustomColorMixed |= !(one->customColor == _displayCustomColor);
  }
  // Done after the loop, which takes four zeros to mean that no colour has been found yet.
  _displayCustomColor = Snapshots::NormalizeCreatureCustomColor(_displayCustomColor);
  _customColorMixedHintRoot->setActive(_displayCustomColorMixed);
  _customColorRow->Setup("Custom color", _displayCustomColor, [this] { OpenCustomColorPicker(); });
}

void Properties::OpenCustomColorPicker() {
  QD_MapPropertiesColorPickerUi::OpenRgbaColorPicker(
      *this, _displayCustomColor, [this, group = creatureProperties](engine::Colour colour) {
        const engine::Colour sound = Snapshots::NormalizeCreatureCustomColor(colour);
        // The picker can answer after the window has moved on to other creatures. Their colour
        // must stay, so an answer for the old group is dropped.
        if (group != creatureProperties) return;
        for (const auto& one : group)
          if (one) one->UpdateColor(sound);
        changed();
        EmbedCustomColorRow();
        UpdateLinesColor();
      });
}

// --- Variables for spawned creatures ---

void Properties::RefreshSpawnEntryIdentitySection() {
  ClearDynamicRows();
  using Session = QD_ScenarioSpawnCreatureEntryPreviewSession;
  if (const auto entry = Session::BoundEntry())
    QD_ScenarioSpawnCreatureEntryIdentityFormBuilder::Build(
        this, _spawnEntryIdentityRowsRoot ? _spawnEntryIdentityRowsRoot : contentRoot, entry,
        _spawnEntryIdentityFormState, [this] {
          // A rebuild replaces the rows, perhaps the one being edited, so it waits until the
          // window is unused. Stopping the earlier routine first leaves a single rebuild pending.
          stop(refresh_);
          if (!isInUse(object())) return RefreshSpawnEntryIdentitySection();
          refresh_ = start(onceUnused(&object(), [this] { RefreshSpawnEntryIdentitySection(); }));
        });
  EmbedCustomColorRow();
  UpdateLinesColor();
}

// --- Clipboard ---

void Properties::RefreshPropertiesClipboardButtons() {
  const bool isSingle = creatureProperties.size() == 1;
  if (_btnCopyProperties) _btnCopyProperties->interactable(isSingle);
  if (_btnPasteProperties) _btnPasteProperties->interactable(isSingle && clipboard);
}

void Properties::CopyPropertiesToClipboard() {
  if (creatureProperties.size() != 1) return;
  Snapshots::CaptureSnapshotFromEditorProperties(creatureProperties.front(), clipboard.emplace());
  RefreshPropertiesClipboardButtons();
}

void Properties::PastePropertiesFromClipboard() {
  if (creatureProperties.size() != 1 || !clipboard) return;
  Snapshots::ApplySnapshotToEditorProperties(creatureProperties.front(), *clipboard);
  // Must come before Show, which records the present values anew. In the other order the pasted
  // values would count as the starting state, and undoing would not bring the old ones back.
  changed();
  Show(Group(creatureProperties));
}
