/*
 * Turns scenario ids into text for people. Each Format method looks for the scene object that has
 * the id and passes the result, found or not, to displayText, which chooses the wording.
 */
#include "game/maps/dropdowns.h"

#include "engine/scene/scene.h"
#include "engine/storage/trimmed.h"
#include "game/maps/object_id.h"
#include "game/scenario/model/creature_tags.h"

using Inactive = engine::SceneObject::Inactive;
using Host = engine::Ref<engine::SceneObject>;

namespace {

// Tries the configured display id first, then the trimmed object name; a blank name falls through
// to the id itself.
std::string displayText(const std::string& id, const Host& host) {
  if (id.empty()) return "<empty>";
  if (host) {
    std::string text;
    const auto display = host->get<IScenarioMapObjectDisplayId>();
    if (display && display->TryGetUserConfiguredDisplayId(text)) return text;
    text = engine::texts::trimmed(host->name);
    if (!text.empty()) return text;
  }
  // Sizes are in bytes: an id of 10 stays whole, while "abcdefghijk" with 11 becomes "abcdefgh…".
  return id.size() < 11 ? id : id.substr(0, 8) + "…";
}

}  // namespace

bool QD_ScenarioObjectCommandDiscovery::TryFindHostByScenarioObjectId(const std::string& objectId,
                                                                      Host& host) {
  host = {};
  if (objectId.empty()) return false;
  // The loop runs to the end, but the test of `host` keeps the first match if several objects
  // share an id. Inactive objects count too.
  for (const auto& identity : engine::findAll<UniqueObjOnScene>(Inactive::Include))
    if (!host && identity->GetID() == objectId) host = &identity->object();
  return bool(host);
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
