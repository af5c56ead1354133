#pragma once

#include <functional>
#include <string>
#include <utility>

#include "engine/scene/scene_object.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/forms/form_window.h"
#include "game/maps/placed/placed_settings.h"

// Shared by all previews. A preview is a hidden copy of a template, shown in the same window as
// things on the map. Closing the window writes the changes to what the preview is bound to. Only
// one preview can be open at a time.
namespace previews {

template <class Bound, class AtOpen>
struct Session {
  engine::Ref<engine::SceneObject> host;  // parent of the hidden copy; empty: closed
  Bound bound;
  std::function<void()> onChanged;
  AtOpen atOpen;

  engine::Ref<engine::SceneObject> preview() const {
    return host && host->childCount() ? host->child(0) : nullptr;
  }
  bool shows(const engine::Ref<engine::SceneObject>& target) const {
    return target && preview() == target;
  }
  bool shows(const engine::Ref<EditorProperties_Creature>& target) const {
    return target && preview() == &target->object();
  }
  void changed() const {
    const auto tell = onChanged;  // copied, because it may end the preview
    if (tell) tell();
  }
  void end() {
    if (const auto open = std::exchange(*this, {}).host) engine::destroy(open);
  }
};

using Window = engine::Ref<InEditor_UI_DynamicEditorFormWindow>;
Window creatureWindow();  // may be empty
Window objectWindow();

// Creates a parent that is invisible, cannot be selected on the map and is not saved.
engine::Ref<engine::SceneObject> makeHost(const char* name);
void closeAll();
void dropAll();  // without writing, because what they are bound to no longer exists

// Returns false and logs a warning if the template contains no creature.
bool isCreature(const std::string& path, const char* tag);
// The copy stays inactive.
engine::Ref<engine::SceneObject> copyCreature(const std::string& path,
                                              const engine::Ref<engine::SceneObject>& host);

// Makes the window's close button write the preview's changes first.
template <class Preview>
void intercept(const Window& window) {
  window->SetCloseInterceptor([] {
    Preview::SyncFromPreview();
    Preview::DisposePreview();
    return true;
  });
}

// Shows the preview in the window for creatures on the map. Ends the preview if there is no window
// or no settings.
template <class Preview>
bool showCreature(const engine::Ref<EditorProperties_Creature>& settings) {
  if (!settings || !creatureWindow()) return Preview::DisposePreview(), false;
  settings->EnsureCreatureResolved();
  intercept<Preview>(creatureWindow());
  InEditor_System::Instance->ShowProperties(settings);
  return true;
}

template <class Preview>
bool showObject(const engine::Ref<engine::SceneObject>& preview) {
  if (!objectWindow()) return Preview::DisposePreview(), false;
  intercept<Preview>(objectWindow());
  InEditor_System::Instance->ShowProperties(preview);
  return true;
}

template <class Preview>
void close(const Window& window) {
  if (!Preview::IsActive()) return;
  Preview::SyncFromPreview();
  Preview::DisposePreview();
  if (window) window->ClearCloseInterceptor();
}

}  // namespace previews
