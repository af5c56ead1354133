#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/editor/actions/binding.h"

class InEditor_UI_DynamicEditorFormWindow;
class InEditor_UI_ScenarioWindow;
class QuarrydeepMap;

// What the variables belong to; parts of it may be missing.
struct VariableOwners {
  std::shared_ptr<QuarrydeepMap> map;
  std::shared_ptr<QD_TriggerData> localTrigger;
  engine::Ref<InEditor_UI_ScenarioWindow> scenarioWindow;

  static VariableOwners current();
  QD_ScenarioData* scenario() const;
};

// The rows of a window that link a row of a spawn list with a variable. What the author chooses is
// kept by the window, and must live as long; the row changes once he presses the button.
template <class Row>
struct VariableLink {
  using Ids = std::vector<std::string>;
  using Save = std::function<void(const std::string& id, bool isNew, const Ids& known)>;

  enum Target : int { Existing, New };

  std::shared_ptr<Row> row;
  VariableOwners owners;
  int& target;
  std::string& id;
  QD_VariableScopes& scope;
  std::function<void()> refresh;  // builds the rows anew

  void addRows(InEditor_UI_DynamicEditorFormWindow& window, const Save& pressed) const;
  void save(const std::string& variableId, bool isNew, const Ids& known) const;

 private:
  void addVariable(InEditor_UI_DynamicEditorFormWindow& window, const Ids& known) const;
  void addButtons(InEditor_UI_DynamicEditorFormWindow& window, const Ids& known,
                  const Save& pressed) const;
  void changed(const std::string& linked) const;
};
