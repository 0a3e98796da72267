#pragma once
#include <optional>
#include <string>
#include <string_view>

// Ciphers, digests and random values. The texts may hold any bytes.

// AES in CBC mode with PKCS#7 padding. The key has 16 or 32 bytes, the start vector 16.
std::string EncryptAes(std::string_view plain, std::string_view key, std::string_view start);
// Nothing when it wasn't enciphered with that key.
std::optional<std::string> DecryptAes(std::string_view enciphered, std::string_view key, std::string_view start);

// PBKDF2 with HMAC-SHA1.
std::string KeyFromPassword(std::string_view password, std::string_view salt, int rounds, int size);

std::string Md5(std::string_view text);
std::string Sha1(std::string_view text);
std::string Sha256(std::string_view text);

std::string ToHex(std::string_view bytes);  // lower case, two digits each
std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);  // white space is left out

// From the system's source for secrets; never repeatable.
std::string RandomBytes(int count);
std::string RandomLetters(int count, std::string_view letters);
std::string RandomGuid();  // "8-4-4-4-12" hexadecimal digits in lower case
