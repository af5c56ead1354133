#pragma once

#include <string>

namespace engine {
class Batch;
class CameraView;
}  // namespace engine

// What each part of the engine does in a frame, in the order of frame.cpp. The comment after a step
// begins with the folder that defines it.
namespace engine::steps {

// Called in this order when a game starts. Game::current() already has its options.
void openContent();   // assets: files under content/, with texts
void openStore();     // storage
void openPictures();  // render: registers baked pictures; no window yet
void openSounds();    // audio: registers baked sounds

// Window and devices
void pollWindow();          // platform: window events, some of them for the input
void readDevices();         // input: this frame's presses
void deliverAnswers();      // platform: responses of web servers
void answerServices();      // platform: responses of the game services
void receiveFromPlayers();  // net: messages from the other games of the session

// In each physics step
void beginStep();  // physics: until endStep, movements are smoothed for drawing
void endStep();
void animatePhysics(float delta);  // animation: animators in physics mode
void movePathAgents(float delta);  // physics
void simulate(float delta);        // physics: moves bodies
void reportContacts();             // physics: triggers and contacts

// Before the frame's callbacks
void pointAtColliders();  // input: pointer events on colliders
void runInterface();      // ui: pointer, text fields, selection, submit

// After the frame's callbacks
void sendToPlayers();                              // net: sends local changes
void runTweens(float delta, float unscaledDelta);  // animation
void animate(float delta, float unscaledDelta);    // animation: all other animators
void rebuildTilemaps();                            // physics: tile colliders, walk grids
void layOutInterface();                            // ui
void advanceParticles(float delta);                // render
void playSounds();                                 // audio
void draw();                                       // render; nothing without a window
void drawInWorld(const CameraView&, Batch&);       // ui: over a camera's picture, in cells
void drawInterface(Batch&);                        // ui: over everything, in pixels
void flushStore();                                 // storage: if requested
void saveScreenshot(const std::string& file);      // render: the last frame as PNG

// Reset everything for another game in the same program, as in tests.
void forgetPhysics();
void forgetAnimation();
void forgetTweens();  // called by forgetAnimation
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
