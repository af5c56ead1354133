#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/maps/file/map_file.h"

namespace engine {
class TextAsset;
}

enum class QD_MapBrowserSourceKind : int { Builtin = 0, LocalFile = 1 };

// A map in the list.
struct QD_MapBrowserEntry {
  std::string DisplayName;
  QDMapManifest Manifest;
  QD_MapBrowserSourceKind SourceKind = QD_MapBrowserSourceKind::Builtin;
  engine::Ref<engine::TextAsset> BuiltinAsset;
  std::string LocalPath;  // in the data folder
  std::string SourceId;   // for messages
};

// A map's row in the list.
class QD_CustomMapButtonPreview : public engine::Component {
 public:
  engine::Ref<engine::Image> _selectionImage;
  engine::Ref<engine::Picture> _selectedSprite, _defaultSprite;  // empty: no image
  engine::Ref<engine::Label> _text;

  void SetText(const std::string& mapTitle, const std::string& authorName);
  void SetSelected(bool isSelected);
};

// Lists the maps included in the game and those that players have put into its data folder. Reads
// them again each time it is opened.
class QD_InGameBrowser : public engine::Component {
 public:
  static constexpr const char* UserMapsFolder = "Quarrydeep Data/CustomMaps";

  std::vector<engine::Ref<engine::TextAsset>> _builtinMaps;
  engine::Ref<engine::SceneObject> _listContent, _mapButtonPrefab;
  engine::Ref<engine::Label> _titleText, _descriptionText;
  engine::Ref<engine::SceneObject> _rightBarContent, _detailLinePrefab;
  engine::Ref<engine::Button> _btnStart, _btnEditor;
  engine::Ref<engine::Button> _btnClose;  // not read

  void enabled() override;
  void frame() override;

  void RefreshList();
  void PlaySelectedMap();
  void OpenEditor();
  void CloseWindow();

  const std::vector<QD_MapBrowserEntry>& entries() const { return _entries; }
  // Whether the file is a backup by the editor.
  static bool IsEditorAutosaveBackup(const std::string& filePath);
  static std::string ResolveDisplayName(const QDMapText& manifestTitle,
                                        const std::string& fallback);

 private:
  void collectBuiltin();
  void collectLocal();
  void markDuplicateTitles();  // adds file names to equal titles
  void rebuildButtons();
  void addButton(int entry);
  void select(int entry);  // -1: none
  void showDetails();
  void addLine(const std::string& text);
  static void PlayMap(const std::string& qdmJson);

  std::vector<QD_MapBrowserEntry> _entries;
  std::vector<engine::Ref<engine::Button>> _mapButtons;  // in the order of `_entries`
  int selected_ = -1;
};
