#pragma once

#include "engine/core/types/type.h"
#include "engine/scene/scene.h"

namespace engine {

// Creates, updates and destroys the objects of scenes. For the engine only.
struct Lifecycle {
  // The state of a component, as flags.
  enum Stage : std::uint8_t {
    Created = 1,
    On = 2,  // `enabled` was called, `disabled` not yet
    Started = 4,
    Waits = 8,    // for `started`
    Listed = 16,  // in the call lists for frames or physics steps
    Gone = 32,    // destroyed; its last callbacks are still to come
    Over = 64,    // its last callbacks have run
    Ends = 128    // its last callbacks are running, or have run
  };
  // Whether the component may get callbacks now.
  static bool getsCallbacks(const Component& c) { return (c.stage_ & (On | Gone)) == On; }
  // False in scenes being unloaded, and during the last callbacks, since nothing would end the
  // routine.
  static bool canRunRoutines(const Component& c);

  // Trees. Objects are created without a place in the tree. `move` then gives them a parent or, if
  // that is null, makes them roots of a scene.
  static SceneObject& make(std::string name);
  static Component& make(SceneObject& object, const Type& type);
  static void move(SceneObject& object, SceneObject* parent, Scene* scene);
  static Ref<SceneObject> spawn(SceneObject& model, const Place* place, SceneObject* parent);
  // Adds all roots of a new scene at once.
  static void enter(Scene& scene, const std::vector<SceneObject*>& roots);

  // Activity
  static void activate(std::span<SceneObject* const> roots);
  static void deactivate(SceneObject& root);
  static void wake(std::vector<Component*>& components);
  static void switchOn(Component& component);
  static void switchOff(Component& component);

  // Ends
  static void destroy(SceneObject& object);
  static void remove(Component& component);            // calls its last callbacks now
  static void removeLater(Component& component);       // calls them later, in freeDestroyed()
  static void freeDestroyed();                         // ends and deletes what was destroyed
  static void unload(std::span<Scene* const> scenes);  // destroys all their objects

  // The passes of a frame
  struct CallList;
  static void startNew();
  static void tidyCalls();  // called before the first pass
  static void frame();
  static void lateFrame();
  static void physicsStep();
  static void focusChanged(bool hasFocus);
  static void quitting();

  // Scenes
  static Scene* activeScene();  // null while scenes change
  static bool isUnloading(const Scene& scene) { return scene.unloading_; }
  static void beginScenes();
  static bool changeScenes();  // loads and unloads as requested; true if a scene was built
  static void endScenes();

  // Searches all active objects of loaded scenes. Returns the oldest first.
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

  // Lists of live components, by class
  static void list(Component& component);
  static void unlist(Component& component);
  static void packClasses();

  friend class SceneObject;
};

}  // namespace engine
