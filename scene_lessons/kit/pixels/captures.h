#pragma once
#include "engine/core/component.h"
#include "engine/platform/input.h"
#include "engine/render/material.h"
#include "engine/render/sprite.h"

// Takes one picture of what the camera beside it sees once the scene is there, and switches that camera off.
class ScreenToTexture : public Component {
public:
    bool gotATexture = false;

    void TakeAShot();
    std::shared_ptr<Texture> SetViewToTexture(int width, int height);
    std::shared_ptr<Sprite> SetViewToSprite(int width, int height);
    const std::shared_ptr<Texture>& GetTexture() const { return outputTexture; }
    const std::shared_ptr<Sprite>& GetSprite() const { return outputSprite; }

    void OnCreate() override { TakeAShot(); }

private:
    std::shared_ptr<Texture> outputTexture;
    std::shared_ptr<Sprite> outputSprite;
};

// Shows that picture as soon as it is there: on the interface image beside it, or on the renderer's own material.
class SetTextureFromCapture : public Component {
public:
    Ref<ScreenToTexture> source;
    bool isInterface = false;
    std::string targetShaderProperty = "_MainTexture";  // the main one where the material has none of that name

    void SetTextureToMaterial();
    void SetTextureToImage();

    void OnUpdate() override;

private:
    bool imageTaken = false;
};

// For authors who need pictures of a lesson: saves the screen in each frame that a key is held, once the setting
// "sceneScreenshots" allows it. The files stand in the folder "Screenshots" beside the learner's, and none takes the
// place of another.
class CapturarTela : public Component {
public:
    Key botaoAlvo = Key::P;
    std::string nomeArquivo = "TelaCapturada_";  // before the number
    int comecarContador = 0;
    std::string mascaraContador = "00";  // as many digits at least
    int escala = 1;                      // times the size of the screen

    inline static int contador = 0;  // the next number; all of them count together

    static std::string Folder();

    void OnStart() override { contador = comecarContador; }
    void OnUpdate() override;

private:
    std::string NextFile();
    Routine Save(std::string file);
};
