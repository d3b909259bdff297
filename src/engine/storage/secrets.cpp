#include "engine/storage/secrets.h"

#include <fcntl.h>
#include <openssl/evp.h>
#include <unistd.h>

#include "engine/storage/encoding.h"
#include "engine/storage/files.h"

namespace {

constexpr size_t kKey = 32, kNonce = 12, kTag = 16;  // bytes: AES-256-GCM

std::string KeyPath() { return Files::PersistentFolder() + "/secrets.key"; }

// Made on first use. Of two programs that begin at once, one makes it and both use it.
std::string Key() {
    std::string path = KeyPath();
    // One that is only out of reach for now must not be replaced: all that it sealed would be lost.
    if (access(path.c_str(), F_OK) == 0 && !Files::Read(path)) throw FileError(path + " cannot be read");
    for (int tries = 0; tries < 2; ++tries) {
        if (auto key = Files::Read(path); key && key->size() == kKey) return *key;
        std::string made = RandomBytes(kKey), aside = path + "." + RandomId();
        int file = open(aside.c_str(), O_CREAT | O_EXCL | O_WRONLY | O_CLOEXEC, 0600);
        bool written = file >= 0 && write(file, made.data(), made.size()) == ssize_t(made.size()) && fsync(file) == 0;
        if (file >= 0) close(file);
        if (written && tries == 0) link(aside.c_str(), path.c_str());  // fails when there is one by now
        else if (written) std::rename(aside.c_str(), path.c_str());    // the one that is there is damaged
        unlink(aside.c_str());
    }
    if (auto key = Files::Read(path); key && key->size() == kKey) return *key;
    throw FileError("the key of the sealed texts cannot be kept in " + path);
}

unsigned char* Unsigned(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* Unsigned(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)>;
Cipher Begin(std::string_view nonce, std::string_view purpose, bool seals) {
    Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int length = 0;
    EVP_CipherInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, Unsigned(std::string_view(Key())), Unsigned(nonce), seals);
    EVP_CipherUpdate(cipher.get(), nullptr, &length, Unsigned(purpose), static_cast<int>(purpose.size()));
    return cipher;
}

}  // namespace

std::string Secrets::Seal(std::string_view purpose, std::string_view secret) {
    std::string nonce = RandomBytes(kNonce), sealed(secret.size(), '\0'), tag(kTag, '\0');
    Cipher cipher = Begin(nonce, purpose, true);
    int length = 0;
    if (EVP_CipherUpdate(cipher.get(), Unsigned(sealed), &length, Unsigned(secret), static_cast<int>(secret.size())) != 1 ||
        EVP_CipherFinal_ex(cipher.get(), Unsigned(sealed) + length, &length) != 1 ||
        EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, kTag, tag.data()) != 1)
        throw std::runtime_error("a text cannot be sealed");
    return ToBase64(nonce + tag + sealed);
}

std::optional<std::string> Secrets::Open(std::string_view purpose, std::string_view text) {
    std::string bytes;
    try {
        bytes = FromBase64(text);
    } catch (const EncodingError&) {
        return std::nullopt;
    }
    if (bytes.size() < kNonce + kTag) return std::nullopt;
    std::string tag = bytes.substr(kNonce, kTag), sealed = bytes.substr(kNonce + kTag), secret(sealed.size(), '\0');
    Cipher cipher = Begin(std::string_view(bytes).substr(0, kNonce), purpose, false);
    int length = 0;
    EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, kTag, tag.data());
    if (EVP_CipherUpdate(cipher.get(), Unsigned(secret), &length, Unsigned(std::string_view(sealed)),
                         static_cast<int>(sealed.size())) != 1 ||
        EVP_CipherFinal_ex(cipher.get(), Unsigned(secret) + length, &length) != 1)
        return std::nullopt;
    return secret;
}
