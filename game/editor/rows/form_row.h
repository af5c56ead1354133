#pragma once

#include <functional>
#include <string>

#include "engine/core/component.h"

// Whatever a form clears away before it is built anew.
class IInEditor_DynamicFormRow {
 public:
  virtual ~IInEditor_DynamicFormRow() = default;
  virtual engine::Ref<engine::SceneObject> RowRoot() const = 0;
  virtual void ReleaseBindings() = 0;  // drops all listeners and callbacks
};

// A row of a form shows values and reports what the author does; it changes nothing itself. It can
// be set up while it is hidden, and a callback may clear the whole form. Parts that its template
// lacks are passed over.
class InEditor_UI_DynamicFormRowBase : public engine::Component, public IInEditor_DynamicFormRow {
 public:
  using Action = std::function<void()>;
  using Predicate = std::function<bool()>;
  using TextAction = std::function<void(const std::string&)>;

  engine::Ref<engine::SceneObject> RowRoot() const override;
  void ReleaseBindings() override {}

 protected:
  static void write(const engine::Ref<engine::Label>& label, const std::string& text);
  // Of a field that shows nothing.
  static void writePlaceholder(const engine::Ref<engine::TextInput>& input,
                               const std::string& text);
  // Its only listener; none: nobody listens.
  void listen(const engine::Ref<engine::Button>& button, const Action& onClick);
  void listen(const engine::Ref<engine::TextInput>& input, const TextAction& onEndEdit);
  // Shows it only with a handler, and tells whether it does.
  bool offer(const engine::Ref<engine::Button>& button, bool show, const Action& onClick);
};

struct InEditor_DynamicFormLayoutUtil {
  // After a change of text that can change the row's height. What lies around the row follows at
  // the end of the frame, so that long forms open quickly.
  static void RefreshRowLayout(const engine::Component& row);
};
