#pragma once

#include "engine/core/types/type.h"
#include "engine/scene/scene.h"

namespace engine {

// How objects come into a scene, live there and leave it. For the engine's own folders.
struct Lifecycle {
  // What a component has been through.
  enum Stage : std::uint8_t {
    Created = 1,
    On = 2,  // `enabled` was called, `disabled` not yet
    Started = 4,
    Waits = 8,    // for `started`
    Listed = 16,  // among those that get callbacks each frame or step
    Gone = 32,    // destroyed; its last callbacks are still to come
    Over = 64,    // they have run
    Ends = 128    // its last callbacks run now, or have run
  };
  // May get callbacks now.
  static bool lives(const Component& c) { return (c.stage_ & (On | Gone)) == On; }
  // Not in a scene that is being unloaded, nor in the last callbacks: nobody would end them.
  static bool canRunRoutines(const Component& c);

  // Trees. Objects are made bare, then moved to a parent, or to a scene's roots when that is none.
  static SceneObject& make(std::string name);
  static Component& make(SceneObject& object, const Type& type);
  static void move(SceneObject& object, SceneObject* parent, Scene* scene);
  static Ref<SceneObject> spawn(SceneObject& model, const Place* place, SceneObject* parent);
  // All roots of a new scene at once.
  static void enter(Scene& scene, const std::vector<SceneObject*>& roots);

  // Activity
  static void activate(std::span<SceneObject* const> roots);
  static void deactivate(SceneObject& root);
  static void wake(std::vector<Component*>& components);
  static void switchOn(Component& component);
  static void switchOff(Component& component);

  // Ends
  static void destroy(SceneObject& object);
  static void remove(Component& component);            // with its callbacks, now
  static void removeLater(Component& component);       // callbacks at the safe point
  static void bury();                                  // the safe point
  static void unload(std::span<Scene* const> scenes);  // their objects

  // The passes of a frame
  struct CallList;
  static void startNew();
  static void tidyCalls();  // before the first one
  static void frame();
  static void lateFrame();
  static void physicsStep();
  static void focusChanged(bool hasFocus);
  static void quitting();

  // Scenes
  static Scene* activeScene();  // none between two scenes
  static bool isUnloading(const Scene& scene) { return scene.unloading_; }
  static void beginScenes();
  static bool changeScenes();  // those that were asked for in this frame; true: one was built
  static void endScenes();

  // Among all active objects of loaded scenes; in the order in which they were made.
  static std::vector<SceneObject*> find(const std::function<bool(const SceneObject&)>& wanted);

  static Scene& makeScene(std::string name);

 private:
  static void open(const std::string& name, const std::vector<SceneObject*>& roots);
  static void close(Scene& scene);
  static void detach(SceneObject& object);
  static void setScene(SceneObject& object, Scene* scene);
  static void setIsolated(SceneObject& object, bool byParent);
  static void renumber(SceneObject& object);
  static void listCalls(Component& component);
  static void hide(SceneObject& object);
  static void show(SceneObject& object);
  static void revive(SceneObject& object);
  static void hideEnded(SceneObject& object);
  static void end(Component& component);
  static void end(SceneObject& object, std::vector<SceneObject*>& ended);
  static void endTree(SceneObject& root, std::vector<SceneObject*>& ended);
  static void free(std::vector<SceneObject*>& ended, std::vector<Component*>& removed);

  // Live components by their class
  static void list(Component& component);
  static void unlist(Component& component);
  static void packClasses();

  friend class SceneObject;
};

}  // namespace engine
