#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/core/component.h"
#include "game/dungeon/objects/guaranteed_loot.h"

// A row in the editor's lists, with buttons to open, edit and delete its entry. It only calls the
// given functions. Parts that are missing in its template are ignored.
class InEditor_UI_ScenarioLogicRowItem : public engine::Component {
 public:
  using Action = std::function<void()>;
  using Icon = engine::Ref<engine::Picture>;

  engine::Ref<engine::Label> txt_summary;
  engine::Ref<engine::Button> btn_open, btn_properties, btn_delete;
  engine::Ref<engine::Image> img_icon;

  void Setup(const std::string& summaryText, engine::Colour summaryColor, const Action& onOpen,
             const Action& onDelete, const Icon& icon = {});
  void SetPropertiesButton(const Action& onProperties);  // empty: hides the button
  void SetPropertiesButtonVisible(bool visible);
  engine::Ref<engine::Button> ResolvePropertiesButton();
  engine::Ref<engine::RectTransform> OpenButtonRect() const;
  void SetOpenButtonVisible(bool visible);
  void SetDeleteButtonVisible(bool visible);
  void SetIconTint(engine::Colour tint);

  static float GetReferenceRowWidth(const engine::Ref<engine::SceneObject>& rowPrefab);
  // Returns the width for rows in this list, or the template's while the list has none.
  static float GetReferenceRowWidth(const engine::Ref<engine::SceneObject>& list,
                                    const engine::Ref<engine::SceneObject>& rowPrefab);
};

// A row with number fields. Typed numbers are limited before they are reported.
class InEditor_UI_ScenarioSpawnCreatureRowItem : public InEditor_UI_ScenarioLogicRowItem {
 public:
  using Columns = QD_ContainerLootTableColumnVisibility;
  using NumberAction = std::function<void(int)>;

  static constexpr int leastCount = 1, mostCount = 99;
  static constexpr int leastWeight = 1, mostWeight = 9999;
  static constexpr int mostCost = 9999;

  engine::Ref<engine::SceneObject> _countFieldRoot;
  engine::Ref<engine::TextInput> _countInput;
  engine::Ref<engine::SceneObject> _weightFieldRoot;
  engine::Ref<engine::TextInput> _weightInput;

  // A spawned object or creature. Without `columnVisibility`, it shows the count, and the weight if
  // there is a callback for it.
  struct Entry {
    std::string summaryWithoutCount;
    engine::Colour summaryColor{1, 1, 1, 1};
    int count = 1;
    Icon icon;
    bool showOpenButton = true;
    Action onOpen, onDelete;
    NumberAction onCountCommitted;
    Action onProperties;
    bool showPropertiesButton = false;
    bool showWeight = false;
    int weight = 1;
    NumberAction onWeightCommitted;
    std::optional<Columns> columnVisibility;
  };
  void ConfigureAsSpawnEntryRow(const Entry& entry, bool applyTableLayout);
  void ConfigureAsSpawnCreatureEntryRow(const Entry& entry);
  void ConfigureAsSpawnObjectEntryRow(const Entry& entry);  // without a weight

  // For buttons of menus.
  void ConfigureAsCustomMenuButtonRow(const std::string& richSummary, engine::Colour summaryColor,
                                      bool showCostField, int costAmount, const Icon& icon,
                                      engine::Colour iconTint, const Action& onOpen,
                                      const Action& onDelete,
                                      const NumberAction& onCostAmountCommitted);

  void ApplyTableLayout();
  void RefreshTableLayout() { ApplyTableLayout(); }

 private:
  Columns _columnVisibility;
  bool _rowShowsWeight = false, _rowShowsCount = false;
};
