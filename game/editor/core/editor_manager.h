#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/items/forward.h"

class InEditor_Tile;
class QuarrydeepMap;

// The map that is open in the editor, and what is drawn with.
class InEditor_Manager : public engine::Component {
 public:
  static engine::Ref<InEditor_Manager> Instance;  // none: the editor is closed

  std::shared_ptr<QuarrydeepMap> CurrentMap;

  // The manifest of the open map
  std::string MapManifestId;
  std::string MapManifestTitle = "Untitled";
  std::string MapManifestDescription;
  std::string MapManifestAuthor;
  std::string MapManifestBaseLanguage = "ru";
  std::vector<std::string> MapManifestTags;
  std::optional<std::string> MapManifestDifficulty;
  std::optional<int> MapManifestEstimatedMinutes;
  std::string MapCreatedAtUtc;
  std::string MapUpdatedAtUtc;

  // What is placed stands below these
  engine::Ref<engine::SceneObject> ObjectsParent;
  engine::Ref<engine::SceneObject> PrefabsParent;  // free templates
  engine::Ref<engine::SceneObject> CreaturesParent;
  engine::Ref<engine::SceneObject> ItemsParent;  // its first child is the editor's own

  // The palettes; `check` tells which templates and items they lack
  using Templates = std::vector<engine::Ref<engine::SceneObject>>;
  using Items = std::vector<engine::Ref<SO_Item>>;
  Templates ObjectsSystem;  // markers and the like
  Templates ObjectsContainers, ObjectsEnvironment, ObjectsTraps, ObjectsInteractive;
  Templates ObjectsLighting, ObjectsSpecial, ObjectsOther;
  Templates ObjectsDecorations;  // those of PrefabsDatabase, in its order
  Templates AllMobsList;
  Templates ItemsCoinsAndSpheres;
  Items ItemsHead, ItemsBody, ItemsWeapon, ItemsSecondHand, ItemsRing;
  Items ItemsUsable, ItemsArtifact, ItemsPassive, ItemsKey, ItemsOther;

  // What the next stroke draws
  TilesType _tilesMod = TilesType::Floor;
  int _tileFloorLayer = 0;
  std::vector<std::shared_ptr<const QD_Tile>> _tilesList;  // the palette
  engine::Ref<engine::Toggle> tgl_drawOverOtherLayers;
  engine::Ref<engine::Toggle> tgl_drawOverWalls;

  bool DebugMessages = false;

  void created() override;

  TilesType GetTilesMod() const { return _tilesMod; }
  int TileLayerIndex() const { return _tileFloorLayer; }
  bool isDrawOverOtherLayers() const;
  bool isDrawOverWalls() const;
  const std::vector<std::shared_ptr<const QD_Tile>>& GetAllQdTiles() const { return _tilesList; }
  static engine::Ref<InEditor_Tile> CreateLegacyTileFromQdTile(
      const std::shared_ptr<const QD_Tile>& source);
};
