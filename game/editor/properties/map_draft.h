#pragma once

#include <optional>
#include <string>

#include "game/maps/file/map_file.h"
#include "game/maps/file/settings.h"

// A map's properties while its author edits them.
struct MapPropertiesDraft {
  std::string Title = "Untitled";
  std::string Description;
  std::string Author;
  std::string BaseLanguage = "ru";
  std::string TagsCsv;
  std::string Difficulty;  // empty: none
  std::optional<int> EstimatedMinutes;

  // Only shown
  std::string MapId;
  std::string CreatedAtUtc;
  std::string UpdatedAtUtc;
  int Width = 0;
  int Height = 0;
  int LayersCount = 0;
  int FormatVersion = QDMapFile::CurrentFormatVersion;

  QD_MapScenarioSettings MapSettings;  // the draft's own
};
