/*
 * Keeps labels in step with function values without writing them in each frame. A late update
 * joins the change codes of the points and of the shared function into one string, and rewrites
 * the labels when it differs from the string of the last writing.
 */
#include "simulations/math/function_graph/value_display.h"

#include "simulations/math/function_graph/rounding.h"

REGISTER_RECORD(PontoImpressaoUI, FIELD(valorAlvo), FIELD(textoX), FIELD(textoY), FIELD(funcaoEspecifica));
REGISTER_COMPONENT(Fnc_MostradorValoresFuncaoUIText, FIELD(pontos), FIELD(numeroMaximo), FIELD(mascaNumero), FIELD(funcaoAlvo), ORDER(80),
                   OPEN_TO_CONTENT);

std::string Fnc_MostradorValoresFuncaoUIText::CodigoDeModificacao() const {
    std::string code;
    for (const PontoImpressaoUI& ponto : pontos) code += ponto.CodigoDeModificacao() + ' ';
    return funcaoAlvo ? code + funcaoAlvo->CodigoDeModificacao() : code;
}

void Fnc_MostradorValoresFuncaoUIText::OnLateUpdate() {
    std::string code = CodigoDeModificacao();
    if (code == ultimoCodigoFuncao) return;
    AtualizarTexto();
    ultimoCodigoFuncao = std::move(code);
}

void Fnc_MostradorValoresFuncaoUIText::AtualizarTexto() {
    for (const PontoImpressaoUI& ponto : pontos) {
        // A point's own function goes before the shared one; with neither, y is shown as "--".
        Fnc_Funcao* function = ponto.funcaoEspecifica ? ponto.funcaoEspecifica : funcaoAlvo;
        float y = 0;
        if (ponto.textoX) ponto.textoX->SetText(LimparNumero(ponto.valorAlvo));
        if (ponto.textoY) ponto.textoY->SetText(function && function->PegarValor(ponto.valorAlvo, y) ? LimparNumero(y) : "--");
    }
}

// Limits are tested before rounding: with 999, both 1000 and 999.04 give ">999".
std::string Fnc_MostradorValoresFuncaoUIText::LimparNumero(float numero) const {
    if (numero > numeroMaximo) return ">" + FixedNumber(numeroMaximo, 0);
    if (numero < -numeroMaximo) return "<-" + FixedNumber(numeroMaximo, 0);
    const size_t point = mascaNumero.find('.');
    // Decimals are the characters after the mask's point: "0.0" gives 3 - 1 - 1 = 1, "0" gives
    // none.
    std::string text = FixedNumber(numero, point == std::string::npos ? 0 : int(mascaNumero.size() - point - 1));
    // Must come before the comma replaces the point. 3.0 becomes "3", but 3.00 from a mask "0.00"
    // stays "3,00".
    if (text.ends_with(".0")) text.resize(text.size() - 2);
    return ReplaceAll(std::move(text), ".", ",");
}
