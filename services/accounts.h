#pragma once

#include <map>
#include <string>
#include <vector>

#include "services/database.h"
#include "services/limits.h"

namespace services {

// Stores the players' accounts. Of passwords, tickets and devices' secrets, it only keeps hashes.
// Requests identify an account by the ticket of a sign-in, never by its id, which is public.
class Accounts {
 public:
  enum class Refusal {
    BadRequest = 1000,
    Unknown = 1001,
    WrongPassword = 1142,
    NameTaken = 1009,
    HasName = 1235,
    EmailTaken = 2000,
    NoTicket = 2001,    // missing or no longer valid
    NotOffered = 2002,  // by this server
    TooMuchStored = 2003,
    Claimed = 2004,  // by another device
    Busy = 1123
  };  // thrown if a request is refused

  struct Profile {
    std::string id;
    std::string name;       // unique; empty: not registered
    std::string shownName;  // empty: not registered
    std::string ticket;     // only set after a sign-in
  };
  using Texts = std::map<std::string, std::string>;
  using Numbers = std::map<std::string, int>;

  explicit Accounts(Database& database, Limits* limits = nullptr);

  Profile registerUser(const std::string& email, const std::string& password,
                       const std::string& name, Caller caller = 0);
  Profile signIn(const std::string& email, const std::string& password, Caller caller = 0);
  Profile signInDevice(const std::string& device);
  void leave(const std::string& ticket);

  Profile profile(const std::string& ticket);
  std::string rename(const std::string& ticket, const std::string& shownName);
  void link(const std::string& ticket, const std::string& device);  // taken from other accounts
  void unlink(const std::string& ticket, const std::string& device);

  Texts read(const std::string& ticket, const std::vector<std::string>& keys);
  void write(const std::string& ticket, const Texts& values, Caller caller = 0);  // other keys stay
  Numbers balances(const std::string& ticket);
  // Changes a balance only once for each operation, even if the request is repeated. `operation` is
  // a text that the player's game chooses.
  void adjust(const std::string& ticket, const std::string& operation, const std::string& currency,
              int amount);
  void report(const std::string& ticket, const Numbers& statistics, Caller caller = 0);
  // Of all devices that claim the same name and number, only the first succeeds. Higher numbers
  // replace lower ones.
  void claim(const std::string& ticket, const std::string& device, const std::string& name,
             int number);

 private:
  std::string accountOf(const std::string& ticket);
  Profile profileOf(const std::string& account);
  Profile welcome(const std::string& account);

  template <class Values>
  void store(const std::string& account, const char* kind, const Values& values, Caller caller);

  Database& database_;
  Limits* limits_;  // null: unlimited
};

}  // namespace services
