/*
 * Turns samples, taken from left to right, into separate polylines. Each is compared with the one
 * before: a hole or a break closes the current piece, and the edges of the gap are searched for by
 * halving. Points inside the square extend the piece, while one outside closes it and waits to
 * begin the next. Take comes last, as it closes the open piece and gives the drawing away.
 */
#include "simulations/math/function_graph/curve_pieces.h"

#include <cmath>

static constexpr int kHalvings = 10;      // then a gap is known to a thousandth of a step
static constexpr float kNowhere = 1e6f;  // from there each value is a jump

void CurvePieces::Add(PontoFuncao sample) {
    // The first sample is its own predecessor, so it can't count as a jump.
    if (!last_) last_ = sample;
    if (!sample.valido) return AddHole(sample);
    if (IsBreakBefore(sample)) sample = SplitBefore(sample);
    const float depth = drawer_.funcaoProfundidade ? drawer_.CalcularProfundidade(sample.valorX) : 0;
    const Vec3 point = drawer_.plano->PontoPlano(sample.valorX, sample.valorY, depth);
    if (drawer_.plano->PontoContidoNaTela(point)) {
        AddInside(point);
        last_->valorY = sample.valorY;
    } else {
        AddOutside(point);
    }
    last_->valorX = sample.valorX;
}

CurveDrawing CurvePieces::Take() {
    EndPiece();
    return std::move(drawing_);
}

void CurvePieces::EndPiece() {
    if (!piece_.empty()) drawing_.push_back(std::exchange(piece_, {}));
}

// ---- gaps ----

// The curve goes on to where its values end.
void CurvePieces::AddHole(const PontoFuncao& sample) {
    if (!piece_.empty()) {
        PontoFuncao end = *last_, hole = sample;
        drawer_.LimitesDeDescontinuidade(last_->valorX, sample.valorX, kHalvings, end, hole);
        if (end.valorX > last_->valorX) piece_.push_back(drawer_.plano->PontoPlano(end.valorX, end.valorY, 0));
    }
    EndPiece();
    outside_.reset();
    isFresh_ = true;
    last_ = PontoFuncao{sample.valorX, kNowhere};
}

bool CurvePieces::Jumps(const PontoFuncao& sample) const { return std::abs(sample.valorY - last_->valorY) > drawer_.puloMaximo; }

bool CurvePieces::IsBreakBefore(const PontoFuncao& sample) const {
    const bool isFirst = sample.valorX == last_->valorX;
    // A big difference may just be a steep curve, so the test at the midpoint decides.
    return (Jumps(sample) || (isFresh_ && !isFirst)) && !drawer_.Continuo(last_->valorX, sample.valorX);
}

PontoFuncao CurvePieces::SplitBefore(const PontoFuncao& sample) {
    PontoFuncao before = *last_, after = sample;
    drawer_.LimitesDeDescontinuidade(last_->valorX, sample.valorX, kHalvings, before, after);
    if (!piece_.empty()) piece_.back() = drawer_.plano->PontoPlano(before.valorX, before.valorY, 0);
    if (Jumps(sample)) outside_.reset();
    EndPiece();
    isFresh_ = true;
    return after;
}

// ---- points ----

void CurvePieces::AddOutside(Vec3 point) {
    if (!piece_.empty()) piece_.push_back(point);
    EndPiece();
    outside_ = Vec3(Vec2(point), 0);
}

void CurvePieces::AddInside(Vec3 point) {
    if (outside_) piece_.push_back(*outside_);
    if (!outside_ && drawer_.simplificarRetas && IsStraightTo(point)) {
        // The new point replaces the last one: of 0, 1, 2, 3 on a straight line only 0 and 3 stay
        // in the piece, while stretch_ still holds 1, 2 and 3.
        piece_.pop_back();
    } else {
        stretch_.clear();
    }
    piece_.push_back(point);
    stretch_.push_back(point);
    outside_.reset();
    isFresh_ = false;
    ++seen_;
}

// Half-way along the last stretch the curve would leave a straight line first.
bool CurvePieces::IsStraightTo(Vec3 point) const {
    const size_t kept = piece_.size(), passed = stretch_.size();
    // For an odd number of points both indexes name the middle one, for an even number the two
    // around the middle.
    return kept > 1 && drawer_.FormaLinha(piece_[kept - 2], (stretch_[(passed - 1) / 2] + stretch_[passed / 2]) * 0.5f, point);
}
