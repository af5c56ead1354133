#pragma once

// Settings of an object that are the same in the saves of runs and in map files.
struct PlacedObjectSettings {
  bool drop = false;        // an item on the floor
  bool activeAltar = true;  // not used yet; torches: burning; doors: closed
  bool wallAsParent = false;

  // Maps; colours from 0 to 255, -1 when not set
  bool scenarioSpawnZone = false;
  bool scenarioSpawnZoneTriggerEnabled = false;
  int scenarioSpawnZoneColorR = -1;
  int scenarioSpawnZoneColorG = -1;
  int scenarioSpawnZoneColorB = -1;
  int scenarioSpawnZoneColorA = -1;
  int notMovementObstacleMode = -1;
  bool notMovementDestroyProjectiles = true;
  bool containerGuaranteedLootEnabled = false;
  int containerGuaranteedLootPickMode = 0;
  int containerGuaranteedLootFixedCount = 1;
  bool containerHpConfigured = false;
  int containerHp = 0;
  bool trapDamageConfigured = false;
  float trapDamage = 0;
  int trapDamageType = 0;
  bool trapAnimationSpeedConfigured = false;
  float trapAnimationSpeed = 1;
  bool trapRotationSpeedConfigured = false;
  float trapRotationSpeed = 0;
  bool objectSpriteColorConfigured = false;
  int objectSpriteColorR = -1;
  int objectSpriteColorG = -1;
  int objectSpriteColorB = -1;
  int objectSpriteColorA = -1;
  bool objectLightColorConfigured = false;
  int objectLightColorR = -1;
  int objectLightColorG = -1;
  int objectLightColorB = -1;
  int objectLightColorA = -1;
};
