#pragma once

#include <functional>
#include <string>

#include "engine/core/component.h"
#include "game/maps/lists/dropdowns.h"

ENUM(QD_ScenarioPickKind, MapObject = 0, MapCreature = 1)

// A window of the scenario needs a placed thing: it steps aside, the author presses the thing on
// the map, and the window comes back with its id. There is one pick at a time.
//
//   Pick::BeginPickCreature([=](const std::string& id) { action->editCreatureMapCreatureId = id; },
//                           [=] { refreshForm(); });
struct InEditor_ScenarioObjectPickSession {
  using Apply = std::function<void(const std::string& id)>;
  using Refresh = std::function<void()>;  // called when the pick is over, also without a choice

  static bool IsActive();
  static QD_ScenarioPickKind PickKind();
  static void BeginPick(QD_MapObjectDropdownMode filterMode, const Apply& applySelection,
                        const Refresh& refreshUi);
  static void BeginPickCreature(const Apply& applySelection, const Refresh& refreshUi);
  // True: the mouse is his, and the map does not hear of it.
  static bool ConsumeEditorUpdateIfPicking();
  static void CancelFromToolbar();
  static void EndSession(bool restoreWindows);

  // Show where the thing with this id stands.
  static void TryPingUniqueId(const std::string& uniqueId, bool closeScenarioWindows = true);
  static void TryPingMapCreatureId(const std::string& mapCreatureId,
                                   bool closeScenarioWindows = true);
};

// Tells the author what to do meanwhile. A pick ends with its scene.
class InEditor_ScenarioObjectPickHud : public engine::Component {
 public:
  void frame() override;
  void destroyed() override;
};
