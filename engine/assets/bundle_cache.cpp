/*
 * Decides where fetched bundles lie and picks or deletes them by their file names alone. A file is
 * called BundleCache/name/source-version, where the source is a hash of the address with its
 * version taken out, so the versions of one address can be told from those of another.
 */
#include "engine/assets/bundle_cache.h"

#include "engine/assets/asset_bundle.h"
#include "engine/content/cipher.h"
#include "engine/core/text.h"
#include "engine/platform/address.h"
#include "engine/platform/files.h"

static std::string CacheFolder() { return PersistentFolder() + "/BundleCache"; }

std::string CachedBundlePath(const std::string& address, int version) {
    // Others ask for it by its plain name, with the accents and blanks that an address can't hold.
    const std::string plain = address.substr(0, address.find_first_of("?#"));
    // A plus sign is escaped first so that it comes out as a plus.
    const std::string name = UnescapeUrl(ReplaceAll(FileName(plain), "+", "%2B"));
    // "%2F" in the last part unescapes to a slash, which would lead to another folder.
    if (!IsSinglePathComponent(name)) return "";
    // A version within the address makes no other source.
    const std::string source = ReplaceAll(address, Concat("/", version, "/"), "/{version}/");
    return Concat(CacheFolder(), "/", name, "/", ToHex(Md5(source)), "-", version);
}

static std::string_view SourceOf(std::string_view file) { return file.substr(0, file.rfind('-')); }
// Without a number it gives -1, which loses against any real version.
int VersionOfCachedBundle(std::string_view path) { return ParseInt(path.substr(path.rfind('-') + 1)).value_or(-1); }

static bool IsWhole(std::string_view file) { return file.find('.') == file.npos; }  // others are on their way in

static std::optional<std::string> NewestIn(const std::string& folder, std::string_view source) {
    std::string newest;
    for (const std::string& file : ListFiles(folder)) {
        // An empty source lets files from all addresses compete.
        if (!IsWhole(file) || (!source.empty() && SourceOf(file) != source)) continue;
        if (newest.empty() || VersionOfCachedBundle(file) > VersionOfCachedBundle(newest)) newest = file;
    }
    if (newest.empty()) return {};
    return folder + "/" + newest;
}

std::optional<std::string> NewestCachedBundle(const std::string& name) {
    if (!IsSinglePathComponent(name)) return {};
    return NewestIn(CacheFolder() + "/" + name, "");
}

std::optional<std::string> NewestVersionBeside(const std::string& path) {
    const std::string file = FileName(path);
    return NewestIn(ParentFolder(path), SourceOf(file));
}

void RemoveOtherVersions(const std::string& path) {
    const std::string folder = ParentFolder(path), kept = FileName(path);
    for (const std::string& file : ListFiles(folder)) {
        // Files from other addresses stay, and so do those still on their way in.
        if (IsWhole(file) && file != kept && SourceOf(file) == SourceOf(kept)) DeleteFile(folder + "/" + file);
    }
}

bool IsBundleCached(const std::string& address, int version) { return FileExists(CachedBundlePath(address, version)); }

void RemoveCachedBundles(const std::string& name) {
    // The check keeps the deletion within one folder of the cache.
    if (IsSinglePathComponent(name)) DeleteFolder(CacheFolder() + "/" + name);
}

void ClearBundleCache() { DeleteFolder(CacheFolder()); }
