/*
 * Lets headers name these types without including their definitions; the enum's fixed underlying
 * type makes it usable by value.
 */
#pragma once
class QD_CharacterReviveUtility;
class QD_NotMovementZone;
enum class QD_NotMovementObstacleMode : int;
