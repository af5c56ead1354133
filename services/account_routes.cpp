#include "services/account_routes.h"

#include <httplib.h>

#include <nlohmann/json.hpp>

#include "services/accounts.h"
#include "services/callers.h"
#include "services/limits.h"
#include "services/questions.h"

namespace services {

namespace {

using Json = nlohmann::json;

// The texts in a request. Reading a missing one throws.
struct Question {
  const Json& json;

  std::string operator[](const char* name) const { return json.at(name).get<std::string>(); }
  std::string ticket() const { return (*this)["ticket"]; }
};

Json written(const Accounts::Profile& profile) {
  return {{"id", profile.id},
          {"name", profile.name},
          {"shownName", profile.shownName},
          {"ticket", profile.ticket}};
}

struct Route {
  const char* path;
  Json (*answer)(Accounts& accounts, const Question& question);
};

constexpr Route routes[] = {
    {"register",
     [](Accounts& a, const Question& q) {
       return written(a.registerUser(q["email"], q["password"], q["name"], currentCaller()));
     }},
    {"sign-in",
     [](Accounts& a, const Question& q) {
       return written(a.signIn(q["email"], q["password"], currentCaller()));
     }},
    {"sign-in-device",
     [](Accounts& a, const Question& q) { return written(a.signInDevice(q["device"])); }},
    {"leave",
     [](Accounts& a, const Question& q) {
       a.leave(q.ticket());
       return Json::object();
     }},
    {"profile", [](Accounts& a, const Question& q) { return written(a.profile(q.ticket())); }},
    {"rename",
     [](Accounts& a, const Question& q) {
       return Json{{"shownName", a.rename(q.ticket(), q["name"])}};
     }},
    {"link",
     [](Accounts& a, const Question& q) {
       a.link(q.ticket(), q["device"]);
       return Json::object();
     }},
    {"unlink",
     [](Accounts& a, const Question& q) {
       a.unlink(q.ticket(), q["device"]);
       return Json::object();
     }},
    {"read",
     [](Accounts& a, const Question& q) {
       return Json{{"values", a.read(q.ticket(), q.json.at("keys"))}};
     }},
    {"write",
     [](Accounts& a, const Question& q) {
       a.write(q.ticket(), q.json.at("values"), currentCaller());
       return Json::object();
     }},
    {"balances",
     [](Accounts& a, const Question& q) {
       return Json{{"balances", a.balances(q.ticket())}};
     }},
    {"adjust",
     [](Accounts& a, const Question& q) {
       a.adjust(q.ticket(), q["operation"], q["currency"], numberIn(q.json.at("amount")));
       return Json::object();
     }},
    {"report",
     [](Accounts& a, const Question& q) {
       Accounts::Numbers numbers;
       for (const auto& [name, value] : q.json.at("statistics").items())
         numbers[name] = numberIn(value);
       a.report(q.ticket(), numbers, currentCaller());
       return Json::object();
     }},
    {"claim",
     [](Accounts& a, const Question& q) {
       a.claim(q.ticket(), q["device"], q["name"], numberIn(q.json.at("number")));
       return Json::object();
     }},
    // Always refused: every account is registered with a name.
    {"add-name",
     [](Accounts& a, const Question& q) -> Json {
       a.profile(q.ticket());
       throw Accounts::Refusal::HasName;
     }},
    // Not offered here: this server sends no mail and has no platform's accounts.
    {"recover", [](Accounts&, const Question&) -> Json { throw Accounts::Refusal::NotOffered; }},
    {"sign-in-platform",
     [](Accounts&, const Question&) -> Json { throw Accounts::Refusal::NotOffered; }},
};

}  // namespace

void addAccountRoutes(httplib::Server& web, Accounts& accounts) {
  for (const Route& route : routes)
    addRoute(web, std::string("/account/") + route.path,
             [&accounts, answer = route.answer](const Json& json, httplib::Response& response) {
               try {
                 return answer(accounts, {json});
               } catch (Accounts::Refusal refusal) {
                 response.status = refusal == Accounts::Refusal::Busy ? tooManyStatus : 403;
                 return Json{{"error", int(refusal)}};
               }
             });
}

}  // namespace services
