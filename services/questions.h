#pragma once

#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <string>

namespace httplib {
class Server;
struct Response;
}  // namespace httplib

namespace services {

// Answers questions that are asked in JSON, by JSON. Whatever one lacks or has too much of throws,
// and makes it a bad one. A std::runtime_error is the server's own fault: a full disk, say.
using Answer = std::function<nlohmann::json(const nlohmann::json& question, httplib::Response&)>;
void offer(httplib::Server& web, const std::string& path, Answer answer);
int numberIn(const nlohmann::json& value);  // a whole one that fits; others throw

}  // namespace services
