#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/unbuilt.h"
#include "game/scenario/model/records.h"

class InEditor_UI_ScenarioCreaturePickerWindow;
class InEditor_UI_ScenarioLogicRowItem;
class InEditor_UI_SpawnCreaturesPanel;
class InEditor_UI_Window;

// Lets an author edit a list of creatures in a panel of his window: that of an action or of a pool.
// All such editors share one clipboard. A window keeps its editor and binds it to whatever list it
// shows.
//
//   auto rows = std::shared_ptr<Entries>(pool, &pool->entries);  // lives as long as its pool
//   editor->Bind(rows, QD_SpawnCreatureEntryModes::RandomWeightedOne, true, false, true, true);
class QD_SpawnCreatureEntriesListEditor {
 public:
  using Entry = std::shared_ptr<QD_SpawnCreatureEntryData>;
  using Entries = QD_List<QD_SpawnCreatureEntryData>;
  using Panel = engine::Ref<InEditor_UI_SpawnCreaturesPanel>;
  using Picker = engine::Ref<InEditor_UI_ScenarioCreaturePickerWindow>;
  using Window = engine::Ref<InEditor_UI_Window>;

  // Without openEntryProperties a row has no settings of its own but count and weight.
  QD_SpawnCreatureEntriesListEditor(const Panel& panel, const std::function<Picker()>& ensurePicker,
                                    const std::function<void(const Window&)>& openSubWindow,
                                    const std::function<bool()>& getSuppress,
                                    const std::function<void()>& onChanged,
                                    const std::function<void(int index)>& openEntryProperties = {});
  QD_SpawnCreatureEntriesListEditor(const QD_SpawnCreatureEntriesListEditor&) = delete;
  QD_SpawnCreatureEntriesListEditor& operator=(const QD_SpawnCreatureEntriesListEditor&) = delete;

  // Of an empty and of a filled list; none: as before.
  void ConfigureHints(const char* emptyHint, const char* populatedHint);
  void Bind(const std::shared_ptr<Entries>& entries, QD_SpawnCreatureEntryModes entryMode,
            bool panelActive, bool readOnly, bool showWeightField, bool alwaysShowWeightField);
  void Refresh();
  void Clear();  // hides the panel

  void OnAddClicked();
  void OpenPickerForAdd();
  void OpenPickerForReplace(int index);
  void RemoveAt(int index);
  void CopyToClipboard();
  void PasteFromClipboard();
  void NotifyChanged();

  static std::string FormatSpawnEntryShortName(const std::string& prefabPath);
  static float ResolveReferenceRowWidth(const engine::Ref<engine::SceneObject>& rowsParent,
                                        const engine::Ref<engine::SceneObject>& rowPrefab);
};
