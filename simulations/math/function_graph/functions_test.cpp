/*
 * Checks functions by loading them from small pieces of content, as a scene would, and comparing
 * their values with numbers worked out by hand. The tests go from single values and missing ones
 * to parameters set by name, a derivative that follows its polynomial, the codes that tell of
 * changes, and the texts of labels. Each test has a stage of its own, and the cases of the first
 * one share theirs.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/testing/stage.h"
#include "simulations/math/function_graph/composite_functions.h"
#include "simulations/math/function_graph/elementary_functions.h"
#include "simulations/math/function_graph/parameter_changer.h"
#include "simulations/math/function_graph/polynomial.h"
#include "simulations/math/function_graph/value_display.h"

struct FunctionCase {
    const char* xml;
    float x;
    std::optional<float> y;  // none: the function has no value there
};

// Extra attributes of the polynomial go into more, its terms between the inner tags.
static std::string Poly(const char* terms, const char* more = "") { return Concat("<Fnc_FPolinomio ", more, "><termos>", terms, "</termos></Fnc_FPolinomio>"); }

TEST(Functions, HaveTheValuesWorkedOutByHand) {
    const std::string root = Poly("<item coeficiente='1' expoente='0.5'/>"), square = Poly("<item coeficiente='1' expoente='2'/>");
    // The same root as above, but with this switch -4 is expected to give 2, where the plain root
    // has no value.
    const std::string rootOfAll = Poly("<item coeficiente='1' expoente='0.5'/>", "moduloExpoenteNaoInteiro='true'");
    // At 3 this is 2 to the power of 3, plus 1, so 9.
    const std::string power = "<Fnc_FExponencial exponenciado='2' constante='1'><expoente coeficiente='1' expoente='1'/></Fnc_FExponencial>";
    // At 0.5 this would be the root of -2, which isn't real.
    const std::string negativePower = "<Fnc_FExponencial exponenciado='-2'><expoente coeficiente='1' expoente='1'/></Fnc_FExponencial>";
    const std::string inner = "<object name='Inner'>" + root + "</object>";
    const FunctionCase cases[] = {
        {"<Fnc_Funcao/>", 7, 7},
        {"<Fnc_FConstante valor='3' ativa='false'/>", 1, {}},
        {"<Fnc_FLog/>", 8, 3},
        {"<Fnc_FLog/>", 0, {}},
        {"<Fnc_FLog baseLog='1'/>", 5, {}},
        {"<Fnc_FTrigonometrico funcaoAlvo='Sen' expoenteFuncao='2'/>", kPi / 6, 0.25f},
        {"<Fnc_FTrigonometrico funcaoAlvo='Sen' expoenteParametro='2'/>", std::sqrt(kPi / 6), 0.5f},
        {"<Fnc_FTrigonometrico funcaoAlvo='ArcSen'/>", 2, {}},
        {"<Fnc_FSomatorio/>", 4, 0},
        {"<Fnc_FProdutorio/>", 4, 1},
        {square.c_str(), -2, 4},
        {root.c_str(), 4, 2},
        {root.c_str(), -4, {}},
        {rootOfAll.c_str(), -4, 2},
        {"<Fnc_FPolinomio/>", 1, 0},
        {"<Fnc_FPolinomio permitirVazio='false'/>", 1, {}},
        {power.c_str(), 3, 9},
        {negativePower.c_str(), 0.5f, {}},
        {"<Fnc_FCProduto coeficiente='2'/>", 3, 6},
        {"<Fnc_FCStep min='0' max='1'/>", 0, 0},
        {"<Fnc_FCStep min='0' max='1'/>", 0.5f, 1},
        {"<Fnc_FCLog/>", 2, {}},
    };
    Stage stage;
    for (const FunctionCase& each : cases) {
        auto* function = stage.Load<Fnc_Funcao>(Concat("<object>", each.xml, "</object>"));
        // Stops the test if the content didn't load, as the next lines use the pointer.
        ASSERT_TRUE(function) << each.xml;
        stage.Frame();
        float y = 0;
        EXPECT_EQ(function->PegarValor(each.x, y), each.y.has_value()) << each.xml << " at " << each.x;
        // Without an expected value there is nothing to compare; that PegarValor returned false
        // has been checked already.
        if (!each.y) continue;
        EXPECT_NEAR(y, *each.y, 1e-5f) << each.xml << " at " << each.x;
    }
    // What has no value inside has none outside, whatever is made of it.
    for (const char* outer : {"<Fnc_FSomatorio funcoes='Inner; Inner'/>", "<Fnc_FCStep funcaoBase='Inner' min='-9' max='9'/>", "<Fnc_FEvalConstante funcaoAlvo='Inner' valorAlvo='-1'/>"}) {
        // The root inside has no real value at -1. The third outer function ignores its argument
        // but is held at -1 as well, so each of them must fail.
        auto* function = stage.Load<Fnc_Funcao>(Concat("<object>", outer, inner, "</object>"));
        float y = 0;
        EXPECT_FALSE(function->PegarValor(-1, y)) << outer;
        // PegarValor must not write to y when there is an error.
        EXPECT_EQ(y, 0);
        // The reason has to come through the outer function word for word, not be replaced by one
        // of its own.
        EXPECT_STREQ(function->Calcular(-1).error, "Valor nao real");
    }
}

TEST(Functions, ControlsReachTheNumbersOfAPolynomialByTheirNames) {
    Stage stage;
    auto* line = stage.Load<Fnc_FPolinomio>("<object>" + Poly("<item coeficiente='2' expoente='1'/><item coeficiente='1' expoente='0'/>") +
                                            "<Fnc_MudarParametro funcaoAlvo='.' parametro='1:coeficiente' truncar='1'/></object>");
    // The control holds the name 1:coeficiente, so this reaches the second term; with truncar at 1
    // the value is expected there as -2.3.
    line->Get<Fnc_MudarParametro>()->MudarParametro(-2.25f);
    // Sets the exponent of the first term to 3 and shows that capitals in a name make no
    // difference.
    line->MudarParametro(3, "0:EXPOENTE");
    // A term that doesn't exist, an index that is no number, a missing field, an empty name and an
    // unknown field: writing to them must change nothing, and reading gives 0.
    for (const char* unknown : {"2:coeficiente", "x:coeficiente", "1", "", "0:valor"}) {
        line->MudarParametro(9, unknown);
        EXPECT_EQ(line->PegarParametro(unknown), 0) << unknown;
    }
    // The terms are now 2 times x to the power of 3, and -2.3. At 2 that is 16 - 2.3 = 13.7, which
    // would differ if one of the unknown names had let the 9 in.
    EXPECT_FLOAT_EQ(line->Calcular(2).number, 2 * 8 - 2.3f);
}

TEST(Functions, TheDerivativeFollowsItsPolynomial) {
    Stage stage;
    const auto* object = stage.Load("<object><object name='Of'>" + Poly("<item coeficiente='3' expoente='2'/><item coeficiente='2' expoente='1'/>") +
                                    "</object><object name='Slope'><Fnc_FModificadorPolinomio polinomioAlvo='../Of'><termosDeModificacao>"
                                    "<item coeficiente='2' expoente='1'/><item coeficiente='1' expoente='0'/></termosDeModificacao></Fnc_FModificadorPolinomio></object></object>");
    stage.Frame();
    auto* slope = object->Child("Slope")->Get<Fnc_FModificadorPolinomio>();
    // The polynomial 3x² + 2x has the slope 6x + 2, which is 32 at 5.
    EXPECT_FLOAT_EQ(slope->Calcular(5).number, 6 * 5 + 2);
    // The first coefficient goes from 3 to 1, so the slope becomes 2x + 2, or 12 at 5. No frame
    // runs in between, so the new value must be there at once.
    object->Child("Of")->Get<Fnc_FPolinomio>()->ModificarTermo(0, 1);
    EXPECT_FLOAT_EQ(slope->Calcular(5).number, 2 * 5 + 2);
}

TEST(Functions, EachChangeGivesAnotherCode) {
    Stage stage;
    auto* function = stage.Load<Fnc_FPolinomio>("<object>" + Poly("<item coeficiente='1' expoente='12'/>") + "</object>");
    const std::string before = function->CodigoDeModificacao();
    function->ModificarTermo(0, 11, 2);
    EXPECT_NE(function->CodigoDeModificacao(), before) << "1, 12 and 11, 2 are the same digits";
    // Asked twice without a change, the code must stay the same, or a curve would be drawn anew in
    // each frame.
    EXPECT_EQ(function->CodigoDeModificacao(), function->CodigoDeModificacao());
}

TEST(Functions, LabelsShowTheirValues) {
    Stage stage;
    auto* display = stage.Load<Fnc_MostradorValoresFuncaoUIText>(
        "<object rect='fill'><Fnc_FConstante valor='1.25'/><Fnc_MostradorValoresFuncaoUIText funcaoAlvo='.'><pontos><item textoY='Value'/></pontos>"
        "</Fnc_MostradorValoresFuncaoUIText><object name='Value' rect='fill'><Label/></object></object>");
    auto* constant = display->Get<Fnc_FConstante>();
    // One decimal with a comma, and none where it would be 0. A small negative number loses its
    // sign when it rounds to 0, numbers beyond 999 on either side show only the limit, and a
    // missing value shows dashes.
    const std::pair<float, const char*> texts[] = {{1.25f, "1,3"}, {-2, "-2"}, {-0.04f, "0"}, {1000, ">999"}, {-5000, "<-999"}, {NAN, "--"}};
    for (const auto& [value, text] : texts) {
        constant->valor = value;
        // The display takes up the new number during a frame, so the text is read only after one.
        stage.Frame();
        EXPECT_EQ(display->pontos[0].textoY->Text(), text);
    }
}
