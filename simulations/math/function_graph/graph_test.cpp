/*
 * Checks curves, plane and axes by loading small scenes from text, running some frames and looking
 * at the result. The curve tests share a fixture in which a listener beside the drawer keeps the
 * last drawing and counts how often one arrives. Coordinates in the drawings are world units: with
 * the plane's default scale of 10, a function value of 50 lies at 5. The axis tests load their own
 * scenes and need no drawer.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/testing/stage.h"
#include "scene_lessons/interface/annotations/annotation_manager.h"
#include "simulations/math/function_graph/curve_drawer.h"
#include "simulations/math/function_graph/graduation.h"

// Stands on the same object as the drawer, whose ouvirPontos is '.'. It copies the points, so a
// test can read them after the call, and counts calls to tell a new drawing from an untouched one.
struct CurveListener : Component {
    CurveDrawing drawing;
    int heard = 0;
    void PontosDaFuncao(const CurveDrawing& points) { drawing = points, ++heard; }
};
// The scene text names this component and the drawer calls it by method name, so both must be
// registered.
REGISTER_COMPONENT(CurveListener, METHOD(PontosDaFuncao));

// A plane of 10 units for one of the world's, a function and what is drawn of it.
class Graph : public testing::Test {
protected:
    // Puts the function before the listener and the drawer in one object, then runs three frames
    // so that a drawing exists when the test looks. The pointers afterwards belong to the newest
    // scene.
    void Load(const char* function, const char* fields = "") {
        root = stage.Load(Concat("<object><object name='Plane'><Fnc_Plano addZoomListener='false'/></object><object name='Curve'>", function,
                                 "<CurveListener/><Fnc_DesenhadorDeFuncao plano='../Plane' materialLinha='materials/gold' ouvirPontos='.' alcance='50' ", fields,
                                 "/></object></object>"));
        drawer = root->GetBelow<Fnc_DesenhadorDeFuncao>();
        listener = root->GetBelow<CurveListener>();
        plane = root->GetBelow<Fnc_Plano>();
        stage.Frame(3);
    }
    int ShownLines() const {
        // Counts lines that have points, since a line of the pool may exist without showing
        // anything.
        return int(std::ranges::count_if(root->GetAllBelow<LineRenderer>(), [](const LineRenderer* line) { return line->PointCount() > 0; }));
    }

    Stage stage;
    SceneObject* root = nullptr;
    Fnc_DesenhadorDeFuncao* drawer = nullptr;
    CurveListener* listener = nullptr;
    Fnc_Plano* plane = nullptr;
};

static constexpr const char* kHyperbola = "<Fnc_FPolinomio><termos><item coeficiente='1' expoente='-1'/></termos></Fnc_FPolinomio>";
static constexpr const char* kRoot = "<Fnc_FPolinomio><termos><item coeficiente='1' expoente='0.5'/></termos></Fnc_FPolinomio>";

TEST_F(Graph, ACurveWithAPoleHasTwoBranchesThatLeaveTheSheet) {
    // An even and an odd number of samples, so that the result cannot hang on how they fall around
    // the pole at 0.
    for (const char* samples : {"resolucaoAlvo='500' resolucaoDinamica='false'", "resolucaoAlvo='501' resolucaoDinamica='false'"}) {
        Load(kHyperbola, samples);
        ASSERT_EQ(listener->drawing.size(), 2u) << samples;
        const Polyline &left = listener->drawing[0], &right = listener->drawing[1];
        EXPECT_TRUE(std::ranges::all_of(left, [](Vec3 point) { return point.x < 0 && point.y < 0; })) << samples;
        EXPECT_TRUE(std::ranges::all_of(right, [](Vec3 point) { return point.x > 0 && point.y > 0; })) << samples;
        // The edge of the sheet is at 5, so each branch must have a point beyond it; otherwise the
        // curve would seem to stop short of the edge.
        EXPECT_LT(left.back().y, -5) << "ends before the edge: " << samples;
        EXPECT_GT(right.front().y, 5) << "begins after the edge: " << samples;
    }
}

TEST_F(Graph, EachPoleOfTheTangentIsAGap) {
    Load("<Fnc_FTrigonometrico funcaoAlvo='Tan'/>", "alcance='4' resolucaoDinamica='false'");  // poles at -1.57 and 1.57
    // The next poles, near -4.71 and 4.71, lie outside a reach of 4, so two gaps leave three
    // branches.
    ASSERT_EQ(listener->drawing.size(), 3u);
    for (const Polyline& branch : listener->drawing) {
        // The tangent rises between its poles, so a step down could only be a stroke that joins
        // two branches.
        for (size_t i = 1; i < branch.size(); ++i) EXPECT_GE(branch[i].y, branch[i - 1].y) << "something leads down";
    }
}

TEST_F(Graph, ACurveThatLeavesTheSheetAndComesBackIsNotJoinedAlongItsEdge) {
    // The parabola 60 - x * x is above 50 between about -3.16 and 3.16. Its left piece has to end
    // before 0 and its right piece begin after it.
    Load("<Fnc_FPolinomio><termos><item coeficiente='-1' expoente='2'/><item coeficiente='60'/></termos></Fnc_FPolinomio>");  // 50 is its edge
    ASSERT_EQ(listener->drawing.size(), 2u);
    EXPECT_LT(listener->drawing[0].back().x, 0);
    EXPECT_GT(listener->drawing[1].front().x, 0);
    EXPECT_GT(listener->drawing[1].front().y, 5);
}

TEST_F(Graph, ARootBeginsWhereItsValuesDo) {
    Load(kRoot, "resolucaoAlvo='100' resolucaoDinamica='false'");  // a sample for each unit, none at 0
    ASSERT_EQ(listener->drawing.size(), 1u);
    EXPECT_GT(listener->drawing[0].front().x, 0);
    // 0.01 in the world is 0.1 units, far less than the distance between samples, so the start
    // must have been sought between two of them.
    EXPECT_LT(listener->drawing[0].front().x, 0.01f);
}

TEST_F(Graph, WithoutValuesNothingIsDrawnAndTheNextDrawingIsShort) {
    Load("<Fnc_FCLog/>");
    EXPECT_TRUE(listener->drawing.empty());
    EXPECT_EQ(drawer->resolucaoEfetiva, 20);
    // The first scene goes away before the same fixture loads another.
    root->Destroy();

    Load("<Fnc_FConstante valor='1'/>");
    EXPECT_EQ(ShownLines(), 1);
    const int heard = listener->heard;
    // Switching the function off must clear the line, yet the listener is not called for it.
    drawer->funcaoAlvo->ativa = false;
    stage.Frame(2);
    EXPECT_EQ(ShownLines(), 0);
    EXPECT_EQ(listener->heard, heard);
}

TEST_F(Graph, DrawsAgainOnlyWhenSomethingHasChanged) {
    // The narrow domain and the simplified straight line leave exactly two points, which makes the
    // ends easy to check.
    Load("<Fnc_FConstante valor='1'/>", "simplificarRetas='true' dominioMin='-1' dominioMax='1'");
    stage.Frame(5);
    const int heard = listener->heard;
    EXPECT_EQ(listener->drawing[0].size(), 2u) << "a straight line has two ends";
    stage.Frame(10);
    EXPECT_EQ(listener->heard, heard);
    drawer->funcaoAlvo->MudarParametro(2, "");
    stage.Frame();
    EXPECT_EQ(listener->heard, heard + 1);
    // The constant 2 on a plane of 10 units lies at 0.2.
    EXPECT_FLOAT_EQ(listener->drawing[0][0].y, 0.2f);
    drawer->dominioMax = -0.99f;
    stage.Frame();
    // -0.99 / 10 = -0.099: the curve ends at the domain's own limit and not at the nearest sample.
    EXPECT_NEAR(listener->drawing[0].back().x, -0.099f, 1e-5f);
    // The reach is 50, so a domain from 80 to 90 holds no samples. The listener still hears of it,
    // with an empty drawing.
    drawer->dominioMin = 80, drawer->dominioMax = 90;
    stage.Frame();
    EXPECT_TRUE(listener->drawing.empty()) << "beyond what is sampled";
}

TEST_F(Graph, ThePoolShowsAsManyLinesAsItHas) {
    Load("<Fnc_FConstante/>");
    CurveDrawing many(150, {Vec3(0), Vec3(1)});
    // That leaves 149 curves for 100 lines. Were the single point given a line, just 99 would show
    // points.
    many[3].pop_back();  // a single point takes no line
    drawer->DesenharLinhas(many);
    EXPECT_EQ(ShownLines(), 100);
    EXPECT_TRUE(root->Child("Curve")->Child("Linha_07"));
}

// ---- the plane ----

TEST_F(Graph, ZoomMovesWhatStandsOnThePlane) {
    Load("<Fnc_FConstante/>");
    EXPECT_TRUE(Near(plane->PontoPlano(10, -5, 0), Vec3(1, -0.5f, 0)));
    SceneObject* thing = SceneObject::Create("Thing");
    plane->AdicionarPonto(thing, {10, -5, 0});
    // Had this second call counted, the object would stand at 0.2, 0.2 after the zoom and not at
    // 2, -1.
    plane->AdicionarPonto(thing, {1, 1, 0});  // it stands already
    plane->ampliacao = Vec3(2);
    stage.Frame();
    // 10 * 2 / 10 = 2 and -5 * 2 / 10 = -1.
    EXPECT_TRUE(Near(thing->transform->Position(), Vec3(2, -1, 0)));
    EXPECT_TRUE(Near(plane->PlanoPonto({2, -1, 0}), Vec3(10, -5, 0)));
    // The plane still has an entry for the destroyed object, and the next zoom must pass over it.
    thing->Destroy();
    plane->ampliacao = Vec3(3);
    stage.Frame(2);
    // 80000 * 3 / 10 = 24000 is cut to 5000, while -24000 stays because the limit holds upwards
    // only.
    EXPECT_EQ(plane->PontoPlano(80000, -80000, 0), Vec3(5000, -24000, 0));
}

TEST_F(Graph, TheZoomBarIsSlowWhereLittleIsSeen) {
    Load("<Fnc_FConstante/>");
    // Shares outside 0 to 1 are clamped, so -1 and 7 give the same zooms as 0 and 1.
    const std::pair<float, float> places[] = {{-1, 0.2f}, {0, 0.2f}, {0.8f, 2.732f}, {1, 5}, {7, 5}};
    for (const auto& [share, zoom] : places) {
        plane->AmpliacaoGeralProp(share);
        EXPECT_NEAR(plane->ampliacao.x, zoom, 0.001f) << share;
    }
    // An exponent of 1 makes the bar linear: 0.2 + 0.5 * 4.8 = 2.6.
    plane->expGeral = 1;
    plane->AmpliacaoGeralProp(0.5f);
    EXPECT_FLOAT_EQ(plane->ampliacao.x, 2.6f);

    const auto& notes = *AnnotationManagerMk2::Instance();
    EXPECT_FLOAT_EQ(notes.GetZoom(), 2.6f);
    // Disabling the plane gives the notes back their size of 1; enabling it restores the zoom it
    // had remembered.
    root->SetActive(false);
    EXPECT_EQ(notes.GetZoom(), 1) << "drawings beside the sheet have their own size";
    root->SetActive(true);
    EXPECT_FLOAT_EQ(notes.GetZoom(), 2.6f);
}

TEST(GraphAxis, ShowsTheMarksThatSuitTheZoom) {
    Stage stage;
    // A has no escalaMaxima and so the default of 1, which gives the rising limits 1, 2 and 4.
    auto* axis = stage.Load<Fnc_EixoPlano>(
        "<object><Fnc_EixoPlano><objetosEEscalas><item aAtivar='A' aEscalar='A'/><item aAtivar='B' aEscalar='B' escalaMaxima='2'/>"
        "<item aAtivar='C' escalaMaxima='4'/></objetosEEscalas></Fnc_EixoPlano><object name='A'/><object name='B' scale='3 1 1'/><object name='C'/></object>");
    // Joins the names of the active children, so two sets shown at once would be noticed as well.
    const auto shown = [&] {
        std::string names;
        for (const SceneObject* each : axis->object->Children()) names += each->IsActive() ? each->Name() : "";
        return names;
    };
    // The zooms jump up and down to show that the order of calls does not matter; 2 and 4 lie
    // exactly on a limit, which belongs to its set.
    const std::pair<float, const char*> zooms[] = {{1.2f, "B"}, {0.5f, "A"}, {4, "C"}, {5, ""}, {2, "B"}};
    for (const auto& [zoom, names] : zooms) {
        axis->VerificarEscala(zoom);
        EXPECT_EQ(shown(), names) << zoom;
    }
    // B is 3 wide at first, and 3 * 2 = 6 shows that the earlier zoom of 1.2 has left no trace.
    EXPECT_FLOAT_EQ(axis->object->Child("B")->transform->LocalScale().x, 6);
}

TEST(GraphAxis, NumbersStandAtTheLongMarks) {
    Stage stage;
    // Of 10 marks on a side only the seventh is long, so the numbers are 0.7 and -0.7 and four
    // models are enough to write them.
    const auto* scene = stage.Load(
        "<object><object name='Digits'><Fnc_CriadorDeNumerais modelo0='Zero' modelo7='Seven' modeloMenos='Minus' modeloVirgula='Comma'/>"
        "<object name='Zero'/><object name='Seven'/><object name='Minus'/><object name='Comma'/></object><object name='Numbers'/>"
        "<object name='Axis'><Fnc_ConstrutorDeGradacao escala='0.1' totalDeMarcadores='10' marcadoresNumeradosACada='7' materialLinha='materials/gold' "
        "materialGrade='materials/gold' numerais='../Digits' ancoraNumeros='../Numbers'/></object></object>");
    stage.Frame(2);
    const auto numbers = scene->Child("Numbers")->Children();
    ASSERT_EQ(numbers.size(), 2u);
    // The positive mark of a pair is made first, hence this order.
    EXPECT_EQ(numbers[0]->Name(), "0.7");
    EXPECT_EQ(numbers[1]->Name(), "-0.7");
    ASSERT_EQ(numbers[1]->ChildCount(), 4);
    EXPECT_EQ(numbers[1]->Child(3)->Name(), "Minus") << "from the last sign to the first";
    // The minus is the fourth sign from the right, three steps of 0.03 away.
    EXPECT_FLOAT_EQ(numbers[1]->Child(3)->transform->LocalPosition().x, -0.09f);
    EXPECT_NEAR(numbers[0]->transform->Position().x, 0.7f, 1e-5f) << "10 units for 10 marks of 0.1";

    auto* axis = scene->Child("Axis")->Get<Fnc_ConstrutorDeGradacao>();
    // 10 marks on each of two sides, with six points for every mark.
    EXPECT_EQ(axis->pontosEixo.size(), 20u * 6);
    EXPECT_EQ(axis->eixo->PointCount(), 20 * 6);
    // A grid line takes four points, so i begins one and i - 1 ends the line before it.
    for (size_t i = 4; i < axis->pontosGrade.size(); i += 4) {
        EXPECT_NEAR(axis->pontosGrade[i].y, axis->pontosGrade[i - 1].y, 1e-5f) << "the grid is one line";
    }
}
