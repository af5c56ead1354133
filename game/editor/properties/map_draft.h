/*
 * Holds everything that the map properties window shows and edits, apart from the editor's own
 * state, so that nothing reaches the map until it is applied. The window keeps two of these, the
 * edited draft and a baseline, and compares them to find unsaved changes.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/ref.h"
#include "game/maps/file/map_file.h"
#include "game/maps/file/settings.h"

class InEditor_Manager;
class QuarrydeepMap;

// A draft of a map's properties, used while editing them.
struct MapPropertiesDraft {
  std::string Title = "Untitled";
  std::string Description;
  std::string Author;
  std::string BaseLanguage = "ru";
  // One text for a single input row; commas and semicolons both separate tags.
  std::string TagsCsv;
  std::string Difficulty;  // empty: not set
  std::optional<int> EstimatedMinutes;

  // Read-only
  std::string MapId;
  std::string CreatedAtUtc;
  std::string UpdatedAtUtc;
  int Width = 0;
  int Height = 0;
  int LayersCount = 0;
  // Not filled when loading, so it stays at the current version of the format.
  int FormatVersion = QDMapFile::CurrentFormatVersion;

  QD_MapScenarioSettings MapSettings;  // a copy

  using Editor = engine::Ref<InEditor_Manager>;
  using Map = std::shared_ptr<QuarrydeepMap>;
  static MapPropertiesDraft LoadFromEditorState(const Editor& manager, const Map& map);
  void ApplyToEditorState(const Editor& manager, const Map& map);
  void PrepareEditableSnapshot();
  MapPropertiesDraft Clone() const;
  bool ContentEquals(const MapPropertiesDraft& other) const;  // only compares what can be edited

  static std::string NormalizeManifestTitle(const std::string& title);
  static std::string NormalizeManifestBaseLanguage(const std::string& language);
  static std::string TagsListToCsv(const std::vector<std::string>& tags);
  static std::vector<std::string> ParseTagsCsv(const std::string& csv);
  static std::string NormalizeTagsCsv(const std::string& csv);
};
