#pragma once

#include <deque>
#include <string>

#include "engine/core/component.h"
#include "engine/core/types/enums.h"

class ICommand;

namespace engine {
class RecyclingList;
}

// A row in the list of steps. A click undoes or redoes all steps up to this one.
class InEditorConsole_HistoryButton : public engine::Component {
 public:
  NESTED_ENUM(ButtonState, activeStep = 0, currentStep = 1, undoStep = 2)

  engine::Ref<engine::Button> _btn_selectStep;
  engine::Ref<engine::Label> _tmp_description;

  void Initialize(const std::string& description, int index);
  int GetCommandIndex() const { return _commandIndex; }  // -1: the map before the first step
  void UpdateState(ButtonState state);
  void ButtonAction_SelectThisStep();

 private:
  std::string _description;
  int _commandIndex = -1;
};

// The editor's text panel at the bottom. Shows the log, or the steps that can be undone.
class InEditor_Console : public engine::Component {
 public:
  NESTED_ENUM(ConsoleMods, debugLog = 0, undoHistory = 1)
  NESTED_ENUM(ConsoleStates, Hidded = 0, TwoLines = 1, ManyLines = 2, FullScreen = 3)

  static engine::Ref<InEditor_Console> Instance;  // empty: the editor is closed

  int maxConsoleLines = 50;
  engine::Ref<engine::RectTransform> consoleRect;     // slides up and down
  engine::Ref<engine::SceneObject> logView;           // visible in debugLog mode
  engine::Ref<engine::SceneObject> consoleContainer;  // contains its lines, newest first
  engine::Ref<engine::SceneObject> consoleLinePrefab;
  engine::Ref<engine::RecyclingList> historyList;  // visible in undoHistory mode
  engine::Ref<engine::SceneObject> btn_changeState_up, btn_changeState_down;
  engine::Ref<engine::Button> btn_debugLog, btn_undoHistory;

  void created() override;
  void started() override;
  void destroyed() override;

  ConsoleMods CurrentConsoleMod() const { return _curMod; }
  // Adds a line at the top. If `addToConsole` is set, the line is kept, to be shown again later.
  void DebugLine(const std::string& line, bool addToConsole);
  void ClearConsole();
  void ChangeConsoleMod(int index);
  void ChangeConsoleSize(bool up);

  // To be called after changes of the history
  void AddHistoryItem(const ICommand& command);
  void RemoveHistoryItem(int index);
  void UpdateHistoryState();
  void RebuildHistoryFromManager();

 private:
  void showMod();
  void resizeTo(ConsoleStates state);
  engine::Routine SwipeConsoleRect(float targetY);
  void showCurrentStep();
  void fillHistoryRow(engine::SceneObject& row, int place);

  ConsoleMods _curMod = ConsoleMods::debugLog;
  ConsoleStates _curState = ConsoleStates::TwoLines;
  std::deque<std::string> logsList;  // oldest first
  engine::RoutineHandle sliding;
};
