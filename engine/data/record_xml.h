#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/register.h"

// Plain records as XML text and back, through the fields they have registered, for what the app keeps for itself.
// Each field is an element in the order of registration, vectors and colours have one for each part, a list has one
// for each item. Numbers read back exactly. An unset optional text has no element.
std::string WriteRecord(const ClassInfo& info, const void* record);  // begins with the byte-order mark
bool ReadRecord(const ClassInfo& info, void* record, std::string_view xml);

template <class T>
std::string RecordToXml(const T& record) {
    return WriteRecord(ClassOf<T>(), &record);
}

// None where the text isn't such a record.
template <class T>
std::optional<T> RecordFromXml(std::string_view xml) {
    T record;
    if (!ReadRecord(ClassOf<T>(), &record, xml)) return {};
    return record;
}
