#pragma once

// Wants a call every physics step; adds itself to the run controller's list and removes itself.
class IFixedUpdate {
 public:
  virtual ~IFixedUpdate() = default;
  virtual void FixedUpdateFunction() = 0;
};
