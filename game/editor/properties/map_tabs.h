#pragma once

#include <functional>
#include <memory>

#include "game/editor/forms/form_window.h"
#include "game/editor/properties/map_draft.h"

// The tabs of a map's properties. Each fills the form with a part of the draft, which it changes
// immediately. If a change needs other rows, it requests a refresh of the tab.
struct MapPropertiesTabs {
  using Form = InEditor_UI_DynamicEditorFormWindow;
  using Draft = MapPropertiesDraft;
  using Action = std::function<void()>;

  struct Calls {
    Action onDraftMutated, requestTabRefresh;
  };
};

struct QD_MapPropertiesGeneralTabUi : MapPropertiesTabs {
  static void Build(Form& form, Draft& draft, const Calls& calls);
};
struct QD_MapPropertiesStartTabUi : MapPropertiesTabs {
  static void Build(Form& form, Draft& draft, const Calls& calls);
};
struct QD_MapPropertiesEnvironmentTabUi : MapPropertiesTabs {
  static void Build(Form& form, Draft& draft, const Calls& calls);
};
struct QD_MapPropertiesRulesTabUi : MapPropertiesTabs {
  static void Build(Form& form, Draft& draft, const Calls& calls);
};
struct QD_MapPropertiesDebugTabUi : MapPropertiesTabs {
  static void Build(Form& form, Draft& draft, const Calls& calls);
};
struct QD_MapPropertiesEditorsTabUi : MapPropertiesTabs {
  static void Build(Form& form, const std::shared_ptr<QuarrydeepMap>& map);
};
