/*
 * Measures how long it takes to fetch a 50 MB package from a local ContentServer and unpack it,
 * and how long single frames get meanwhile. InstallOnce starts an Installer and runs frames until
 * it is done; two benchmarks share it, one for the total time and one for the longest frame. A
 * third does the same work with plain libcurl and libzip, as a floor to compare with.
 */
#include <benchmark/benchmark.h>
#include <curl/curl.h>
#include <zip.h>

#include <chrono>
#include <fstream>
#include <random>
#include <thread>

#include "engine/content/zip.h"
#include "engine/core/world.h"
#include "engine/testing/content_server.h"
#include "engine/web/request.h"

static const std::string& Folder() {
    static const std::string folder = PersistentFolder() + "/packages_trial";
    return folder;
}

// 50 MB that don't pack, as pictures and sound, served from this machine.
static ContentServer& PackageServer() {
    static const auto server = [] {
        // A fixed seed gives the same bytes in every run; 25 files of 2,000,000 bytes make up the
        // 50 MB.
        std::mt19937 random(1);
        std::string content(2'000'000, '\0');
        for (int i = 0; i < 25; ++i) {
            for (char& c : content) c = char(random());
            WriteText(Concat(Folder(), "/packages/large/1/content/Images/", i, ".png"), content);
        }
        return std::make_unique<ContentServer>(Folder());
    }();
    return *server;
}
static std::string PackageAddress() {
    return PackageServer().Address() + "/packages/large/1/large.zip";
}

struct Installer : Component {
    bool done = false, good = false;
    void Begin() { StartRoutine(Install()); }
    Routine Install() {
        WebRequest request(WebCall::Get(PackageAddress()).IntoFile(Folder() + "/large.zip"));
        co_await request;
        // Unpacking runs in the background so that frames go on meanwhile.
        good = co_await InBackground<bool>([] { return ExtractZip(Folder() + "/large.zip", Folder() + "/installed"); });
        // Set last, because InstallOnce reads good as soon as this is true.
        done = true;
    }
};
REGISTER_COMPONENT(Installer, FIELD(done));

// Fetches and installs while frames run, and gives the longest of these in seconds.
static double InstallOnce(benchmark::State& state) {
    using Seconds = std::chrono::duration<double>;
    auto* installer = SceneObject::Create("installer")->Add<Installer>();
    installer->Begin();
    double longest = 0;
    while (!installer->done) {
        const auto start = std::chrono::steady_clock::now();
        RunFrame(0.001f);
        // Covers RunFrame alone; the sleep that follows isn't part of the frame.
        longest = std::max(longest, Seconds(std::chrono::steady_clock::now() - start).count());
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    if (!installer->good) state.SkipWithError("not installed");
    installer->object->DestroyNow();
    return longest;
}

static void FetchAndInstall50MB(benchmark::State& state) {
    // Writes the files and starts the server before the clock runs.
    PackageServer();
    for (auto _ : state) InstallOnce(state);
    state.counters["target"] = 250;
}
// Real time, since much of the work happens off this thread and its processor time would leave
// that out.
BENCHMARK(FetchAndInstall50MB)->Unit(benchmark::kMillisecond)->UseRealTime();

static void FetchAndInstall50MB_Floor(benchmark::State& state) {
    const std::string address = PackageAddress(), path = Folder() + "/floor.zip", folder = Folder() + "/floor/";
    // An ofstream doesn't make folders, so the one for the images has to be there before.
    MakeFolder(folder + "Images");
    std::vector<char> buffer(1 << 18);
    for (auto _ : state) {
        FILE* file = std::fopen(path.c_str(), "wb");
        CURL* call = curl_easy_init();
        curl_easy_setopt(call, CURLOPT_URL, address.c_str());
        curl_easy_setopt(call, CURLOPT_PROXY, "");
        // Without a write function of its own, libcurl writes to this FILE.
        curl_easy_setopt(call, CURLOPT_WRITEDATA, file);
        if (curl_easy_perform(call) != CURLE_OK) state.SkipWithError("not fetched");
        curl_easy_cleanup(call);
        // Flushes the last bytes, which zip_open needs to find the archive complete.
        std::fclose(file);
        zip_t* archive = zip_open(path.c_str(), ZIP_RDONLY, nullptr);
        for (zip_int64_t i = 0; i < zip_get_num_entries(archive, 0); ++i) {
            const std::string name = zip_get_name(archive, zip_uint64_t(i), 0);
            if (name.ends_with('/')) continue;
            std::ofstream to(folder + name, std::ios::binary);
            zip_file_t* entry = zip_fopen_index(archive, zip_uint64_t(i), 0);
            zip_int64_t count;
            while ((count = zip_fread(entry, buffer.data(), buffer.size())) > 0) to.write(buffer.data(), count);
            zip_fclose(entry);
        }
        zip_discard(archive);
    }
}
BENCHMARK(FetchAndInstall50MB_Floor)->Unit(benchmark::kMillisecond)->UseRealTime();

static void LongestFrameWhileInstalling(benchmark::State& state) {
    PackageServer();
    for (auto _ : state) state.SetIterationTime(InstallOnce(state));
    state.counters["target"] = 16;
}
// The reported time is the longest frame, not the whole install. Without a fixed count, the
// library would repeat installs until these short times added up to its minimum.
BENCHMARK(LongestFrameWhileInstalling)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(5);
