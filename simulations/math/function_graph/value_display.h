#pragma once
#include "engine/ui/label.h"
#include "simulations/math/function_graph/function.h"

// A place of a function, and the labels that show it.
struct PontoImpressaoUI {
    float valorAlvo = 0;
    Ref<Label> textoX, textoY;
    Ref<Fnc_Funcao> funcaoEspecifica;  // none: that of the display

    std::string CodigoDeModificacao() const { return ChangeCode(valorAlvo, funcaoEspecifica ? funcaoEspecifica->CodigoDeModificacao() : ""); }
};

// Writes values of functions into labels when they change.
class Fnc_MostradorValoresFuncaoUIText : public Component {
public:
    std::vector<PontoImpressaoUI> pontos;
    float numeroMaximo = 999;
    std::string mascaNumero = "0.0";  // as many decimals as stand here
    Ref<Fnc_Funcao> funcaoAlvo;

    std::string CodigoDeModificacao() const;
    void AtualizarTexto();
    std::string LimparNumero(float numero) const;

    void OnLateUpdate() override;

private:
    std::string ultimoCodigoFuncao;
};
