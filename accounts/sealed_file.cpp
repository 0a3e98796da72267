/*
 * Writes text as "sealed:" and the Base64 form of 16 random start bytes followed by the
 * ciphertext, and reads it back with the same person's key.
 */
#include "accounts/sealed_file.h"

#include "accounts/profile_key.h"
#include "engine/content/cipher.h"
#include "engine/core/text.h"
#include "engine/platform/files.h"

static constexpr std::string_view kSeal = "sealed:";
static constexpr size_t kStartSize = 16;

// The person is part of the hashed text, so each name leads to a different key.
static std::string KeyFor(const std::string& person) { return Sha256(ProfileKeyText() + "\n" + person); }

// The seal also stands before the text itself: so a wrong key shows.
bool WriteSealed(const std::string& path, std::string_view text, const std::string& person, std::string* error) {
    const std::string start = RandomBytes(kStartSize);
    return WriteSecret(path, Concat(kSeal, ToBase64(start + EncryptAes(Concat(kSeal, text), KeyFor(person), start))), error);
}

std::optional<std::string> ReadSealed(const std::string& path, const std::string& person) {
    const auto written = ReadText(path);
    // A missing file gives nothing; one without the seal is returned as it stands.
    if (!written || !written->starts_with(kSeal)) return written;
    const auto bytes = FromBase64(std::string_view(*written).substr(kSeal.size()));
    if (!bytes || bytes->size() < kStartSize) return {};
    const auto text = DecryptAes(std::string_view(*bytes).substr(kStartSize), KeyFor(person), std::string_view(*bytes).substr(0, kStartSize));
    // A wrong key either fails to decipher or yields text without the inner seal.
    if (!text || !text->starts_with(kSeal)) return {};
    return text->substr(kSeal.size());
}
