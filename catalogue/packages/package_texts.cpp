// A package's preview picture and its own texts.
#include <algorithm>
#include <set>

#include "catalogue/packages/package_progress.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "engine/data/xml.h"
#include "engine/platform/address.h"
#include "engine/platform/picture.h"
#include "engine/render/sprite.h"
#include "engine/web/request.h"
#include "foundation/core/configuration.h"

using Config = RemoteObjectSetupConfig;

// The version is part of the path, so each version has its own address for the same file name.
static std::string AddressOf(const Config& config, const char* file) {
    const std::string bucket = ConfigurationHandler::GetPropertyRawValue("remoteFileBucketURL");
    return Concat(bucket, EscapeUrl(config.packageName), "/", config.version, "/", file);
}

// The list is emptied before the calls, so a listener that asks again while it runs joins a new
// list.
static void CallWaiting(Event<>& listeners) { std::exchange(listeners, {})(); }

// A school's network may answer everything with a page of its own, and call that a success.
static bool IsPicture(std::string_view bytes) { return bytes.starts_with("\x89PNG") || bytes.starts_with("\xFF\xD8"); }
static bool IsTermsFile(const std::string& text) {
    const XmlDocument document = XmlDocument::Parse(text);
    return !document.Root().All("terms").empty();
}

static WebCall InBackgroundGet(std::string address) {
    WebCall call = WebCall::Get(std::move(address));
    call.canWait = true;
    return call;
}

// ---- preview ----

std::string Config::GetPreviewImageURL() const { return AddressOf(*this, "ObjPrev.png"); }

// The listener is called at once when there is nothing to fetch or no manager to run the routine.
// Otherwise it waits in the list, and callers that come during a download join it instead of
// starting a second one.
void Config::DownloadLatestPreviewImage(Callback<> listener) {
    if (IsTagged("legacy") || HasLatestPreviewImage() || !RemoteObjectsManager::instance) return listener();
    if (listener) previewFileDoneListeners.Add(std::move(listener));
    if (!downloadingPreview) RemoteObjectsManager::instance->StartRoutine(DownloadPreview(this));
}

Routine Config::DownloadPreview(Ref<Config> config) {
    config->downloadingPreview = true;
    // The server's list may raise config->version during the wait, so the number that belongs to
    // this address is kept from before it.
    const int version = config->version;
    const std::string address = config->GetPreviewImageURL();
    const WebRequest request(InBackgroundGet(address));
    co_await request;
    // The record can be gone by the time the answer comes, so the Ref is checked before it is
    // used.
    if (!config) co_return;
    config->downloadingPreview = false;
    const std::string_view bytes(reinterpret_cast<const char*>(request.Data().data()), request.Data().size());
    if (request.Succeeded() && !IsPicture(bytes)) {
        LogWarning(address, " answered with no picture");
    } else if (request.Succeeded() && WriteBytes(config->GetPreviewImagePath(), request.Data())) {
        // Set only once the file is written, and before the record is saved, as the record's text
        // carries this number. After a failure the old number stays.
        config->previewImgVersion = version;
        config->SaveFileDescription();
    } else {
        LogWarning("Got an error on ", address, ":\n", request.Error());
    }
    // Failures end here too, so a listener learns only that the attempt is over, not how it went.
    CallWaiting(config->previewFileDoneListeners);
}

// The decoded sprite is kept and handed out again without a look at the file. A download doesn't
// replace it, so a caller that wants the newly written picture passes forceRefreshFromFile.
std::shared_ptr<Sprite> Config::GetPreviewImage(bool forceRefreshFromFile) {
    if (!HasPreviewImage()) {
        LogWarning("Preview image requested from ", packageName, " when one is not available. Returning null.");
        return nullptr;
    }
    if (loadedPreviewImg && !forceRefreshFromFile) return loadedPreviewImg;
    const auto bytes = ReadBytes(GetPreviewImagePath());
    if (!bytes) {
        LogError("Missing file with preview image for ", packageName, ". Returning null. Searched at ", GetPreviewImagePath());
        previewImgVersion = -1;
        return nullptr;
    }
    loadedPreviewImg = LoadSpriteFromFile(*bytes);
    if (!loadedPreviewImg) previewImgVersion = -1;  // the next look at the server brings it anew
    return loadedPreviewImg;
}

// Only the sprite in memory changes, no file is written. Taking over the current version makes the
// picture count as the latest one.
void Config::OverridePreviewImage(std::shared_ptr<Sprite> sprite) {
    loadedPreviewImg = std::move(sprite);
    previewImgVersion = version;
}

std::shared_ptr<Texture> Config::LoadTexture2DFromFile(const Bytes& fileContents) {
    auto picture = DecodePicture(fileContents);
    return picture ? std::make_shared<Texture>(std::move(*picture)) : nullptr;
}

static std::shared_ptr<Sprite> WholeSprite(std::shared_ptr<Texture> texture, float pixelsPerUnit) {
    if (!texture) return nullptr;
    auto sprite = std::make_shared<Sprite>(std::move(texture), Vec2(0));
    sprite->pixelsPerUnit = pixelsPerUnit;
    return sprite;
}

std::shared_ptr<Sprite> Config::LoadSpriteFromFile(const Bytes& fileContents, float pixelsPerUnit) {
    return WholeSprite(LoadTexture2DFromFile(fileContents), pixelsPerUnit);
}

// Cuts equally from both ends of the longer side. A picture of 300 by 200 gives side 200, left 150
// - 100 = 50 and bottom 0, so columns 50 to 249 remain.
static Picture CentredSquare(const Picture& picture) {
    const int side = std::min(picture.width, picture.height);
    const int left = picture.width < picture.height ? 0 : picture.width / 2 - picture.height / 2;
    const int bottom = picture.width < picture.height ? picture.height / 2 - picture.width / 2 : 0;
    Picture square(side, side);
    for (int y = 0; y < side; ++y) std::copy_n(picture.At(left, bottom + y), size_t(side) * 4, square.At(0, y));
    return square;
}

std::shared_ptr<Sprite> Config::LoadSquareSpriteFromFile(const Bytes& fileContents, float pixelsPerUnit) {
    const auto picture = DecodePicture(fileContents);
    if (!picture) return nullptr;
    return WholeSprite(std::make_shared<Texture>(Scaled(CentredSquare(*picture), 512, 512)), pixelsPerUnit);
}

// ---- terms ----

void Config::DownloadLatestTerms(Callback<> listener) {
    if ((HasLatestTerms() && !staleTerms) || !RemoteObjectsManager::instance) return listener();
    if (listener) termsFileDoneListeners.Add(std::move(listener));
    if (!downloadingTerms) RemoteObjectsManager::instance->StartRoutine(DownloadTerms(this));
}

Routine Config::DownloadTerms(Ref<Config> config) {
    config->downloadingTerms = true;
    const int version = config->version;
    const WebRequest request(InBackgroundGet(AddressOf(*config, "Terms.xml")));
    co_await request;
    if (!config) co_return;
    config->downloadingTerms = false;
    const std::string text = request.Text();
    // Checked from left to right: the file on the device is overwritten only by an answer that
    // succeeded and holds terms, and the version advances only when the write worked too.
    if (request.Succeeded() && IsTermsFile(text) && WriteText(config->GetTermsFilePath(), text)) {
        config->staleTerms = false;
        config->termsVersion = version;
        config->SaveFileDescription();
    }
    CallWaiting(config->termsFileDoneListeners);
}

// Authors may have written a text in their own language only.
static std::string TermInAnyLanguage(const std::string& file, const std::string& termID) {
    const auto* terms = QelTranslator::GetTermsForFile(file);
    if (!terms || !terms->contains(termID)) return "";
    const auto& texts = terms->at(termID).messageByLanguage;
    for (const std::string& language : QelTranslator::supportedLanguages) {
        const auto text = texts.find(language);
        if (text != texts.end() && !text->second.empty()) return text->second;
    }
    return "";
}

// No value means that the package has no terms, while an empty text can mean that the file could
// not be read. The file is read on the first call and served from the translator afterwards.
std::optional<std::string> Config::GetTerm(const std::string& termID, const std::string& langCode, RichLabel* labelForLookup,
                                           bool hyphenate) {
    if (!HasTerms()) return {};
    const std::string file = TermsFileID();
    if (!loadedTermsFile) {
        const auto text = ReadText(GetTermsFilePath());
        if (!text || !IsTermsFile(*text)) {
            LogError("Missing file with terms for ", file, " on ", GetTermsFilePath(), ". Returning empty");
            // This call still answers with an empty text, but the next one finds no terms and
            // returns no value.
            termsVersion = -1;
            return "";
        }
        QelTranslator::AddTranslationFile(file, *text);
        loadedTermsFile = true;
    }
    // Without a language code the translator's own choice goes first and any other language fills
    // a gap. A code given explicitly gets no such help, which lets IsWebBasedExperience ask for
    // each language by itself.
    if (langCode.empty()) {
        const std::string text = QelTranslator::GetTerm(file, termID, labelForLookup, hyphenate);
        return text.empty() ? TermInAnyLanguage(file, termID) : text;
    }
    return QelTranslator::GetTermOnSpecificLanguage(file, termID, langCode, labelForLookup, hyphenate);
}

// Doesn't read the file itself: the list is empty until the translator has the terms, for instance
// through GetTerm.
std::vector<QelTranslator::Term> Config::GetAllTerms() const {
    std::vector<QelTranslator::Term> all;
    const auto* terms = QelTranslator::GetTermsForFile(TermsFileID());
    if (!terms) return all;
    for (const auto& [id, term] : *terms) all.push_back(term);
    std::ranges::sort(all, {}, &QelTranslator::Term::id);
    return all;
}

static std::string TermsFile(const QelTranslator::Terms& terms) {
    std::vector<const QelTranslator::Term*> sorted;
    for (const auto& [id, term] : terms) sorted.push_back(&term);
    std::ranges::sort(sorted, {}, &QelTranslator::Term::id);
    std::string text = "<terms>\n";
    for (const auto* term : sorted) {
        text += Concat("  <term id=\"", EscapeXml(term->id), "\">\n");
        for (const auto& [language, message] : term->messageByLanguage) {
            text += Concat("    <language type=\"", EscapeXml(language), "\">", QelTranslator::EscapeTextToXML(message), "</language>\n");
        }
        text += "  </term>\n";
    }
    return text + "</terms>";
}

// Merges into the translator's own table if there is one, so GetTerm sees the additions at once.
// Only the text is returned; storing it is up to the caller.
std::string Config::AddTranslationTermsGetFileContent(const std::vector<QelTranslator::Term>& terms) {
    GetTerm("title");  // reads the file, so that nothing in it gets lost
    QelTranslator::Terms own;
    auto* known = QelTranslator::GetTermsForFile(TermsFileID());
    if (!known) known = &own;
    for (const QelTranslator::Term& term : terms) {
        // An id that exists keeps its entry, and only the languages brought along are replaced:
        // adding pt to a title in en leaves both.
        const auto [place, isNew] = known->try_emplace(term.id, term);
        if (isNew) continue;
        for (const auto& [language, message] : term.messageByLanguage) place->second.messageByLanguage[language] = message;
    }
    return TermsFile(*known);
}

void Config::OverrideTermsFiles(const TextAsset& resource) {
    QelTranslator::AddTranslationFile(packageName, resource.text);
    loadedTermsFile = true;
    termsVersion = version;
}

// ---- what the terms say ----

std::string Config::GetWebBasedExperienceURL(const std::string& langCode) { return GetTerm("contentURL", langCode).value_or(""); }

bool Config::IsWebBasedExperience() {
    return std::ranges::any_of(QelTranslator::supportedLanguages,
                               [&](const std::string& code) { return !GetWebBasedExperienceURL(code).empty(); });
}

void Config::MarkURLVisit() { ThePackageProgress().MarkAddressVisited(packageName); }

// Ids the catalogue doesn't know are dropped, so CompletionWithTrack can dereference what it looks
// up: "rock;unknown;lava" gives rock and lava.
std::vector<std::string> Config::GetExtraTrackRecomendations() {
    std::vector<std::string> known;
    const std::string ids = GetTerm("guidedExtraTrack").value_or("");
    for (const std::string_view id : Split(ids, ';')) {
        if (RemoteObjectsManager::HasRemoteObjectConfig(std::string(id))) known.emplace_back(id);
    }
    return known;
}

// A track may lead back to a package that is being summed; each counts once.
static float CompletionWithTrack(Config& package, std::set<std::string>& counted) {
    // Entered before its track is walked, so a track that leads back here skips it and the
    // recursion ends.
    counted.insert(package.packageName);
    float sum = ThePackageProgress().Completion(package.packageName);
    if (std::ranges::find(package.tags, RemoteObjectsManager::guidedLearningTag) == package.tags.end()) return sum;
    int count = 1;
    for (const std::string& id : package.GetExtraTrackRecomendations()) {
        if (counted.contains(id)) continue;
        sum += CompletionWithTrack(*RemoteObjectsManager::GetRemoteObjectConfig(id), counted);
        ++count;
    }
    // An inner track's average counts as one value in the outer. With volcano at 0.5 leading to
    // rock at 1 and lava at 0, and rock leading back to volcano, rock gives 1 / 1 and the whole
    // (0.5 + 1 + 0) / 3 = 0.5.
    return sum / float(count);
}

float Config::GetCompletionPercentageIfApplicable() {
    std::set<std::string> counted;
    return CompletionWithTrack(*this, counted);
}
