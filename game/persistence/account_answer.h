#pragma once

#include "engine/platform/account.h"
#include "game/persistence/backend_login.h"

// For the player: what has happened, and what he can do about it.
std::string reasonOf(const engine::account::Answer& failure);
std::string silenceOfServer();

// Whoever has signed out meanwhile hears no more answers.
inline engine::account::Done whileHeLives(BackendLogin* login, engine::account::Done done) {
  return [login = engine::Ref<BackendLogin>(login), done](const engine::account::Answer& answer) {
    if (login) done(answer);
  };
}
