#pragma once

namespace httplib {
class Server;
}

namespace services {

class Accounts;

// Offers accounts over the web: POST with JSON, to "/account/…". A refused request gets the status
// 403 or tooManyStatus, and an "error" with the number of the Refusal.
void addAccountRoutes(httplib::Server& web, Accounts& accounts);

}  // namespace services
