#pragma once

#include <string>

// A step in the editor's history, which owns it.
class ICommand {
 public:
  virtual ~ICommand() = default;

  // Whether the step is currently applied. Only used by some steps.
  bool isDone() const { return _isDone; }
  void isDone(bool done) { _isDone = done; }

  // Applies the step for the first time. Open steps, such as a stroke, are executed again after
  // each addition, as long as they are the last one.
  virtual void Execute() = 0;
  virtual void Redo() = 0;
  virtual void Undo() = 0;
  virtual void OnRemove() {}  // removed from the history for good

  // Returns the text for the list of steps.
  virtual std::string label() const;

 private:
  bool _isDone = false;
};

// Returns the text of a row in the list of steps, including the current time. Position -1 is the
// map before the first step.
std::string historyLabel(int position, const ICommand* step);
