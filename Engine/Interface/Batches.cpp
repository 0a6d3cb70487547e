#include "Engine/Interface/Batches.h"

#include <algorithm>
#include <span>

#include "Engine/Application/Screen.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Graphic.h"
#include "Engine/Text/Atlas.h"

namespace Engine {

// Walks the canvases in their order. The vertices of the build before stay where they are, so what has neither changed
// nor moved, on the screen or in the list, is not written again, and a whole tree of that kind is not even entered.
class Batcher {
 public:
  const InterfaceBatches& Build() {
    Canvas::UpdateAll();
    Atlas::EmptyWhenFull();
    ++_build;
    if (std::exchange(_atlasGeneration, Atlas::Generation()) != Atlas::Generation()) ++_build;  // nothing is kept
    _count = 0;
    _hasWritten = false;
    _list.Batches.clear();

    SortCanvases();
    for (Canvas* canvas : _canvases) {
      Canvas& root = canvas->Root();
      _worldCanvas = root.IsInWorld() ? &root : nullptr;
      _magnification = root.ScaleFactor();
      _wholeClip = _worldCanvas ? Rect{{-1e6f, -1e6f}, {1e6f, 1e6f}} : Rect{{}, Screen::Extent()};
      _top = &canvas->Rectangle();
      State state;
      state.Clip = _wholeClip;
      if (!_worldCanvas && root.Owner().Parent()) state.Follow(root.Owner().Parent()->ToWorld());
      if (Inherit(_top->Parent(), state)) Walk(*_top, state);
    }

    if (_hasWritten || _count != _list.Vertices.size()) ++_list.Version;
    _list.Vertices.resize(_count);
    for (auto first = static_cast<std::uint32_t>(_list.Indices.size() / 6 * 4); first < _count; first += 4) {
      _list.Indices.insert(_list.Indices.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
    }
    return _list;
  }

 private:
  struct State : DrawState {
    Vector2 Direction(float x, float y) const { return X * x + Y * y; }
    Vector2 Point(Vector2 point) const { return Direction(point.X, point.Y) + Origin; }
    Rect BoxAround(const Rect& area) const {
      const Vector2 center = Point(area.Center()), half = area.Size() / 2;
      const Vector2 reach{std::abs(X.X * half.X) + std::abs(Y.X * half.Y),
                          std::abs(X.Y * half.X) + std::abs(Y.Y * half.Y)};
      return {center - reach, center + reach};
    }
    void Follow(const Matrix& local) {
      Origin = Point({local.Origin.X, local.Origin.Y});
      const Vector2 x = Direction(local.X.X, local.X.Y);
      Y = Direction(local.Y.X, local.Y.Y);
      X = x;
    }
    void Follow(const Placement& local) {
      if (local.Rotation.W != 1) return Follow(Matrix(local));
      Origin = Point({local.Position.X, local.Position.Y});
      X = X * local.Scale.X;
      Y = Y * local.Scale.Y;
    }
  };

  void SortCanvases() {
    _canvases.clear();
    for (Canvas* canvas : Canvas::All()) {
      if (canvas->OverrideSorting || canvas->IsRoot()) _canvases.push_back(canvas);
    }
    std::ranges::sort(_canvases, [](Canvas* a, Canvas* b) {
      if (a->IsInWorld() != b->IsInWorld()) return a->IsInWorld();
      if (a->SortingOrder != b->SortingOrder) return a->SortingOrder < b->SortingOrder;
      return ComesBefore(a->Owner(), b->Owner());
    });
  }

  // False when a canvas on the way is switched off. Masks don't reach into a canvas that sorts on its own.
  bool Inherit(const Rectangle* rectangle, State& state) const {
    if (!rectangle || _top->Beside.Canvas->IsRoot()) return true;
    const Canvas* const canvas = rectangle->Beside.Canvas;
    if (!(canvas && canvas->IsRoot()) && !Inherit(rectangle->Parent(), state)) return false;
    Pass(*rectangle, state);
    return !canvas || canvas->IsEnabled();
  }

  void Pass(const Rectangle& rectangle, State& state) const {
    const Rectangle::Neighbours& beside = rectangle.Beside;
    if (!_worldCanvas || beside.Canvas != _worldCanvas) state.Follow(rectangle.Owner().Local());
    if (beside.Group) state.Alpha = (beside.Group->IgnoreParentGroups ? 1 : state.Alpha) * beside.Group->Alpha;
    if (!beside.Selectable) return;
    if (beside.Selectable->IsGrey()) state.Greyness = 1;
    if (const float sunk = beside.Selectable->Sunk(); sunk != 0) {
      state.Origin = state.Point({0, -sunk});
      state.Brightness *= 0.88f;
    }
  }

  // True when every change in the tree will be marked: canvases, groups, masks and widgets are looked at each time.
  bool Walk(Rectangle& rectangle, const State& above) {
    Rectangle::Drawn& drawn = rectangle._drawn;
    const std::uint32_t first = _count;
    if (!drawn.IsChanged && drawn.Build == _build - 1 && drawn.First == first && drawn.State == above &&
        (drawn.Count == 0 || drawn.Texture)) {
      if (drawn.Count > 0) AddBatch(*drawn.Texture.Get(), nullptr, above.Clip, first, drawn.Count);
      _count += drawn.Count;
      drawn.Build = _build;
      return true;
    }
    drawn.IsChanged = false;
    if (!Enter(rectangle, above)) return false;
    if (_count > first) {
      const Batch* const last = _list.Batches.empty() ? nullptr : &_list.Batches.back();
      const bool isOneRun =
          last && last->FirstIndex <= first / 4 * 6 && last->FirstIndex + last->IndexCount == _count / 4 * 6;
      if (!isOneRun || last->Material || last->Clip != above.Clip) return true;
      drawn.Texture = const_cast<Texture*>(last->Texture);
    }
    drawn.Build = _build;
    drawn.First = first;
    drawn.Count = _count - first;
    drawn.State = above;
    return true;
  }

  bool Enter(Rectangle& rectangle, State state) {
    const Rectangle::Neighbours& beside = rectangle.Beside;
    if (beside.Canvas && &rectangle != _top && (beside.Canvas->OverrideSorting || !beside.Canvas->IsEnabled()))
      return false;
    Pass(rectangle, state);
    if (beside.Graphic && state.Alpha > 0) Add(*beside.Graphic, rectangle.Area(), state);
    if (beside.Mask)
      state.Clip = state.Clip.Intersection(state.BoxAround(beside.Mask->Padding.Inside(rectangle.Area())));
    bool isMarked = !beside.Canvas && !beside.Group && !beside.Mask && !beside.Selectable;
    for (const auto& child : rectangle.Owner().Children()) {
      if (child->Rectangle() && child->IsActiveInScene()) isMarked &= Walk(*child->Rectangle(), state);
    }
    return isMarked;
  }

  void Add(Graphic& graphic, const Rect& area, const State& state) {
    constexpr Sides overhang{32, 32, 32, 32};  // of outlines, and of letters
    const Rect& clip = graphic.IsMaskable() ? state.Clip : _wholeClip;
    if (graphic.Color().A <= 0 || !clip.Overlaps(state.BoxAround(overhang.Around(area)))) return;
    const Quads& mesh = graphic.Mesh(_magnification);
    const auto count = static_cast<std::uint32_t>(mesh.Vertices.size());
    const Graphic::Written before{_build - 1, _count, state};
    if (graphic._written != before) {
      // A label that gets shorter keeps its room, so that what follows it stays in place.
      if (count > graphic._room || count < graphic._room / 2) graphic._room = count;
      Write(mesh, graphic._room, state);
      graphic._written = before;
    }
    graphic._written.Build = _build;

    const Material* const material = graphic.Material();
    std::uint32_t from = 0;
    for (const Quads::Run& run : mesh.Runs) {
      const std::uint32_t to = &run == &mesh.Runs.back() ? graphic._room : std::min(run.End, count);
      if (run.Texture && from < to) AddBatch(*run.Texture.Get(), material, clip, _count + from, to - from);
      from = to;
    }
    _count += graphic._room;
  }

  void Write(const Quads& mesh, std::uint32_t room, const State state) {
    _hasWritten = true;
    if (_list.Vertices.size() < _count + room) _list.Vertices.resize(_count + room);
    const std::span<InterfaceVertex> written(_list.Vertices.data() + _count, mesh.Vertices.size());
    InterfaceVertex* to = written.data();
    for (const InterfaceVertex& vertex : mesh.Vertices) *to++ = {state.Point(vertex.Position), vertex.Uv, vertex.Color};
    std::fill_n(to, room - written.size(), InterfaceVertex{});  // quads without an area
    if (state.Alpha >= 1 && state.Brightness == 1 && state.Greyness == 0) return;
    for (InterfaceVertex& vertex : written) {
      Color color = vertex.Color.ToColor();
      if (state.Greyness > 0) color.R = color.G = color.B = (color.R + color.G + color.B) / 3 * 0.9f;
      vertex.Color = Color32::Of({color.R * state.Brightness, color.G * state.Brightness, color.B * state.Brightness,
                                  color.A * std::min(state.Alpha, 1.f)});
    }
  }

  void AddBatch(const Texture& texture, const Material* material, const Rect& clip, std::uint32_t firstVertex,
                std::uint32_t vertices) {
    const std::uint32_t first = firstVertex / 4 * 6, count = vertices / 4 * 6;
    if (!_list.Batches.empty()) {
      Batch& last = _list.Batches.back();
      if (last.Texture == &texture && last.Material == material && last.WorldCanvas == _worldCanvas &&
          last.Clip == clip && last.FirstIndex + last.IndexCount == first) {
        last.IndexCount += count;
        return;
      }
    }
    _list.Batches.push_back({&texture, material, first, count, _worldCanvas, clip});
  }

  InterfaceBatches _list;
  std::vector<Canvas*> _canvases;
  std::uint64_t _build = 1;
  std::uint32_t _atlasGeneration = 0;
  std::uint32_t _count = 0;  // of the vertices so far
  bool _hasWritten = false;
  // Of the canvas that is walked.
  Rectangle* _top = nullptr;
  Canvas* _worldCanvas = nullptr;
  Rect _wholeClip;
  float _magnification = 1;
};

const InterfaceBatches& BuildInterfaceBatches() {
  static Batcher batcher;
  return batcher.Build();
}

}  // namespace Engine
