#include "services/questions.h"

#include <httplib.h>

#include <nlohmann/json.hpp>

namespace services {

void offer(httplib::Server& web, const std::string& path, Answer answer) {
  using Json = nlohmann::json;
  web.Post(path, [answer = std::move(answer)](const httplib::Request& request,
                                              httplib::Response& response) {
    try {
      const Json json = answer(Json::parse(request.body), response);
      response.set_content(json.dump(-1, ' ', true, Json::error_handler_t::replace),
                           "application/json");
    } catch (const std::exception&) {
      response.status = 400;
    }
  });
}

}  // namespace services
