/*
 * Registers the fields of a saved view and moves such views between memory and XML files.
 * PersistSaveState hands the state to XmlManipulator with folder and name apart, while
 * LoadSaveState takes one path and splits it.
 */
#include "foundation/core/save_state.h"

#include "foundation/core/xml_manipulator.h"

// These lists repeat the structs' fields by name, so a change to a struct has to be followed here.
REGISTER_RECORD(SavedLine, FIELD(positions), FIELD(color), FIELD(width), FIELD(layer));
REGISTER_RECORD(SavedLabel, FIELD(text), FIELD(color), FIELD(position), FIELD(_position), FIELD(localScale), FIELD(rotation));
REGISTER_RECORD(SavedAnnotation, FIELD(centerPosition), FIELD(centerRotation), FIELD(lines), FIELD(labels), FIELD(distanceFactor),
                FIELD(vertex), FIELD(referenceVertex1), FIELD(referenceVertex2), FIELD(anchorID));
REGISTER_RECORD(SavedSelectedObject, FIELD(objID), FIELD(highlightColor), FIELD(highlighted), FIELD(showingDetail),
                FIELD(isTransparent), FIELD(active));
REGISTER_RECORD(SaveState::SaveStateData, FIELD(cameraPosition), FIELD(targetPosition), FIELD(cameraRotation), FIELD(targetRotation),
                FIELD(cameraDistance), FIELD(cameraMinDist), FIELD(cameraMaxDist), FIELD(selectedObjectID), FIELD(annotations),
                FIELD(selectables), FIELD(currentStep), FIELD(uniqueString), FIELD(sceneName), FIELD(date), FIELD(className),
                FIELD(observations), FIELD(aspectCorrection));
REGISTER_RECORD(SaveState, FIELD(data));

void XmlManipulator::Save(const std::string& xml, const std::string& fileName, const std::string& filePath) {
    // The message appears only after a successful write; the caller gets no result either way.
    if (WriteText(filePath + "/" + fileName + ".xml", xml)) LogInfo("File saved under ", filePath, " with name ", fileName);
}

std::optional<SaveState> SaveStateManipulator::LoadSaveState(const std::string& path) {
    // For "/new/views/view" the name is "view" and the folder keeps its final slash. Without a
    // slash rfind gives npos, plus one is 0, and the whole path is the name.
    const std::string name = path.substr(path.rfind('/') + 1);
    return XmlManipulator::LoadXML<SaveState>(name, path.substr(0, path.size() - name.size()));
}

void SaveStateManipulator::PersistSaveState(const std::string& path, const std::string& fileName, const SaveState& saveState) {
    XmlManipulator::CreateXML(saveState, fileName, path);
}
