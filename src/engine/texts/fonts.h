// Fonts by name, how wide texts are in them, and the pages of glyphs that all labels are drawn from.
#pragma once

#include <string_view>

#include "engine/pictures/texture.h"

namespace fonts {

// Makes a name stand for an installed font: its file's path, and which of the faces in that file. The asset
// package lists such names in "fonts.json": {"FZCuYuan.TTF": {"file": "...", "face": 2}}.
void setAlias(std::string_view name, std::string_view path, int face);

// Of one line, or one character. A character that the font has no glyph for is 0 wide; a blank isn't.
double textWidth(std::string_view text, std::string_view font, double size);

// --- for labels

class Face; // lives for the whole run

// The face of a font file or alias; the game's font for unknown names. None when there is no font at all.
const Face* face(std::string_view name);

// The advance in points at size 1; 0 when the face has no glyph for the character. Independent of how
// sharp the glyph is drawn, so texts wrap the same in every window.
double advance(const Face& face, char32_t character);

enum class Layer { fill, outline, shadow };

// A glyph on its page. The box is in pixels from the pen, y up.
struct Glyph {
    TexturePtr page; // none for glyphs without a picture, as blanks
    float left = 0, bottom = 0, width = 0, height = 0;
    float u0 = 0, v0 = 0, u1 = 0, v1 = 0;
};

// `pixels` is the size of the text, `outline` the width of its outline.
Glyph glyph(const Face& face, char32_t character, double pixels, Layer layer, double outline = 0);

}
