#pragma once

#include <span>

#include "engine/core/types/values.h"

// Queries of the physics world, which take all earlier changes into account. Each collider is found
// once, even the caller's own. Overlapping colliders are sorted by age, oldest first.
namespace engine::physics {

enum class Triggers : int { Include, Skip };

struct Hit {
  Ref<Collider> collider;  // empty: nothing was hit
  Vec2 point, normal;
  float distance = 0;
  explicit operator bool() const { return bool(collider); }
};

Ref<Collider> atPoint(Vec2 point, LayerMask mask = LayerMask::all(), Triggers = Triggers::Include);
std::vector<Ref<Collider>> allAtPoint(Vec2 point, LayerMask mask, Triggers = Triggers::Include);
std::vector<Ref<Collider>> inCircle(Vec2 centre, float radius, LayerMask mask,
                                    Triggers = Triggers::Include);
std::vector<Ref<Collider>> inBox(Vec2 centre, Vec2 size, float angle, LayerMask mask,
                                 Triggers = Triggers::Include);
// For frequent calls: fills a buffer instead of allocating, and returns the number of entries. If
// the buffer is too short, it gets the oldest colliders.
std::size_t inCircle(Vec2 centre, float radius, LayerMask mask, Triggers triggers,
                     std::span<Collider*> found);

// Rays ignore colliders that contain their start.
Hit ray(Vec2 from, Vec2 direction, float length, LayerMask mask, Triggers = Triggers::Include);
Hit line(Vec2 from, Vec2 to, LayerMask mask, Triggers = Triggers::Include);
// Whether anything blocks a line. Faster than finding the nearest hit. Colliders on `solid` layers
// also block lines that start inside them.
bool isBlocked(Vec2 from, Vec2 to, LayerMask mask, LayerMask solid);
std::vector<Hit> rayAll(Vec2 from, Vec2 direction, float length, LayerMask mask,
                        Triggers = Triggers::Include);  // nearest first
// If the circle already touches a collider, it only hits it when moving closer.
Hit castCircle(Vec2 from, float radius, Vec2 direction, float length, LayerMask mask,
               Triggers = Triggers::Include);
// Finds what the object's own circle would hit if it moved. Colliders of the same body are ignored.
Hit castSelf(const CircleCollider& circle, Vec2 direction, float length, LayerMask mask,
             Triggers = Triggers::Include);

// Whether triggers and contacts are reported. Off for scenes that are only shown; each new game
// starts with true.
void enableContactReports(bool on);

}  // namespace engine::physics
