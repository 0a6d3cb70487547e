#include "Engine/Interface/Batches.h"

#include <algorithm>
#include <span>

#include "Engine/Application/Screen.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Graphic.h"
#include "Engine/Text/Atlas.h"

namespace Engine {

// Puts the whole interface into one list of vertices, canvas by canvas. This happens several times in a frame, and each
// run through the interface is called a build.
//
// Most of the interface doesn't change from one frame to the next, so the list of the last build is kept. The vertices
// of an object are written again only if the object has changed or moved, or if they must stand at another place in the
// list, for example because a text before them has got longer. If an object and all objects below it are unchanged,
// they are skipped together.
class Batcher {
 public:
  const InterfaceBatches& Build() {
    Canvas::UpdateAll();     // also runs all layouts
    Atlas::EmptyWhenFull();  // BeginBuild notices this, and has everything drawn anew
    BeginBuild();
    SortCanvases();
    for (Canvas* canvas : _canvases) AddCanvas(*canvas);
    EndBuild();
    return _list;
  }

 private:
  // How an object is drawn depends on the objects above it. Point and Direction convert a point of the object into a
  // point of the screen or, on a canvas in the world, into a point of this canvas.
  struct State : DrawState {
    Vector2 Direction(float x, float y) const { return X * x + Y * y; }
    Vector2 Point(Vector2 point) const { return Direction(point.X, point.Y) + Origin; }

    // Returns the smallest upright box that contains this area of the object, which may be turned.
    Rect BoxAround(const Rect& area) const {
      const Vector2 center = Point(area.Center()), half = area.Size() / 2;
      const Vector2 reach{std::abs(X.X * half.X) + std::abs(Y.X * half.Y),
                          std::abs(X.Y * half.X) + std::abs(Y.Y * half.Y)};
      return {center - reach, center + reach};
    }

    // Call this to go on from an object to one of its children. `local` says where the child lies in its parent.
    void Follow(const Matrix& local) {
      Origin = Point({local.Origin.X, local.Origin.Y});
      const Vector2 x = Direction(local.X.X, local.X.Y);
      Y = Direction(local.Y.X, local.Y.Y);
      X = x;
    }
    void Follow(const Placement& local) {
      const bool isTurned = local.Rotation.W != 1;
      if (isTurned) return Follow(Matrix(local));

      // Most objects aren't turned. For them, these lines give the same result as Follow(Matrix), but faster.
      Origin = Point({local.Position.X, local.Position.Y});
      X = X * local.Scale.X;
      Y = Y * local.Scale.Y;
    }
  };

  void BeginBuild() {
    // An object may use its old vertices again if they come from the build with the number before this one. If the
    // atlas was emptied since then, the letters and sprites in it have moved. So a number is skipped, and all vertices
    // are written again.
    ++_build;
    const std::uint32_t generation = Atlas::Generation();
    if (generation != _atlasGeneration) ++_build;
    _atlasGeneration = generation;

    _vertexCount = 0;
    _hasWritten = false;
    _list.Batches.clear();
  }

  // If vertices have changed, the list gets a new Version, so that the graphics device copies them again.
  void EndBuild() {
    if (_hasWritten || _vertexCount != _list.Vertices.size()) ++_list.Version;
    _list.Vertices.resize(_vertexCount);

    // A quad has four vertices, and is drawn as two triangles. Six indices say which vertices are their corners. These
    // are always the same, so the list keeps them, and only those of additional quads are added.
    for (auto first = static_cast<std::uint32_t>(_list.Indices.size() / 6 * 4); first < _vertexCount; first += 4) {
      _list.Indices.insert(_list.Indices.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
    }
  }
  static std::uint32_t IndicesOf(std::uint32_t vertices) { return vertices / 4 * 6; }

  // A canvas that lies in another one isn't listed, because it is drawn as a part of that one, unless it has
  // `OverrideSorting`.
  void SortCanvases() {
    _canvases.clear();
    for (Canvas* canvas : Canvas::All()) {
      if (canvas->OverrideSorting || canvas->IsRoot()) _canvases.push_back(canvas);
    }
    // What is drawn later covers what was drawn before.
    std::ranges::sort(_canvases, [](Canvas* a, Canvas* b) {
      if (a->IsInWorld() != b->IsInWorld()) return a->IsInWorld();
      if (a->SortingOrder != b->SortingOrder) return a->SortingOrder < b->SortingOrder;
      return ComesBefore(a->Owner(), b->Owner());
    });
  }

  // Adds a canvas and the objects below it to the list of what is drawn.
  void AddCanvas(Canvas& canvas) {
    constexpr Rect everywhere{{-1e6f, -1e6f}, {1e6f, 1e6f}};
    Canvas& root = canvas.Root();
    _worldCanvas = root.IsInWorld() ? &root : nullptr;
    _magnification = root.ScaleFactor();
    // Without masks, a canvas on the screen is only cut off at the edges of the screen, and a canvas in the world
    // nowhere.
    _wholeClip = _worldCanvas ? everywhere : Rect{{}, Screen::Extent()};
    _top = &canvas.Rectangle();

    // The root canvas may lie in an object that doesn't belong to the interface. If this object is moved, a canvas on
    // the screen moves with it.
    State state;
    state.Clip = _wholeClip;
    const Object* const aboveRoot = root.Owner().Parent();
    if (!_worldCanvas && aboveRoot) state.Follow(aboveRoot->ToWorld());

    // A canvas that is sorted by itself may lie in others. Its place depends on all objects above it, which are added
    // to `state` here. It isn't shown if a canvas above it is disabled.
    const bool isShown = canvas.IsRoot() || UpdateStateDownTo(_top->Parent(), state);
    if (isShown) AddOrReuse(*_top, state);
  }

  // A canvas with `OverrideSorting` isn't drawn together with the objects above it, but it still moves and fades with
  // them. So this function adds the place and the opacity of these objects to `state`, down from the root canvas to
  // `rectangle`. Masks are left out, because they don't hide such a canvas.
  //
  // Returns false if the canvas isn't shown at all, because one above it is disabled.
  bool UpdateStateDownTo(const Rectangle* rectangle, State& state) const {
    if (!rectangle) return true;

    const Canvas* const canvas = rectangle->Components.Canvas;
    const bool isRoot = canvas && canvas->IsRoot();
    // The objects above it are added first, because each is placed relative to its parent.
    if (!isRoot && !UpdateStateDownTo(rectangle->Parent(), state)) return false;
    UpdateState(*rectangle, state);
    return !canvas || canvas->IsEnabled();
  }

  // Adds to `state` what a rectangle passes on to its graphic and to all objects below it: its place, the opacity of
  // its CanvasGroup, and the look of a button that is grey or pressed.
  void UpdateState(const Rectangle& rectangle, State& state) const {
    constexpr float pressedBrightness = 0.88f;
    const Rectangle::KnownComponents& components = rectangle.Components;

    // On a canvas in the world, all places are relative to this canvas.
    const bool isWorldCanvas = _worldCanvas && components.Canvas == _worldCanvas;
    if (!isWorldCanvas) state.Follow(rectangle.Owner().Local());

    if (components.Group) {
      const float alphaAbove = components.Group->IgnoreParentGroups ? 1 : state.Alpha;
      state.Alpha = alphaAbove * components.Group->Alpha;
    }

    if (!components.Selectable) return;
    if (components.Selectable->IsGrey()) state.Greyness = 1;
    const float depth = components.Selectable->PressedDepth();
    if (depth != 0) {
      state.Origin = state.Point({0, -depth});
      state.Brightness *= pressedBrightness;
    }
  }

  // Adds a rectangle and all objects below it.
  //
  // Returns false if one of the objects is a canvas, a CanvasGroup, a mask or a button. These may change without a call
  // of Rectangle::MarkChanged, so the next frame has to look at each object again.
  bool AddOrReuse(Rectangle& rectangle, const State& above) {
    if (TryReuse(rectangle, above)) return true;
    const std::uint32_t first = _vertexCount;
    rectangle._drawn.IsChanged = false;
    const bool reportsChanges = AddAnew(rectangle, above);
    if (reportsChanges) Remember(rectangle, above, first);
    return reportsChanges;
  }

  // Notes which vertices belong to a rectangle and all objects below it, so that TryReuse can use them again in the
  // next frame. These are all vertices from number `first` to the end of the list.
  void Remember(Rectangle& rectangle, const State& above, std::uint32_t first) {
    Rectangle::Drawn& drawn = rectangle._drawn;
    const bool hasVertices = _vertexCount > first;
    if (hasVertices) {
      // Only a texture is noted, and no material. So TryReuse can only draw what is a part of one batch, has no
      // material, and is cut off like the rectangle itself. Otherwise, nothing is noted, and the next frame looks at
      // each object again.
      const Batch* const last = _list.Batches.empty() ? nullptr : &_list.Batches.back();
      const bool isOneBatch = last && last->FirstIndex <= IndicesOf(first) &&
                              last->FirstIndex + last->IndexCount == IndicesOf(_vertexCount);
      if (!isOneBatch || last->Material || last->Clip != above.Clip) return;
      drawn.Texture = const_cast<Texture*>(last->Texture);
    }
    drawn.Build = _build;
    drawn.First = first;
    drawn.Count = _vertexCount - first;
    drawn.State = above;
  }

  // Uses the old vertices of a rectangle and all objects below it again, if they look the same as in the last frame.
  bool TryReuse(Rectangle& rectangle, const State& above) {
    Rectangle::Drawn& drawn = rectangle._drawn;
    // The old vertices can be used again if neither the objects themselves nor those above them have changed, if the
    // vertices still belong at the same place in the list, and if their texture still exists.
    const bool isSame = !drawn.IsChanged && drawn.Build == _build - 1 && drawn.First == _vertexCount &&
                        drawn.State == above && (drawn.Count == 0 || drawn.Texture);
    if (!isSame) return false;

    // Remember only notes vertices that all have the same texture, and no material.
    if (drawn.Count > 0) AddBatch(*drawn.Texture.Get(), /*material=*/nullptr, above.Clip, _vertexCount, drawn.Count);
    _vertexCount += drawn.Count;
    drawn.Build = _build;
    return true;
  }

  // Adds the graphic of a rectangle, and then all objects below it. Returns false if one of these may change without a
  // call of Rectangle::MarkChanged, as a mask or a button may.
  bool AddAnew(Rectangle& rectangle, State state) {
    const Rectangle::KnownComponents& components = rectangle.Components;
    // Usually, a canvas inside another one, here `_top`, is drawn as a part of it. But a canvas with `OverrideSorting`
    // is drawn at another time, and a disabled one not at all.
    if (components.Canvas && &rectangle != _top) {
      const bool isDrawnHere = !components.Canvas->OverrideSorting && components.Canvas->IsEnabled();
      if (!isDrawnHere) return false;
    }

    UpdateState(rectangle, state);
    if (components.Graphic && state.Alpha > 0) AddGraphic(*components.Graphic, rectangle.Area(), state);
    // A mask hides parts of the objects below it, but not of its own graphic, which was added before.
    if (components.Mask) {
      const Rect visible = components.Mask->Padding.Inside(rectangle.Area());
      state.Clip = state.Clip.Intersection(state.BoxAround(visible));
    }

    bool reportsChanges = !components.Canvas && !components.Group && !components.Mask && !components.Selectable;
    for (const auto& child : rectangle.Owner().Children()) {
      if (!child->Rectangle() || !child->IsActiveInScene()) continue;
      const bool childReportsChanges = AddOrReuse(*child->Rectangle(), state);
      reportsChanges = reportsChanges && childReportsChanges;
    }
    return reportsChanges;
  }

  // Adds a graphic to _list, which has the vertices of the whole interface. It is kept from frame to frame, so they are
  // only written again if something has changed.
  void AddGraphic(Graphic& graphic, const Rect& area, const State& state) {
    // Outlines and some letters reach a little out of the rectangle, so a larger area is checked.
    constexpr Sides overhang{32, 32, 32, 32};
    const Rect& clip = graphic.IsMaskable() ? state.Clip : _wholeClip;
    const bool isInvisible = graphic.Color().A <= 0 || !clip.Overlaps(state.BoxAround(overhang.Around(area)));
    if (isInvisible) return;

    // `_written` says in which build (_build is its number) and where the vertices were written, and how the graphic
    // looked then. Mesh makes it invalid if the graphic has changed. If nothing is different from the last build, the
    // vertices are still there.
    const Quads& mesh = graphic.Mesh(_magnification);
    const auto count = static_cast<std::uint32_t>(mesh.Vertices.size());
    const Graphic::Written now{_build, _vertexCount, state}, sameInLastBuild{_build - 1, _vertexCount, state};
    if (graphic._written != sameInLastBuild) {
      // When a text gets a little shorter, as in a countdown, it keeps its room in the list. Otherwise, all vertices
      // behind it would move, and would have to be written again.
      const bool needsOtherRoom = count > graphic._room || count < graphic._room / 2;
      if (needsOtherRoom) graphic._room = count;
      Write(mesh, graphic._room, state);
    }
    graphic._written = now;

    // A graphic can have several textures. Each run is the part of its vertices that has one of them. A graphic may
    // have more room in the list than it needs now. The last run also draws this empty room, because a batch can't have
    // gaps.
    const Material* const material = graphic.Material();
    std::uint32_t from = 0;
    for (const Quads::Run& run : mesh.Runs) {
      const bool isLast = &run == &mesh.Runs.back();
      // An effect may have removed vertices after the runs were noted, so a run may claim more than there are.
      const std::uint32_t to = isLast ? graphic._room : std::min(run.End, count);
      if (run.Texture && from < to) AddBatch(*run.Texture.Get(), material, clip, _vertexCount + from, to - from);
      from = to;
    }
    _vertexCount += graphic._room;
  }

  // Writes the vertices of a graphic to the end of the list. They take up `room` there, which may be more than they
  // need: a text that gets shorter keeps its room. The caller then adds it to _vertexCount.
  void Write(const Quads& mesh, std::uint32_t room, const State state) {
    _hasWritten = true;
    if (_list.Vertices.size() < _vertexCount + room) _list.Vertices.resize(_vertexCount + room);
    const std::span<InterfaceVertex> written(_list.Vertices.data() + _vertexCount, mesh.Vertices.size());
    InterfaceVertex* to = written.data();
    for (const InterfaceVertex& vertex : mesh.Vertices) *to++ = {state.Point(vertex.Position), vertex.Uv, vertex.Color};
    std::fill_n(to, room - written.size(), InterfaceVertex{});  // quads without a size, which nobody sees

    // The colours change if a CanvasGroup fades the graphic, or if it belongs to a button that is grey or pressed.
    const bool keepsColors = state.Alpha >= 1 && state.Brightness == 1 && state.Greyness == 0;
    if (keepsColors) return;
    constexpr float brightnessOfGrey = 0.9f;
    for (InterfaceVertex& vertex : written) {
      Color color = vertex.Color.ToColor();
      if (state.Greyness > 0) color.R = color.G = color.B = (color.R + color.G + color.B) / 3 * brightnessOfGrey;
      vertex.Color = Color32::Of({color.R * state.Brightness, color.G * state.Brightness, color.B * state.Brightness,
                                  color.A * std::min(state.Alpha, 1.f)});
    }
  }

  // Each batch costs a drawing call.
  void AddBatch(const Texture& texture, const Material* material, const Rect& clip, std::uint32_t firstVertex,
                std::uint32_t vertices) {
    const std::uint32_t first = IndicesOf(firstVertex), count = IndicesOf(vertices);
    if (!_list.Batches.empty()) {
      Batch& last = _list.Batches.back();
      const bool canJoin = last.Texture == &texture && last.Material == material && last.WorldCanvas == _worldCanvas &&
                           last.Clip == clip && last.FirstIndex + last.IndexCount == first;
      if (canJoin) {
        last.IndexCount += count;
        return;
      }
    }
    _list.Batches.push_back({&texture, material, first, count, _worldCanvas, clip});
  }

  InterfaceBatches _list;
  std::vector<Canvas*> _canvases;
  std::uint64_t _build = 1;  // the number of the present build
  std::uint32_t _atlasGeneration = 0;
  std::uint32_t _vertexCount = 0;  // how many vertices this build has so far
  bool _hasWritten = false;        // this build has changed some vertices

  // The members from here on describe the canvas that AddCanvas is adding.
  Rectangle* _top = nullptr;
  Canvas* _worldCanvas = nullptr;  // null if it is on the screen
  Rect _wholeClip;                 // the clip outside all masks
  float _magnification = 1;
};

const InterfaceBatches& BuildInterfaceBatches() {
  static Batcher batcher;
  return batcher.Build();
}

}  // namespace Engine
