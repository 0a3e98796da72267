/*
 * Checks ciphers, digests, encodings and random values through their public functions alone. Fixed
 * inputs are held against known results, texts go through a cipher or Base64 and back, and drawn
 * values are judged by form and variety. The tests share no state, and binary results are compared
 * as hexadecimal text from ToHex.
 */
#include "engine/content/cipher.h"

#include <gtest/gtest.h>

#include <set>

// Reads two digits at a time, so "6bc1" gives the bytes 0x6B and 0xC1. The digits must come in
// pairs.
static std::string FromHex(std::string_view digits) {
    std::string bytes;
    for (size_t i = 0; i < digits.size(); i += 2)
        bytes += char(std::stoi(std::string(digits.substr(i, 2)), nullptr, 16));
    return bytes;
}

// Published test vectors; the last block is padding.
TEST(Cipher, AgreesWithThePublishedValues) {
    const std::string start = FromHex("000102030405060708090a0b0c0d0e0f"),
                      plain = FromHex("6bc1bee22e409f96e93d7e117393172a");
    const std::string key = FromHex("2b7e151628aed2a6abf7158809cf4f3c");
    const std::string longKey = FromHex("603deb1015ca71be2b73aef0857d77811f352c073b6108d72d9810a30914dff4");
    // The 16 bytes of text fill one block and padding adds a second, so only the first 32 digits
    // are compared.
    EXPECT_EQ(ToHex(EncryptAes(plain, key, start)).substr(0, 32), "7649abac8119b246cee98e9b12e9197d");
    EXPECT_EQ(ToHex(EncryptAes(plain, longKey, start)).substr(0, 32), "f58c4c04d6e5f1ba779eabfb5f7bfbd6");
    EXPECT_EQ(ToHex(KeyFromPassword("password", "salt", 4096, 20)), "4b26e5f19ecd8cad1b1bff6b7839d8b12183b633");
    EXPECT_EQ(ToHex(Md5("")), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(ToHex(Sha1("abc")), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_EQ(ToHex(Sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
}

TEST(Cipher, GivesTheTextBackOnlyWithItsKey) {
    const std::string key(16, '\0'), other(16, 'k');
    for (const size_t size : {0, 1, 15, 16, 17, 1000}) {
        const std::string plain(size, 'x'), enciphered = EncryptAes(plain, key, key);
        // Padding takes 1 to 16 bytes, never none: 15 bytes become 16, but 16 become 32.
        EXPECT_EQ(enciphered.size(), (size / 16 + 1) * 16);
        EXPECT_EQ(DecryptAes(enciphered, key, key), plain);
        // With a wrong key the padding may still come out right by chance, so the test rules out
        // the text itself and doesn't ask for nothing.
        EXPECT_NE(DecryptAes(enciphered, other, other), plain);
    }
    EXPECT_EQ(DecryptAes("not a whole block", key, key), std::nullopt);
    EXPECT_EQ(DecryptAes("", key, key), std::nullopt);
    EXPECT_EQ(DecryptAes(std::string(16, 'x'), "short", key), std::nullopt);
}

TEST(Cipher, WritesAndReadsBase64) {
    // The length 3 is needed to keep the leading zero byte, at which a plain literal would end.
    const std::pair<std::string, std::string> pairs[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {std::string("\0\xFF\xFE", 3), "AP/+"}};
    for (const auto& [bytes, text] : pairs) {
        EXPECT_EQ(ToBase64(bytes), text);
        EXPECT_EQ(FromBase64(text), bytes);
    }
    EXPECT_EQ(FromBase64(" Zm\r\n9v\n"), "foo");
    for (const char* wrong : {"Z", "Zg", "Zg=", "Z===", "Zg==Zg==", "Z!==", "=Zg="})
        EXPECT_EQ(FromBase64(wrong), std::nullopt) << wrong;
}

TEST(Cipher, DrawsRandomValuesOfTheRightForm) {
    std::set<std::string> seen;
    for (int i = 0; i < 100; ++i) {
        const std::string guid = RandomGuid();
        EXPECT_EQ(guid.size(), 36u);
        EXPECT_EQ(guid[8], '-');
        // The first digit of the third group is the version of a GUID; 4 stands for random ones.
        EXPECT_EQ(guid[14], '4');
        EXPECT_EQ(guid.find_first_not_of("0123456789abcdef-"), std::string::npos);
        seen.insert(guid);
    }
    EXPECT_EQ(seen.size(), 100u);
    const std::string letters = RandomLetters(10'000, "0123456789abcdefghijklmnopqrstuvwxyz");
    EXPECT_EQ(letters.size(), 10'000u);
    EXPECT_EQ(std::set<char>(letters.begin(), letters.end()).size(), 36u);
}
