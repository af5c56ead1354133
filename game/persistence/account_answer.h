#pragma once

#include "engine/platform/account.h"
#include "game/persistence/backend_login.h"

// Returns a text for the player about the failure and what he can do.
std::string failureText(const engine::account::Answer& failure);
std::string noAnswerText();

// Ignores answers that arrive after `login` was destroyed, as when the player signs out.
inline engine::account::Done whileAlive(BackendLogin* login, engine::account::Done done) {
  return [login = engine::Ref<BackendLogin>(login), done](const engine::account::Answer& answer) {
    if (login) done(answer);
  };
}
