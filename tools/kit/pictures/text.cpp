// Words on pictures, as shapes, so that they take every look.
#include <mutex>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include <cairo-ft.h>

#include "canvas.h"
#include "core/text.h"
#include "fonts.h"

namespace {

constexpr double capitalHeight = 0.733; // of the font's size

// The font library may not be used by two threads at once, so each has its own.
struct Face {
    explicit Face(const std::string& file)
    {
        if (FT_Init_FreeType(&library) != 0
            || FT_New_Face(library, file.c_str(), fonts::simplifiedChinese, &face) != 0)
            throw std::runtime_error("the font can't be read: " + file);
        cairo = cairo_ft_font_face_create_for_ft_face(face, FT_LOAD_NO_HINTING);
    }

    FT_Library library = nullptr;
    FT_Face face = nullptr;
    cairo_font_face_t* cairo = nullptr; // lives as long as the program: cairo keeps fonts in a cache
};

cairo_font_face_t* bold()
{
    thread_local const Face* face = nullptr;
    if (!face) {
        static std::mutex lock;
        static std::vector<const Face*> all; // keeps them in hand when their thread has ended
        face = new Face(fonts::installed());
        const std::lock_guard guard(lock);
        all.push_back(face);
    }
    return face->cairo;
}

double advance(cairo_t* pen, char32_t letter)
{
    cairo_text_extents_t size;
    cairo_text_extents(pen, text::utf8(letter).c_str(), &size);
    return size.x_advance;
}

double widthOf(cairo_t* pen, const std::u32string& word, const Font& font)
{
    double width = word.empty() ? 0 : -font.spacing;
    for (const char32_t letter : word)
        width += advance(pen, letter) + font.spacing;
    return width;
}

}

Canvas& Canvas::text(std::string_view words, double x, double y, const Font& font, Align align)
{
    const std::u32string word = text::characters(words);
    cairo_set_font_face(pen(), bold());
    cairo_set_font_size(pen(), font.size);
    const double width = widthOf(pen(), word, font);
    cairo_save(pen());
    cairo_translate(pen(), x - width * (align == Align::left ? 0 : 0.5), y);
    const cairo_matrix_t lean{1, 0, -font.slant, 1, 0, 0};
    cairo_transform(pen(), &lean);
    double at = 0;
    for (const char32_t letter : word) {
        cairo_move_to(pen(), at, font.size * capitalHeight / 2);
        cairo_text_path(pen(), text::utf8(letter).c_str());
        at += advance(pen(), letter) + font.spacing;
    }
    cairo_restore(pen());
    return *this;
}

double textWidth(std::string_view words, const Font& font)
{
    Canvas canvas(1, 1);
    cairo_set_font_face(canvas.pen(), bold());
    cairo_set_font_size(canvas.pen(), font.size);
    return widthOf(canvas.pen(), text::characters(words), font);
}
