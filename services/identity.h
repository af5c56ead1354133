#pragma once

#include <memory>
#include <string>
#include <string_view>

typedef struct x509_st X509;
typedef struct evp_pkey_st EVP_PKEY;

namespace services {

class Database;

std::string toHex(std::string_view bytes);
std::string fromHex(std::string_view text);  // up to the first invalid character
std::string randomHex(int bytes);            // safe for secrets
std::string fingerprintOf(X509* certificate);

// The key and the certificate by which games recognise a server. Created once for each database.
class Identity {
 public:
  explicit Identity(Database& database);

  X509* certificate() const { return certificate_.get(); }
  EVP_PKEY* key() const { return key_.get(); }
  std::string fingerprint() const { return fingerprintOf(certificate()); }

 private:
  void make();

  std::shared_ptr<EVP_PKEY> key_;
  std::shared_ptr<X509> certificate_;
};

}  // namespace services
