#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/core/types/enums.h"

// The player's account on the server (engine/net/server.h). Every request gets exactly one answer,
// in a later frame. A sign-in only lasts until the game ends: every start has to sign in again,
// automatically if the device is linked to an account.
namespace engine::account {

ENUM(Code, Success = 0, InvalidParameters = 1000, AccountNotFound = 1001, InvalidPassword = 1008,
     NameNotAvailable = 1009, LinkedToAnotherAccount = 1011, DuplicateName = 1065,
     ServiceUnavailable = 1123, InvalidEmailOrPassword = 1142, AccountHasName = 1235,
     EmailNotAvailable = 2000, NotSignedIn = 2001, NotOffered = 2002, TooMuchStored = 2003,
     ClaimedElsewhere = 2004, AskedTooOften = 2005)

using Texts = std::map<std::string, std::string>;
using Numbers = std::map<std::string, int>;

struct Answer {
  Code code = Code::Success;
  // About the account, for requests that ask for it
  std::string id;         // public: gives access to nothing
  std::string name;       // empty: not registered
  std::string shownName;  // chosen by the player
  Texts values;
  Numbers balances;

  explicit operator bool() const { return code == Code::Success; }
  std::string codeName() const { return enumName(code); }
  std::string message() const;  // why the request failed, in English
};
using Done = std::function<void(const Answer&)>;

bool isSignedIn();
void registerUser(const std::string& email, const std::string& password, const std::string& name,
                  Done done);  // also signs in
void signIn(const std::string& email, const std::string& password, Done done);
void signInByDevice(Done done);
void signInByPlatform(const std::string& code, Done done);
void forget();  // signs out, even offline: this device gets a new secret

// While signed in
void profile(Done done);
void addName(const std::string& email, const std::string& password, const std::string& name,
             Done done);  // to an account without a name
void rename(const std::string& shownName, Done done);
void linkDevice(Done done);  // unlinks it from any other account
void unlinkDevice(Done done);

void read(const std::vector<std::string>& keys, Done done);  // missing keys are left out
void write(const Texts& values, Done done);                  // other keys are kept
void balances(Done done);                                    // of all currencies
// Changes a balance. The server performs each operation only once, so a request can be repeated if
// it is unclear whether the first one arrived.
std::string newOperation();
void adjust(const std::string& operation, const std::string& currency, int amount, Done done);
void report(const std::vector<std::pair<std::string, int>>& statistics, Done done);
// Reserves something that several devices could take, such as a gift: only the first device that
// claims a new, higher number for this name succeeds.
void claim(const std::string& name, int number, Done done);

}  // namespace engine::account
