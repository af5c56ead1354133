/*
 * Talks to the account server and remembers who is signed in. The public functions pack their
 * arguments into JSON; `ask` sends it, and when the answer comes, `read` turns status and body
 * into an `Answer` for the caller's `done`. Two strings are shared: the ticket, which a successful
 * answer may bring and signed requests carry, and the secret that stands for this device. A
 * refusal as not signed in clears the ticket, so `isSignedIn` follows what the server last said.
 */
#include "engine/platform/account.h"

#include <fcntl.h>
#include <unistd.h>

#include <nlohmann/json.hpp>

#include "engine/core/log.h"
#include "engine/net/server.h"
#include "engine/scene/frame_steps.h"
#include "engine/storage/files.h"
#include "services/identity.h"

namespace engine {

namespace account {

namespace {

using Json = nlohmann::json;

std::string ticket;        // from the last sign-in; empty: not signed in
std::string deviceSecret;  // read when first needed

// This secret is enough to sign the device in. So it is random, readable only by the player, and
// not part of the store, which the player may reset.
const std::string& device() {
  constexpr std::size_t length = 64;
  if (!deviceSecret.empty()) return deviceSecret;
  deviceSecret = files::read("device").value_or("");
  // A missing file or one of the wrong length, such as one cut off while writing, leads to a new
  // secret.
  if (deviceSecret.size() == length) return deviceSecret;
  // Half the length, as a byte makes two hexadecimal digits: 32 bytes for 64 characters.
  deviceSecret = services::randomHex(length / 2);
  // The old file has to go first: O_EXCL refuses an existing one, and the mode 0600 only applies
  // to a file that is created.
  files::remove("device");
  const std::string file = files::dataFolder() + "/device";
  const int made = open(file.c_str(), O_CREAT | O_EXCL | O_WRONLY | O_CLOEXEC, 0600);
  // A partly written file counts as a failure too. The secret then still serves until the program
  // ends or it is forgotten.
  if (made < 0 || ::write(made, deviceSecret.data(), length) != length)
    log::warning("This device cannot be known again: " + file + " cannot be written");
  if (made >= 0) close(made);
  return deviceSecret;
}

Code codeOf(int number) {
  constexpr Code known[] = {Code::InvalidParameters, Code::AccountNotFound,
                            Code::NameNotAvailable,  Code::InvalidEmailOrPassword,
                            Code::AccountHasName,    Code::EmailNotAvailable,
                            Code::NotSignedIn,       Code::NotOffered,
                            Code::TooMuchStored,     Code::ClaimedElsewhere};
  // Only listed codes are taken from the server. Any other number, even that of `Success` or
  // `AskedTooOften`, becomes `ServiceUnavailable`, so a refusal cannot pass for a success.
  const auto found = std::ranges::find(known, Code(number));
  return found == std::end(known) ? Code::ServiceUnavailable : *found;
}

Answer read(const net::server::Answer& told) {
  Answer answer;
  if (told.status == 400 || told.status == 413) {
    answer.code = Code::InvalidParameters;
  } else if (told.status == 403) {
    // Throws if the body is not JSON or has no number as its error; `ask` catches that.
    answer.code = codeOf(Json::parse(told.body).at("error"));
  } else if (told.status == 429) {
    answer.code = Code::AskedTooOften;
  } else if (told.status != 200) {
    answer.code = Code::ServiceUnavailable;
  } else {
    const Json json = Json::parse(told.body);
    // Missing fields become empty, but one of the wrong type throws.
    answer.id = json.value("id", "");
    answer.name = json.value("name", "");
    answer.shownName = json.value("shownName", "");
    answer.values = json.value("values", Texts());
    answer.balances = json.value("balances", Numbers());
    // Most requests need no new ticket, so an answer without one keeps the current ticket. This
    // stands last, so that an answer that fails above does not change it.
    if (const std::string given = json.value("ticket", ""); !given.empty()) ticket = given;
  }
  return answer;
}

void ask(const char* path, const Json& json, Done done) {
  net::server::ask(std::string("/account/") + path, json.dump(),
                   [done = std::move(done)](const net::server::Answer& told) {
                     Answer answer;
                     try {
                       answer = read(told);
                     } catch (const std::exception&) {
                       // A fresh answer, so that nothing half read gets to the caller.
                       answer = {.code = Code::ServiceUnavailable};  // not from our server
                     }
                     // Cleared before the callback, which then already sees `isSignedIn` as false.
                     if (answer.code == Code::NotSignedIn) ticket.clear();
                     // `done` may be empty, as in `forget`.
                     if (done) done(answer);
                   });
}

// Sends a request about the account that is signed in.
void askSigned(const char* path, Json json, Done done) {
  // The ticket is copied now, so clearing it later does not affect this request. Without one, the
  // request is still sent and the server decides.
  json["ticket"] = ticket;
  ask(path, json, std::move(done));
}

}  // namespace

std::string Answer::message() const {
  switch (code) {
    case Code::Success:
      return "Success";
    case Code::InvalidParameters:
      return "The server does not accept these entries";
    case Code::AccountNotFound:
      return "Account not found";
    case Code::InvalidPassword:
    case Code::InvalidEmailOrPassword:
      return "Wrong e-mail or password";
    case Code::NameNotAvailable:
    case Code::DuplicateName:
      return "This name is taken";
    case Code::LinkedToAnotherAccount:
      return "Linked to another account";
    case Code::ServiceUnavailable:
      return "The server does not answer";
    case Code::AccountHasName:
      return "The account has a name already";
    case Code::EmailNotAvailable:
      return "This e-mail has an account already";
    case Code::NotSignedIn:
      return "Not signed in";
    case Code::NotOffered:
      return "This server does not offer that";
    case Code::TooMuchStored:
      return "The account is full";
    case Code::ClaimedElsewhere:
      return "Another device has it";
    case Code::AskedTooOften:
      return "The server has been asked too often";
  }
  // Reached only by a code that has no case above.
  return {};
}

bool isSignedIn() { return !ticket.empty(); }

void registerUser(const std::string& email, const std::string& password, const std::string& name,
                  Done done) {
  ask("register", {{"email", email}, {"password", password}, {"name", name}}, std::move(done));
}

void signIn(const std::string& email, const std::string& password, Done done) {
  ask("sign-in", {{"email", email}, {"password", password}}, std::move(done));
}

// May create the secret, if this device has none yet.
void signInByDevice(Done done) { ask("sign-in-device", {{"device", device()}}, std::move(done)); }

void signInByPlatform(const std::string& code, Done done) {
  ask("sign-in-platform", {{"code", code}}, std::move(done));
}

void forget() {
  // Has to be sent before the ticket is cleared, since the request contains it. Nobody waits for
  // the answer.
  if (isSignedIn()) askSigned("leave", Json::object(), {});
  ticket.clear();
  deviceSecret.clear();
  // With the file gone too, the next use of `device` makes a new secret, and the server cannot
  // recognize this device by the old one.
  files::remove("device");
}

void profile(Done done) { askSigned("profile", Json::object(), std::move(done)); }

void addName(const std::string& email, const std::string& password, const std::string& name,
             Done done) {
  askSigned("add-name", {{"email", email}, {"password", password}, {"name", name}},
            std::move(done));
}

void rename(const std::string& shownName, Done done) {
  askSigned("rename", {{"name", shownName}}, std::move(done));
}

void linkDevice(Done done) { askSigned("link", {{"device", device()}}, std::move(done)); }

// The secret stays in its file, unlike in `forget`, so the same device can be linked again.
void unlinkDevice(Done done) { askSigned("unlink", {{"device", device()}}, std::move(done)); }

void read(const std::vector<std::string>& keys, Done done) {
  askSigned("read", {{"keys", keys}}, std::move(done));
}

void write(const Texts& values, Done done) {
  askSigned("write", {{"values", values}}, std::move(done));
}

void balances(Done done) { askSigned("balances", Json::object(), std::move(done)); }

std::string newOperation() { return services::randomHex(16); }

void adjust(const std::string& operation, const std::string& currency, int amount, Done done) {
  askSigned("adjust", {{"operation", operation}, {"currency", currency}, {"amount", amount}},
            std::move(done));
}

void report(const std::vector<std::pair<std::string, int>>& statistics, Done done) {
  askSigned("report", {{"statistics", Numbers(statistics.begin(), statistics.end())}},
            std::move(done));
}

void claim(const std::string& name, int number, Done done) {
  // The device goes along with the ticket, so that the server can tell two devices of one account
  // apart.
  askSigned("claim", {{"device", device()}, {"name", name}, {"number", number}}, std::move(done));
}

}  // namespace account

// Clears only what is in memory. Unlike `account::forget`, it sends nothing and keeps the file,
// from which the secret is read again when needed.
void steps::forgetAccount() {
  account::ticket.clear();
  account::deviceSecret.clear();
}

}  // namespace engine
