#pragma once

#include <string>

namespace engine {
class Batch;
class CameraView;
}  // namespace engine

// What each facility of the engine does in a frame. frame.cpp calls these in its order; the
// folder that a step is named after has its body.
namespace engine::steps {

// A game begins; Game::current() has its options. In this order:
void openContent();   // assets: what lies under content/, texts too
void openStore();     // storage
void openPictures();  // render: offers baked pictures as resources; no window yet
void openSounds();    // audio: offers baked sounds

// Window and devices
void pollWindow();      // platform: events of the window; tells the input
void readDevices();     // input: this frame's presses
void deliverAnswers();  // platform: those of web servers that have arrived
void answerServices();  // platform: those of its game services
void hearPlayers();     // net: what other programs of the session have sent

// In each physics step
void stepBegins();  // physics: whatever moves until it ends is drawn on its way
void stepEnds();
void animatePhysics(float delta);  // animation: animators in physics mode
void movePathAgents(float delta);  // physics
void simulate(float delta);        // physics: bodies move
void reportContacts();             // physics: triggers and contacts

// Before the frame's callbacks
void pointAtColliders();  // input: pointer events on colliders
void runInterface();      // ui: pointer, text fields, selection, submit

// After them
void tellPlayers();                                // net: what has changed here
void runTweens(float delta, float unscaledDelta);  // animation
void animate(float delta, float unscaledDelta);    // animation: all other animators
void rebuildTilemaps();                            // physics: tile colliders, walk grids
void layOutInterface();                            // ui
void advanceParticles(float delta);                // render
void playSounds();                                 // audio
void draw();                                       // render; nothing without a window
void drawInWorld(const CameraView&, Batch&);       // ui: over a camera's picture, in cells
void drawInterface(Batch&);                        // ui: over everything, in pixels
void flushStore();                                 // storage: when it was asked for
void saveScreenshot(const std::string& file);      // render: the last frame as PNG

// A new game begins in the same program, as in tests: everything is forgotten.
void forgetPhysics();
void forgetAnimation();
void forgetTweens();  // by forgetAnimation
void forgetInterface();
void forgetInput();
void forgetAudio();
void forgetRender();
void forgetStore();
void forgetNet();
void forgetAccount();
void forgetServices();
void forgetPlayers();

}  // namespace engine::steps
