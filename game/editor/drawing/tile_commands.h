#pragma once

#include <memory>
#include <set>
#include <vector>

#include "engine/core/types/values.h"
#include "game/editor/drawing/command.h"

class QuarrydeepMap;
struct FloorLayer;
struct QD_Tile;

// A step that changes tiles. Floor layers are stored as records, because their indices may have
// changed before the step is undone.
class TileCommand : public ICommand {
 public:
  using Cells = std::vector<engine::Int2>;
  using TileRef = std::shared_ptr<const QD_Tile>;  // null: empty cell

  void Undo() override;
  void Redo() override;

 protected:
  struct Change {
    engine::Int2 cell;
    std::shared_ptr<FloorLayer> floor;  // null: the walls
    TileRef before, after;
  };
  std::vector<Change> changes;

  // Draws a tile as the author would; null erases. Each cell is only changed once per step, so that
  // a stroke crossing itself still knows the original tiles.
  void drawInPoint(QuarrydeepMap& map, engine::Int2 cell, const TileRef& tile);
  void note(const QuarrydeepMap& map, engine::Int2 cell, int grid, TileRef before);
  // Shows the changes, starting with index `first`.
  void show(std::size_t first = 0) const;

 private:
  void write(TileRef Change::*state);
  std::set<engine::Int2> changedCells;
};

// A stroke with the brush or eraser, or a fill.
class Command_DrawTile : public TileCommand {
 public:
  static constexpr int fill = -100;  // used instead of a radius

  Command_DrawTile(engine::Int2 drawPosition, int drawRadius, TileRef newTileData);

  // To be called when the mouse has reached another cell, before executing the step again.
  void UpdateData(engine::Int2 drawPosition, int drawRadius);
  void Execute() override;
  std::string label() const override;

 private:
  static constexpr int mostFilledCells = 2048;

  void drawBrush(QuarrydeepMap& map);
  void FillFunction(QuarrydeepMap& map);

  engine::Int2 _drawPosition;
  int _drawRadius;  // side length of the square brush, in cells
  TileRef _newTileData;
};

class Command_EraseTilesSelection : public TileCommand {
 public:
  explicit Command_EraseTilesSelection(const Cells& positions);

  void Execute() override;
  std::string label() const override;

 private:
  std::set<engine::Int2> cells;
};

// Moves the selected cells on all layers.
class Command_MoveTileset : public TileCommand {
 public:
  explicit Command_MoveTileset(Cells points) : targetPoints(std::move(points)) {}

  engine::Int2 shift() const { return _shift; }
  void SetShift(engine::Int2 shift) { _shift = shift; }
  int PointsCount() const { return int(targetPoints.size()); }
  void Execute() override;
  std::string label() const override;

 private:
  void moveLayer(QuarrydeepMap& map, int grid);

  Cells targetPoints;
  engine::Int2 _shift;
};
