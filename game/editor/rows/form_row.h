#pragma once

#include <functional>
#include <string>

#include "engine/core/component.h"

// A row that a form removes before it is rebuilt.
class IInEditor_DynamicFormRow {
 public:
  virtual ~IInEditor_DynamicFormRow() = default;
  virtual engine::Ref<engine::SceneObject> RowRoot() const = 0;
  virtual void ReleaseBindings() = 0;  // removes all callbacks
};

// A row of a form shows values and reports changes; it changes nothing itself. It can be set up
// while hidden, and its callbacks may clear the form. Parts missing in its template are ignored.
class InEditor_UI_DynamicFormRowBase : public engine::Component, public IInEditor_DynamicFormRow {
 public:
  using Action = std::function<void()>;
  using Predicate = std::function<bool()>;
  using TextAction = std::function<void(const std::string&)>;

  engine::Ref<engine::SceneObject> RowRoot() const override;
  void ReleaseBindings() override {}

 protected:
  static void write(const engine::Ref<engine::Label>& label, const std::string& text);
  // The text shown while the field is empty.
  static void writePlaceholder(const engine::Ref<engine::TextInput>& input,
                               const std::string& text);
  // Replaces all callbacks; an empty one removes them.
  void listen(const engine::Ref<engine::Button>& button, const Action& onClick);
  void listen(const engine::Ref<engine::TextInput>& input, const TextAction& onEndEdit);
  // Shows the button if `show` is true and there is a callback. Returns whether it is shown.
  bool offer(const engine::Ref<engine::Button>& button, bool show, const Action& onClick);
};

struct InEditor_DynamicFormLayoutUtil {
  // To be called after a change of text that can change the row's height. The layout around the row
  // is updated at the end of the frame, so that long forms open quickly.
  static void RefreshRowLayout(const engine::Component& row);
};
