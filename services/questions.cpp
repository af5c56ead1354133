#include "services/questions.h"

#include <httplib.h>

#include <climits>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace services {

using Json = nlohmann::json;

namespace {

// Millions of nested lists would keep the server busy for long, and the same number side by side
// would need twenty times the memory of their text.
Json parsed(const std::string& text) {
  constexpr int deepest = 8, mostParts = 1000;
  return Json::parse(text, [parts = 0](int depth, Json::parse_event_t, const Json&) mutable {
    if (depth > deepest || ++parts > mostParts) throw std::invalid_argument("parts");
    return true;
  });
}

}  // namespace

void addRoute(httplib::Server& web, const std::string& path, Answer answer) {
  web.Post(path, [answer = std::move(answer)](const httplib::Request& request,
                                              httplib::Response& response) {
    try {
      const Json json = answer(parsed(request.body), response);
      response.set_content(json.dump(-1, ' ', true, Json::error_handler_t::replace),
                           "application/json");
    } catch (const std::runtime_error&) {
      response.status = 500;
    } catch (const std::exception&) {
      response.status = 400;
    }
  });
}

int numberIn(const Json& value) {
  const double number = value.get<double>();
  if (!value.is_number_integer() || number < INT_MIN || number > INT_MAX)
    throw std::invalid_argument("number");
  return int(number);
}

}  // namespace services
