#pragma once

#include <functional>
#include <string>
#include <utility>

#include "engine/scene/scene_object.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/forms/form_window.h"
#include "game/maps/placed/placed_settings.h"

// What all previews share: a hidden copy of a template, shown in the window that placed things
// have. Closing it writes into whatever the preview is bound to. Only one preview is open at a
// time.
namespace previews {

template <class Bound, class AtOpen>
struct Session {
  engine::Ref<engine::SceneObject> host;  // of the hidden copy; none: closed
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
    const auto tell = onChanged;  // it may end the preview
    if (tell) tell();
  }
  void end() {
    if (const auto open = std::exchange(*this, {}).host) engine::destroy(open);
  }
};

using Window = engine::Ref<InEditor_UI_DynamicEditorFormWindow>;
Window creatureWindow();  // or none
Window objectWindow();

// Nobody sees the host, finds it on the map or saves it.
engine::Ref<engine::SceneObject> makeHost(const char* name);
void closeAll();
void dropAll();  // without writing: what they are bound to is gone

// False, and a line in the log: the template holds no creature.
bool isCreature(const std::string& path, const char* tag);
// Creatures stay asleep.
engine::Ref<engine::SceneObject> copyCreature(const std::string& path,
                                              const engine::Ref<engine::SceneObject>& host);

// The window's close button then writes the preview back before it closes.
template <class Preview>
void intercept(const Window& window) {
  window->SetCloseInterceptor([] {
    Preview::SyncFromPreview();
    Preview::DisposePreview();
    return true;
  });
}

// In the window that placed ones have. Without that, or without settings, there is no preview.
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
