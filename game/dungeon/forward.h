/*
 * Lets headers name these types in pointers and references without including their definitions.
 */
#pragma once
class Container;
class Floor;
class GameManager;
class Generation;
class GenerationManager;
class PalaceRoom;
class QD_Tile_Asset;
class Spawner;
class UO_Shop;
class UsableObject;
class WorldGrid;
/* The definition must repeat the int base. */
enum class GuaranteedLootPickMode : int;
struct DeadCharacterData;
struct FloorLight;
