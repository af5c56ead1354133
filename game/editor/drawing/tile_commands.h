#pragma once

#include <memory>
#include <set>
#include <vector>

#include "engine/core/types/values.h"
#include "game/editor/drawing/command.h"

class QuarrydeepMap;
struct FloorLayer;
struct QD_Tile;

// A step that changes tiles. It knows a floor by its record: the number can belong to another one
// by the time at which the step is undone, or to none.
class TileCommand : public ICommand {
 public:
  using Cells = std::vector<engine::Int2>;
  using TileRef = std::shared_ptr<const QD_Tile>;  // none: an empty cell

  void Undo() override;
  void Redo() override;

 protected:
  struct Change {
    engine::Int2 cell;
    std::shared_ptr<FloorLayer> floor;  // none: the walls
    TileRef before, after;
  };
  std::vector<Change> changes;

  // Draws as the author would; no tile erases. A step changes each cell once, so that a stroke
  // which comes back remembers what lay there at first.
  void drawInPoint(QuarrydeepMap& map, engine::Int2 cell, const TileRef& tile);
  void note(const QuarrydeepMap& map, engine::Int2 cell, int grid, TileRef before);
  // Shows the changes from this one on.
  void show(std::size_t first = 0) const;

 private:
  void write(TileRef Change::*state);
  std::set<engine::Int2> changedCells;
};

// A stroke of the brush or the eraser, from press to release, or a fill.
class Command_DrawTile : public TileCommand {
 public:
  static constexpr int fill = -100;  // in place of a radius

  Command_DrawTile(engine::Int2 drawPosition, int drawRadius, TileRef newTileData);

  // The mouse is over another cell now: execute it again.
  void UpdateData(engine::Int2 drawPosition, int drawRadius);
  void Execute() override;
  std::string label() const override;

 private:
  static constexpr int mostFilledCells = 2048;

  void drawBrush(QuarrydeepMap& map);
  void FillFunction(QuarrydeepMap& map);

  engine::Int2 _drawPosition;
  int _drawRadius;  // the brush is a square of so many cells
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

// Moves the selected cells with all that they have, on every layer.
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
