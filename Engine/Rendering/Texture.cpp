#include <png.h>
#include <turbojpeg.h>

#include "Engine/Rendering/Sprite.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace Engine {
namespace {

// Returns false for a picture that is too large, because a small file can contain one that would take all memory.
bool MakeRoom(Texture& texture, IntVector2 size, int largestSide) {
  if (size.X > largestSide || size.Y > largestSide) return false;
  texture.Size = size;
  texture.Pixels.resize(std::size_t{4} * size.X * size.Y);
  return true;
}

// Turns the colours of a file for printing into red, green, blue and alpha. Its pixels say how much light passes
// through four inks: cyan takes away red, magenta green, yellow blue, and black all.
void ConvertInks(std::vector<std::uint8_t>& pixels) {
  for (std::size_t i = 0; i < pixels.size(); i += 4) {
    std::uint8_t* const pixel = &pixels[i];
    for (int color = 0; color < 3; ++color) pixel[color] = pixel[color] * pixel[3] / 255;
    pixel[3] = 255;
  }
}

bool ReadJpeg(std::string_view file, Texture& texture, int largestSide) {
  const std::unique_ptr<void, int (*)(tjhandle)> reader(tjInitDecompress(), &tjDestroy);
  const auto* const bytes = reinterpret_cast<const std::uint8_t*>(file.data());
  IntVector2 size;
  int sampling = 0, colors = 0;
  // The result doesn't matter, for this also fails for some files that can be read. A broken file gives no size.
  tjDecompressHeader3(reader.get(), bytes, file.size(), &size.X, &size.Y, &sampling, &colors);
  if (size.X < 1 || size.Y < 1 || !MakeRoom(texture, size, largestSide)) return false;

  const bool hasInks = colors == TJCS_CMYK || colors == TJCS_YCCK;
  // Some files draw the whole picture several times, finer each time. A small one can do so 100,000 times, which would
  // take seconds. LIMITSCANS refuses such files.
  const int result = tjDecompress2(reader.get(), bytes, file.size(), texture.Pixels.data(), size.X, /*pitch=*/0, size.Y,
                                   hasInks ? TJPF_CMYK : TJPF_RGBA, TJFLAG_LIMITSCANS);
  // Many files have a few needless bytes. They can be shown, but the library warns of them. If a real error follows, it
  // still reports only a warning. But then the last pixel was not drawn, and is transparent. With inks, this can't be
  // seen: instead of the alpha, the last byte is the black ink, which may well be 0.
  const bool isDrawn = hasInks || texture.Pixels.back() != 0;
  // There is also only a warning if the file breaks off. The library then fills the rest of the picture with grey. A
  // thumbnail before the picture has an end of its own.
  constexpr std::string_view beginningOfPixels = "\xFF\xDA", endOfPicture = "\xFF\xD9";
  const bool hasEnd = file.find(endOfPicture, file.rfind(beginningOfPixels)) != file.npos;
  const bool isHarmless = tjGetErrorCode(reader.get()) == TJERR_WARNING && isDrawn && hasEnd;
  if (result != 0 && !isHarmless) return false;
  if (hasInks) ConvertInks(texture.Pixels);
  return true;
}

// Returns a PNG file without the chunks that aren't needed to show it. Among them can be texts that are packed so well
// that libpng would take gigabytes to unpack them.
std::string WithoutExtras(std::string_view file) {
  constexpr std::size_t signature = 8;
  std::string result(file.substr(0, signature));
  file.remove_prefix(result.size());
  // A chunk is the length of its data, its name, the data and a checksum. Each but the data has four bytes.
  constexpr std::size_t shortestChunk = 12;
  while (file.size() >= shortestChunk) {
    const std::size_t length = png_get_uint_32(reinterpret_cast<const std::uint8_t*>(file.data()));
    const std::string_view chunk = file.substr(0, shortestChunk + length), name = chunk.substr(4, 4);
    // The names of necessary chunks begin with a capital letter.
    const bool isNecessary = name[0] >= 'A' && name[0] <= 'Z', isTransparency = name == "tRNS";
    if (isNecessary || isTransparency) result += chunk;
    file.remove_prefix(chunk.size());
  }
  return result;
}

bool ReadPng(std::string_view file, Texture& texture, int largestSide) {
  const std::string needed = WithoutExtras(file);  // such as packed texts, which could fill the memory
  png_image png{};
  png.version = PNG_IMAGE_VERSION;
  const std::unique_ptr<png_image, void (*)(png_image*)> end(&png, &png_image_free);
  if (!png_image_begin_read_from_memory(&png, needed.data(), needed.size())) return false;
  png.format = PNG_FORMAT_RGBA;
  png.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;  // otherwise, files with 16 bits for each channel would look too bright
  const IntVector2 size{static_cast<int>(png.width), static_cast<int>(png.height)};
  return MakeRoom(texture, size, largestSide) &&
         png_image_finish_read(&png, nullptr, texture.Pixels.data(), /*row_stride=*/0, nullptr);
}

}  // namespace

bool Texture::Read(std::string_view file, int largestSide) {
  ++Version;
  const bool isJpeg = file.starts_with("\xFF\xD8");
  return isJpeg ? ReadJpeg(file, *this, largestSide) : ReadPng(file, *this, largestSide);
}

std::string MakePng(IntVector2 size, int channels, const void* pixels) {
  png_image png{};
  png.version = PNG_IMAGE_VERSION;
  png.width = static_cast<png_uint_32>(size.X);
  png.height = static_cast<png_uint_32>(size.Y);
  png.format = channels == 4 ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
  png_alloc_size_t length = PNG_IMAGE_PNG_SIZE_MAX(png);
  std::string file(length, '\0');
  const bool isMade =
      png_image_write_to_memory(&png, file.data(), &length, /*convert_to_8bit=*/0, pixels, /*row_stride=*/0, nullptr);
  if (!isMade) throw Framework::Error(png.message);
  file.resize(length);
  return file;
}

}  // namespace Engine
