#pragma once

#include <string>
#include <vector>

#include "game/foundation/asset_holder.h"

// What players see and hear of a fight. Does nothing if a service, template or clip is missing.
namespace show {

// A floating text at a place in the world.
void text(engine::Vec2 at, const std::string& text, engine::Colour colour, float size = 1);
// The response to a player's action. Also shown if floating numbers are disabled.
void answer(engine::Vec2 at, const std::string& text, engine::Colour colour, float size = 1);
// Damage to a hero. It moves down, to distinguish it from damage dealt.
void wound(engine::Vec2 at, const std::string& text, engine::Colour colour, float size = 1);
// Shows the word "Dodge" in grey.
void dodge(engine::Vec2 at);
// A floating text that the other players see.
void textForPeers(engine::Vec2 at, const std::string& text, engine::Colour colour);

// A message among the notifications at the edge of the screen.
void notice(const std::string& text, engine::Colour colour, const engine::Ref<engine::Sound>& clip,
            float seconds);

// Audible within six cells.
void sound(engine::Vec2 at, const engine::Ref<engine::Sound>& clip, float volume = 1);
void sound(engine::Vec2 at, const std::vector<engine::Ref<engine::Sound>>& clips, float volume = 1,
           float delay = 0);
// Plays one of the clips at full volume, but only for players who can see the place.
void soundInView(engine::Vec2 at, const std::vector<engine::Ref<engine::Sound>>& clips);
// Plays one of the clips as if it were right below the camera.
void soundEverywhere(const std::vector<engine::Ref<engine::Sound>>& clips, float volume = 1);
// Audible everywhere, with slight variations.
void menuSound(const engine::Ref<engine::Sound>& clip);
void click();  // for buttons without their own sound

// Shakes all cameras.
void shake(float seconds, float strength);

// Creates an object that is removed after some seconds.
engine::Ref<engine::SceneObject> effect(const engine::Ref<engine::SceneObject>& model,
                                        engine::Vec3 at, double seconds, float angle = 0);
engine::Ref<engine::SceneObject> pooled(InstancePool AssetsContainerManager::*pool,
                                        engine::Component& runner, engine::Vec3 at, float seconds,
                                        float angle = 0);
// Whether the player wants to see blood.
bool showsBlood();
// Flying drops, if showsBlood().
void blood(engine::Component& runner, engine::Vec3 at, float seconds);

// Draws lightning between two points.
struct Bolts {
  int count = 3;
  float scale = 1;
  engine::Colour colour{0.2f, 0.4f, 1, 1};
};
void lightning(engine::Vec2 from, engine::Vec2 to, const Bolts& bolts);

}  // namespace show
