#pragma once

#include <functional>
#include <string>

#include "engine/core/component.h"
#include "game/maps/lists/dropdowns.h"

ENUM(QD_ScenarioPickKind, MapObject = 0, MapCreature = 1)

// Lets the author choose something on the map for a scenario window. The window is hidden until
// they have clicked on it, and then gets its id. Only one pick can be active at a time.
struct InEditor_ScenarioObjectPickSession {
  using Apply = std::function<void(const std::string& id)>;
  using Refresh = std::function<void()>;  // called at the end, even without a choice

  static bool IsActive();
  static QD_ScenarioPickKind PickKind();
  static void BeginPick(QD_MapObjectDropdownMode filterMode, const Apply& applySelection,
                        const Refresh& refreshUi);
  static void BeginPickCreature(const Apply& applySelection, const Refresh& refreshUi);
  // Returns true if the pick uses the mouse, so that the map must ignore it.
  static bool ConsumeEditorUpdateIfPicking();
  static void CancelFromToolbar();
  static void EndSession(bool restoreWindows);

  // Show the position of the thing with this id.
  static void TryPingUniqueId(const std::string& uniqueId, bool closeScenarioWindows = true);
  static void TryPingMapCreatureId(const std::string& mapCreatureId,
                                   bool closeScenarioWindows = true);
};

// Shows a hint during a pick. The pick ends with its scene.
class InEditor_ScenarioObjectPickHud : public engine::Component {
 public:
  void frame() override;
  void destroyed() override;
};
