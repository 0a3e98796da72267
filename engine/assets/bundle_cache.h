#pragma once
#include <optional>
#include <string>

// Where fetched bundles lie: a folder for each name, and a file for each source and version in it.
std::string CachedBundlePath(const std::string& address, int version);  // "" for an address that names no bundle
std::optional<std::string> NewestCachedBundle(const std::string& name);
std::optional<std::string> NewestVersionBeside(const std::string& path);  // of the same source
int VersionOfCachedBundle(std::string_view path);
void RemoveOtherVersions(const std::string& path);  // of the same source
