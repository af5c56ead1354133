#pragma once

#include <vector>

#include "game/dungeon/forward.h"
#include "game/dungeon/generation/generation.h"

// A labyrinth of blocks: first a coarse one, then a finer one in the space between its paths.
class GenerateMaze : public Generation {
 public:
  // A block of the current grid. The grid begins one block away from the edge of the floor.
  struct MazeCell {
    bool isVisited = false;
    int x = 0;
    int y = 0;

    engine::Int2 corner(int size) const { return {size * (x + 1), size * (y + 1)}; }
    void ClearWalls(RoomSides clearWallsDir, Floor& floor, int size) const;
  };

  // Caches
  Grid<MazeCell> mazeCells;
  std::vector<engine::Int2> deadEnds;

  void Generate() override;
  void MapInit();
  // False: must restart.
  bool GenerateMazeFunction(engine::Int2& startPoint, engine::Int2& endPoint);
  void GenerateNext(const MazeCell* previousCell, MazeCell& currentCell, int cellSize,
                    int visitedCellsCounter);
  std::vector<MazeCell*> GetUnvisitedCells(const MazeCell& currentCell, bool ignoreCorners);
  MazeCell* GetNextUnvisitedCell(const MazeCell& currentCell);
  void ClearWalls(const MazeCell* previousCell, const MazeCell& currentCell, int cellSize);
  void CreateDestrWalls();
  void CheckDeadEnds_Maze();
  void FinilizeFloor(engine::Int2 startPoint, engine::Int2 endPoint);

 private:
  void makeBlocks(int size);
  void placeSolidBlocks();
  void joinParts();
  void moveDeadEndsToFloor();
};
