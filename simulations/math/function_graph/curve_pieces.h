#pragma once
#include <optional>

#include "simulations/math/function_graph/curve_drawer.h"

// Makes lines from the samples of a function, from left to right: one for each piece of its curve that is seen on the
// plane's square. A piece begins and ends outside the square where the curve does, else as near to a gap as can be found.
class CurvePieces {
public:
    explicit CurvePieces(const Fnc_DesenhadorDeFuncao& drawer) : drawer_(drawer) {}

    void Add(PontoFuncao sample);
    int SeenPoints() const { return seen_; }
    CurveDrawing Take();

private:
    void AddHole(const PontoFuncao& sample);
    bool IsBreakBefore(const PontoFuncao& sample) const;
    PontoFuncao SplitBefore(const PontoFuncao& sample);  // the curve's first point after the break
    void AddOutside(Vec3 point);
    void AddInside(Vec3 point);
    bool IsStraightTo(Vec3 point) const;
    bool Jumps(const PontoFuncao& sample) const;
    void EndPiece();

    const Fnc_DesenhadorDeFuncao& drawer_;
    CurveDrawing drawing_;
    Polyline piece_;
    Polyline stretch_;             // all points since the last but one of the piece, also those that were left out
    std::optional<Vec3> outside_;  // the last point before the curve comes into the square
    std::optional<PontoFuncao> last_;  // the sample before; its value is that of the last point seen
    bool isFresh_ = true;          // nothing has been seen of the curve since its last gap
    int seen_ = 0;
};
