/*
 * Declares the console, its tabs and the state it keeps between frames. Bind gives it a session
 * and a runtime to read, and SetTestModeEnabled(false) releases both again. Rows are plain values,
 * so that a newly built list can be compared with the one on screen.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

class QD_ScenarioDebugSession;
class QD_ScenarioRuntime;
struct QD_MapDebugSettings;

// buttonOf uses the numbers as array indexes, so they must run from 0 without gaps, in the order
// of its array.
ENUM(QD_ScenarioDebugConsoleTab, Overview = 0, Trace = 1, Variables = 2, CreatureGroups = 3,
     Validation = 4)

// Shows the author of a map what the scenario does during a test.
class QD_ScenarioDebugConsoleUI : public engine::Component {
 public:
  using Tab = QD_ScenarioDebugConsoleTab;

  std::string _toggleKey = "F8";  // empty: none
  engine::Ref<engine::SceneObject> rootPanel;
  engine::Ref<engine::SceneObject> openButton;  // in the pause menu, for players without a keyboard
  engine::Ref<engine::ScrollView> scrollRect;
  engine::Ref<engine::SceneObject> contentRoot, linePrefab;
  engine::Ref<engine::Button> buttonOverview, buttonTrace, buttonVariables, buttonCreatureGroups,
      buttonValidation;
  engine::Ref<engine::Button> buttonClearTrace, buttonPause;
  engine::Ref<engine::Button> buttonClose;  // not read
  bool autoScroll = true;                   // scrolls to the end of the trace
  // In unscaled time, so a paused game does not stop the updates.
  float refreshInterval = 0.5f;
  // Counted in the translated text; the line raises values below 8 to 8.
  int validationLineMaxCollapsedChars = 96;
  engine::Colour colorInfo{0.92f, 0.92f, 0.92f, 1}, colorWarning{1, 0.85f, 0.4f, 1},
      colorError{1, 0.45f, 0.45f, 1}, colorHeader{0.75f, 0.88f, 1, 1};

  void created() override;
  void frame() override;
  // The time scale belongs to the engine and would stay at 0 after this object is gone.
  void destroyed() override { SetDebugPaused(false); }

  void Bind(const engine::Ref<QD_ScenarioDebugSession>& session,
            const engine::Ref<QD_ScenarioRuntime>& runtime);
  void SetTestModeEnabled(bool enabled);
  void ApplyTestModeDebugOptions(const QD_MapDebugSettings& debugSettings);

  void ToggleConsole();
  void OpenConsole();
  void CloseConsole();
  bool IsConsoleVisible() const;
  void SetTab(Tab tab);
  void ClearTrace();
  void ToggleDebugPause() { SetDebugPaused(!_debugPauseActive); }
  void SetDebugPaused(bool paused);
  bool IsDebugPaused() const { return _debugPauseActive; }

 private:
  struct Row {
    std::string text;
    engine::Colour colour;
    // refresh depends on this comparison, so a field that affects the display must take part in
    // it.
    friend bool operator==(const Row&, const Row&) = default;
  };
  using Rows = std::vector<Row>;

  engine::Ref<engine::Button> buttonOf(Tab tab) const;
  Rows rows() const;
  void addOverview(Rows& rows) const;
  void addTrace(Rows& rows) const;
  void addVariables(Rows& rows) const;
  void addGroups(Rows& rows) const;
  void addIssues(Rows& rows) const;
  void refresh();
  void addOpenButton();
  void shareDevices();

  engine::Ref<QD_ScenarioDebugSession> _session;
  engine::Ref<QD_ScenarioRuntime> _runtime;
  Tab _currentTab = Tab::Overview;
  // The rows from which the current lines were built.
  Rows shown_;
  double _nextRefreshUnscaled = 0;
  // Above 0 at all times, and only used to end a debug pause.
  float _timeScaleBeforeDebugPause = 1;
  // True only for a pause made here, not for one made by a menu.
  bool _debugPauseActive = false;
  engine::Ref<engine::Button> opener_;
};
