/*
 * Wraps OpenSSL for AES in CBC mode, password-derived keys, digests and random values, and adds
 * hex and Base64 text forms. Bytes travel in std::string, which may hold zeros, so results are
 * data and not printable text unless they went through ToHex or ToBase64. Encryption and
 * decryption share one routine, and the random letters and GUIDs draw on RandomBytes.
 */
#include "engine/content/cipher.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

#include "engine/core/log.h"

static const unsigned char* Raw(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}
static unsigned char* Raw(std::string& text) {
    return reinterpret_cast<unsigned char*>(text.data());
}

static std::optional<std::string> RunAes(std::string_view text, std::string_view key, std::string_view start,
                                         bool encrypts) {
    if ((key.size() != 16 && key.size() != 32) || start.size() != 16) {
        LogError("Cipher: a key has 16 or 32 bytes, a start vector 16");
        return {};
    }
    // The length of the key picks the cipher: 16 bytes for AES-128, 32 for AES-256.
    const EVP_CIPHER* kind = key.size() == 16 ? EVP_aes_128_cbc() : EVP_aes_256_cbc();
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> run(EVP_CIPHER_CTX_new(),
                                                                              EVP_CIPHER_CTX_free);
    // Padding adds 1 to 16 bytes when encrypting: 16 bytes of text become 32. The true length is
    // set at the end from what both steps wrote.
    std::string result(text.size() + 16, '\0');
    int size = 0, rest = 0;
    if (!EVP_CipherInit_ex(run.get(), kind, nullptr, Raw(key), Raw(start), encrypts) ||
        !EVP_CipherUpdate(run.get(), Raw(result), &size, Raw(text), int(text.size())) ||
        !EVP_CipherFinal_ex(run.get(), Raw(result) + size, &rest)) {
        return {};
    }
    result.resize(size_t(size + rest));
    return result;
}

std::string EncryptAes(std::string_view plain, std::string_view key, std::string_view start) {
    // Even an empty text enciphers to one block of padding, so an empty result means failure.
    return RunAes(plain, key, start, true).value_or("");
}

std::optional<std::string> DecryptAes(std::string_view enciphered, std::string_view key, std::string_view start) {
    return RunAes(enciphered, key, start, false);
}

std::string KeyFromPassword(std::string_view password, std::string_view salt, int rounds, int size) {
    // The same password, salt, rounds and size are needed to get the same key again. For the AES
    // functions the size must be 16 or 32.
    std::string key(size_t(size), '\0');
    PKCS5_PBKDF2_HMAC_SHA1(password.data(), int(password.size()), Raw(salt), int(salt.size()), rounds, size, Raw(key));
    return key;
}

static std::string Digest(std::string_view text, const EVP_MD* kind) {
    std::string digest(size_t(EVP_MD_get_size(kind)), '\0');
    EVP_Digest(text.data(), text.size(), Raw(digest), nullptr, kind, nullptr);
    return digest;
}

std::string Md5(std::string_view text) {
    return Digest(text, EVP_md5());
}
std::string Sha1(std::string_view text) {
    return Digest(text, EVP_sha1());
}
std::string Sha256(std::string_view text) {
    return Digest(text, EVP_sha256());
}

std::string ToHex(std::string_view bytes) {
    std::string digits;
    // The bytes must be unsigned: as a negative char, 0xA5 shifted by 4 would index before the
    // digits. Here it gives "a5".
    for (const unsigned char byte : bytes) digits += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
    return digits;
}

std::string ToBase64(std::string_view bytes) {
    // Every 3 bytes begun take 4 characters, and EVP_EncodeBlock adds a closing zero. For 4 bytes
    // that is 6 / 3 * 4 + 1 = 9; the returned length of 8 cuts the zero off.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    text.resize(size_t(EVP_EncodeBlock(Raw(text), Raw(bytes), int(bytes.size()))));
    return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
    std::string plain(text);
    std::erase_if(plain, [](char c) { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; });
    const size_t signs = std::min(plain.find('='), plain.size());
    const size_t padding = plain.size() - signs;
    // Equals signs may stand only at the end, two at most, and the length must be whole groups of
    // four.
    if (plain.size() % 4 != 0 || padding > 2 || plain.find_first_not_of('=', signs) != plain.npos) return {};
    std::string bytes(plain.size() / 4 * 3, '\0');
    if (EVP_DecodeBlock(Raw(bytes), Raw(std::string_view(plain)), int(plain.size())) < 0) return {};
    // EVP_DecodeBlock counts padding as zero bytes. "TQ==" decodes to 3 bytes, of which the 2 for
    // the signs are cut, leaving "M".
    bytes.resize(bytes.size() - padding);
    return bytes;
}

std::string RandomBytes(int count) {
    std::string bytes(size_t(count), '\0');
    // Throws, so that no caller goes on with the zeros the string was filled with.
    if (RAND_bytes(Raw(bytes), count) != 1) throw std::runtime_error("no random values to be had");
    return bytes;
}

std::string RandomLetters(int count, std::string_view letters) {
    std::string text;
    // With 62 letters this is 248. Bytes from 248 to 255 would give the first eight letters a
    // fifth chance where the others have four. There must be 1 to 256 letters.
    const size_t fair = 256 / letters.size() * letters.size();  // those above would favour the first letters
    // Skipped bytes leave the text short, so more are drawn until it is full.
    while (int(text.size()) < count) {
        for (const unsigned char byte : RandomBytes(count)) {
            if (byte < fair && int(text.size()) < count) text += letters[byte % letters.size()];
        }
    }
    return text;
}

std::string RandomGuid() {
    std::string bytes = RandomBytes(16);
    // Sets the marks of a version 4 GUID: the high half of byte 6 is 4, and the top two bits of
    // byte 8 are 10.
    bytes[6] = char((bytes[6] & 0x0F) | 0x40);
    bytes[8] = char((bytes[8] & 0x3F) | 0x80);
    std::string text = ToHex(bytes);
    // Positions count the dashes already put in, so they must go in rising order to give groups of
    // 8, 4, 4, 4 and 12 digits.
    for (const size_t at : {8u, 13u, 18u, 23u}) text.insert(at, 1, '-');
    return text;
}
