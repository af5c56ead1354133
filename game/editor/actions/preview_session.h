#pragma once

#include <functional>
#include <utility>

#include "engine/scene/scene_object.h"
#include "game/editor/forms/form_window.h"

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
  void changed() const {
    if (onChanged) onChanged();
  }
};

using Window = engine::Ref<InEditor_UI_DynamicEditorFormWindow>;
Window creatureWindow();  // or none
Window objectWindow();

// Nobody sees the host, finds it on the map or saves it.
engine::Ref<engine::SceneObject> makeHost(const char* name);
void closeAll();

// The window's close button then writes the preview back before it closes.
template <class Preview>
void intercept(const Window& window) {
  window->SetCloseInterceptor([] {
    Preview::SyncFromPreview();
    Preview::DisposePreview();
    return true;
  });
}

template <class Preview>
void close(const Window& window) {
  if (!Preview::IsActive()) return;
  Preview::SyncFromPreview();
  Preview::DisposePreview();
  if (window) window->ClearCloseInterceptor();
}

}  // namespace previews
