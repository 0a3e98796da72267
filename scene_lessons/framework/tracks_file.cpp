/*
 * Turns the text of a tracks file into tracks with their lessons, parts and steps. ReadTracksFile
 * runs a TracksReader once over the lines; how a line starts decides whether it is a comment,
 * opens a track, sets the default scene or is an entry. The depth found by IdentationIndexor makes
 * an entry a lesson, a part or a step. Current track, default scene, learned depths and last
 * refusal carry over from line to line, so the order of lines matters.
 */
#include "engine/core/log.h"
#include "scene_lessons/framework/plain_id.h"
#include "scene_lessons/framework/track.h"
#include "scene_lessons/framework/track_manager.h"

// The pointer is borrowed: it holds only as long as the track is kept alive by the list or another
// owner.
Track* TracksFile::Find(const std::string& id) const {
    for (const auto& track : tracks) {
        if (track->id == id) return track.get();
    }
    return nullptr;
}

// Levels come from the depths met so far, kept in rising order. With 4 and 8 known, 8 gives level
// 2 and 12 is learned as level 3, while 6 fits neither and falls back to level 1 with a warning.
int IdentationIndexor::IdentationCount(const std::string& line, std::string& token) {
    token = line;
    if (!line.starts_with('\t') && !line.starts_with(' ')) return 0;
    // Only repeats of the first character count, so a tab followed by spaces has depth 1. The min
    // covers a line of nothing but indentation, where the search finds no end.
    const int depth = int(std::min(line.find_first_not_of(line[0]), line.size()));
    token = line.substr(depth);

    const int known = int(identationIndexes.size());
    for (int i = 0; i < known; ++i) {
        if (depth == identationIndexes[i]) return i + 1;
        if (depth > identationIndexes[i]) continue;
        LogWarning("Indentation Index missmach! (", i, " < ", depth, " < ", i + 1, "), assuming ", i, " [", line, "]");
        return i;
    }
    identationIndexes.push_back(depth);
    return known + 1;
}

namespace {

class TracksReader {
public:
    TracksFile Read(const std::string& text) {
        bool hasVersion = false;
        for (const std::string_view each : Split(text, '\n')) {
            const std::string line = ReplaceAll(std::string(each), "\r", "");
            const std::string_view content = Trim(line);
            if (content.starts_with("//")) {
                const auto version = content.starts_with("//v=") ? ParseInt(content.substr(4)) : std::nullopt;
                // The exchange runs only for a number that could be read, so a malformed version
                // line does not use up the one chance.
                if (version && !std::exchange(hasVersion, true)) file.version = *version;
            } else if (content.starts_with('#')) {
                BeginTrack(std::string(Trim(content.substr(1))), line);
            } else if (content.starts_with('@')) {
                UseScene(Trim(content.substr(1)));
            } else if (!content.empty()) {
                // Gets the untrimmed line, as its indentation gives the level.
                AddEntry(line);
            }
            ++number;
        }
        return std::move(file);
    }

private:
    // Levels run from 0 to 2: no level is above 3, and every level is above -1.
    static constexpr int kNothingRefused = 3, kTrackRefused = -1;

    void BeginTrack(const std::string& id, const std::string& line) {
        static constexpr std::string_view kDefault = "default_";
        current = nullptr;
        refused = IsPlainId(id, "TrackManager") ? kNothingRefused : kTrackRefused;
        if (refused == kTrackRefused) return;
        if (id.starts_with(kDefault)) defaultScene = id.substr(kDefault.size());
        if (file.Find(id)) {
            LogWarning("Repeted Track! [", id, "] on line ", number, " [", line, "]");
        } else {
            current = file.tracks.emplace_back(std::make_shared<Track>(id)).get();
        }
    }

    void UseScene(std::string_view scene) {
        if (IsPlainId(scene, "TrackManager")) defaultScene = scene;
    }

    void AddEntry(const std::string& line) {
        std::string entry;
        const int level = indentation.IdentationCount(line, entry);
        if (level > refused || level > 2) return;  // what belongs to a refused one goes with it
        refused = kNothingRefused;

        const auto pieces = Split(entry, '@');
        const std::string name(Trim(pieces[0])), scene(pieces.size() > 1 ? Trim(pieces[1]) : defaultScene);
        if (!IsPlainId(name, "TrackManager") || !IsPlainId(scene, "TrackManager")) {
            // A refused part sets 1, so its steps at level 2 are dropped until an entry at level 1
            // or 0 follows.
            refused = level;
            return;
        }
        if (!current) UseDefaultTrack(line);
        if (level == 0) current->AddLesson(name, scene);
        if (level == 1) current->AddPart(name, scene);
        if (level == 2) current->AddStep(name, scene);
    }

    void UseDefaultTrack(const std::string& line) {
        const std::string id = TrackManager::defaultTrack;
        LogWarning("No initial Track found! Creating ", id, " [", Trim(line), "] on line ", number, " [", line, "]");
        current = file.Find(id);
        if (!current) current = file.tracks.emplace_back(std::make_shared<Track>(id)).get();
    }

    TracksFile file;
    IdentationIndexor indentation;
    Track* current = nullptr;
    std::string defaultScene;
    int refused = kNothingRefused;  // the level of the entry that was refused last
    int number = 0;
};

}  // namespace

TracksFile ReadTracksFile(const std::string& text) { return TracksReader().Read(text); }
