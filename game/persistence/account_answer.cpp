#include "game/persistence/account_answer.h"

#include "engine/storage/texts.h"

using engine::account::Code;
using engine::texts::translate;

std::string failureText(const engine::account::Answer& failure) {
  constexpr std::pair<Code, const char*> reasons[] = {
      {Code::AskedTooOften, "Network/Debug/ErrorTooMuch"},
      {Code::NameNotAvailable, "Settings/Backend/NameTaken"},
      {Code::DuplicateName, "Settings/Backend/NameTaken"},
      {Code::AccountHasName, "Settings/Backend/NameTaken"},
      {Code::EmailNotAvailable, "Settings/Backend/EmailTaken"},
      {Code::InvalidPassword, "Settings/Backend/WrongPassword"},
      {Code::InvalidEmailOrPassword, "Settings/Backend/WrongPassword"},
      {Code::NotSignedIn, "Settings/Backend/SignInAgain"},
      {Code::NotOffered, "Settings/Backend/NoLetters"},
      {Code::TooMuchStored, "Settings/Backend/AccountFull"},
  };
  if (failure.code == Code::ServiceUnavailable) return noAnswerText();
  const auto* found =
      std::ranges::find(reasons, failure.code, &std::pair<Code, const char*>::first);
  return found == std::end(reasons)
             ? translate("Settings/Backend/UnknownError") + "\n" + failure.codeName()
             : translate(found->second);
}

std::string noAnswerText() {
  return translate("Network/Debug/ErrorConnectServer") + ".\n" +
         translate("Network/Debug/AskForServer");
}
