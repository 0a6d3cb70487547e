#pragma once

#include "Engine/Rendering/Sprite.h"

// A small picture that is written as text: blocks of colour on a grid of 16 x 16, each over those before it.
//
//   "Flag": { "Mosaic": { "With": "Pole", "Blocks": [["Red", 4, 1, 9, 6]] } }    // colour, left, top, width, height
//   "Icon": { "Texture": "Flag" }                                                // a sprite of it
namespace Engine {

class Mosaic : public Texture {
 public:
  struct Block {
    Engine::Color Color;
    int Left = 0, Top = 0, Width = 0, Height = 0;

    static constexpr Framework::Members<&Block::Color, &Block::Left, &Block::Top, &Block::Width, &Block::Height>
        DeclareFields{};
  };

  Ref<Mosaic> With;  // whose own blocks lie below
  std::vector<Block> Blocks;

  Mosaic();

  void OnLoaded() override;
  static constexpr Framework::Members<&Mosaic::With, &Mosaic::Blocks> DeclareFields{};

 private:
  void Paint(const std::vector<Block>& blocks);
};

}  // namespace Engine
