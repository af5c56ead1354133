/*
 * Encrypts a text for the holder of an X25519 key pair, and decrypts it there. sealed() makes a
 * one-time pair, derives a secret from it and the reader's public key, and encrypts with
 * AES-256-GCM. The result is the writer's public key (32 bytes), the mark (16) and the hidden
 * text, so 10 bytes become 58. Seal::open() takes these apart and derives the same secret from its
 * own lasting pair. Both functions turn a failed step, which throws inside, into an empty text.
 */
#include "engine/net/seal.h"

#include <openssl/evp.h>

#include <stdexcept>

namespace engine::net {

namespace {

constexpr std::size_t keyLength = 32, markLength = 16;
using Pair = std::shared_ptr<EVP_PKEY>;
using Byte = unsigned char;

const Byte* bytes(std::string_view text) { return reinterpret_cast<const Byte*>(text.data()); }
Byte* bytes(std::string& text) { return reinterpret_cast<Byte*>(text.data()); }

void requireSuccess(bool isDone) {
  if (!isDone) throw std::runtime_error("a message cannot be sealed");
}

Pair newPair() {
  const Pair pair(EVP_PKEY_Q_keygen(nullptr, nullptr, "X25519"), EVP_PKEY_free);
  requireSuccess(pair != nullptr);
  return pair;
}

std::string publicKey(const Pair& pair) {
  std::string key(keyLength, 0);
  std::size_t length = keyLength;
  requireSuccess(EVP_PKEY_get_raw_public_key(pair.get(), bytes(key), &length) == 1);
  return key;
}

// Both ends calculate the same secret from their own key pair and the other's public key.
std::string sharedSecret(const Pair& mine, std::string_view others, std::string_view writer,
                         std::string_view reader) {
  // The key is read as 32 bytes whatever the size of the view, so a shorter one would be read past
  // its end.
  requireSuccess(others.size() == keyLength);
  const Pair other(EVP_PKEY_new_raw_public_key(EVP_PKEY_X25519, nullptr, bytes(others), keyLength),
                   EVP_PKEY_free);
  const std::shared_ptr<EVP_PKEY_CTX> work(EVP_PKEY_CTX_new(mine.get(), nullptr),
                                           EVP_PKEY_CTX_free);
  std::string shared(keyLength, 0);
  std::size_t length = keyLength;
  requireSuccess(other && work && EVP_PKEY_derive_init(work.get()) == 1 &&
                 EVP_PKEY_derive_set_peer(work.get(), other.get()) == 1 &&
                 EVP_PKEY_derive(work.get(), bytes(shared), &length) == 1);
  // Writer first, then reader: both ends must append the keys in this order, or their secrets
  // differ.
  shared.append(writer).append(reader);
  std::string secret(keyLength, 0);
  requireSuccess(
      EVP_Digest(shared.data(), shared.size(), bytes(secret), nullptr, EVP_sha256(), nullptr));
  return secret;
}

// Each secret is used for a single message, so the nonce can be constant.
std::string crypt(bool seals, std::string_view text, std::string_view ticket,
                  const std::string& secret, std::string& mark) {
  const std::shared_ptr<EVP_CIPHER_CTX> work(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  constexpr Byte start[12] = {};
  std::string result(text.size(), 0);
  int length = 0;
  // The ticket goes in without an output buffer, so it is authenticated but not encrypted. When
  // opening, the mark must be set before the final step, which fails if text, ticket or secret do
  // not match it; when sealing, it exists only after that step.
  requireSuccess(
      work &&
      EVP_CipherInit_ex(work.get(), EVP_aes_256_gcm(), nullptr, bytes(secret), start, seals) &&
      EVP_CipherUpdate(work.get(), nullptr, &length, bytes(ticket), int(ticket.size())) &&
      EVP_CipherUpdate(work.get(), bytes(result), &length, bytes(text), int(text.size())) &&
      (seals || EVP_CIPHER_CTX_ctrl(work.get(), EVP_CTRL_AEAD_SET_TAG, markLength, &mark[0])) &&
      EVP_CipherFinal_ex(work.get(), bytes(result) + result.size(), &length) == 1 &&
      (!seals || EVP_CIPHER_CTX_ctrl(work.get(), EVP_CTRL_AEAD_GET_TAG, markLength, &mark[0])));
  return result;
}

}  // namespace

Seal::Seal() : pair_(newPair()) {}

std::string Seal::key() const { return publicKey(pair_); }

std::string Seal::open(std::string_view sealed, std::string_view ticket) const {
  // A message without hidden text would open as an empty text, which already means failure.
  if (sealed.size() <= keyLength + markLength) return {};
  const std::string_view writer = sealed.substr(0, keyLength);
  std::string mark(sealed.substr(keyLength, markLength));
  try {
    return crypt(false, sealed.substr(keyLength + markLength), ticket,
                 sharedSecret(pair_, writer, writer, key()), mark);
  } catch (const std::runtime_error&) {
    return {};
  }
}

std::string sealed(std::string_view text, std::string_view ticket, std::string_view key) try {
  // A new pair for each message gives each its own secret, which the constant nonce in crypt()
  // depends on.
  const Pair once = newPair();
  const std::string writer = publicKey(once);
  std::string mark(markLength, 0);
  const std::string hidden = crypt(true, text, ticket, sharedSecret(once, key, writer, key), mark);
  return writer + mark + hidden;
} catch (const std::runtime_error&) {
  return {};
}

}  // namespace engine::net
