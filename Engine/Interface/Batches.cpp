#include "Engine/Interface/Batches.h"

#include <algorithm>
#include <span>

#include "Engine/Application/Screen.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Graphic.h"
#include "Engine/Text/Atlas.h"

namespace Engine {

// Puts the whole interface into one list of vertices, canvas by canvas.
//
// Most of the interface doesn't change from one frame to the next, so the list of the last build is kept. The vertices
// of an object are only written again if the object has changed or moved, or if they must stand at another place in the
// list. If nothing has changed in a whole tree of objects, the tree isn't even entered.
class Batcher {
 public:
  // Brings the list up to date with what the interface shows now, and returns it.
  const InterfaceBatches& Build() {
    Canvas::UpdateAll();
    Atlas::EmptyWhenFull();
    BeginBuild();
    SortCanvases();
    for (Canvas* canvas : _canvases) AddCanvas(*canvas);
    EndBuild();
    return _list;
  }

 private:
  // What an object inherits from those above it, with functions that place and turn it.
  struct State : DrawState {
    // Converts a direction or a point from the object's own space to the screen, or to the space of the canvas in the
    // world.
    Vector2 Direction(float x, float y) const { return X * x + Y * y; }
    Vector2 Point(Vector2 point) const { return Direction(point.X, point.Y) + Origin; }

    // Returns the smallest upright box around an area, which may be turned.
    Rect BoxAround(const Rect& area) const {
      const Vector2 center = Point(area.Center()), half = area.Size() / 2;
      const Vector2 reach{std::abs(X.X * half.X) + std::abs(Y.X * half.Y),
                          std::abs(X.Y * half.X) + std::abs(Y.Y * half.Y)};
      return {center - reach, center + reach};
    }

    // Changes this state from that of an object to that of an object below it. `local` is the place of the lower object
    // in the upper one.
    void Follow(const Matrix& local) {
      Origin = Point({local.Origin.X, local.Origin.Y});
      const Vector2 x = Direction(local.X.X, local.X.Y);
      Y = Direction(local.Y.X, local.Y.Y);
      X = x;
    }
    void Follow(const Placement& local) {
      const bool isTurned = local.Rotation.W != 1;
      if (isTurned) return Follow(Matrix(local));

      // Most objects aren't turned. For them, these lines do the same as the Follow above, but faster.
      Origin = Point({local.Position.X, local.Position.Y});
      X = X * local.Scale.X;
      Y = Y * local.Scale.Y;
    }
  };

  // Prepares for going through the whole interface again.
  void BeginBuild() {
    // Each object remembers the number of the last build in which it was drawn. If this was the build before the
    // present one, its vertices can be used again. But when the atlas was emptied, letters and sprites have new places
    // in it, so all objects have to be written again. This is done by skipping a number.
    ++_build;
    const std::uint32_t generation = Atlas::Generation();
    if (generation != _atlasGeneration) ++_build;
    _atlasGeneration = generation;

    _vertexCount = 0;
    _hasWritten = false;
    _list.Batches.clear();
  }

  // Completes the list. If its vertices have changed, it gets a new version, and is then copied to the graphics device.
  void EndBuild() {
    if (_hasWritten || _vertexCount != _list.Vertices.size()) ++_list.Version;
    _list.Vertices.resize(_vertexCount);

    // Each quad of four vertices is drawn as two triangles. The indices of earlier quads are in the list already, so
    // only missing ones are added.
    for (auto first = static_cast<std::uint32_t>(_list.Indices.size() / 6 * 4); first < _vertexCount; first += 4) {
      _list.Indices.insert(_list.Indices.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
    }
  }
  // Returns how many indices are needed to draw these vertices: 6 for the two triangles of each quad, which has 4
  // vertices.
  static std::uint32_t IndicesOf(std::uint32_t vertices) { return vertices / 4 * 6; }

  // Lists the canvases in the order in which they are drawn. A canvas that lies in another one is drawn together with
  // it, and isn't listed, unless it has its own order.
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

  // Adds a canvas and all that is drawn together with it.
  void AddCanvas(Canvas& canvas) {
    constexpr Rect everywhere{{-1e6f, -1e6f}, {1e6f, 1e6f}};
    Canvas& root = canvas.Root();
    _worldCanvas = root.IsInWorld() ? &root : nullptr;
    _magnification = root.ScaleFactor();
    _wholeClip = _worldCanvas ? everywhere : Rect{{}, Screen::Extent()};
    _top = &canvas.Rectangle();

    // Objects above the canvas may move it, even if they don't belong to the interface.
    State state;
    state.Clip = _wholeClip;
    const Object* const aboveRoot = root.Owner().Parent();
    if (!_worldCanvas && aboveRoot) state.Follow(aboveRoot->ToWorld());

    const bool isShown = InheritDownTo(_top->Parent(), state);
    if (isShown) Walk(*_top, state);
  }

  // Collects what a canvas with its own order inherits from the objects above it, such as its place and its opacity.
  // These are the objects from the root canvas down to `rectangle`. Masks are left out, because they don't affect such
  // a canvas. Returns false if one of the objects is a disabled canvas, because nothing below a disabled canvas is
  // drawn.
  bool InheritDownTo(const Rectangle* rectangle, State& state) const {
    if (!rectangle || _top->Components.Canvas->IsRoot()) return true;  // a root canvas inherits nothing

    const Canvas* const canvas = rectangle->Components.Canvas;
    const bool isRoot = canvas && canvas->IsRoot();
    if (!isRoot && !InheritDownTo(rectangle->Parent(), state)) return false;
    InheritFrom(*rectangle, state);
    return !canvas || canvas->IsEnabled();
  }

  // Adds what a rectangle passes on to its graphic and to all objects below it: its place, the opacity of its
  // CanvasGroup, and the look of a button that is grey or pressed.
  void InheritFrom(const Rectangle& rectangle, State& state) const {
    constexpr float pressedBrightness = 0.88f;
    const Rectangle::KnownComponents& components = rectangle.Components;

    // The vertices of a canvas in the world are relative to this canvas. So the place of the canvas itself isn't added
    // to them.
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
  // Returns whether all of these objects report their changes by Rectangle::MarkChanged. Canvases, groups, masks and
  // buttons don't. If all objects do, the next build can take over their vertices without looking at each object, as
  // long as none has reported a change.
  bool Walk(Rectangle& rectangle, const State& above) {
    if (TryReuse(rectangle, above)) return true;
    const std::uint32_t first = _vertexCount;
    rectangle._drawn.IsChanged = false;
    const bool reportsChanges = Enter(rectangle, above);
    if (reportsChanges) Remember(rectangle, above, first);
    return reportsChanges;
  }

  // Notes which vertices belong to a rectangle and all below it, for TryReuse in the next build. `first` is the first
  // of them, and they go on to the end of the list.
  void Remember(Rectangle& rectangle, const State& above, std::uint32_t first) {
    Rectangle::Drawn& drawn = rectangle._drawn;
    const bool hasVertices = _vertexCount > first;
    if (hasVertices) {
      // TryReuse draws all of these vertices as one batch, without a material, and with the same clip as the objects
      // above. So they can only be used again if they are drawn in this way now.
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

  // If a rectangle and all objects below it look the same as in the last build, uses their vertices from that build
  // again, and returns true.
  bool TryReuse(Rectangle& rectangle, const State& above) {
    Rectangle::Drawn& drawn = rectangle._drawn;
    const bool isSame = !drawn.IsChanged && drawn.Build == _build - 1 && drawn.First == _vertexCount &&
                        drawn.State == above && (drawn.Count == 0 || drawn.Texture);
    if (!isSame) return false;

    if (drawn.Count > 0) AddBatch(*drawn.Texture.Get(), nullptr, above.Clip, _vertexCount, drawn.Count);
    _vertexCount += drawn.Count;
    drawn.Build = _build;
    return true;
  }

  // Adds the graphic of a rectangle, and then all objects below it. Returns whether all of these objects report their
  // changes by Rectangle::MarkChanged.
  bool Enter(Rectangle& rectangle, State state) {
    const Rectangle::KnownComponents& components = rectangle.Components;
    if (components.Canvas && &rectangle != _top) {
      const bool isDrawnHere = !components.Canvas->OverrideSorting && components.Canvas->IsEnabled();
      if (!isDrawnHere) return false;
    }

    InheritFrom(rectangle, state);
    if (components.Graphic && state.Alpha > 0) AddGraphic(*components.Graphic, rectangle.Area(), state);
    if (components.Mask) {
      const Rect visible = components.Mask->Padding.Inside(rectangle.Area());
      state.Clip = state.Clip.Intersection(state.BoxAround(visible));
    }

    bool reportsChanges = !components.Canvas && !components.Group && !components.Mask && !components.Selectable;
    for (const auto& child : rectangle.Owner().Children()) {
      if (!child->Rectangle() || !child->IsActiveInScene()) continue;
      const bool childReportsChanges = Walk(*child->Rectangle(), state);
      reportsChanges = reportsChanges && childReportsChanges;
    }
    return reportsChanges;
  }

  // Adds what a graphic shows, such as a text or an image: its vertices, and the batches by which they are drawn.
  void AddGraphic(Graphic& graphic, const Rect& area, const State& state) {
    // Outlines and some letters reach a little out of the rectangle.
    constexpr Sides overhang{32, 32, 32, 32};
    const Rect& clip = graphic.IsMaskable() ? state.Clip : _wholeClip;
    const bool isInvisible = graphic.Color().A <= 0 || !clip.Overlaps(state.BoxAround(overhang.Around(area)));
    if (isInvisible) return;

    // The vertices of this graphic are only written if they aren't in the list already, at this place and in this
    // state.
    const Quads& mesh = graphic.Mesh(_magnification);
    const auto count = static_cast<std::uint32_t>(mesh.Vertices.size());
    const Graphic::Written asInLastBuild{_build - 1, _vertexCount, state};
    if (graphic._written != asInLastBuild) {
      // The text of a label often changes its length, for example in a countdown. If it gets shorter, the label keeps
      // its room in the list, so that everything behind it can stay in its place.
      const bool needsOtherRoom = count > graphic._room || count < graphic._room / 2;
      if (needsOtherRoom) graphic._room = count;
      Write(mesh, graphic._room, state);
      graphic._written = asInLastBuild;
    }
    graphic._written.Build = _build;

    // A graphic can have several textures. Each run is a part of its vertices that has the same texture. If the graphic
    // has more room in the list than it needs now, the rest of the room belongs to the last run.
    const Material* const material = graphic.Material();
    std::uint32_t from = 0;
    for (const Quads::Run& run : mesh.Runs) {
      const bool isLast = &run == &mesh.Runs.back();
      const std::uint32_t to = isLast ? graphic._room : std::min(run.End, count);
      if (run.Texture && from < to) AddBatch(*run.Texture.Get(), material, clip, _vertexCount + from, to - from);
      from = to;
    }
    _vertexCount += graphic._room;
  }

  // Writes the vertices of a graphic to the end of the list, where the graphic gets room for `room` vertices. This may
  // be more than it needs, because a text that has got shorter keeps its room.
  void Write(const Quads& mesh, std::uint32_t room, const State state) {
    _hasWritten = true;
    if (_list.Vertices.size() < _vertexCount + room) _list.Vertices.resize(_vertexCount + room);
    const std::span<InterfaceVertex> written(_list.Vertices.data() + _vertexCount, mesh.Vertices.size());
    InterfaceVertex* to = written.data();
    for (const InterfaceVertex& vertex : mesh.Vertices) *to++ = {state.Point(vertex.Position), vertex.Uv, vertex.Color};
    std::fill_n(to, room - written.size(), InterfaceVertex{});  // quads without a size, which nobody sees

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

  // Adds some vertices of the list to what is drawn. Each batch takes a drawing call of its own, so the vertices are
  // added to the last batch if it has the same texture, material and so on.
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

  // The members from here on belong to the canvas that is being added.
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
