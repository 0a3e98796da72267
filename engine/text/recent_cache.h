#pragma once
#include <string>
#include <unordered_map>
#include <utility>

// Keeps what was used lately: when the younger half is full, the older one goes.
template <class Value>
class RecentCache {
public:
    explicit RecentCache(std::size_t bytes) : halfBytes_(bytes / 2) {}

    // A new entry is an empty value. The reference holds until the next call.
    Value& Find(const std::string& key) {
        if (const auto found = young_.find(key); found != young_.end()) return found->second;
        if (bytes_ > halfBytes_) {
            old_ = std::exchange(young_, {});
            bytes_ = 0;
        }
        bytes_ += kEntryBytes + 20 * key.size();  // a letter's glyph takes far more than the letter
        auto& entry = young_[key];
        if (const auto found = old_.find(key); found != old_.end()) entry = std::move(found->second);
        return entry;
    }

    void Clear() {
        young_.clear();
        old_.clear();
        bytes_ = 0;
    }

private:
    static constexpr std::size_t kEntryBytes = 200;
    std::unordered_map<std::string, Value> young_, old_;
    std::size_t halfBytes_, bytes_ = 0;
};
