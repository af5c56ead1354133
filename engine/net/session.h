#pragma once

#include "engine/core/maths.h"
#include "engine/core/ref.h"
#include "engine/core/unbuilt.h"

// Whom this program plays with. Offline it is nobody, and this program decides everything.
namespace engine::net {

inline bool connected() { return false; }
inline bool isHost() { return false; }    // of a running session
inline bool isClient() { return false; }  // of somebody else's
inline int peers() { return 0; }          // other programs in the session
inline void leave() { UNBUILT(); }        // the session goes on without this program, or ends

// Objects that the session shares. Asked for every creature in every step.
inline bool isShared(const SceneObject&) { return false; }  // the other programs see it
inline bool decides(const SceneObject&) { return true; }    // this program's word counts for it
// For all programs in the session; offline the copy is an ordinary one.
Ref<SceneObject> spawn(const Ref<SceneObject>& model, Vec3 position, float angle = 0);
void destroy(const Ref<SceneObject>& object);

}  // namespace engine::net
