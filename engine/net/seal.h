#pragma once

#include <memory>
#include <string>
#include <string_view>

typedef struct evp_pkey_st EVP_PKEY;

namespace engine::net {

// A host's keys for decrypting the messages of guests who want to join. These may contain a
// password, and pass through open networks and the relay. Each can only be decrypted with the
// ticket for which it was written, which works once. So eavesdroppers can neither read nor repeat
// it.
class Seal {
 public:
  Seal();  // one for each room

  std::string key() const;  // public key, which guests get from the directory
  // Returns an empty text if the message is invalid, or was meant for another ticket or host.
  std::string open(std::string_view sealed, std::string_view ticket) const;

 private:
  std::shared_ptr<EVP_PKEY> pair_;
};

// Encrypts a message. The result is empty if the key is invalid, since it may come from anyone.
std::string sealed(std::string_view text, std::string_view ticket, std::string_view key);

}  // namespace engine::net
