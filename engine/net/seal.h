#pragma once

#include <memory>
#include <string>
#include <string_view>

typedef struct evp_pkey_st EVP_PKEY;

namespace engine::net {

// Who asks to be let in may tell the host a password, and it passes open networks and the relay.
// So it travels sealed: only the host can read it, and only beside the ticket it was written for,
// which works once. Whoever has overheard it can neither read nor repeat it.
class Seal {
 public:
  Seal();  // new for each room

  std::string key() const;  // for those who write; the directory hands it out
  // Empty: it is nonsense, or was written for another ticket or host.
  std::string open(std::string_view sealed, std::string_view ticket) const;

 private:
  std::shared_ptr<EVP_PKEY> pair_;
};

// Empty: the key is none. It may come from anybody.
std::string sealed(std::string_view text, std::string_view ticket, std::string_view key);

}  // namespace engine::net
