#pragma once

#include <span>

#include "engine/core/types/values.h"

// Questions to the physics world. They see every change made before them. Each collider is one
// result, the asker's own included; overlaps come in the order in which colliders were made.
namespace engine::physics {

enum class Triggers : int { Include, Skip };

struct Hit {
  Ref<Collider> collider;  // none: nothing was hit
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
// Without allocation, for what runs often: fills the buffer, the oldest ones if it is too short,
// and tells how many entries it has now.
std::size_t inCircle(Vec2 centre, float radius, LayerMask mask, Triggers triggers,
                     std::span<Collider*> found);

// A ray does not report a collider that holds its start.
Hit ray(Vec2 from, Vec2 direction, float length, LayerMask mask, Triggers = Triggers::Include);
Hit line(Vec2 from, Vec2 to, LayerMask mask, Triggers = Triggers::Include);
// Whether something stands on the way, for less than a ray that finds the nearest. What is `solid`
// is also in the way of a line that begins in it.
bool isBlocked(Vec2 from, Vec2 to, LayerMask mask, LayerMask solid);
std::vector<Hit> rayAll(Vec2 from, Vec2 direction, float length, LayerMask mask,
                        Triggers = Triggers::Include);  // nearest first
// A circle that touches something already meets it only when it moves closer.
Hit castCircle(Vec2 from, float radius, Vec2 direction, float length, LayerMask mask,
               Triggers = Triggers::Include);
// Moves the object's own circle ahead and tells what it would meet. Colliders of its body are not
// in its way.
Hit castSelf(const CircleCollider& circle, Vec2 direction, float length, LayerMask mask,
             Triggers = Triggers::Include);

// Off: nobody is told who touches whom, as where a scene is only looked at. On until then.
void tellsOfContacts(bool on);

}  // namespace engine::physics
