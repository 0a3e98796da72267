/*
 * Copies what a camera sees into a texture once and hands it to an image or a material, and saves
 * the screen as numbered JPEG files. ScreenToTexture raises gotATexture after both its texture and
 * its sprite are set; SetTextureFromCapture checks that flag in each update and then applies the
 * picture a single time. CapturarTela chooses a file name during the update, while the writing
 * waits in a routine for the end of the frame.
 */
#include "scene_lessons/kit/pixels/captures.h"

#include <algorithm>

#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/ui/events.h"
#include "engine/ui/image.h"
#include "foundation/core/configuration.h"

REGISTER_COMPONENT(ScreenToTexture, METHOD(TakeAShot), ORDER(100), OPEN_TO_CONTENT);  // when all else has been created
REGISTER_COMPONENT(SetTextureFromCapture, FIELD(source), FIELD(isInterface), FIELD(targetShaderProperty), OPEN_TO_CONTENT);
REGISTER_COMPONENT(CapturarTela, FIELD(botaoAlvo), FIELD(nomeArquivo), FIELD(comecarContador), FIELD(mascaraContador), FIELD(escala),
                   OPEN_TO_CONTENT);

// ---- what a camera sees ----

void ScreenToTexture::TakeAShot() {
    auto* camera = Get<Camera>();
    if (!camera) return LogWarning("ScreenToTexture needs a camera beside it: ", object->Path());
    outputTexture = SetViewToTexture(512, 512);
    outputSprite = std::make_shared<Sprite>(outputTexture, Vec2(0));
    camera->SetEnabled(false);
    // Raised last, since it tells others that both outputs can be fetched. Without a camera it
    // stays false and they go on waiting.
    gotATexture = true;
}

std::shared_ptr<Texture> ScreenToTexture::SetViewToTexture(int width, int height) {
    auto* camera = Get<Camera>();
    if (!camera) return nullptr;
    const auto target = Texture::MakeTarget({width, height});
    const auto formerTarget = std::exchange(camera->target, target);
    // The full viewport lets the view fill the whole target even if the camera normally draws to a
    // part of the screen. Both values are put back after rendering.
    const Rect formerViewport = std::exchange(camera->viewport, Rect{{0, 0}, {1, 1}});
    camera->Render();
    camera->target = formerTarget;
    camera->viewport = formerViewport;

    Picture picture = target->Read();
    for (size_t i = 3; i < picture.rgba.size(); i += 4) picture.rgba[i] = 255;
    auto output = std::make_shared<Texture>(std::move(picture));
    output->name = "output";
    output->SetMipMaps(false);
    return output;
}

std::shared_ptr<Sprite> ScreenToTexture::SetViewToSprite(int width, int height) {
    return std::make_shared<Sprite>(SetViewToTexture(width, height), Vec2(0));
}

void SetTextureFromCapture::OnUpdate() {
    if (imageTaken || !source || !source->gotATexture) return;
    // Set before the attempt, so a missing image or renderer does not lead to another try.
    imageTaken = true;
    isInterface ? SetTextureToImage() : SetTextureToMaterial();
}

void SetTextureFromCapture::SetTextureToMaterial() {
    auto* renderer = Get<Renderer>();
    Material* material = renderer && source ? renderer->OwnMaterial() : nullptr;
    if (material) material->SetTexture(material->Has(targetShaderProperty) ? targetShaderProperty : "_MainTex", source->GetTexture());
}

void SetTextureFromCapture::SetTextureToImage() {
    if (auto* image = source ? Get<Image>() : nullptr) image->SetSprite(source->GetSprite());
}

// ---- what the screen shows ----

std::string CapturarTela::Folder() { return PersistentFolder() + "/Screenshots"; }

// Names come from the scene, which may have been downloaded: only their last part counts.
std::string CapturarTela::NextFile() {
    // Each '0' asks for one digit: with "00", 7 becomes "07" and 123 stays "123".
    const size_t digits = size_t(std::ranges::count(mascaraContador, '0'));
    for (;;) {
        std::string number = Concat(contador++);
        if (number.size() < digits) number.insert(0, digits - number.size(), '0');
        // Without a separator find_last_of gives npos, and adding 1 wraps it to 0, so the whole
        // name is kept.
        const std::string name = nomeArquivo.substr(nomeArquivo.find_last_of("/\\") + 1) + number + ".jpg";
        // The empty result tells OnUpdate to save nothing.
        if (!IsSinglePathComponent(name)) return {};
        if (const std::string file = Folder() + "/" + name; !FileExists(file)) return file;
    }
}

void CapturarTela::OnUpdate() {
    const bool isAsked = botaoAlvo != Key::None && Input().keyboard.Held(botaoAlvo) && !IsTypingText();
    if (!isAsked || !ConfigurationHandler::GetPropertyBool("sceneScreenshots")) return;
    if (const std::string file = NextFile(); !file.empty()) StartRoutine(Save(file));
}

// The path is taken by value because the routine outlives the string in OnUpdate.
Routine CapturarTela::Save(std::string file) {
    co_await EndOfFrame();
    Picture screen = CaptureScreen();
    if (screen.rgba.empty()) co_return;
    const int scale = std::clamp(escala, 1, kMaxPictureSide / std::max(screen.width, screen.height));
    if (scale > 1) screen = Scaled(screen, screen.width * scale, screen.height * scale);
    WriteBytes(file, EncodeJpeg(screen));
}
