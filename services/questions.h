#pragma once

#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <string>

namespace httplib {
class Server;
struct Response;
}  // namespace httplib

namespace services {

// Answers JSON requests with JSON. Exceptions, such as those for missing fields, mean a bad
// request, except for a std::runtime_error: it means that the server has failed.
using Answer = std::function<nlohmann::json(const nlohmann::json& question, httplib::Response&)>;
void addRoute(httplib::Server& web, const std::string& path, Answer answer);
int numberIn(const nlohmann::json& value);  // throws unless it is a whole number that fits

}  // namespace services
