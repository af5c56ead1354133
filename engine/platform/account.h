#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/core/types/enums.h"

// The player's account on the server (engine/net/server.h). Every question gets one answer, in a
// later frame; no frame waits for it. Who is signed in is known to this program alone: each start
// signs in anew, by the device once that is linked to an account.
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
  // Of the account, where a question tells of it
  std::string id;         // others may know it: it opens nothing
  std::string name;       // empty: nobody has registered it
  std::string shownName;  // what the player calls himself
  Texts values;
  Numbers balances;

  explicit operator bool() const { return code == Code::Success; }
  std::string codeName() const { return enumName(code); }
  std::string message() const;  // of a failure, in English
};
using Done = std::function<void(const Answer&)>;

bool isSignedIn();
void registerUser(const std::string& email, const std::string& password, const std::string& name,
                  Done done);  // and signs in
void signIn(const std::string& email, const std::string& password, Done done);
void signInByDevice(Done done);
void signInByPlatform(const std::string& code, Done done);
void forget();  // signs out, also when the server is down: this device gets another secret

// For whoever is signed in
void profile(Done done);
void addName(const std::string& email, const std::string& password, const std::string& name,
             Done done);  // to an account without one
void rename(const std::string& shownName, Done done);
void linkDevice(Done done);  // takes it from any other account
void unlinkDevice(Done done);

void read(const std::vector<std::string>& keys, Done done);  // those that are missing stay out
void write(const Texts& values, Done done);                  // other keys stay as they are
void balances(Done done);                                    // of the currencies
// Changes a balance once for each operation, also when it is asked again because nobody knows
// whether the first question has arrived.
std::string newOperation();
void adjust(const std::string& operation, const std::string& currency, int amount, Done done);
void report(const std::vector<std::pair<std::string, int>>& statistics, Done done);
// Before this device takes what several could: a thing with a name, whose number grows.
void claim(const std::string& name, int number, Done done);

}  // namespace engine::account
