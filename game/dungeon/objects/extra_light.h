#pragma once

#include "engine/core/component.h"

// A light that is only on with the option for more lights.
class OtherLight_Enabled : public engine::Component {
 public:
  engine::Ref<engine::Light> _light;

  void enabled() override;
};
