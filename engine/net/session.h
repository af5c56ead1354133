#pragma once

// Whom this program plays with. Offline it is nobody, and this program decides everything.
namespace engine::net {

inline bool connected() { return false; }
inline bool isHost() { return false; }    // of a running session
inline bool isClient() { return false; }  // of somebody else's
inline int peers() { return 0; }          // other programs in the session

}  // namespace engine::net
