/*
 * Fills the editor's dropdowns with the objects and creatures of the scene, and finds, names and
 * runs the scenario commands that objects offer. Ids and labels are gathered in Rows, which
 * refuses repeated ids, tells equal labels apart by position and returns ids and lines as two
 * parallel lists. A selected id that is missing from the rows is kept as a last row with a note,
 * so that opening a list doesn't lose it. Commands come from provider components, which are asked
 * in one fixed order for listing as well as running.
 */
#include "game/maps/lists/dropdowns.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/storage/trimmed.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/players_language.h"
#include "game/maps/lists/catalogues.h"
#include "game/maps/placed/object_id.h"
#include "game/monsters/saveable.h"
#include "game/scenario/model/creature_tags.h"

using Inactive = engine::SceneObject::Inactive;
using Host = engine::Ref<engine::SceneObject>;
using engine::texts::trimmed;

namespace {

using Objects = QD_ScenarioMapObjectDropdown;
using Creatures = QD_ScenarioMapCreatureDropdown;
using Choices = QD_ScenarioMapChoices;

// Ids of up to 10 characters stay whole; "abcdefghijk" with 11 becomes "abcdefgh…".
std::string shortened(const std::string& id) {
  if (id.empty()) return "?";
  return id.size() < 11 ? id : id.substr(0, 8) + "…";
}

// An empty host is allowed: readableName returns an empty text for it, and the substitute is used.
std::string nameOf(const Host& host, const char* otherwise) {
  const std::string name = readableName(host);
  return name.empty() ? otherwise : name;
}

// Returns the name chosen by the author, or an empty text.
std::string displayIdOf(const Host& host) {
  // The text counts only if the component returns true; whatever it wrote before returning false
  // is dropped.
  std::string text;
  const auto display = host ? host->get<IScenarioMapObjectDisplayId>() : nullptr;
  return display && display->TryGetUserConfiguredDisplayId(text) ? text : "";
}

// Prefers the author's display id, then the readable name, then the shortened id, which is also
// what remains when no host was found.
std::string displayText(const std::string& id, const Host& host) {
  if (id.empty()) return "<empty>";
  const std::string own = displayIdOf(host);
  return own.empty() ? nameOf(host, shortened(id).c_str()) : own;
}

std::string withNote(const std::string& text, const std::string& note) {
  return text + "  [" + note + "]";
}

// The note holds whatever helps most to tell creatures apart. With the kind "Rat", a display id
// "Guard" gives "Guard  [Rat]", but a creature merely named "Rat" gets its shortened id, as the
// kind would repeat the name.
std::string labelOf(const Creature& creature, const std::string& id) {
  const Host host = &creature.object();
  const std::string name = nameOf(host, "Creature"), own = displayIdOf(host);
  const std::string kind(trimmed(creature.creatureID));
  if (!own.empty()) return kind.empty() || kind == own ? own : withNote(own, kind);
  return withNote(name, kind.empty() || kind == name ? shortened(id) : kind);
}

// The rows of a list, by object id. Equal labels are followed by their positions.
class Rows {
 public:
  // The first row with an id stays, and a later one changes nothing. Labels are counted just for
  // accepted rows, otherwise a refused repeat would make a unique label look ambiguous. An empty
  // id is refused as well.
  bool add(const std::string& id, const std::string& label, const engine::SceneObject& host) {
    const bool isNew =
        !id.empty() && labels_.emplace(id, Label{label, withPlace(label, host)}).second;
    if (isNew) ++uses_[label];
    return isNew;
  }

  Choices sorted(const std::string& selected, const std::string& selectedText) const {
    std::vector<std::pair<std::string, std::string>> rows;
    for (const auto& [id, label] : labels_)
      rows.emplace_back(uses_.at(label.text) > 1 ? label.withPlace : label.text, id);
    // Sorts by the text shown, and by id where the texts are equal.
    std::ranges::sort(rows);
    // Added after sorting, so that the missing selection stays at the end.
    if (!selected.empty() && !labels_.contains(selected)) rows.emplace_back(selectedText, selected);
    Choices choices;
    // Both lists grow together: the line at an index belongs to the id at the same index.
    for (const auto& [label, id] : rows) {
      choices.ids.push_back(id);
      choices.displayLines.push_back(label);
    }
    return choices;
  }

 private:
  // Both forms are prepared in add, because the host isn't kept and a second row with the same
  // label may still follow.
  struct Label {
    std::string text, withPlace;
  };
  std::map<std::string, Label> labels_;
  std::map<std::string, int> uses_;  // number of rows with this label
};

void addUsable(Rows& rows) {
  for (const auto& usable : engine::findAll<UsableObject>(Inactive::Include)) {
    // The identity may belong to another object than the usable part, so activity, label and
    // position are taken from the identity's object. If two usables share an identity, add drops
    // the second without a warning.
    const auto identity = UniqueObjOnScene::ResolveForUsableHost(&usable->object());
    if (!identity || !identity->object().isActiveInHierarchy()) continue;
    rows.add(identity->GetID(),
             Objects::FormatObjectDropdownLabel(&identity->object(), identity->GetID()),
             identity->object());
  }
}

void addAllObjects(Rows& rows) {
  for (const auto& identity : engine::findAll<UniqueObjOnScene>(Inactive::Include)) {
    const std::string id = identity->GetID();
    // Empty ids are sorted out here so that a refusal by add can only mean a repeated id, which
    // the warning then reports.
    if (id.empty() || !identity->object().isActiveInHierarchy()) continue;
    if (!rows.add(id, Objects::FormatObjectDropdownLabel(&identity->object(), id),
                  identity->object()))
      engine::log::warning("[QD_ScenarioMapObjectDropdown] Duplicate uniqueID on scene: " + id +
                           " — skipped duplicate component.");
  }
}

// In the same order in all games.
std::vector<engine::Ref<IScenarioObjectCommandProvider>> GetOrderedProviders(const Host& host) {
  if (!host) return {};
  auto providers = host->getAllInChildren<IScenarioObjectCommandProvider>(Inactive::Include);
  // Providers of the same type keep the order in which they were found. The cast to a reference
  // throws if a provider isn't also a component.
  std::ranges::stable_sort(providers, {}, [](const auto& provider) {
    return dynamic_cast<const engine::Component&>(*provider).type().name;
  });
  return providers;
}

}  // namespace

using Discovery = QD_ScenarioObjectCommandDiscovery;

bool Discovery::TryFindHostByScenarioObjectId(const std::string& objectId, Host& host) {
  // Cleared first, so that the caller never keeps an old host after a failed search.
  host = {};
  if (objectId.empty()) return false;
  // The first match is kept, though the loop runs on. Inactive objects are searched too, so an
  // object that the dropdowns leave out can still be found by its id.
  for (const auto& identity : engine::findAll<UniqueObjOnScene>(Inactive::Include))
    if (!host && identity->GetID() == objectId) host = &identity->object();
  return bool(host);
}

std::vector<QD_ScenarioObjectCommandDescriptor> Discovery::CollectCommands(const Host& host) {
  std::vector<QD_ScenarioObjectCommandDescriptor> commands;
  for (const auto& provider : GetOrderedProviders(host)) {
    // Each provider fills its own list, so sorting works within its commands and the groups stay
    // in the order of the providers.
    std::vector<QD_ScenarioObjectCommandDescriptor> own;
    provider->AppendScenarioCommands(own);
    std::ranges::sort(own, {}, [](const QD_ScenarioObjectCommandDescriptor& command) {
      return std::tie(command.category, command.commandId, command.displayName);
    });
    commands.insert(commands.end(), own.begin(), own.end());
  }
  return commands;
}

// If two providers offer the same id, the name comes from the earlier one. A known command without
// a display name also returns false.
bool Discovery::TryGetDisplayNameForCommand(const Host& host, const std::string& commandId,
                                            std::string& displayName) {
  const auto commands = CollectCommands(host);
  const auto found =
      std::ranges::find(commands, commandId, &QD_ScenarioObjectCommandDescriptor::commandId);
  const bool isKnown = !commandId.empty() && found != commands.end();
  displayName = isKnown ? found->displayName : "";
  return !displayName.empty();
}

// Stops at the first provider that accepts the command; later ones aren't asked. Without a host
// there are no providers, and the result is false.
bool Discovery::TryExecuteCommand(const Host& host, const std::string& commandId) {
  return !commandId.empty() &&
         std::ranges::any_of(GetOrderedProviders(host), [&](const auto& provider) {
           return provider->TryExecuteScenarioCommand(commandId, {});
         });
}

// --- Lists ---

Choices Objects::Build(QD_MapObjectDropdownMode mode, const std::string& preservedSelectionId) {
  Rows rows;
  mode == QD_MapObjectDropdownMode::AllUniqueOnScene ? addAllObjects(rows) : addUsable(rows);
  // The text for a missing selection is prepared in any case, but sorted uses it only if the id is
  // set and not among the rows.
  return rows.sorted(preservedSelectionId,
                     FormatScenarioObjectIdForDisplay(preservedSelectionId) + "  " +
                         inPlayersLanguage("(not in scene — save map or pick another object)"));
}

// With the name "Barrel" and the display id "Gate" the label is "Barrel  [Gate]". Without a
// display id, the shortened id is added only if the object has no id of its own or a blank name.
std::string Objects::FormatObjectDropdownLabel(const Host& host, const std::string& uniqueId) {
  const std::string name = nameOf(host, "Object"), own = displayIdOf(host);
  if (!own.empty()) return own == name ? name : withNote(name, own);
  const auto identity = host ? host->get<UniqueObjOnScene>() : nullptr;
  return identity && !identity->GetID().empty() && !trimmed(host->name).empty()
             ? name
             : withNote(name, shortened(uniqueId));
}

// The search result can be ignored, as a failure leaves the host empty and displayText then falls
// back to the id.
std::string Objects::FormatScenarioObjectIdForDisplay(const std::string& scenarioObjectUniqueId) {
  Host host;
  QD_ScenarioObjectCommandDiscovery::TryFindHostByScenarioObjectId(scenarioObjectUniqueId, host);
  return displayText(scenarioObjectUniqueId, host);
}

Choices Creatures::Build(const std::string& preservedSelectionId) {
  Rows rows;
  for (const auto& creature : engine::findAll<Creature>(Inactive::Include)) {
    const Host host = &creature->object();
    // Leaves out inactive creatures and those without a SavingObject.
    if (!host->isActiveInHierarchy() || !host->get<SavingObject>()) continue;
    const auto identity = QD_ScenarioMapCreatureIdentity::GetOrCreate(host);
    // Must come before the id is read: add refuses an empty id, and the creature would be missing
    // from the list.
    identity->EnsureScenarioMapCreatureId();
    rows.add(identity->scenarioMapCreatureId, labelOf(*creature, identity->scenarioMapCreatureId),
             *host);
  }
  return rows.sorted(preservedSelectionId,
                     FormatScenarioMapCreatureIdForDisplay(preservedSelectionId) + "  " +
                         inPlayersLanguage("(not on map — save or pick another creature)"));
}

// Includes inactive creatures, so a selection that Build leaves out can still be shown by name
// next to its note.
std::string Creatures::FormatScenarioMapCreatureIdForDisplay(const std::string& mapCreatureId) {
  Host host;
  QD_ScenarioMapCreatureIdentity::TryFindHostByMapCreatureId(mapCreatureId, host,
                                                             Inactive::Include);
  return displayText(mapCreatureId, host);
}
