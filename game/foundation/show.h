#pragma once

#include <string>
#include <vector>

#include "game/foundation/asset_holder.h"

// What players see and hear of a fight. Each does nothing where its service, template or clip is
// missing.
namespace show {

// A text that floats up from a point of the world.
void text(engine::Vec2 at, const std::string& text, engine::Colour colour, float size = 1);
// To what a player has pressed: he sees it without floating numbers, too.
void answer(engine::Vec2 at, const std::string& text, engine::Colour colour, float size = 1);
// What a hero suffers: it falls to his feet, so that nobody takes it for his own blow.
void wound(engine::Vec2 at, const std::string& text, engine::Colour colour, float size = 1);
// "Dodge", in grey.
void dodge(engine::Vec2 at);
// A floating text for the other players.
void textForPeers(engine::Vec2 at, const std::string& text, engine::Colour colour);

// A line among the notifications at the screen's edge.
void notice(const std::string& text, engine::Colour colour, const engine::Ref<engine::Sound>& clip,
            float seconds);

// Heard within six cells.
void sound(engine::Vec2 at, const engine::Ref<engine::Sound>& clip, float volume = 1);
void sound(engine::Vec2 at, const std::vector<engine::Ref<engine::Sound>>& clips, float volume = 1,
           float delay = 0);
// One of them, at full volume for whoever has the place in view. Friends may fight far away.
void soundInView(engine::Vec2 at, const std::vector<engine::Ref<engine::Sound>>& clips);
// One of them, heard as if it happened under the camera.
void soundEverywhere(const std::vector<engine::Ref<engine::Sound>>& clips);
// Heard everywhere, each time a little different.
void menuSound(const engine::Ref<engine::Sound>& clip);
void click();  // of a button without a sound of its own

// All cameras.
void shake(float seconds, float strength);

// A copy that goes after some seconds.
engine::Ref<engine::SceneObject> effect(const engine::Ref<engine::SceneObject>& model,
                                        engine::Vec3 at, double seconds, float angle = 0);
engine::Ref<engine::SceneObject> pooled(InstancePool AssetsContainerManager::*pool,
                                        engine::Component& runner, engine::Vec3 at, float seconds,
                                        float angle = 0);
// Whether the player wants to see any.
bool showsBlood();
// Drops that fly, if he does.
void blood(engine::Component& runner, engine::Vec3 at, float seconds);

// The lightning between two points.
struct Bolts {
  int count = 3;
  float scale = 1;
  engine::Colour colour{0.2f, 0.4f, 1, 1};
};
void lightning(engine::Vec2 from, engine::Vec2 to, const Bolts& bolts);

}  // namespace show
