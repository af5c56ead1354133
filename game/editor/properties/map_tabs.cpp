/*
 * Builds the rows of the properties tabs and connects them to the draft. Input rows get callbacks
 * that write straight into a member of the draft and then call onDraftMutated, which lets the
 * window check the draft again. Where a choice decides which other rows exist or can be used, the
 * callback also requests a refresh, and Build runs again from the changed draft. The callbacks
 * hold references into the draft, so the draft must outlive the rows. The Editors tab works on the
 * open map instead and offers buttons to other editors.
 */
#include "game/editor/properties/map_tabs.h"

#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/storage/whole_number.h"
#include "game/editor/core/zone_ids.h"
#include "game/editor/forms/pick_colour.h"
#include "game/editor/properties/editors_hub.h"
#include "game/editor/properties/map_checks.h"
#include "game/editor/rows/toggle_rows.h"
#include "game/editor/view/light_sync.h"
#include "game/foundation/lists.h"
#include "game/maps/model/map_model.h"
#include "game/maps/play/class_labels.h"
#include "game/scenario/model/queries.h"

using engine::texts::trimmedCopy;

using Tabs = MapPropertiesTabs;
using Form = Tabs::Form;
using Draft = Tabs::Draft;
using Calls = Tabs::Calls;
using Texts = Form::Texts;
using Info = InEditor_DynamicFormInfoBoxType;

namespace {

// Stands for an empty text in the lists: addWords shows it for a blank word and turns it back into
// "" when it is chosen.
constexpr const char* noWord = "(none)";

// Adds a list of words. If the draft has another word, it is added at the end.
void addWords(Form& form, const char* label, Texts words, std::string& word, const Calls& calls) {
  // Blanks around the draft's word are ignored for the search only; the draft itself changes when
  // the author chooses an entry.
  const std::string own = trimmedCopy(word).empty() ? noWord : trimmedCopy(word);
  // Case is ignored, so that a draft with "hard" selects "Hard" instead of adding a second entry.
  const auto isOwn = [wanted = engine::texts::lower(own)](const std::string& one) {
    return engine::texts::lower(one) == wanted;
  };
  // Keeps a word from a map that is not in the list. With the six difficulties, "Brutal" is added
  // at index 6 and selected there, so opening the tab does not lose it.
  if (std::ranges::none_of(words, isOwn)) words.push_back(own);
  // The search finds an entry in any case, because the draft's own word was added above if it was
  // missing.
  const int chosen = int(std::ranges::find_if(words, isOwn) - words.begin());
  // The callback runs after this function has returned, so it keeps its own copy of the list,
  // including an added word; the index then fits the rows shown. The word is held by reference
  // because it belongs to the draft.
  form.AddDynamicComboboxRow(label, words, chosen, [words, &word, calls](int index) {
    const std::string& one = words[std::size_t(index)];
    word = one == noWord ? "" : one;
    calls.onDraftMutated();
  });
}

// Returns a callback that changes a member of the draft.
auto writerOf(std::string& member, const Calls& calls) {
  // Calls is copied because the caller's object is a local variable that is gone when the author
  // types. The member is held by reference, since the text has to end up in the draft.
  return [&member, calls](const std::string& text) {
    member = text;
    calls.onDraftMutated();
  };
}
auto writerOf(bool& member, const Calls& calls) {
  // The same for toggles. It requests no refresh, so a toggle on which other rows depend needs its
  // own callback.
  return [&member, calls](bool on) {
    member = on;
    calls.onDraftMutated();
  };
}

// The options must be in the order of the enum's values, starting at 0 without gaps, because the
// chosen index is cast directly to the enum.
template <class Enum>
void addChoice(Form& form, const char* label, const Texts& options, Enum& member,
               const Calls& calls) {
  // The clamp keeps the selected index within the options: with three options, a value of 7 would
  // select index 2.
  form.AddDynamicComboboxRow(label, options, std::clamp(int(member), 0, int(options.size()) - 1),
                             [&member, calls](int index) {
                               // The member is written before the refresh, because the tab is
                               // rebuilt from the draft and would otherwise show rows for the
                               // former choice.
                               member = Enum(index);
                               calls.onDraftMutated();
                               // May be empty: addDeathLoot leaves it out for choices that affect
                               // no other row.
                               if (calls.requestTabRefresh) calls.requestTabRefresh();
                             });
}

}  // namespace

// --- General ---

void QD_MapPropertiesGeneralTabUi::Build(Form& form, Draft& draft, const Calls& calls) {
  static const Texts difficulties{noWord, "Easy", "Normal", "Hard", "Expert", "Nightmare"};
  static const Texts languages = engine::texts::languages();
  form.AddDynamicSectionHeaderRow("Map info");
  form.AddDynamicInputRow("Title:", draft.Title, "Untitled", writerOf(draft.Title, calls));
  form.AddDynamicTextAreaRow("Description:", draft.Description, "Optional description…",
                             writerOf(draft.Description, calls), 4);
  form.AddDynamicInputRow("Author:", draft.Author, "Author name", writerOf(draft.Author, calls));
  addWords(form, "Base language:", languages, draft.BaseLanguage, calls);
  form.AddDynamicInputRow("Tags:", draft.TagsCsv, "tag1, tag2", writerOf(draft.TagsCsv, calls));
  addWords(form, "Difficulty:", difficulties, draft.Difficulty, calls);
  form.AddDynamicInputRow(
      "Est. duration (min):", draft.EstimatedMinutes ? std::to_string(*draft.EstimatedMinutes) : "",
      "optional", [&draft, calls](const std::string& typed) {
        const std::string text = trimmedCopy(typed);
        const auto minutes = engine::texts::wholeNumber(text);
        // Rejected input leaves the last accepted number in the draft: after 45, typing "-5" keeps
        // 45. An empty text is let through, because the duration is optional.
        if (!text.empty() && (!minutes || *minutes < 0)) return;
        draft.EstimatedMinutes = minutes;
        calls.onDraftMutated();
      });

  // Dates that are blank, for example in a map that has none yet, are shown as a dash instead of
  // an empty row.
  const auto orDash = [](const std::string& text) {
    return trimmedCopy(text).empty() ? "—" : text;
  };
  form.AddDynamicSeparatorRow(12);
  // The rows from here on have no callbacks, and ApplyToEditorState does not write their values
  // back.
  form.AddDynamicSectionHeaderRow("Read-only");
  form.AddDynamicPreviewRow("Map ID:", draft.MapId.empty() ? "(empty)" : draft.MapId);
  form.AddDynamicPreviewRow("Created (UTC):", orDash(draft.CreatedAtUtc));
  form.AddDynamicPreviewRow("Updated (UTC):", orDash(draft.UpdatedAtUtc));
  form.AddDynamicPreviewRow("Size:",
                            std::to_string(draft.Width) + " × " + std::to_string(draft.Height));
  form.AddDynamicPreviewRow("Layers:", std::to_string(draft.LayersCount));
  form.AddDynamicPreviewRow("Format:", "QDM v" + std::to_string(draft.FormatVersion));
  form.AddDynamicInfoBoxRow(
      "Filename on disk is separate from manifest title. Edit title here; Save dialog sets "
      "filename only.");
}

// --- Start ---

static void addAllowedClasses(Form& form, QD_MapStartSettings& start, const Calls& calls) {
  form.AddDynamicSectionHeaderRow("Allowed classes");
  std::vector<InEditor_DynamicFormToggleGroupItem> items;
  // Goes through the known classes and not through the allowed ones, so the toggles keep their
  // order however the allowed list is sorted.
  for (const CharacterClasses hero : QD_MapStartSettings::KnownClassesInOrder)
    items.push_back({QD_MapCharacterClassUi::GetDisplayLabel(hero),
                     contains(start.allowedClasses, hero), [&start, hero, calls](bool on) {
                       // Erasing first, even when switching on, prevents a class from being listed
                       // twice. A class that is switched off and on again moves to the end of the
                       // list.
                       std::erase(start.allowedClasses, hero);
                       if (on) start.allowedClasses.push_back(hero);
                       calls.onDraftMutated();
                     }});
  // No refresh is needed after a toggle, since no other row of this tab depends on which classes
  // are allowed.
  form.AddDynamicToggleGroupRow(items);
}

static void addFixedClass(Form& form, QD_MapStartSettings& start, const Calls& calls) {
  constexpr auto& heroes = QD_MapStartSettings::KnownClassesInOrder;
  Texts labels;
  // The labels are added in the order of the known classes, so that an index in the combobox is
  // also an index into that list.
  for (const CharacterClasses hero : heroes)
    labels.push_back(QD_MapCharacterClassUi::GetDisplayLabel(hero));
  // The class is looked up by value, because its place in the list need not be the number of its
  // enum value.
  const auto shown = std::ranges::find(heroes, start.fixedClass);
  form.AddDynamicComboboxRow("Fixed class:", labels,
                             shown == heroes.end() ? 0 : int(shown - heroes.begin()),
                             [&start, calls](int index) {
                               start.fixedClass = heroes[std::size_t(index)];
                               calls.onDraftMutated();
                             });
}

void QD_MapPropertiesStartTabUi::Build(Form& form, Draft& draft, const Calls& calls) {
  using enum QD_MapStartCharacterMode;
  QD_MapStartSettings& start = draft.MapSettings.startSettings;
  form.AddDynamicSectionHeaderRow("Character Start");
  addChoice(form, "Start character mode:", {"Default", "Fixed Class", "Class Selection"},
            start.startCharacterMode, calls);
  // Only the rows for the chosen mode are added. The settings of the other mode stay in the draft,
  // so switching back shows them again.
  if (start.startCharacterMode == ClassSelection) addAllowedClasses(form, start, calls);
  if (start.startCharacterMode == FixedClass) addFixedClass(form, start, calls);
  static const char* const messages[] = {
      "Default mode uses the game's standard class flow at map start. Choose Fixed Class or Class "
      "Selection to configure character start options.",
      "The selected class is used when the map starts in Test Play.",
      "If exactly one class is allowed, runtime can auto-pick it without a menu. For a custom "
      "class "
      "picker UI, use Event System actions such as ShowCustomButtons (advanced; not configured "
      "here)."};
  // The messages are in the order of the modes 0 to 2; the clamp keeps any other number from
  // reading past the array.
  form.AddDynamicInfoBoxRow(messages[std::clamp(int(start.startCharacterMode), 0, 2)]);
}

// --- Environment ---

void QD_MapPropertiesEnvironmentTabUi::Build(Form& form, Draft& draft, const Calls& calls) {
  QD_MapEnvironmentSettings& environment = draft.MapSettings.environmentSettings;
  form.AddDynamicSectionHeaderRow("Lighting");
  // The last argument runs on a click. It reads the colour again at that time, so the picker
  // starts from the draft's present colour and not from the one at building.
  form.AddDynamicColorRow(
      "Ambient Light Color:", environment.PeekAmbientColorRgb(), [&form, &environment, calls] {
        QD_MapPropertiesColorPickerUi::OpenRgbColorPicker(
            form, environment.PeekAmbientColorRgb(), [&environment, calls](engine::Colour colour) {
              // The colour has to be in the settings before the preview, which reads it from
              // there.
              environment.AmbientLightColor(colour);
              calls.onDraftMutated();
              QD_MapEditorLightingSync::TryApplyDraftPreview(environment);
              // Rebuilds the tab so that the colour row shows the new colour. It is called without
              // a check, so this tab needs Calls with both functions set.
              calls.requestTabRefresh();
            });
      });
  form.AddDynamicToggleRow("Apply To Editor Preview", environment.applyToEditorPreview,
                           [&environment, calls](bool on) {
                             // Stored before the preview call, which gets only the settings and so
                             // learns from them whether the preview is on. The call is made for
                             // both states.
                             environment.applyToEditorPreview = on;
                             calls.onDraftMutated();
                             QD_MapEditorLightingSync::TryApplyDraftPreview(environment);
                           });
  form.AddDynamicInfoBoxRow(
      "Ambient Light is the base lighting for areas without light sources. Black makes the map "
      "dark; white nearly removes shadows; colored tints the ambient light.\n" +
      engine::texts::translate("UI/MapEditor/AmbientOnly"));
}

// --- Rules ---

static void addRespawnZone(Form& form, QD_MapRulesSettings& rules, const Calls& calls) {
  auto zones = QD_MapEditorZoneIds::CollectSpawnZoneIds();
  // With nothing to choose from, the author types the id instead, and the return skips the
  // combobox. The code below relies on this check, because front() needs a list that is not empty.
  if (!QD_MapEditorZoneIds::HasRealZones(zones)) {
    form.AddDynamicInputRow("Custom Zone ID:", rules.respawnCustomZoneId, "zone_id",
                            writerOf(rules.respawnCustomZoneId, calls));
    form.AddDynamicInfoBoxRow(
        "No custom zones found on this map. Add a QD_ScenarioZone or enter a zone id manually.");
    return;
  }
  if (rules.respawnCustomZoneId.empty()) {  // otherwise, it would look selected although it is not
    // Changes the draft while the rows are being built. The window must be told directly, as no
    // input callback does it; showing this tab can therefore be what makes the draft differ from
    // its baseline.
    rules.respawnCustomZoneId = zones.front();
    calls.onDraftMutated();
  } else if (!contains(zones, rules.respawnCustomZoneId)) {  // no longer on the map
    // Keeps the stored id selectable instead of silently replacing it: with zones "a" and "b" and
    // a stored "old", the list becomes "old", "a", "b" and index 0 is selected.
    zones.insert(zones.begin(), rules.respawnCustomZoneId);
  }
  // The id is in the list by now, either found there, taken from its front or inserted, so the
  // index is valid.
  const auto shown = std::ranges::find(zones, rules.respawnCustomZoneId) - zones.begin();
  // The combobox shows names, but the callback keeps the ids in the same order, so that the id is
  // what gets stored.
  form.AddDynamicComboboxRow("Custom Zone:", InEditor_Choices::names(zones), int(shown),
                             [&rules, zones, calls](int index) {
                               rules.respawnCustomZoneId = zones[std::size_t(index)];
                               calls.onDraftMutated();
                             });
}

static void addRespawn(Form& form, QD_MapRulesSettings& rules, const Calls& calls) {
  form.AddDynamicSectionHeaderRow("Respawn Settings");
  // Uses the refreshing calls, because the message and the zone rows below depend on the location.
  addChoice(form, "Respawn Location:", {"Map Start", "Same Position", "Custom Zone"},
            rules.respawnLocation, calls);
  static const char* const messages[] = {
      "Map Start: the player respawns at the map start point.",
      "Same Position: the player respawns where they died.",
      "Custom Zone: the player respawns inside the selected custom zone. Custom Points will be "
      "added "
      "later."};
  // The messages follow the order of the options above, so a new location needs an entry in both
  // and a wider clamp.
  form.AddDynamicInfoBoxRow(messages[std::clamp(int(rules.respawnLocation), 0, 2)]);
  if (rules.respawnLocation == QD_MapRespawnLocationMode::CustomZone)
    addRespawnZone(form, rules, calls);
  form.AddDynamicIntRow(
      "Defeat After Deaths:", rules.defeatAfterDeaths, 0, QD_MapRulesSettings::mostDeaths,
      [&rules, calls](int deaths) {
        rules.defeatAfterDeaths = deaths;
        calls.onDraftMutated();
      },
      " (0 = infinite)");
  form.AddDynamicInfoBoxRow(
      "If the limit is reached, the map ends with Defeat instead of respawning.");
}

static void addDeathLoot(Form& form, QD_MapRulesSettings& rules, const Calls& calls) {
  const Texts policies{"Lose", "Keep", "Move To Corpse"};
  // The policies change neither the rows nor whether they can be used, so rebuilding the tab would
  // gain nothing. The empty second function is what addChoice checks for.
  const Calls quiet{calls.onDraftMutated, {}};  // without refreshing the rows
  form.AddDynamicSectionHeaderRow("Death Loot Rules");
  addChoice(form, "Inventory On Death:", policies, rules.inventoryOnDeath, quiet);
  addChoice(form, "Artifacts On Death:", policies, rules.artifactsOnDeath, quiet);
  form.AddDynamicToggleRow("Leave Recoverable Corpse", rules.leaveRecoverableCorpse,
                           [&rules, calls](bool on) {
                             rules.leaveRecoverableCorpse = on;
                             calls.onDraftMutated();
                             // The next row is enabled or disabled only when it is built, so the
                             // tab has to be rebuilt for it to follow this toggle.
                             calls.requestTabRefresh();
                           });
  // Replacing a former corpse only matters if corpses are left. When disabled, the row still shows
  // the stored value, which is kept.
  form.AddDynamicToggleRow("Replace Previous Corpse", rules.replacePreviousCorpse,
                           writerOf(rules.replacePreviousCorpse, calls))
      ->SetInteractable(rules.leaveRecoverableCorpse);
  addChoice(form, "Equipped Items On Death:", policies, rules.equippedItemsOnDeath, quiet);
  form.AddDynamicInfoBoxRow(
      "These rules are kept in the map file, but have no effect in play yet.");
}

void QD_MapPropertiesRulesTabUi::Build(Form& form, Draft& draft, const Calls& calls) {
  using enum QD_MapPlayerDeathMode;
  QD_MapRulesSettings& rules = draft.MapSettings.rulesSettings;
  form.AddDynamicSectionHeaderRow("Death Rules");
  addChoice(form, "On Player Death:", {"Defeat", "Respawn", "Custom / Handled By Events"},
            rules.onPlayerDeath, calls);
  // The respawn and loot rows exist only in this mode. Choosing another mode hides them but does
  // not reset their values in the draft.
  if (rules.onPlayerDeath == Respawn) {
    form.AddDynamicInfoBoxRow(
        "Respawn: the map continues after death. Configure respawn location in Respawn Settings "
        "below.");
    addRespawn(form, rules, calls);
    addDeathLoot(form, rules, calls);
  } else if (rules.onPlayerDeath == CustomHandledByEvents) {
    form.AddDynamicInfoBoxRow(QD_MapPropertiesValidator::customDeathEndsMap, Info::Warning);
  } else {
    form.AddDynamicInfoBoxRow(
        "Defeat: the map ends when the player character dies and the player returns to the "
        "Fortress. The game does not auto-respawn on the map.");
    form.AddDynamicInfoBoxRow(
        "With Defeat, the map ends on death and Death Loot Rules are not used.");
  }
}

// --- Debug ---

void QD_MapPropertiesDebugTabUi::Build(Form& form, Draft& draft, const Calls& calls) {
  QD_MapDebugSettings& debug = draft.MapSettings.debugSettings;
  // The member is passed on by reference, so the callback from writerOf refers to the draft itself
  // and stays valid after this lambda and Build are gone.
  const auto add = [&](const char* label, bool& member) {
    form.AddDynamicToggleRow(label, member, writerOf(member, calls));
  };
  form.AddDynamicInfoBoxRow(
      "Test Mode Debug applies when you play-test a custom map from the editor. These options are "
      "not used for published player-facing map runs.");
  form.AddDynamicSectionHeaderRow("Test Mode Debug");
  add("Show Debug Console Button In Test Mode", debug.showDebugConsoleButtonInTestMode);
  add("Enable Event Trace", debug.enableEventTrace);
  add("Show Variables Panel In Test Mode", debug.showVariablesPanelInTestMode);
  form.AddDynamicSectionHeaderRow("Debug Overlays");
  add("Show Custom Zones In Test Mode", debug.showCustomZonesInTestMode);
}

// --- Editors ---

void QD_MapPropertiesEditorsTabUi::Build(Form& form, const std::shared_ptr<QuarrydeepMap>& map) {
  using Hub = QD_MapEditorsHub;
  // Asked once per build, so that each warning and the button it explains agree. They are asked
  // again when the tab is rebuilt.
  const bool hasVariables = Hub::CanOpenGlobalVariablesEditor();
  const bool hasPools = Hub::CanOpenCreatureSpawnPoolsEditor();
  if (!hasVariables)
    form.AddDynamicInfoBoxRow(Hub::BuildGlobalVariablesUnavailableMessage(), Info::Warning);
  if (!hasPools)
    form.AddDynamicInfoBoxRow(Hub::BuildCreatureSpawnPoolsUnavailableMessage(), Info::Warning);
  form.AddDynamicSectionHeaderRow("Scenario Editors");
  // The map may be null here; the summary then gets a null pointer.
  form.AddDynamicSummaryButtonRow("Global Variables", Hub::BuildGlobalVariablesSummary(map.get()),
                                  "Open", &Hub::TryOpenGlobalVariablesEditor, hasVariables);
  // Without a map, the pools are counted in empty scenario data, so the row is still shown.
  form.AddDynamicSummaryButtonRow("Creature Spawn Pools",
                                  QD_ScenarioCreatureSpawnPoolQueries::BuildMapPoolsCountSummary(
                                      map ? map->scenarioData : QD_ScenarioData()),
                                  "Open", &Hub::TryOpenCreatureSpawnPoolsEditor, hasPools);
}
