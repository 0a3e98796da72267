/*
 * Turns records into XML text and back, in memory or through files. CreateXML serializes a record
 * and hands the text to the private Save, while LoadXML reads a file and passes its text on to
 * DeserializeObject.
 */
#pragma once
#include <optional>
#include <string>

#include "engine/core/log.h"
#include "engine/data/record_xml.h"
#include "engine/platform/files.h"

// Plain records as XML texts and files. The texts begin with a byte-order mark.
class XmlManipulator {
public:
    template <class T>
    static std::string SerializeObject(const T& object) { return RecordToXml(object); }
    template <class T>
    static std::optional<T> DeserializeObject(const std::string& xmlizedString) { return RecordFromXml<T>(xmlizedString); }

    // filePath is the folder, fileName has no ending.
    template <class T>
    static void CreateXML(const T& myData, const std::string& fileName, const std::string& filePath) {
        Save(SerializeObject(myData), fileName, filePath);
    }
    template <class T>
    static std::optional<T> LoadXML(const std::string& file, const std::string& filePath) {
        // The ending is added here: file "a" in folder "b" is read from "b/a.xml".
        const auto text = ReadText(filePath + "/" + file + ".xml");
        // Without any text the result is empty and no parsing is tried.
        return text ? DeserializeObject<T>(*text) : std::nullopt;
    }

    // Copies byte by byte without checking for valid UTF-8, so a byte-order mark stays in.
    static std::string UTF8ByteArrayToString(const Bytes& characters) { return {characters.begin(), characters.end()}; }
    static Bytes StringToUTF8ByteArray(const std::string& xmlizedString) { return {xmlizedString.begin(), xmlizedString.end()}; }

private:
    static void Save(const std::string& xml, const std::string& fileName, const std::string& filePath);
};
