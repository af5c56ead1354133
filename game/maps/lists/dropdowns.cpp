#include "game/maps/lists/dropdowns.h"

#include <algorithm>
#include <tuple>

#include "engine/core/type.h"
#include "engine/scene/scene.h"
#include "engine/storage/trimmed.h"
#include "game/maps/placed/object_id.h"
#include "game/scenario/model/creature_tags.h"

using Inactive = engine::SceneObject::Inactive;
using Host = engine::Ref<engine::SceneObject>;

namespace {

std::string displayText(const std::string& id, const Host& host) {
  if (id.empty()) return "<empty>";
  if (host) {
    std::string text;
    const auto display = host->get<IScenarioMapObjectDisplayId>();
    if (display && display->TryGetUserConfiguredDisplayId(text)) return text;
    text = engine::texts::trimmed(host->name);
    if (!text.empty()) return text;
  }
  return id.size() < 11 ? id : id.substr(0, 8) + "…";
}

// In an order that every peer shares.
std::vector<engine::Ref<IScenarioObjectCommandProvider>> GetOrderedProviders(const Host& host) {
  if (!host) return {};
  auto providers = host->getAllInChildren<IScenarioObjectCommandProvider>(Inactive::Include);
  std::ranges::stable_sort(providers, {}, [](const auto& provider) {
    return dynamic_cast<const engine::Component&>(*provider).type().name;
  });
  return providers;
}

}  // namespace

using Discovery = QD_ScenarioObjectCommandDiscovery;

bool Discovery::TryFindHostByScenarioObjectId(const std::string& objectId, Host& host) {
  host = {};
  if (objectId.empty()) return false;
  for (const auto& identity : engine::findAll<UniqueObjOnScene>(Inactive::Include))
    if (!host && identity->GetID() == objectId) host = &identity->object();
  return bool(host);
}

std::vector<QD_ScenarioObjectCommandDescriptor> Discovery::CollectCommands(const Host& host) {
  std::vector<QD_ScenarioObjectCommandDescriptor> commands;
  for (const auto& provider : GetOrderedProviders(host)) {
    std::vector<QD_ScenarioObjectCommandDescriptor> own;
    provider->AppendScenarioCommands(own);
    std::ranges::sort(own, {}, [](const QD_ScenarioObjectCommandDescriptor& command) {
      return std::tie(command.category, command.commandId, command.displayName);
    });
    commands.insert(commands.end(), own.begin(), own.end());
  }
  return commands;
}

bool Discovery::TryGetDisplayNameForCommand(const Host& host, const std::string& commandId,
                                            std::string& displayName) {
  const auto commands = CollectCommands(host);
  const auto found =
      std::ranges::find(commands, commandId, &QD_ScenarioObjectCommandDescriptor::commandId);
  const bool isKnown = !commandId.empty() && found != commands.end();
  displayName = isKnown ? found->displayName : "";
  return !displayName.empty();
}

bool Discovery::TryExecuteCommand(const Host& host, const std::string& commandId) {
  return !commandId.empty() &&
         std::ranges::any_of(GetOrderedProviders(host), [&](const auto& provider) {
           return provider->TryExecuteScenarioCommand(commandId, {});
         });
}

std::string QD_ScenarioMapObjectDropdown::FormatScenarioObjectIdForDisplay(
    const std::string& scenarioObjectUniqueId) {
  Host host;
  QD_ScenarioObjectCommandDiscovery::TryFindHostByScenarioObjectId(scenarioObjectUniqueId, host);
  return displayText(scenarioObjectUniqueId, host);
}

std::string QD_ScenarioMapCreatureDropdown::FormatScenarioMapCreatureIdForDisplay(
    const std::string& mapCreatureId) {
  Host host;
  QD_ScenarioMapCreatureIdentity::TryFindHostByMapCreatureId(mapCreatureId, host,
                                                             Inactive::Include);
  return displayText(mapCreatureId, host);
}
