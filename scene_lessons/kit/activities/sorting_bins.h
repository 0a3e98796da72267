#pragma once
#include <string>
#include <vector>

#include "engine/render/renderer.h"

class MarcadorSeparador;
class Separador;

// A thing to be sorted. What lets it be dragged stands beside it.
class SeparadorToken : public Component {
public:
    std::vector<Ref<Separador>> separadores;  // the bins it may be dropped into
    std::string type;

    Ref<Separador> currSep;  // the bin that holds it

    void WasClicked();
    void DragEnd();
    void SingleClick() { DragEnd(); }  // it was only touched, and is still where it was
    void Reset();

    void OnStart() override { startPos = transform->Position(); }

private:
    Vec3 startPos{0};
};

// A bin. Its collider says how far it reaches; it is off, so that the pointer passes through.
class Separador : public Component {
public:
    struct GOName {
        std::string name;  // a type
        Ref<SceneObject> go;  // shown when the bin holds that type
    };

    Ref<MarcadorSeparador> marcador;
    std::vector<GOName> nomes;

    std::vector<Ref<SeparadorToken>> objetos;  // inside
    std::string currType;  // none where there are several

    void AddToken(SeparadorToken* st);
    void RemoveToken(SeparadorToken* st);
    bool CheckToken(SeparadorToken* st);
    bool SameType();
    void ShowName();
    void HideName();
};

// Shows by its colour how the sorting stands.
class MarcadorSeparador : public Component {
public:
    std::vector<Ref<Separador>> separadores;
    std::vector<Ref<SeparadorToken>> tokens;
    Color okColor, wrongColor, noneColor;
    Ref<Renderer> targetRenderer;  // none: the one beside it
    bool toCheck = true;
    Event<> onSolved;  // everything is sorted

    void SetCheck() { toCheck = true; }
    void Reset();  // everything goes back to its first place
    void Check();
    void SetOk();
    void SetWrong();
    void SetNone();

    void OnStart() override;
    void OnUpdate() override;

private:
    void Show(Color color, void (Separador::*names)());
};
