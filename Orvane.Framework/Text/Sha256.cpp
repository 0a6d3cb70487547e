#include "Orvane.Framework/Text/Sha256.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <openssl/provider.h>
#include <openssl/sha.h>

#include "Orvane.Framework/Errors/Errors.h"

namespace Framework {
namespace {

// Some systems configure OpenSSL without its default provider, which makes digests and random numbers. So load it here.
[[maybe_unused]] OSSL_PROVIDER* const DefaultProvider = OSSL_PROVIDER_load(/*libctx=*/nullptr, "default");

}  // namespace

std::string Sha256(std::string_view text) {
  unsigned char digest[SHA256_DIGEST_LENGTH];
  const bool isMade = SHA256(reinterpret_cast<const unsigned char*>(text.data()), text.size(), digest) != nullptr;
  if (!isMade) throw Error("OpenSSL makes no digests.");
  return fmt::format("{:02x}", fmt::join(digest, ""));
}

}  // namespace Framework
