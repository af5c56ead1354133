/*
 * Gives a map zone its id, title, colour and trigger area, and works out where things in it can
 * stand or march. EnsureZoneIdentity is the hub: created, GetZoneId and SetZoneId go through it,
 * and it also sets up the collider and the overlay colour. It does its work once, until
 * _identityEnsured is cleared. Area queries read the bounds of colliders and renderers afresh at
 * each call, so nothing has to be refreshed when the object moves.
 */
#include "game/scenario/runtime/zone.h"

#include <algorithm>
#include <cmath>

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/storage/trimmed.h"
#include "game/combat/creature/creature.h"
#include "game/foundation/in_editor.h"
#include "game/maps/lists/catalogues.h"
#include "game/maps/placed/object_id.h"

COMPONENT(QD_ScenarioZone, _zoneId, _zoneIdUserAssigned, _zoneTitle, _zoneColor,
          _zoneVisualRenderer, _triggerEnabled, _preferColliderBounds, _fallbackAreaSize)

using engine::Rect;
using engine::Ref;
using engine::Vec2;
using engine::texts::trimmed;
using Inactive = engine::SceneObject::Inactive;

// One event for all zones, so the zone is passed along for listeners to tell which was entered.
engine::Event<Ref<QD_ScenarioZone>, Ref<Creature>> QD_ScenarioZone::OnAnyCreatureEnteredZone;

namespace {

// Widens the box to hold the bounds of each such part on the object and its children, inactive
// ones included. An empty optional means no part so far; starting from a zero rectangle would pull
// the world origin into the result.
template <class Part>
void addBounds(const engine::SceneObject& object, std::optional<Rect>& box) {
  for (const auto& part : object.getAllInChildren<Part>(Inactive::Include)) {
    const Rect own = part->bounds();
    box = !box ? own
               : Rect::between(
                     {std::min(box->min().x, own.min().x), std::min(box->min().y, own.min().y)},
                     {std::max(box->max().x, own.max().x), std::max(box->max().y, own.max().y)});
  }
}

}  // namespace

void QD_ScenarioZone::created() {
  // Cleared first, or the call below could return early and leave the id, title and collider as
  // they were.
  _identityEnsured = false;
  EnsureZoneIdentity();
  if (!isInEditor()) return;
  // EnsureZoneIdentity colours the overlay too, but not when it returns early because the object
  // has no scene yet.
  ApplyZoneVisualColor();
  SetZoneOverlayVisible(true);
}

void QD_ScenarioZone::triggerEntered(engine::Collider& other) {
  // The flag has to be checked here because SyncTriggerColliderState keeps the collider enabled
  // even when reports are off.
  if (!_triggerEnabled) return;
  if (const auto creature = other.object().getInParents<Creature>())
    OnAnyCreatureEnteredZone(this, creature);
}

// --- Identity ---

void QD_ScenarioZone::EnsureZoneIdentity() {
  // Without a scene the flag stays false, so a later call tries again.
  if (_identityEnsured || !object().scene()) return;
  const auto own = get<UniqueObjOnScene>();
  UniqueObjOnScene& id = own ? *own : object().add<UniqueObjOnScene>();
  const std::string typed(trimmed(_zoneId));
  // An id that the object already has is kept. The zone's text is used only for an object without
  // one, and a generated id only if that text is blank too.
  if (id.GetID().empty()) typed.empty() ? id.GenerateID() : id.SetID(typed);
  if (typed.empty()) _zoneId = id.GetID().empty() ? BuildReadableId() : id.GetID();
  if (trimmed(_zoneTitle).empty()) _zoneTitle = object().templateName();
  SyncTriggerColliderState();
  ApplyZoneVisualColor();
  _identityEnsured = true;
}

std::string QD_ScenarioZone::GetZoneId() {
  EnsureZoneIdentity();
  return _zoneId;
}

void QD_ScenarioZone::SetZoneId(const std::string& zoneId) {
  const auto typed = trimmed(zoneId);
  if (typed.empty()) return;
  _zoneId = typed;
  _zoneIdUserAssigned = true;
  // Makes the next call run in full, so that an object still without an id takes the new one.
  _identityEnsured = false;
  EnsureZoneIdentity();
  if (!isInEditor()) return;
  ApplyZoneVisualColor();
  SetZoneOverlayVisible(true);
}

std::string QD_ScenarioZone::GetZoneTitle() const {
  const auto title = trimmed(_zoneTitle);
  // A title equal to the template's name does not count as the zone's own, and the readable name
  // is shown instead.
  const bool isOwn = !title.empty() && title != templateOf(&object())->name;
  return isOwn ? std::string(title) : readableName(&object());
}

std::string QD_ScenarioZone::GetZoneDisplayLabel() {
  // Fetched first because this call may fill in the title that the next line reads. The result
  // looks like "North gate [zone_1a2b3c4d]".
  const std::string id = GetZoneId();
  return GetZoneTitle() + " [" + id + "]";
}

bool QD_ScenarioZone::TryGetUserConfiguredDisplayId(std::string& displayId) const {
  // A generated id does not count as configured: the caller then gets false and an empty text.
  displayId = _zoneIdUserAssigned ? trimmed(_zoneId) : std::string_view();
  return !displayId.empty();
}

std::string QD_ScenarioZone::BuildReadableId() { return "zone_" + engine::newGuid().substr(0, 8); }

// Inactive zones are ignored: they were deleted in the editor, and their ids may be used again.
void QD_ScenarioZone::EnsureZoneIdIsUniqueInScene() {
  if (trimmed(_zoneId).empty()) return;
  // Suffixes are added to the first id, not to the last attempt: if "camp" and "camp_1" are taken,
  // the result is "camp_2" and not "camp_1_2". Only _zoneId changes, not the object's own id.
  const std::string base = _zoneId;
  const auto zones = engine::findAll<QD_ScenarioZone>();
  const auto isTaken = [&] {
    return std::ranges::any_of(
        zones, [&](const auto& zone) { return zone != Ref(this) && zone->_zoneId == _zoneId; });
  };
  for (int n = 1; isTaken(); ++n) _zoneId = base + "_" + std::to_string(n);
}

// Returns the first active zone with this id, or else the first inactive one.
Ref<QD_ScenarioZone> QD_ScenarioZone::FindStableInstanceForZoneId(const std::string& zoneId) {
  Ref<QD_ScenarioZone> found;
  if (zoneId.empty()) return found;
  for (const auto& zone : engine::findAll<QD_ScenarioZone>(Inactive::Include)) {
    // GetZoneId may give an id to a zone that has none yet, so this search can change the zones it
    // visits.
    if (zone->GetZoneId() != zoneId) continue;
    if (zone->object().isActiveInHierarchy()) return zone;
    if (!found) found = zone;
  }
  return found;
}

// --- Appearance ---

void QD_ScenarioZone::SetZoneColor(engine::Colour colour) {
  // Keeps each channel from 0 to 1: 1.4 becomes 1 and -0.2 becomes 0.
  const auto channel = [](float value) { return std::clamp(value, 0.f, 1.f); };
  _zoneColor = {channel(colour.r), channel(colour.g), channel(colour.b), channel(colour.a)};
  ApplyZoneVisualColor();
}

void QD_ScenarioZone::ApplyZoneVisualColor() {
  EnsureZoneVisualRenderer();
  if (_zoneVisualRenderer) _zoneVisualRenderer->colour = _zoneColor;
}

void QD_ScenarioZone::SetZoneOverlayVisible(bool visible) {
  EnsureZoneVisualRenderer();
  if (_zoneVisualRenderer) _zoneVisualRenderer->setEnabled(visible);
}

void QD_ScenarioZone::EnsureZoneVisualRenderer() {
  // Inactive children count, so a hidden overlay is found as well. If there is none, the reference
  // stays null and the next call searches again.
  if (!_zoneVisualRenderer)
    _zoneVisualRenderer = object().getInChildren<engine::Sprite>(Inactive::Include);
}

// --- Area ---

void QD_ScenarioZone::SetTriggerColliderEnabled(bool on) {
  _triggerEnabled = on;
  SyncTriggerColliderState();
}

void QD_ScenarioZone::SyncTriggerColliderState() {
  const auto collider = GetOrCreatePrimaryCollider();
  collider->isTrigger(true);
  collider->setEnabled(true);
}

void QD_ScenarioZone::ApplyRuntimeTriggerColliderState() {
  const auto collider = GetOrCreatePrimaryCollider();
  collider->isTrigger(true);
  collider->setEnabled(_triggerEnabled);
}

Ref<engine::Collider> QD_ScenarioZone::GetPrimaryCollider() const {
  return get<engine::Collider>();
}

Ref<engine::Collider> QD_ScenarioZone::GetOrCreatePrimaryCollider() {
  // A collider of any shape on the object itself will do; a box is added only if there is none.
  if (const auto own = GetPrimaryCollider()) return own;
  return &object().add<engine::BoxCollider>();
}

bool QD_ScenarioZone::TryBuildWorldBounds(Rect& bounds) const {
  constexpr float least = 0.001f;
  std::optional<Rect> box;
  if (_preferColliderBounds) addBounds<engine::Collider>(object(), box);
  // Renderers are always added, even when colliders have given a box. A collider from 0 to 4 and a
  // sprite from -1 to 3 give -1 to 4.
  addBounds<engine::Renderer>(object(), box);
  // An area that is missing or too thin on either axis is refused, and the caller's bounds stay
  // untouched.
  if (!box || box->width <= least || box->height <= least) return false;
  bounds = *box;
  return true;
}

bool QD_ScenarioZone::TryGetRandomPoint(Vec2& point) const {
  engine::Random& dice = engine::random();
  Rect area;
  if (!TryBuildWorldBounds(area)) {
    const Vec2 scale = object().localScale();
    // Both sides must be positive: a size of 4 by 0 counts as unset. The object's scale is used
    // then, at least 0.5 per axis, so a scale of 0.2 by 3 gives 0.5 by 3.
    const bool hasSize = _fallbackAreaSize.x > 0 && _fallbackAreaSize.y > 0;
    const Vec2 size =
        hasSize ? _fallbackAreaSize : Vec2{std::max(0.5f, scale.x), std::max(0.5f, scale.y)};
    const Vec2 centre = object().position();
    area = Rect::between(centre - size / 2, centre + size / 2);
  }
  point.x = dice.range(area.min().x, area.max().x);
  point.y = dice.range(area.min().y, area.max().y);
  return true;
}

Vec2 QD_ScenarioZone::GetMarchDestinationWorld() const {
  Rect bounds;
  return TryBuildWorldBounds(bounds) ? bounds.centre() : Vec2(object().position());
}
