#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/scenario/model/records.h"

class InEditor_UI_ScenarioCreaturePickerWindow;
class InEditor_UI_ScenarioSpawnCreatureRowItem;
class InEditor_UI_SpawnCreaturesPanel;
class InEditor_UI_Window;

// Edits the creature list of an action or pool in a panel. All these editors share one clipboard. A
// window creates one editor, and binds it to each list that it shows.
class QD_SpawnCreatureEntriesListEditor {
 public:
  using Entry = std::shared_ptr<QD_SpawnCreatureEntryData>;
  using Entries = QD_List<QD_SpawnCreatureEntryData>;
  using Panel = engine::Ref<InEditor_UI_SpawnCreaturesPanel>;
  using Picker = engine::Ref<InEditor_UI_ScenarioCreaturePickerWindow>;
  using Window = engine::Ref<InEditor_UI_Window>;

  // Without openEntryProperties, rows only have a count and a weight.
  QD_SpawnCreatureEntriesListEditor(const Panel& panel, const std::function<Picker()>& ensurePicker,
                                    const std::function<void(const Window&)>& openSubWindow,
                                    const std::function<bool()>& getSuppress,
                                    const std::function<void()>& onChanged,
                                    const std::function<void(int index)>& openEntryProperties = {});
  QD_SpawnCreatureEntriesListEditor(const QD_SpawnCreatureEntriesListEditor&) = delete;
  QD_SpawnCreatureEntriesListEditor& operator=(const QD_SpawnCreatureEntriesListEditor&) = delete;

  // Hints for an empty and a filled list. Null keeps the current one.
  void ConfigureHints(const char* emptyHint, const char* populatedHint);
  void Bind(const std::shared_ptr<Entries>& entries, QD_SpawnCreatureEntryModes entryMode,
            bool panelActive, bool readOnly, bool showWeightField, bool alwaysShowWeightField);
  void Refresh();
  void Clear();  // also hides the panel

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

 private:
  bool isSuppressed() const { return _getSuppress && _getSuppress(); }
  bool isFull(const Entries& entries) const;
  bool showsWeight() const;
  void clearRows();
  void showRow(InEditor_UI_ScenarioSpawnCreatureRowItem& row, int index);
  void showHint();
  void openPicker(const char* title, const std::function<bool(Entries&, const std::string&)>& take);

  static QD_List<QD_SpawnCreatureEntryData> s_clipboard;

  Panel _panel;
  std::function<Picker()> _ensurePicker;
  std::function<void(const Window&)> _openSubWindow;
  std::function<bool()> _getSuppress;
  std::function<void()> _onChanged;
  std::function<void(int)> _openEntryProperties;

  std::shared_ptr<Entries> _entries;
  QD_SpawnCreatureEntryModes _entryMode = QD_SpawnCreatureEntryModes::All;
  bool _showWeightField = true, _alwaysShowWeightField = false, _readOnly = false;
  std::string _emptyHint = "Add rows with +.";
  std::string _populatedHint = "Each row is creature type and amount.";
};
