#include "services/identity.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/rand.h>
#include <openssl/x509.h>

#include <charconv>
#include <stdexcept>

#include "services/database.h"

namespace services {

namespace {

template <class Write>
std::string asPem(Write write) {
  const std::shared_ptr<BIO> text(BIO_new(BIO_s_mem()), BIO_free);
  write(text.get());
  char* bytes = nullptr;
  const long length = BIO_get_mem_data(text.get(), &bytes);
  return {bytes, std::size_t(length)};
}

std::shared_ptr<BIO> readable(const std::string& pem) {
  return {BIO_new_mem_buf(pem.data(), int(pem.size())), BIO_free};
}

}  // namespace

std::string toHex(std::string_view bytes) {
  constexpr char digits[] = "0123456789abcdef";
  std::string text;
  for (const char byte : bytes) {
    text += digits[std::uint8_t(byte) >> 4];
    text += digits[byte & 15];
  }
  return text;
}

std::string fromHex(std::string_view text) {
  std::string bytes;
  for (std::size_t i = 0; i + 1 < text.size(); i += 2) {
    std::uint8_t byte = 0;
    const char* end = text.data() + i + 2;
    if (std::from_chars(text.data() + i, end, byte, 16).ptr != end) break;
    bytes += char(byte);
  }
  return bytes;
}

std::string randomHex(int bytes) {
  std::string random(std::size_t(bytes), 0);
  if (RAND_bytes(reinterpret_cast<unsigned char*>(random.data()), bytes) != 1)
    throw std::runtime_error("this machine has no random numbers");
  return toHex(random);
}

std::string fingerprintOf(X509* certificate) {
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned length = 0;
  if (!certificate || !X509_digest(certificate, EVP_sha256(), digest, &length)) return {};
  return toHex({reinterpret_cast<char*>(digest), length});
}

Identity::Identity(Database& database) {
  const std::string keyPem = database.note("key"), certificatePem = database.note("certificate");
  if (!keyPem.empty() && !certificatePem.empty()) {
    key_ = {PEM_read_bio_PrivateKey(readable(keyPem).get(), nullptr, nullptr, nullptr),
            EVP_PKEY_free};
    certificate_ = {PEM_read_bio_X509(readable(certificatePem).get(), nullptr, nullptr, nullptr),
                    X509_free};
    if (!key_ || !certificate_) throw std::runtime_error("the server's key cannot be read");
    return;
  }
  make();
  database.note("key", asPem([&](BIO* out) {
                  PEM_write_bio_PrivateKey(out, key(), nullptr, nullptr, 0, nullptr, nullptr);
                }));
  database.note("certificate", asPem([&](BIO* out) { PEM_write_bio_X509(out, certificate()); }));
}

// Self-signed: games trust its fingerprint, not a name.
void Identity::make() {
  key_ = {EVP_EC_gen("P-256"), EVP_PKEY_free};
  certificate_ = {X509_new(), X509_free};
  X509* c = certificate();
  X509_set_version(c, 2);
  ASN1_INTEGER_set(X509_get_serialNumber(c), 1);
  X509_gmtime_adj(X509_getm_notBefore(c), -24 * 60 * 60);
  X509_time_adj_ex(X509_getm_notAfter(c), 100 * 365, 0, nullptr);
  X509_set_pubkey(c, key());
  X509_NAME* name = X509_get_subject_name(c);
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC,
                             reinterpret_cast<const unsigned char*>("Quarrydeep"), -1, -1, 0);
  X509_set_issuer_name(c, name);
  if (!X509_sign(c, key(), EVP_sha256())) throw std::runtime_error("the server has no certificate");
}

}  // namespace services
