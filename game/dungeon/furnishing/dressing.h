// Components that decorate the tilemaps of hand-made places, or the ground around a point.
#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/furnishing/decorations.h"
#include "game/foundation/constants.h"

// Replaces its tiles by those of the land that the heroes come from.
class GenerateContextTilemap : public engine::Component {
 public:
  engine::Ref<engine::Tile> tile_Catacombs, tile_Crypt, tile_Prison, tile_Garden, tile_Hill,
      tile_Borderlands;
  std::string next;  // scene of the location; empty: the current one

  void started() override;
  void Replace(c::MapTypes location);
};

// Puts a shadow under its tiles, and lets them block light.
class GenerateShadowsUnderTilemap : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> shadowTemplate;
  bool _updateShadow = false;  // whether the tiles block light
  bool _onlyBorder = true;

  void created() override;
  void UpdateShadow();
};

// Puts a frame of four pieces around a tilemap.
class TilemapBorderGenerator : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> wallBorderTemplate;  // the left one, two cells high
  bool generateOnStart = true;
  engine::Ref<engine::Tilemap> targetTilemap;  // empty: its own
  bool bordersGenerated = false;

  void started() override;
  void GenerateBorders();
  void ForceGenerateBorders();
  void ResetBordersFlag() { bordersGenerated = false; }
  engine::Rect CalculateTilemapBounds() const;  // in world coordinates
  void CreateBorders(engine::Rect bounds);
};

// Fills the free cells around it with random things. Only for generated floors.
class SpawnObjectsAround : public engine::Component {
 public:
  int range = 3;  // half the side of the square
  std::vector<WeightedRandom_Object> containerTemplates;
  float containerChance = 0.2f;
  std::vector<WeightedRandom_Object> decorationTemplates;
  float decorationChance = 0.3f;
  std::vector<WeightedRandom_Object> creaturesTemplates;
  bool creatures_keepPositionBeh = false;  // they return to their places
  float creaturesChance = 0.15f;
  std::vector<RandomGenTile> overrideTiles;
  int overrideTilesMaxRange = 3;

  void started() override;
};
