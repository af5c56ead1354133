#pragma once

#include <string>

#include "engine/core/component.h"
#include "game/combat/forward.h"
#include "game/maps/lists/display_id.h"

// An area of the map with an id for its scenario. It can report creatures that enter, and creatures
// can be spawned in it.
class QD_ScenarioZone : public engine::Component, public IScenarioMapObjectDisplayId {
 public:
  static engine::Event<engine::Ref<QD_ScenarioZone>, engine::Ref<Creature>>
      OnAnyCreatureEnteredZone;

  std::string _zoneId;
  bool _zoneIdUserAssigned = false;
  std::string _zoneTitle;  // empty: the object's name
  engine::Colour _zoneColor = {0.2f, 0.8f, 1, 0.35f};
  engine::Ref<engine::Sprite> _zoneVisualRenderer;
  bool _triggerEnabled = false;  // whether it reports creatures that enter
  bool _preferColliderBounds = true;
  engine::Vec2 _fallbackAreaSize;
  bool _identityEnsured = false;

  void created() override;
  void triggerEntered(engine::Collider& other) override;

  // --- Identity ---

  std::string GetZoneId();
  // An object without ids gets one, which is also used for the zone.
  void EnsureZoneIdentity();
  void SetZoneId(const std::string& zoneId);
  std::string GetZoneTitle() const;
  std::string GetZoneDisplayLabel();
  bool TryGetUserConfiguredDisplayId(std::string& displayId) const override;
  static std::string BuildReadableId();
  void EnsureZoneIdIsUniqueInScene();
  static engine::Ref<QD_ScenarioZone> FindStableInstanceForZoneId(const std::string& zoneId);

  // --- Appearance ---

  engine::Colour GetZoneColor() const { return _zoneColor; }
  void SetZoneColor(engine::Colour colour);
  void ApplyZoneVisualColor();
  void SetZoneOverlayVisible(bool visible);
  void EnsureZoneVisualRenderer();

  // --- Area ---

  bool IsTriggerColliderEnabled() const { return _triggerEnabled; }
  void SetTriggerColliderEnabled(bool on);
  void SyncTriggerColliderState();          // for the editor: always enabled
  void ApplyRuntimeTriggerColliderState();  // for the game: only enabled if needed
  engine::Ref<engine::Collider> GetPrimaryCollider() const;
  engine::Ref<engine::Collider> GetOrCreatePrimaryCollider();
  bool TryBuildWorldBounds(engine::Rect& bounds) const;
  bool TryGetZoneQueryBounds(engine::Rect& bounds) const { return TryBuildWorldBounds(bounds); }
  bool TryGetRandomPoint(engine::Vec2& point) const;  // always returns true
  engine::Vec2 GetMarchDestinationWorld() const;
};
