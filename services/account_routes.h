#pragma once

namespace httplib {
class Server;
}

namespace services {

class Accounts;

// Lets games use the accounts of their players over the web: POST with JSON, "/account/…". What is
// refused has an "error", the number of the refusal, and the status 403, or tooManyStatus.
void offerAccounts(httplib::Server& web, Accounts& accounts);

}  // namespace services
