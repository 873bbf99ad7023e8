/*
 * Encrypts a text for storage and gets it back, in one buffer that holds nonce, tag and text side
 * by side. Sealing leaves room for the first two, draws a random nonce, encrypts in place and
 * encodes the whole as Base64; opening decodes it and runs the same cipher the other way. The key
 * is worked out anew for each run, so both directions must find the same machine and user.
 */
#include "platform/machine/SealedSecret.h"

#include "platform/basics/Codec.h"

#include <array>
#include <fstream>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <unistd.h>

namespace {

// A sealed secret is the nonce, the tag and the text of AES-256-GCM, one after the other.
constexpr int NONCE_SIZE = 12, TAG_SIZE = 16, SEAL_SIZE = NONCE_SIZE + TAG_SIZE;

std::array<uint8_t, 32> keyOfThisUser() {
    std::string machine;
    std::getline(std::ifstream("/etc/machine-id"), machine);
    char host[256] = "";
    // The host's name serves when the id file is missing or empty. The last byte stays zero, so
    // even a cut name ends.
    if (machine.empty() && gethostname(host, sizeof host - 1) == 0)
        machine = host;
    const std::string purpose = "secrets of user " + std::to_string(getuid());
    std::array<uint8_t, 32> key{};
    HMAC(EVP_sha256(), machine.data(), static_cast<int>(machine.size()), ByteView(purpose).data(),
         purpose.size(), key.data(), nullptr);
    return key;
}

// Works on the text in place. Sealing writes the tag, and opening checks it.
bool runCipher(Bytes& box, bool isSealing) {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> owner(EVP_CIPHER_CTX_new(),
                                                                                EVP_CIPHER_CTX_free);
    EVP_CIPHER_CTX* cipher = owner.get();
    uint8_t *nonce = box.data(), *tag = nonce + NONCE_SIZE, *text = tag + TAG_SIZE;
    int size = static_cast<int>(box.size()) - SEAL_SIZE;
    // Opening must set the tag before the final step, which compares it; sealing can read it only
    // after that step.
    return cipher &&
           EVP_CipherInit_ex(cipher, EVP_aes_256_gcm(), nullptr, keyOfThisUser().data(), nonce, isSealing) >
               0 &&
           EVP_CipherUpdate(cipher, text, &size, text, size) > 0 &&
           (isSealing || EVP_CIPHER_CTX_ctrl(cipher, EVP_CTRL_GCM_SET_TAG, TAG_SIZE, tag) > 0) &&
           EVP_CipherFinal_ex(cipher, text + size, &size) > 0 &&
           (!isSealing || EVP_CIPHER_CTX_ctrl(cipher, EVP_CTRL_GCM_GET_TAG, TAG_SIZE, tag) > 0);
}

}

std::optional<std::string> sealSecret(std::string_view secret) {
    Bytes box(SEAL_SIZE);
    box.insert(box.end(), secret.begin(), secret.end());
    if (RAND_bytes(box.data(), NONCE_SIZE) != 1 || !runCipher(box, true))
        return std::nullopt;
    return Base64Fast::encode(box);
}

std::optional<std::string> unsealSecret(std::string_view sealed) {
    Bytes box = Base64Fast::decode(sealed);
    // Less than 12 + 16 = 28 bytes cannot hold nonce and tag, and the text's size would be
    // negative.
    if (box.size() < SEAL_SIZE || !runCipher(box, false))
        return std::nullopt;
    return std::string(box.begin() + SEAL_SIZE, box.end());
}
