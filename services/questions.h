#pragma once

#include <httplib.h>

#include <nlohmann/json.hpp>

namespace services {

// Answers a question that is asked in JSON, by JSON. Whatever it lacks or has too much of makes it
// a bad one.
template <class Answer>
httplib::Server::Handler answering(Answer answer) {
  return [answer](const httplib::Request& request, httplib::Response& response) {
    using Json = nlohmann::json;
    try {
      const Json json = answer(Json::parse(request.body), response);
      response.set_content(json.dump(-1, ' ', true, Json::error_handler_t::replace),
                           "application/json");
    } catch (const std::exception&) {
      response.status = 400;
    }
  };
}

}  // namespace services
